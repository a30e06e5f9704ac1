import { maybeById } from '../../../shared/dom/elements';
import { delay } from '../../../shared/time';
import { getYamlTextareaValue, yamlEditor } from '../save/file/save_buffer';
import { showSaveStatus } from '../shell/status_line';

const GLOW_TIME = 1500;

/** Where a text stands: exactly, or else in the first line that holds it in any letter case. */
function findInYaml(yaml: string, search: string, fallback?: string | null): [number, number] | null {
  const exact = yaml.indexOf(search);
  if (exact >= 0) return [exact, exact + search.length];
  if (fallback) return findInYaml(yaml, fallback);
  // Lower-casing a line can change its length, so the place is sought in the line itself.
  const words = new RegExp(search.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'), 'i').exec(yaml);
  return words && !search.includes('\n') ? [words.index, words.index + words[0].length] : null;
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
  // Whoever is typing in the text would replace the marked place with the next key.
  if (!found || place.contains(focused)) return;
  yamlEditor().reveal(...found);
  place.classList.add('glowing');
  setTimeout(() => place.classList.remove('glowing'), GLOW_TIME);
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
}
