import type { EditorFileKind } from '../../../../bridges/host_records';
import { isPcPath } from '../../../../bridges/phone_bridge';
import { byId, maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { equalBytes, fromBase64, toBase64 } from '../../../../shared/platform/bytes';
import { readUntilThere } from '../../../../shared/read_until_there';
import { errorText } from '../../../../shared/text';
import {
  type HostFile,
  inQeltFrame,
  NoAnswer,
  requestParent,
  type WrittenFile,
} from '../../shell/host_bridge';
import { loadPrefs, rememberSteamId } from '../../shell/prefs';
import { applyDetectedSteamId, fillSteamIdFields, steamIdFromSavePath } from './platform_id';
import type { SaveFile, Writing } from './save_state';

const LAST_FILE = { save: 'lastSaveFile', profile: 'lastProfileFile' } as const;
const MAYBE_WRITTEN = 'The file may have been written all the same. Open it again to see what it holds.';

/** What "Reopen last" opens, as the page shows it. Each opening and writing brings a new record. */
const remembered: Record<EditorFileKind, { path: string }> = { save: { path: '' }, profile: { path: '' } };

/** The file that the host's user chooses, or the one opened last. Nothing when the user cancels. */
export async function askHostForFile(
  request: 'openFile' | 'reopenFile',
  kind: EditorFileKind,
): Promise<SaveFile | null> {
  if (request === 'reopenFile') await makeHostRemember(kind, remembered[kind].path).catch(notRemembered);
  const answer = await requestParent(request, { kind });
  if (!answer?.ok || answer.base64 === undefined) return null;
  const { path = '', steamId } = answer;
  rememberSteamId(applyDetectedSteamId(steamId || steamIdFromSavePath(path)));
  setPathLabel(kind, path);
  return { kind, file: fileOf(answer), path, handle: null };
}

/** Tells later whether the host has opened another file of this kind since now. */
export function watchOpenings(kind: EditorFileKind): () => boolean {
  const before = remembered[kind];
  return () => remembered[kind] !== before;
}

/** The file as it is on the disk now: the game may have written it meanwhile. Nothing when that can't be told. */
export async function fileOnDisk({ kind, file, path, handle }: SaveFile): Promise<File | null> {
  try {
    if (handle) return await handle.getFile();
    // What the page's file input gave is read from the disk each time, or refused once it has changed.
    // On a phone nobody but the user writes files.
    if (!path || !isPcPath(path)) return file;
    return await readAgain(kind, path);
  } catch (error) {
    console.warn('[QELT] file not read again:', error);
    return null;
  }
}

/** A PC's file as it is now. What the host remembers stays what it was. */
async function readAgain(kind: EditorFileKind, path: string): Promise<File | null> {
  const before = await makeHostRemember(kind, path);
  try {
    const answer = await requestParent('reopenFile', { kind });
    return answer?.base64 && answer.path === path ? fileOf(answer) : null;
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
export async function writeSavBlob(
  { bytes, name, save, overtaken }: Writing,
  overwritePath = '',
): Promise<WrittenFile> {
  const { kind } = save.source;
  const file = {
    base64: toBase64(bytes),
    suggestedName: name,
    overwritePath,
    overwrite: !!overwritePath,
    kind,
  };
  const written = await requestParent('saveFile', file).catch(async (error) => {
    if (!(error instanceof NoAnswer)) throw error;
    if (await standsAt(overwritePath, save.source, bytes)) return { ok: true, path: overwritePath, name };
    save.unanswered = [...(save.unanswered ?? []), bytes];
    throw new Error(`${errorText(error)}\n${MAYBE_WRITTEN}`);
  });
  // The host remembers what it wrote last, but the file that the user opened meanwhile is the newer choice.
  if (overtaken()) await letHostRemember(kind, remembered[kind].path);
  else if (written?.path) setPathLabel(kind, written.path);
  return written ?? {};
}

/** Whether a file of the PC holds these bytes, as far as that can be told. */
async function standsAt(path: string, source: SaveFile, bytes: Uint8Array): Promise<boolean> {
  const file = isPcPath(path) && (await fileOnDisk({ ...source, path, handle: null }));
  return file ? equalBytes(bytes, new Uint8Array(await file.arrayBuffer())) : false;
}

function setPathLabel(kind: EditorFileKind, path: string): void {
  remembered[kind] = { path };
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
      if (inQeltFrame() && !remembered[kind].path) setPathLabel(kind, prefs[LAST_FILE[kind]] ?? '');
    return true;
  });
}
