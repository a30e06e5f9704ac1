import { isPcPath } from '../../../../bridges/phone_bridge';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { equalBytes } from '../../../../shared/platform/bytes';
import { inQeltFrame, type WrittenFile } from '../../shell/host_bridge';
import { filePickers, isCancel } from './file_pickers';
import { handOut } from './hand_out';
import { lookAtFile, rememberChosen, writeSavBlob } from './host_files';
import { folderDoubts, steamIdFromSavePath } from './platform_id';
import { type OpenedSave, type SaveFile, saveEditorState, type Writing } from './save_state';

/** What the user reads once a save is written or given up. */
export interface Outcome {
  message: string;
  ok: boolean;
  /** What is to be done now, below it in small type. */
  hint?: string;
}

/** File access that the app around the page may offer. */
interface HostFileObject {
  showSaveDialog?(options: object): Promise<{ canceled?: boolean; filePath?: string }>;
  writeFile(path: string, bytes: number[]): Promise<{ success?: boolean; error?: string }>;
}

export const CANCELLED: Outcome = { message: '❌ Save cancelled.', ok: false };

/** Browsers never replace an earlier download. */
const NEWEST_COUNTS =
  'Close the game before you put the file in its place. The newest download counts. Your browser may have put a ' +
  'number behind its name, as in "1(1).sav", which has to go before the game finds the file. Once you have played, ' +
  'open the file here again before you change more.';

/** A download leaves something to do. */
export const downloaded = (message: string): Outcome => ({ message, ok: true, hint: NEWEST_COUNTS });

const SAVE_FILTERS = [
  { name: 'Bl4 Save Files', extensions: ['sav'] },
  { name: 'All Files', extensions: ['*'] },
];

/** From the one that overwrites without asking to the one that always works. Without an outcome the next one tries. */
const WRITERS: readonly ((writing: Writing) => Promise<Outcome | undefined>)[] = [
  writeThroughHost,
  writeThroughHostObject,
  writeThroughHandle,
  writeThroughDialog,
];

/** Writes an encrypted save over the file it came from, or where the user wants it. */
export async function writeOver(writing: Writing): Promise<Outcome> {
  for (const write of WRITERS) {
    const outcome = await write(writing);
    if (outcome) return outcome;
  }
  return (await handOutEncrypted(writing)) ? toBePutInPlace(writing.name) : CANCELLED;
}

const toBePutInPlace = (name: string) =>
  downloaded(`✅ Save file encrypted and downloaded as "${name}"! Replace your original file with this one.`);

/** Gives the user an encrypted file as a download. Answers whether he took it. */
export async function handOutEncrypted({ name, bytes, save }: Writing): Promise<boolean> {
  const isTaken = await handOut(name, bytes);
  if (isTaken) noteDownload(save, bytes);
  return isTaken;
}

function noteDownload(save: OpenedSave, bytes: Uint8Array): void {
  save.known.push(bytes);
  save.downloadedAt = Date.now();
}

/**
 * From now on the save is the file just written, and is written to there. Kept `apart`, the file that the user chose is
 * still what "Decrypt" opens, as the game goes on writing it.
 */
function settle({ bytes, id, save }: Writing, name: string, place: Partial<SaveFile>, apart = false): void {
  if (apart && save.id) save.source = { ...save.source };
  // What was opened can't be read with another account's id. But what leaves the game's folders is a friend's copy.
  const leavesGame = steamIdFromSavePath(save.origin.path) && !steamIdFromSavePath(place.path ?? '');
  if (id !== save.id && !leavesGame && saveEditorState.opened === save) saveEditorState.chosen = save.source;
  save.id = id;
  save.known.push(bytes);
  Object.assign(save.source, { path: '', handle: null, ...place, file: new File([bytes], name) });
}

/** Has the host write an encrypted save over a path, or where the user wants it. */
export async function storeThroughHost(writing: Writing, overwritePath = ''): Promise<WrittenFile> {
  const written = await writeSavBlob(writing, overwritePath);
  const { ok, name, path } = written;
  if (!ok || !path) return written;
  const { bytes, save } = writing;
  const isOfPc = isPcPath(save.source.path);
  // A phone's copy of a PC's file moves nothing: else there would be no way back to the PC.
  if (isOfPc && !isPcPath(path)) noteDownload(save, bytes);
  else settle(writing, name || writing.name, { path }, isOfPc);
  // What was chosen since may not open: a friend's save, or one that waits for its account id.
  const { chosen, opened } = saveEditorState;
  const remembered = opened === save && path === save.origin.path ? save.origin : chosen;
  if (remembered) rememberChosen(remembered);
  return written;
}

/** Browsers do not tell where a dialog has led. The opened file does: it is as it was when the new one lies elsewhere. */
async function liesElsewhere({ bytes, save }: Writing): Promise<boolean> {
  const found = await lookAtFile(save.source);
  return found.state === 'read' && !equalBytes(found.bytes, bytes);
}

async function writeThroughHost(writing: Writing): Promise<Outcome | undefined> {
  if (!inQeltFrame()) return undefined;
  const { save, name } = writing;
  const written = await storeThroughHost(writing, save.id && save.source.path);
  if (written.canceled) return CANCELLED;
  if (!written.ok || !written.path) return undefined;
  return written.downloaded ? toBePutInPlace(name) : { message: `✅ Overwrote ${written.path}`, ok: true };
}

async function writeThroughHostObject({ bytes, id, name, save }: Writing): Promise<Outcome | undefined> {
  const host = hostFileObject();
  if (!host) return undefined;
  try {
    const options = { title: 'Save Bl4 Save File', defaultPath: name, filters: SAVE_FILTERS };
    const { canceled, filePath } = await host.showSaveDialog!(options);
    if (canceled || !filePath) return CANCELLED;
    const message = folderDoubts(filePath, id).join('');
    if (message && !(await confirmAction({ message, action: 'Overwrite', danger: true, careful: true })))
      return CANCELLED;
    const { success, error } = await host.writeFile(filePath, [...bytes]);
    if (!success) throw new Error(error || 'Failed to write file');
    noteDownload(save, bytes);
    return { message: '✅ Save file encrypted and saved successfully!', ok: true };
  } catch (error) {
    console.warn('[QELT] the app around the page did not write the save:', error);
    return undefined;
  }
}

async function writeThroughHandle(writing: Writing): Promise<Outcome | undefined> {
  const { id, source } = writing.save;
  const { handle } = source;
  if (hostFileObject() || !handle || !id) return undefined;
  try {
    await writeTo(handle, writing.bytes);
    settle(writing, handle.name, { handle });
    return { message: '✅ Save file encrypted and overwritten successfully!', ok: true };
  } catch (error) {
    console.warn('[QELT] the opened file was not overwritten:', error);
    if (['NotFoundError', 'InvalidStateError'].includes((error as Error).name)) source.handle = null;
    return undefined;
  }
}

async function writeThroughDialog(writing: Writing): Promise<Outcome | undefined> {
  const dialogs = filePickers();
  if (hostFileObject() || !dialogs.showSaveFilePicker) return undefined;
  try {
    const handle = await dialogs.showSaveFilePicker({
      suggestedName: writing.name,
      types: [{ description: 'Bl4 Save File', accept: { 'application/octet-stream': ['.sav'] } }],
    });
    await writeTo(handle, writing.bytes);
    const isCopy = await liesElsewhere(writing);
    // The user may put the copy in the opened file's place, as he does with a download.
    if (isCopy) writing.save.downloadedAt = Date.now();
    settle(writing, handle.name, { handle }, isCopy);
    return { message: '✅ Save file encrypted and saved successfully!', ok: true };
  } catch (error) {
    if (isCancel(error)) return CANCELLED;
    console.warn('[QELT] the save was not stored:', error);
    return undefined;
  }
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
    await stream.abort();
    throw error;
  }
  await stream.close();
}
