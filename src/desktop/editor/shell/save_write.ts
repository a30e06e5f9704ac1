/*
 * Encrypts the editor's text into a .sav, stored as a new file or over the opened one, and hands
 * the plain YAML to the clipboard or a download. Both encrypting paths refuse while another
 * operation runs, then take text, account id and opened save together before the work starts. The
 * work runs inside `process`, which blocks the two buttons, shows the outcome or the error, and
 * frees them again. Overwriting walks through `WRITERS` until one returns an outcome. Writers that
 * learn where the file went pass it to `belongsTo`, which updates the shared `saveEditorState`.
 */
import { copyToClipboard } from '../../../shared/dom/clipboard';
import { confirmAction } from '../../../shared/dom/dialogs';
import { download } from '../../../shared/dom/download';
import { all, byId } from '../../../shared/dom/elements';
import { errorText } from '../../../shared/text';
import { filePickers, isCancel } from './file_pickers';
import { inQeltFrame } from './host_bridge';
import { writeSavBlob } from './host_files';
import { getYamlTextareaValue } from './save_buffer';
import { encryptSave } from './save_crypt';
import { type OpenedSave, saveEditorState } from './save_state';
import { showSaveStatus } from './status_line';

const STATUS = 'save-encrypt-status';
const BACKUP_ADVICE =
  '⚠ IMPORTANT: We recommend backing up your save file before making any edits.\n\n' +
  'This will overwrite your existing save file. Are you sure you want to continue?';

const SAVE_FILTERS = [
  { name: 'Bl4 Save Files', extensions: ['sav'] },
  { name: 'All Files', extensions: ['*'] },
];

/** File access that the app around the page may offer. */
interface HostFileObject {
  /**
   * Optional because `hostFileObject` tests for it; a host without this dialog counts as no host
   * at all.
   */
  showSaveDialog?(options: object): Promise<{ canceled?: boolean; filePath?: string }>;
  writeFile(path: string, bytes: number[]): Promise<{ success?: boolean; error?: string }>;
}

/** What the user reads when a writer has finished the work; without it the next one tries. */
type Outcome = { message: string; ok: boolean } | undefined;

/** One encrypted file on its way to the disk. */
interface Writing {
  bytes: Uint8Array<ArrayBuffer>;
  /** The save whose text was encrypted; another one may be open by now. */
  save: OpenedSave;
  /**
   * A .sav name from `suggestedSaveName` when a new file may be made; `writeThroughHandle` passes
   * the save's own name instead, since that file keeps it.
   */
  name: string;
}

/** The name under which the encrypted form of a file is stored. */
export function suggestedSaveName(opened: string | undefined): string {
  const name = opened || 'save_encrypted.sav';
  // Swaps the last extension: "a.b.yaml" becomes "a.b.sav", "notes" becomes "notes.sav", and
  // "X.SAV" stays as it is.
  return /\.sav$/i.test(name) ? name : `${name.replace(/\.[^.]*$/, '')}.sav`;
}

/** Marks the save as busy with a long operation, or as free again. */
export function setSaveProcessingState(isProcessing: boolean, processName = 'Please wait...'): void {
  saveEditorState.isProcessing = isProcessing;
  // Disabling stops clicks on these two buttons; `isBusy` checks the flag for calls that come
  // another way.
  for (const button of all<HTMLButtonElement>('#encrypt-save-btn, #overwrite-save-btn')) {
    button.disabled = isProcessing;
    button.title = isProcessing ? `⏳ Processing: ${processName}` : '';
  }
}

/** Encrypts the text into a new file. */
export async function encryptSaveFile(): Promise<void> {
  if (isBusy('encrypt')) return;
  const order = readOrder();
  // Taken before the first wait, so a save opened during the encryption is not mistaken for the
  // one this text came from.
  const save = saveEditorState.opened;
  if (!order) return;
  const name = suggestedSaveName(save?.name);
  await process('Encrypting save file', '⏳ Encrypting save file...', async () => {
    const bytes = await encrypted(order);
    // A download does not tell where the file lands, so the opened save keeps its name and place
    // here.
    if (!inQeltFrame()) {
      download(name, bytes);
      return { message: `✅ Save file encrypted and downloaded as "${name}"!`, ok: true };
    }
    const written = await writeSavBlob(bytes, name);
    // Cancelling is tested before failure, so that a closed dialog reads as a message and not as
    // an error.
    if (written.canceled) return { message: 'Save cancelled.', ok: false };
    if (!written.ok || !written.path) throw new Error(written.message || 'Failed to write encrypted save.');
    // Text can be encrypted with no save open; then there is nothing to bind to the new place.
    if (save) belongsTo({ bytes, save, name }, { path: written.path, name: written.name || name });
    return { message: `✅ Save file encrypted to "${written.path}"`, ok: true };
  });
}

/** Encrypts the text and writes it over the file it came from. */
export async function overwriteExistingSave(): Promise<void> {
  if (isBusy('overwrite')) return;
  const question = { message: BACKUP_ADVICE, action: 'Overwrite', danger: true };
  // The question can stay open for a long time, so the busy flag is read again once it is
  // answered.
  if (!(await confirmAction(question)) || isBusy('overwrite')) return;
  // Text, account and target belong together, whatever is opened while the service works.
  const order = readOrder();
  const save = saveEditorState.opened;
  if (!order) return;
  if (!save) {
    refuse('❌ No original file selected. Please decrypt a save file first.');
    return;
  }
  await process('Overwriting save file', '⏳ Encrypting and overwriting save file...', async () => {
    const bytes = await encrypted(order);
    // Checked before the first writer runs, because writing zero bytes would leave the user's file
    // empty.
    if (!bytes.length) throw new Error('Encrypted data is empty. Please try again.');
    const writing = { bytes, save, name: suggestedSaveName(save.name) };
    for (const write of WRITERS) {
      // One after the other, never side by side: a later writer may run just when the earlier one
      // has returned undefined.
      const outcome = await write(writing);
      if (outcome) return outcome;
    }
    return undefined;
  });
}

/** From the one that overwrites without asking to the plain download; the first that finishes ends the row. */
const WRITERS: readonly ((writing: Writing) => Promise<Outcome>)[] = [
  writeThroughHost,
  writeThroughHostObject,
  writeThroughHandle,
  writeThroughDialog,
  writeDownload,
];

async function writeThroughHost({ bytes, save, name }: Writing): Promise<Outcome> {
  if (!inQeltFrame()) return undefined;
  // The known path is handed over for an encrypted save alone, so that encrypted bytes are not
  // aimed at an opened text export.
  const written = await writeSavBlob(bytes, name, save.encrypted ? save.path : '');
  if (written.canceled) return { message: '❌ Save cancelled.', ok: false };
  // A failure here is not reported but left to the next writer, unlike in `encryptSaveFile`, which
  // has no second way and throws.
  if (!written.ok || !written.path) return undefined;
  belongsTo({ bytes, save, name }, { path: written.path, name: written.name || name });
  return { message: `✅ Overwrote ${written.path}`, ok: true };
}

async function writeThroughHostObject({ bytes, name }: Writing): Promise<Outcome> {
  const host = hostFileObject();
  if (!host) return undefined;
  try {
    const options = { title: 'Save Bl4 Save File', defaultPath: name, filters: SAVE_FILTERS };
    const { canceled, filePath } = await host.showSaveDialog!(options);
    // Cancelling must return an outcome; undefined would let the row go on and download a file the
    // user has just declined.
    if (canceled || !filePath) return { message: '❌ Save cancelled.', ok: false };
    const { success, error } = await host.writeFile(filePath, [...bytes]);
    // Caught just below, so a failed write moves on. The two browser writers step aside when this
    // host exists, which leaves the download.
    if (!success) throw new Error(error || 'Failed to write file');
    return { message: '✅ Save file encrypted and saved successfully!', ok: true };
  } catch (error) {
    console.warn('[QELT] the app around the page did not write the save:', error);
    return undefined;
  }
}

async function writeThroughHandle({ bytes, save }: Writing): Promise<Outcome> {
  // The handle of a text export points at readable text, so it is passed over and the dialog asks
  // for a new file.
  if (hostFileObject() || !save.handle || !save.encrypted) return undefined;
  try {
    await writeTo(save.handle, bytes);
    // Place and name stay the same; the call is needed to renew the bytes that "Decrypt" would
    // open next.
    belongsTo({ bytes, save, name: save.name }, {});
    return { message: '✅ Save file encrypted and overwritten successfully!', ok: true };
  } catch (error) {
    console.warn('[QELT] the opened file was not overwritten:', error);
    // A handle whose file is gone or has changed state is dropped, so the next overwrite skips
    // this writer. After other errors, such as a refused permission, it is kept for another try.
    if (['NotFoundError', 'InvalidStateError'].includes((error as Error).name)) save.handle = null;
    return undefined;
  }
}

async function writeThroughDialog({ bytes, save, name }: Writing): Promise<Outcome> {
  const dialogs = filePickers();
  if (hostFileObject() || !dialogs.showSaveFilePicker) return undefined;
  try {
    const handle = await dialogs.showSaveFilePicker({
      suggestedName: name,
      types: [{ description: 'Bl4 Save File', accept: { 'application/octet-stream': ['.sav'] } }],
    });
    await writeTo(handle, bytes);
    // Runs after the write has finished, so a failed one leaves the save bound to its old file.
    // The handle's name counts, as the user may have changed the suggestion.
    belongsTo({ bytes, save, name }, { handle, name: handle.name });
    return { message: '✅ Save file encrypted and saved successfully!', ok: true };
  } catch (error) {
    if (isCancel(error)) return { message: '❌ Save cancelled.', ok: false };
    console.warn('[QELT] the save was not stored:', error);
    return undefined;
  }
}

async function writeDownload({ bytes, name }: Writing): Promise<Outcome> {
  download(name, bytes);
  return {
    message: `✅ Save file encrypted and downloaded as "${name}"! Replace your original file with this one.`,
    ok: true,
  };
}

/** From now on the save belongs to where it was stored: it is written to there, and opened again from there. */
function belongsTo({ bytes, save, name }: Writing, place: Partial<OpenedSave>): void {
  // `place` comes last and wins: "a.yaml" stored through the dialog as "b.sav" first gets the name
  // "a.sav", then "b.sav". The object is changed in place, so `saveEditorState.opened` sees it
  // too.
  Object.assign(save, { encrypted: true, name }, place);
  // Another save may have been opened during the write; its chosen file must not be replaced by
  // this one.
  if (saveEditorState.opened !== save) return;
  const { path, handle } = save;
  // Built from the bytes just written, because the file picked earlier still stands for the
  // content before the overwrite.
  saveEditorState.chosen = { file: new File([bytes], save.name), name: save.name, path, handle };
}

function hostFileObject(): HostFileObject | undefined {
  const host = (window as { electronAPI?: HostFileObject }).electronAPI;
  return host?.showSaveDialog ? host : undefined;
}

/** The browser writes into a file beside the old one and swaps them at the end. */
async function writeTo(handle: FileSystemFileHandle, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  const stream = await handle.createWritable();
  try {
    await stream.write(bytes);
  } catch (error) {
    // Drops the unfinished copy, so the old file keeps its content; the first error is then passed
    // on to the writer.
    await stream.abort();
    throw error;
  }
  // The swap happens here, so success may be reported only after this has resolved.
  await stream.close();
}

/** The text and the account it is encrypted for, or nothing after telling the user what is missing. */
function readOrder(): { text: string; id: string } | undefined {
  const id = byId<HTMLInputElement>('save-steamid').value.trim();
  const text = getYamlTextareaValue().trim();
  if (!id) refuse('❌ Please enter your Steam ID or Epic ID first.');
  else if (!text) refuse('❌ No YAML content to encrypt.');
  else return { text, id };
  return undefined;
}

async function encrypted({ text, id }: { text: string; id: string }): Promise<Uint8Array<ArrayBuffer>> {
  const reply = await encryptSave(text, id);
  // Turns a refused encryption into an exception, which passes the writers by and ends in the
  // catch of `process`.
  if (!reply.ok) throw new Error(reply.message);
  return reply.bytes;
}

async function process(name: string, status: string, work: () => Promise<Outcome>): Promise<void> {
  setSaveProcessingState(true, name);
  showSaveStatus(STATUS, status, true);
  try {
    const outcome = await work();
    // Without an outcome the progress text stays in the line.
    if (outcome) showSaveStatus(STATUS, outcome.message, outcome.ok);
  } catch (error) {
    console.warn('[QELT] save not written:', error);
    refuse(`❌ Error: ${errorText(error)}`);
  } finally {
    // Runs after success, cancelling and errors alike; otherwise both buttons would stay disabled
    // and later calls be refused.
    setSaveProcessingState(false);
  }
}

function isBusy(action: 'encrypt' | 'overwrite'): boolean {
  if (saveEditorState.isProcessing) {
    refuse(
      `❌ Cannot ${action} while a process is running. Please wait for the current operation to complete.`,
    );
  }
  return saveEditorState.isProcessing;
}

function refuse(message: string): void {
  showSaveStatus(STATUS, message, false);
}

async function copySaveYamlToClipboard(): Promise<void> {
  const text = getYamlTextareaValue();
  // Trimming serves the test alone; the text is copied with its outer blank lines.
  if (!text.trim()) refuse('No YAML content to copy.');
  else if (await copyToClipboard(text)) showSaveStatus(STATUS, 'YAML copied to clipboard!', true);
  else refuse('The browser did not allow copying. Use "Download as YAML" instead.');
}

function downloadYamlFile(): void {
  const text = getYamlTextareaValue();
  if (!text.trim()) {
    refuse('❌ No YAML content to download.');
    return;
  }
  // "a.sav" and "a.yml" both become "a.yaml", while "a.txt" becomes "a.txt.yaml". With no save
  // open the name is "save.yaml".
  const name = `${(saveEditorState.opened?.name ?? 'save').replace(/\.(sav|ya?ml)$/i, '')}.yaml`;
  download(name, text, 'text/yaml');
  showSaveStatus(STATUS, `✅ YAML file downloaded as "${name}"!`, true);
}

/** Binds the buttons below the text. */
export function wireSaveWriting(): void {
  byId('encrypt-save-btn').addEventListener('click', () => void encryptSaveFile());
  byId('overwrite-save-btn').addEventListener('click', () => void overwriteExistingSave());
  byId('copy-yaml-btn').addEventListener('click', () => void copySaveYamlToClipboard());
  byId('download-yaml-btn').addEventListener('click', downloadYamlFile);
}
