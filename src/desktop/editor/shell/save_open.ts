import { showMessage } from '../../../shared/dom/dialogs';
import { byId, maybeById } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { errorText } from '../../../shared/text';
import { nextFrame } from '../../../shared/time';
import { type FileType, filePickers, isCancel } from './file_pickers';
import { showNotification } from './notifications';
import { applyDetectedSteamId, steamIdFromSavePath } from './platform_id';
import { rememberSteamId } from './prefs';
import { yamlEditor } from './save_buffer';
import { decryptSave } from './save_crypt';
import { type ChosenFile, saveEditorState } from './save_state';
import { showSaveStatus } from './status_line';

const STATUS = 'save-decrypt-status';
const TOAST = { replaceId: 'save-load-indicator' };
const SLOW =
  '⚠ Save files with many items may take a long time to parse and the page may display as unresponsive. ' +
  'Please wait and be patient.';
const WRONG_ID = 'Please Check Steam or Epic ID and verify that this .sav or .yaml is valid.';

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
}

/** Text exports are read as they are; everything else counts as an encrypted save. */
export function isTextExport(name: string): boolean {
  return /(^|\.)(yaml|yml|txt)$/i.test(name);
}

/** Takes a file for the next opening, and shows its name. */
export function chooseFile(file: File, place: Partial<Pick<ChosenFile, 'path' | 'handle'>> = {}): ChosenFile {
  const chosen = { file, name: file.name, path: '', handle: null, ...place };
  saveEditorState.chosen = chosen;
  setText(maybeById('save-file-name-text'), chosen.name);
  byId('save-file-selected-name').hidden = false;
  return chosen;
}

/** Opens the chosen file, or asks for one. Every failure ends in the status line and leaves the open save alone. */
export async function decryptSaveFile(): Promise<void> {
  const chosen = saveEditorState.chosen ?? (await pickFile());
  if (!chosen) return;
  const encrypted = !isTextExport(chosen.name);
  const id = encrypted ? accountIdFor(chosen) : '';
  if (encrypted && !id) {
    showSaveStatus(STATUS, '❌ Please enter your Steam ID or Epic ID to decrypt .sav files.', false);
    return;
  }
  const opening = ++newest;
  showNotification('Loading save…', 'info', { ...TOAST, durationMs: 0 });
  showSaveStatus(STATUS, encrypted ? '⏳ Decrypting save file...' : '⏳ Loading file...', true, SLOW);
  // Shows both before the heavy work begins.
  await nextFrame();
  await nextFrame();
  const text = encrypted ? await decryptedText(chosen.file, id) : await exportedText(chosen.file);
  if (opening !== newest) return;
  if (text.ok) openText(text.text, chosen, encrypted);
  else reportFailure(text.message);
}

/** Lets the file input open what is chosen with it. */
export function setupSaveFileInput(): void {
  const input = byId<HTMLInputElement>('save-file-input');
  input.addEventListener('change', () => {
    const file = input.files?.[0];
    // The same file can be chosen again after a change on the disk.
    input.value = '';
    if (!file) return;
    chooseFile(file);
    void decryptSaveFile();
  });
  byId('decrypt-save-btn').addEventListener('click', () => void decryptSaveFile());
}

async function pickFile(): Promise<ChosenFile | null> {
  const dialogs = filePickers();
  if (!dialogs.showOpenFilePicker) {
    showSaveStatus(STATUS, '❌ Please select a .sav, .yaml, or .txt file first.', false);
    return null;
  }
  try {
    const [handle] = await dialogs.showOpenFilePicker({ types: [SAVE_FILES] });
    return handle ? chooseFile(await handle.getFile(), { handle }) : null;
  } catch (error) {
    if (!isCancel(error)) console.warn('[QELT] no file opened:', error);
    return null;
  }
}

/** The id in the field, else the one in the file's folders, which the field then shows. */
function accountIdFor({ path }: ChosenFile): string {
  const typed = byId<HTMLInputElement>('save-steamid').value.trim();
  const id = typed || applyDetectedSteamId(steamIdFromSavePath(path));
  rememberSteamId(id);
  return id;
}

type Read = { ok: true; text: string } | { ok: false; message: string };

async function decryptedText(file: File, id: string): Promise<Read> {
  try {
    return await decryptSave(new Uint8Array(await file.arrayBuffer()), id);
  } catch (error) {
    return { ok: false, message: errorText(error) };
  }
}

async function exportedText(file: File): Promise<Read> {
  try {
    return { ok: true, text: await file.text() };
  } catch (error) {
    return { ok: false, message: errorText(error) };
  }
}

/** Text, name and place of the file become the open save together. */
function openText(text: string, { name, path, handle }: ChosenFile, encrypted: boolean): void {
  if (!text.trim()) {
    reportFailure('Decrypt succeeded, but no YAML content was returned.');
    return;
  }
  saveEditorState.opened = { name, path, handle, encrypted };
  byId('save-yaml-content').hidden = false;
  yamlEditor().open(text);
  for (const id of ['overwrite-save-btn', 'overwrite-save-note']) byId(id).hidden = false;
  showSaveStatus('save-encrypt-status', '', true);
  const done = encrypted ? '✅ Save file decrypted successfully!' : '✅ File loaded successfully!';
  showSaveStatus(STATUS, done, true);
  showNotification(`Save loaded · ${shorten(name.replace(/[\\/]/g, ''), 44)}`, 'success', {
    ...TOAST,
    durationMs: 5000,
  });
}

function reportFailure(message: string): void {
  console.warn('[QELT] save not opened:', message);
  showNotification(`Save failed: ${shorten(message, 120)}`, 'error', { ...TOAST, durationMs: 8000 });
  const wrongId = message.includes('Zlib decompression failed');
  showSaveStatus(STATUS, `❌ Error: ${wrongId ? WRONG_ID : message}`, false);
  if (wrongId) void showMessage(`⚠️ Steam/Epic ID Error\n\n${WRONG_ID}`);
}

function shorten(text: string, length: number): string {
  return text.length > length ? `${text.slice(0, length - 3)}…` : text;
}
