import type { ChosenFile, SavedDocument } from '../../bridges/phone_bridge';
import { download } from '../../shared/dom/download';
import { fromBase64, randomUuid, toBase64 } from '../../shared/platform/bytes';
import { openObjectStore } from '../../shared/platform/object_store';
import { hostFiles } from '../frame/android_host';

const waitingSaves = new Map<string, (answer: SavedDocument) => void>();

/** Saves a text, or Base64 when it is `encoded`: through the app's save dialog, else as a download. */
export async function saveDocument(
  name: string,
  contents: string,
  type = 'application/octet-stream',
  encoded = false,
): Promise<SavedDocument> {
  const base64 = encoded ? contents : toBase64(new TextEncoder().encode(contents));
  const host = hostFiles();
  if (!host.saveDocument) {
    download(name, fromBase64(base64), type);
    return { ok: true, path: name, downloaded: true };
  }
  const id = randomUuid();
  const answer = await new Promise<SavedDocument>((resolve) => {
    waitingSaves.set(id, resolve);
    host.saveDocument?.(id, name, type, base64);
  }).finally(() => waitingSaves.delete(id));
  // Not every app tells where the file lies, and without a path callers take it for not written.
  return answer.ok ? { ...answer, path: answer.path || name } : answer;
}

/** The app's word on a save. */
export function documentSaved(answer?: SavedDocument & { id?: string }): void {
  // Callers know the mark of a cancelled save in either spelling.
  const cancel = answer?.canceled || answer?.cancelled ? { canceled: true, cancelled: true } : {};
  waitingSaves.get(answer?.id ?? '')?.({ ...answer, ...cancel });
}

const store = openObjectStore('qelt-phone-editor-files', 'files');
const remembered = new Map<string, ChosenFile>();

/** Keeps the last save and the last profile beyond a restart; without a record, answers the one that is kept. */
export async function rememberFile(
  kind: string | undefined,
  record?: ChosenFile,
): Promise<ChosenFile | undefined> {
  const key = kind === 'profile' ? 'profile' : 'save';
  // What is in memory is never older than the store, which may have refused it.
  if (!record) return remembered.get(key) ?? store.get<ChosenFile>(key).catch(() => undefined);
  remembered.set(key, record);
  // An earlier file must not pass for this one after a restart.
  await store
    .set(key, record)
    .catch(() => store.remove(key))
    .catch((error) => console.warn('[QELT] file not remembered:', error));
  return record;
}

/** Opens a page outside the app. */
export function openExternal(address: string): void {
  const host = hostFiles();
  if (host.openExternal) host.openExternal(address);
  else window.open(address, '_blank', 'noopener,noreferrer');
}
