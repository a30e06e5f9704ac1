import type { EditorFileKind } from '../../../../bridges/host_records';
import { callPc, isPcPath, type MobileDesktopBridge } from '../../../../bridges/phone_bridge';
import { byId, maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { MaybeDone } from '../../../../shared/outcome';
import { equalBytes, fromBase64, toBase64 } from '../../../../shared/platform/bytes';
import { readUntilThere } from '../../../../shared/read_until_there';
import { errorText } from '../../../../shared/text';
import {
  type HostFile,
  inQeltFrame,
  phoneAround,
  requestParent,
  type WrittenFile,
} from '../../shell/host_bridge';
import { loadPrefs, rememberSteamId } from '../../shell/prefs';
import { applyDetectedSteamId, fillSteamIdFields, steamIdFromSavePath } from './platform_id';
import type { SaveFile, Writing } from './save_state';

const LAST_FILE = { save: 'lastSaveFile', profile: 'lastProfileFile' } as const;
const MAYBE_WRITTEN = 'The file may have been written all the same. Open it again to see what it holds.';

/** The path of what "Reopen last" opens, as the page shows it. */
const remembered: Record<EditorFileKind, string> = { save: '', profile: '' };

/** The file that the host's user chooses, or the one opened last. Nothing when the user cancels. */
export async function askHostForFile(
  request: 'openFile' | 'reopenFile',
  kind: EditorFileKind,
): Promise<SaveFile | null> {
  const answer = await (request === 'reopenFile' ? reopenLast(kind) : requestParent(request, { kind }));
  if (!answer?.ok || answer.base64 === undefined) return null;
  const { path = '', steamId } = answer;
  rememberSteamId(applyDetectedSteamId(steamId || steamIdFromSavePath(path)));
  setPathLabel(kind, path);
  return { kind, file: fileOf(answer), path, handle: null };
}

/** The file that the page shows as the remembered one, whatever another window has opened since. */
async function reopenLast(kind: EditorFileKind): Promise<HostFile | null> {
  const path = remembered[kind];
  const phone = phoneAround();
  if (phone && isPcPath(path)) return readThroughPhone(phone, kind, path);
  await makeHostRemember(kind, path).catch(notRemembered);
  return requestParent('reopenFile', { kind });
}

/** How a file stands on the disk: what it holds now, gone, or nobody knows. */
type FileOnDisk =
  | { state: 'read'; file: File; bytes: Uint8Array }
  | { state: 'gone' }
  /** `hasChanged` when that much is known. */
  | { state: 'unreadable'; hasChanged: boolean; message: string };

/** Browsers hand out no file that has changed since it was chosen. */
const hasChanged = (error: unknown) => (error as Error).name === 'NotReadableError';

export const reasonUnread = (error: unknown) =>
  hasChanged(error) ? 'The file has changed since you chose it. Choose it again.' : errorText(error);

/** Looks at a file on the disk: the game may have written it since it was opened. */
export async function lookAtFile(source: SaveFile): Promise<FileOnDisk> {
  try {
    const file = await fileAsItIs(source);
    return { state: 'read', file, bytes: new Uint8Array(await file.arrayBuffer()) };
  } catch (error) {
    console.warn('[QELT] file not read again:', error);
    if ((error as Error).name === 'NotFoundError') return { state: 'gone' };
    return { state: 'unreadable', hasChanged: hasChanged(error), message: reasonUnread(error) };
  }
}

async function fileAsItIs({ kind, file, path, handle }: SaveFile): Promise<File> {
  if (handle) return handle.getFile();
  // What the page's file input gave is read from the disk each time. On a phone nobody but the user writes files.
  if (!isPcPath(path)) return file;
  const phone = phoneAround();
  const answer = await (phone ? readThroughPhone(phone, kind, path) : readThroughHost(kind, path));
  if (answer?.base64 === undefined || answer.path !== path)
    throw new Error('The file could not be read again.');
  return fileOf(answer);
}

/** For a phone, the PC reads any file of its save folders, and of others the one that it has opened last itself. */
async function readThroughPhone(
  phone: MobileDesktopBridge,
  kind: EditorFileKind,
  path: string,
): Promise<HostFile> {
  const answer = await callPc<HostFile>(phone, '$pcFiles', { operation: 'read', path });
  if (answer?.ok) return answer;
  const last = await callPc<HostFile>(phone, 'dorvEditorReopenFile', kind).catch(() => undefined);
  if (last?.ok && last.path === path) return last;
  throw new Error(errorText(answer?.message));
}

/** What the host remembers stays what it was. */
async function readThroughHost(kind: EditorFileKind, path: string): Promise<HostFile | null> {
  const before = await makeHostRemember(kind, path);
  try {
    return await requestParent('reopenFile', { kind });
  } finally {
    if (before !== path) await letHostRemember(kind, before);
  }
}

/**
 * A host opens only its remembered file without asking the user, and another window may have opened one since.
 * Answers what it remembered before.
 */
async function makeHostRemember(kind: EditorFileKind, path: string): Promise<string> {
  const prefs = await requestParent('loadPrefs', {});
  const before = prefs?.data?.[LAST_FILE[kind]] ?? '';
  if (before !== path) await letHostRemember(kind, path);
  return before;
}

async function letHostRemember(kind: EditorFileKind, path: string): Promise<void> {
  await requestParent('savePrefs', { [LAST_FILE[kind]]: path }).catch(notRemembered);
}

const notRemembered = (error: unknown) => console.warn('[QELT] file not remembered:', error);

const fileOf = ({ name, base64 = '' }: HostFile) => new File([fromBase64(base64)], name || 'save.sav');

/** Hands an encrypted file to the host, which writes it over a path or asks where to store it. */
export async function writeSavBlob({ bytes, name, save }: Writing, overwritePath = ''): Promise<WrittenFile> {
  const file = {
    base64: toBase64(bytes),
    suggestedName: name,
    overwritePath,
    overwrite: !!overwritePath,
    kind: save.source.kind,
  };
  const written = requestParent('saveFile', file).catch(async (error) => {
    if (!(error instanceof MaybeDone)) throw error;
    if (await standsAt(overwritePath, save.source, bytes)) return { ok: true, path: overwritePath, name };
    save.known.push(bytes);
    throw new Error(`${errorText(error)}\n${MAYBE_WRITTEN}`);
  });
  return (await written) ?? {};
}

/** A host remembers what it wrote last, be it a copy. "Reopen last" is to open a file that the user has chosen. */
export function rememberChosen({ kind, path }: SaveFile): void {
  setPathLabel(kind, path);
  void letHostRemember(kind, path);
}

/**
 * Remembers a file once it has opened: after it was chosen, the one before it may have been written, and so remembered
 * in its place. Not a file that lies on the phone, which has let go of its contents by then.
 */
export function rememberOpened(source: SaveFile): void {
  if (isPcPath(source.path) && source.path !== remembered[source.kind]) rememberChosen(source);
}

/** Whether a file of the PC holds these bytes, as far as that can be told. */
async function standsAt(path: string, source: SaveFile, bytes: Uint8Array): Promise<boolean> {
  if (!isPcPath(path)) return false;
  const found = await lookAtFile({ ...source, path, handle: null });
  return found.state === 'read' && equalBytes(bytes, found.bytes);
}

/** From now on "Reopen last" opens this file, and the page says so. */
function setPathLabel(kind: EditorFileKind, path: string): void {
  remembered[kind] = path;
  setText(maybeById(`${kind}-remembered-path`), path ? `Remembered: ${path}` : 'No remembered file yet.');
  maybeById(`${kind}-reopen-last-btn`)?.toggleAttribute('disabled', !path);
}

/** Fills in the remembered account id and files, and remembers an id that the user types. */
export async function restorePrefs(): Promise<void> {
  byId('save-steamid').addEventListener('change', ({ target }) =>
    rememberSteamId((target as HTMLInputElement).value),
  );
  await readUntilThere(async () => {
    const prefs = await loadPrefs();
    if (!prefs) return false;
    fillSteamIdFields(prefs.steamId ?? '');
    for (const kind of ['save', 'profile'] as const)
      if (inQeltFrame() && !remembered[kind]) setPathLabel(kind, prefs[LAST_FILE[kind]] ?? '');
    return true;
  });
}
