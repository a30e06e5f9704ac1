import { maybeById } from '../../../shared/dom/elements';
import { delay } from '../../../shared/time';
import { getYamlTextareaValue, yamlEditor } from '../save/file/save_buffer';
import { showSaveStatus } from '../shell/status_line';

const GLOW_TIME = 1500;

/** Where a text stands, with or without quotes around its words: exactly, or else in any letter case. */
function findInYaml(yaml: string, search: string, fallback?: string | null): [number, number] | null {
  const words = search.replace(/[.*+?^${}()|[\]\\]/g, '\\$&').replace(/\b(?=\w)|(?=:)/g, `["']?`);
  const found = new RegExp(words).exec(yaml);
  if (found) return [found.index, found.index + found[0].length];
  if (fallback) return findInYaml(yaml, fallback);
  const similar = new RegExp(words, 'i').exec(yaml);
  return similar && [similar.index, similar.index + similar[0].length];
}

/** Shows the user where a change landed in the save's text, and what it was. */
export async function highlightYamlSection(
  search: string,
  message: string,
  fallback?: string | null,
): Promise<void> {
  const place = maybeById('save-yaml-textarea');
  if (!place) return;
  await delay(50);
  if (message) showSaveStatus('save-preset-status', message, true);
  const found = findInYaml(getYamlTextareaValue(), search, fallback);
  // Read after the wait, in which the user may have gone on to the next field.
  const focused = document.activeElement;
  // Whoever is typing in the text would replace the marked place with the next key, and whoever is about to click there
  // would hit another line.
  if (!found || place.contains(focused) || place.matches(':hover')) return;
  yamlEditor().reveal(...found);
  place.classList.add('glowing');
  setTimeout(() => place.classList.remove('glowing'), GLOW_TIME);
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
}
