import { errorText } from '../../../../shared/text';
import { removeNotification, showNotification } from '../../shell/notifications';
import { showSaveStatus } from '../../shell/status_line';
import { KeptParse, refusalOf, usesAliases } from '../../yaml/kept_parse';
import { copyYaml, isRecord, type YamlRecord } from '../../yaml/yaml_document';
import { highlightYamlSection } from '../../yaml/yaml_highlight';
import { recordAt } from '../../yaml/yaml_paths';
import { completePendingWrites, getYamlTextareaValue, setYamlTextareaValue } from '../file/save_buffer';
import type { SaveFollower } from '../file/save_events';
import { saveEditorState } from '../file/save_state';

// How presets change the open save: parse once, change, write once. The new text stands in the buffer before
// the call returns, so no later change, key press or "Overwrite" can miss it. Only its showing takes time.

const STATUS = 'save-preset-status';
/** How long (ms) the working message stands before the changed place is shown. */
const SHOWN_AFTER = 500;

/** What presets say when no save is open, or its text cannot be read. */
const PARSE_WARNING =
  '⚠️ This preset requires YAML parsing. Make sure that a save is loaded and that its YAML has no errors.';

/** What they say to a profile, which lies in the same folder as the saves. */
export const NO_CHARACTER_SAVE = '⚠️ This action only applies to character saves.';

/** A parsed character save. */
export type CharacterSaveData = YamlRecord;

/** How a change is shown. Without `searchText` it lands silently. */
interface WriteOptions {
  /** What to find and mark in the new text. */
  searchText?: string;
  fallbackSearchText?: string;
  /** The working message. */
  message?: string;
  successMessage?: string;
  /** What could not be done, although the rest is written. It is shown instead of both messages. */
  warning?: string | undefined;
}

/** What came of an edit. A refusal is shown in its own words, and without a message it is silent. */
export type EditOutcome = ({ ok: true } & WriteOptions) | { ok: false; message: string };

/** Changes a save in place. Knows nothing of the page, so several can run in a row on one document. */
export type SaveEdit = (save: CharacterSaveData) => EditOutcome;

const kept = new KeptParse();
let showing: ReturnType<typeof setTimeout> | undefined;

/** The open save, to be read only; null without one, or while its text is no YAML record. */
export function getYamlDataFromTextarea(): Readonly<CharacterSaveData> | null {
  const parsed = parsedSave();
  return parsed.ok && isRecord(parsed.document) ? parsed.document : null;
}

const parsedSave = () => kept.read(getYamlTextareaValue());

/** Whether single lines of the open save can be changed: what uses aliases is no less valid. */
export const isSaveValid = () => getYamlDataFromTextarea() !== null || usesAliases(parsedSave());

/** Says why the open save is none that presets can change. */
export const refusalOfSave = (otherwise = PARSE_WARNING) => refusalOf(parsedSave(), otherwise);

/**
 * Runs an edit on the save as it stands now, and answers whether all of it was done. An edit that refuses or
 * throws leaves no trace in the text. Whatever has to be waited for is fetched before, never inside the edit.
 */
export function changeSave(edit: SaveEdit, whenUnreadable = PARSE_WARNING): boolean {
  completePendingWrites();
  const current = getYamlDataFromTextarea();
  if (!current) return refuseChange(refusalOfSave(whenUnreadable));
  if (!current.state && recordAt(current, ['domains', 'local', 'shared']))
    return refuseChange(NO_CHARACTER_SAVE);
  try {
    const save = copyYaml(current);
    const outcome = edit(save);
    if (!outcome.ok) return refuseChange(outcome.message);
    setYamlTextareaValue(kept.write(save));
    showChange(outcome);
    return !outcome.warning;
  } catch (error) {
    console.error('[Preset] Failed to update YAML:', error);
    return refuseChange(`❌ Error applying preset: ${errorText(error)}`);
  }
}

/**
 * Runs an edit that needs something which takes time, such as an answer of the user. What is typed meanwhile is
 * kept, and a save that was opened meanwhile is left alone. Null stands for a cancel, and nothing is answered.
 */
export async function changeSaveWith<T>(
  getNeeded: () => Promise<T | null>,
  editWith: (value: T) => SaveEdit,
): Promise<boolean | undefined> {
  if (!getYamlDataFromTextarea()) return refuseChange(refusalOfSave());
  const { opened } = saveEditorState;
  const value = await getNeeded();
  if (value === null) return undefined;
  if (saveEditorState.opened !== opened)
    return refuseChange('⚠️ The save was closed meanwhile. Nothing was changed.');
  return changeSave(editWith(value));
}

/** Says what is under way, or with the empty text that nothing is. */
export function showPresetStatus(message: string): void {
  endShowing();
  removeNotification(STATUS);
  showSaveStatus(STATUS, message, true);
}

/** Says why nothing was changed; also as a notification, since the presets' panel may be closed. */
export function refuseChange(message: string): false {
  if (!message) return false;
  endShowing();
  showSaveStatus(STATUS, message, false);
  showNotification(message, 'error', { replaceId: STATUS, durationMs: 6000 });
  return false;
}

/** Shows a change that has landed in the text: its working message, then its place and its success. */
export function showChange(options: WriteOptions): void {
  const {
    searchText,
    fallbackSearchText,
    message = 'Applying changes...',
    successMessage = '',
    warning,
  } = options;
  // A refusal that still stands over the page would seem to be about this change.
  removeNotification(STATUS);
  if (!searchText) return;
  if (warning) refuseChange(warning);
  else showPresetStatus(`⏳ ${message}`);
  showing = setTimeout(
    () => highlightYamlSection(searchText, warning ? '' : successMessage, fallbackSearchText),
    SHOWN_AFTER,
  );
}

/** The success of an earlier change must not cover what is said about a later one. */
function endShowing(): void {
  clearTimeout(showing);
}

function forgetChanges(): void {
  showPresetStatus('');
  showSaveStatus('quick-remove-status', '', true);
}

/** What was said about one save is not said about the next. */
export const shownChanges: SaveFollower = { opened: forgetChanges, cleared: forgetChanges };
