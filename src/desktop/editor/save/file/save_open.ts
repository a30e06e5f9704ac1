import { confirmAction, showMessage } from '../../../../shared/dom/dialogs';
import { byId, fieldText, maybeById } from '../../../../shared/dom/elements';
import { leadTo } from '../../../../shared/dom/focus';
import { onPress } from '../../../../shared/dom/press';
import { setText } from '../../../../shared/dom/status_text';
import { errorText } from '../../../../shared/text';
import { delay, nextFrame } from '../../../../shared/time';
import { removeNotification, shorten, showNotification } from '../../shell/notifications';
import { rememberSteamId } from '../../shell/prefs';
import { showSaveStatus } from '../../shell/status_line';
import { switchTab } from '../../shell/tabs';
import { reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { lineEndOf, withLineEnd } from '../../yaml/line_ends';
import { documentOf } from '../../yaml/yaml_editor';
import { type FileType, isCancel } from './file_pickers';
import { askHostForFile, fileOnDisk } from './host_files';
import { applyDetectedSteamId, steamIdFromSavePath } from './platform_id';
import {
  failedOpening,
  isWrongId,
  pickFile,
  readSave,
  reasonNotOpened,
  WAITING,
  wireFileChoice,
} from './read_file';
import { completePendingWrites, getYamlTextareaValue, hasUnwrittenEdits, yamlEditor } from './save_buffer';
import { saveChanges } from './save_busy';
import { tellSaveFollowers } from './save_events';
import { type OpenedSave, type SaveFile, saveEditorState } from './save_state';

const STATUS = 'save-decrypt-status';
const TOAST = 'save-load-indicator';
const SAVE_TAB = 'save-editor-tab';
const NO_ID = 'Please enter your Steam ID or Epic ID to decrypt .sav files.';
const SLOW =
  '⚠ Save files with many items may take a long time to parse and the page may display as unresponsive. ' +
  'Please wait and be patient.';

const SAVE_FILES: FileType = {
  description: 'Bl4 Save / YAML / Text',
  accept: {
    'application/octet-stream': ['.sav'],
    'text/yaml': ['.yaml', '.yml'],
    'application/x-yaml': ['.yaml', '.yml'],
    'text/plain': ['.txt'],
  },
};

/** Counts openings: only the newest one may still change the page. */
let newest = 0;

/** Drops an opening that is under way. */
export function dropOpening(): void {
  newest++;
  removeNotification(TOAST);
}

/** Text exports are read as they are; everything else counts as an encrypted save. */
function isTextExport(name: string): boolean {
  return /(^|\.)(yaml|yml|txt)$/i.test(name);
}

/** Shows which file "Decrypt" opens next, and whose text stands in the editor. */
export function showFileNames(): void {
  const { chosen, opened } = saveEditorState;
  setText(maybeById('save-file-name-text'), chosen?.file.name ?? '');
  byId('save-file-selected-name').hidden = !chosen;
  setText(maybeById('save-opened-name'), opened?.source.file.name ?? '');
}

/** Opens the chosen file as it is on the disk now, or asks for one. */
export function decryptSaveFile(): Promise<void> {
  return openFrom(async () => {
    const { chosen } = saveEditorState;
    if (!chosen) return pickFile('save', SAVE_FILES, 'Please select a .sav, .yaml, or .txt file first.');
    return { ...chosen, file: (await fileOnDisk(chosen)) ?? chosen.file };
  });
}

/** Binds everything that opens a save. */
export function wireSaveOpening(): void {
  wireFileChoice('save', openFrom);
  onPress(byId('decrypt-save-btn'), () => void decryptSaveFile());
  onPress(byId('save-reopen-last-btn'), () => void openFrom(() => askHostForFile('reopenFile', 'save')));
}

/** Opens what the user picks; a choice that is cancelled changes nothing. */
async function openFrom(choose: () => Promise<SaveFile | null>): Promise<void> {
  try {
    const source = await choose();
    if (source) await openSave(source);
  } catch (error) {
    if (!isCancel(error)) refuse(`❌ ${errorText(error)}`, errorText(error));
  }
}

/** Every failure ends in the status line and leaves the open save alone. */
async function openSave(source: SaveFile): Promise<void> {
  if (!(await mayReplaceText())) return showSaveStatus(STATUS, '', true);
  const givenUp = getYamlTextareaValue();
  saveEditorState.chosen = source;
  showFileNames();
  const encrypted = !isTextExport(source.file.name);
  const id = encrypted ? accountIdFor(source) : '';
  if (encrypted && !id) {
    refuse(`❌ ${NO_ID}`, NO_ID);
    return showIdField();
  }
  const opening = ++newest;
  showNotification('Loading save…', 'info', { replaceId: TOAST, durationMs: 0 });
  showSaveStatus(STATUS, encrypted ? '⏳ Decrypting save file...' : '⏳ Loading file...', true, SLOW);
  // Shows both before the heavy work begins.
  await nextFrame();
  await nextFrame();
  const read = await readSave(source, id);
  // Reading a large reply, splitting it into lines and showing them would be one long pause.
  await delay(0);
  const text = read.ok ? withLineEnd(read.text, '\n') : '';
  const doc = documentOf(text);
  await delay(0);
  if (opening !== newest) return;
  if (!read.ok) return reportFailure(read.message);
  if (!read.text.trim()) return reportFailure('Decrypt succeeded, but no YAML content was returned.');
  // The user may have gone on typing meanwhile.
  const mayReplace = await mayReplaceText(givenUp);
  if (opening !== newest) return;
  if (!mayReplace) return keepOpenSave();
  yamlEditor().open(text, doc);
  showSave({ source, id, bytes: read.bytes, lineEnd: lineEndOf(read.text), storedText: text.trim() });
  await tellSaveFollowers((follower) => follower.opened?.(text));
  if (opening === newest) reportSuccess(source, encrypted);
}

function keepOpenSave(): void {
  dropOpening();
  showSaveStatus(STATUS, '', true);
}

/**
 * Asks before changes get lost that were never written, unless the user has given up this very text. What still waits
 * for a service belongs to that text too.
 */
async function mayReplaceText(givenUp?: string): Promise<boolean> {
  if (saveChanges.any()) showSaveStatus(STATUS, WAITING, true);
  await saveChanges.landed();
  completePendingWrites();
  if (!hasUnwrittenEdits() || getYamlTextareaValue() === givenUp) return true;
  const message = '⚠ Your changes to the open save are not written yet. Opening a file discards them.';
  return confirmAction({ message, action: 'Discard changes', danger: true });
}

/** The id in the field, else the one in the file's folders, which the field then shows. */
function accountIdFor({ path }: SaveFile): string {
  const id = fieldText('save-steamid') || applyDetectedSteamId(steamIdFromSavePath(path));
  rememberSteamId(id);
  return id;
}

/** The file and account of the text in the editor become the open save. */
function showSave(save: OpenedSave): void {
  saveEditorState.opened = save;
  showFileNames();
  byId('save-yaml-content').hidden = false;
  for (const id of ['overwrite-save-btn', 'overwrite-save-note']) byId(id).hidden = false;
  showSaveStatus('save-encrypt-status', '', true);
  reportUnwrittenEdits();
}

function reportSuccess({ file }: SaveFile, encrypted: boolean): void {
  const done = encrypted ? '✅ Save file decrypted successfully!' : '✅ File loaded successfully!';
  showSaveStatus(STATUS, done, true);
  const name = file.name.replace(/[\\/]/g, '');
  showNotification(`Save loaded · ${shorten(name, 44)}`, 'success', { replaceId: TOAST, durationMs: 5000 });
}

async function reportFailure(message: string): Promise<void> {
  console.warn('[QELT] save not opened:', message);
  const reason = reasonNotOpened(message);
  refuse(failedOpening(message), reason);
  if (!isWrongId(message)) return;
  showMessage(reason, 'Steam/Epic ID Error');
  showIdField();
}

/** Says why no save was opened. A save can be asked for in a builder, where nobody sees the status line. */
function refuse(line: string, reason: string): void {
  showSaveStatus(STATUS, line, false);
  const options = { replaceId: TOAST, durationMs: 8000 };
  showNotification(`Save failed: ${shorten(reason, 120)}`, 'error', options);
}

/** Leads to the field that the next step needs. */
function showIdField(): void {
  if (!byId(SAVE_TAB).classList.contains('active')) switchTab(SAVE_TAB);
  leadTo(byId('save-steamid'));
}
