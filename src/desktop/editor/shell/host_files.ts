import { byId, maybeById } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { fromBase64, toBase64 } from '../../../shared/platform/bytes';
import { errorText } from '../../../shared/text';
import { type HostFile, inQeltFrame, requestParent, type WrittenFile } from './host_bridge';
import { applyDetectedSteamId, fillSteamIdFields, steamIdFromSavePath } from './platform_id';
import { loadPrefs, rememberSteamId } from './prefs';
import { chooseFile, decryptSaveFile } from './save_open';
import { showSaveStatus } from './status_line';

/** Opens a save that the host's user chooses, or the one opened last. */
async function openHostSave(request: 'openFile' | 'reopenFile'): Promise<void> {
  try {
    const file = await requestParent(request, { kind: 'save' });
    if (!file?.ok || !file.base64) return;
    takeHostFile(file);
    await decryptSaveFile();
  } catch (error) {
    showSaveStatus('save-decrypt-status', `❌ ${errorText(error)}`, false);
  }
}

function takeHostFile({ name, path = '', base64 = '', steamId }: HostFile): void {
  rememberSteamId(applyDetectedSteamId(steamId || steamIdFromSavePath(path)));
  chooseFile(new File([fromBase64(base64)], name || 'save.sav'), { path });
  showRememberedSave(path);
}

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

/** Fills in what is remembered, and lets the host open files where there is one. */
export async function wireHostFiles(): Promise<void> {
  const input = byId('save-file-input');
  byId('save-reopen-last-btn').addEventListener('click', () => void openHostSave('reopenFile'));
  byId('save-steamid').addEventListener('change', ({ target }) =>
    rememberSteamId((target as HTMLInputElement).value),
  );
  if (inQeltFrame()) {
    input.addEventListener(
      'click',
      (event) => {
        event.preventDefault();
        event.stopImmediatePropagation();
        void openHostSave('openFile');
      },
      { capture: true },
    );
  }
  const { steamId = '', lastSaveFile = '' } = await loadPrefs();
  fillSteamIdFields(steamId);
  if (inQeltFrame()) showRememberedSave(lastSaveFile);
}
