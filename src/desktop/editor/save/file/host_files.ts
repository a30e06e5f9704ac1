import { byId, maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { fromBase64, toBase64 } from '../../../../shared/platform/bytes';
import { type HostFile, inQeltFrame, requestParent, type WrittenFile } from '../../shell/host_bridge';
import { loadPrefs, rememberSteamId } from '../../shell/prefs';
import { applyDetectedSteamId, fillSteamIdFields, steamIdFromSavePath } from './platform_id';
import type { SaveFile } from './save_state';

/** The save that the host's user chooses, or the one opened last. Nothing when the user cancels. */
export async function askHostForSave(request: 'openFile' | 'reopenFile'): Promise<SaveFile | null> {
  const answer = await requestParent(request, { kind: 'save' });
  if (!answer?.ok || !answer.base64) return null;
  const { path = '', steamId } = answer;
  rememberSteamId(applyDetectedSteamId(steamId || steamIdFromSavePath(path)));
  showRememberedSave(path);
  return { file: fileOf(answer), path, handle: null };
}

/** The file as it is on the disk now, where the page can find out: the game may have written it meanwhile. */
export async function fileOnDisk({ path, handle }: SaveFile): Promise<File | null> {
  try {
    if (handle) return await handle.getFile();
    if (!path || !inQeltFrame()) return null;
    const answer = await requestParent('reopenFile', { kind: 'save' });
    return answer?.base64 && answer.path === path ? fileOf(answer) : null;
  } catch (error) {
    console.warn('[QELT] file not read again:', error);
    return null;
  }
}

const fileOf = ({ name, base64 = '' }: HostFile) => new File([fromBase64(base64)], name || 'save.sav');

/** Hands an encrypted save to the host, which writes it over a path or asks where to store it. */
export async function writeSavBlob(
  bytes: Uint8Array,
  suggestedName: string,
  overwritePath = '',
): Promise<WrittenFile> {
  const overwrite = overwritePath !== '';
  const written = await requestParent('saveFile', {
    base64: toBase64(bytes),
    suggestedName,
    overwritePath,
    overwrite,
  });
  if (written?.path) showRememberedSave(written.path);
  return written ?? {};
}

function showRememberedSave(path: string): void {
  setText(maybeById('save-remembered-path'), path ? `Remembered: ${path}` : 'No remembered file yet.');
  byId<HTMLButtonElement>('save-reopen-last-btn').disabled = !path;
}

/** Fills in the remembered account id and file, and remembers an id that the user types. */
export async function restorePrefs(): Promise<void> {
  byId('save-steamid').addEventListener('change', ({ target }) =>
    rememberSteamId((target as HTMLInputElement).value),
  );
  const { steamId = '', lastSaveFile = '' } = await loadPrefs();
  fillSteamIdFields(steamId);
  if (inQeltFrame()) showRememberedSave(lastSaveFile);
}
