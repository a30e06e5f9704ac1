import { bareBase64 } from '../../shared/platform/bytes';
import type { EditorFileKind, EditorPrefs, HostMethods } from '../desktop_contract';
import { callPc, isPcPath, type MobileDesktopBridge, ON_PHONE } from '../phone_bridge';

type Request<M extends keyof HostMethods> = Parameters<HostMethods[M]>[0];
type Answer<M extends keyof HostMethods> = (ReturnType<HostMethods[M]> & { ok?: boolean }) | undefined;

/** What a method answers when the user would rather not. */
export const CANCELED = { ok: false, canceled: true };

const BYTES = 'application/octet-stream';

/** The host methods that open or write a file, which on a phone is chosen and stored there. */
export function fileMethods(phone: MobileDesktopBridge) {
  const ask = <M extends keyof HostMethods>(method: M, ...args: unknown[]) =>
    callPc<Answer<M>>(phone, method, ...args);

  return {
    async dorvEditorOpenFile(kind: EditorFileKind = 'save') {
      const file = await phone.chooseFile();
      if (!file) return CANCELED;
      const prefs = (await ask('loadDorvEditorPrefs').catch(() => undefined))?.data ?? {};
      const answer = { ...file, prefs, steamId: file.steamId || prefs.steamId || '' };
      await phone.rememberFile(kind, answer);
      return answer;
    },

    async dorvEditorReopenFile(kind: EditorFileKind = 'save') {
      const file = await phone.rememberFile(kind);
      if (!file?.path) return ask('dorvEditorReopenFile', kind);
      // The game may have written a file of the PC since.
      return file.path.startsWith(ON_PHONE)
        ? file
        : callPc(phone, '$pcFiles', { operation: 'read', path: file.path });
    },

    async dorvEditorSaveFile(file: Request<'dorvEditorSaveFile'>) {
      const { base64, suggestedName, overwrite, overwritePath = '', kind } = file;
      if (overwrite && isPcPath(overwritePath)) return ask('dorvEditorSaveFile', file);
      const name = suggestedName || overwritePath.replace(/^mobile:/, '') || 'save_encrypted.sav';
      const saved = await phone.saveDocument(name, base64, BYTES, true);
      if (saved.ok) await phone.rememberFile(kind, { ok: true, name, path: ON_PHONE + name, base64 });
      return saved;
    },

    /** The editor names the file that it would reopen, and that is the phone's where there is one. */
    async loadDorvEditorPrefs() {
      const answer = await ask('loadDorvEditorPrefs');
      const data: EditorPrefs = { ...answer?.data };
      data.lastSaveFile = (await phone.rememberFile('save'))?.path ?? data.lastSaveFile;
      data.lastProfileFile = (await phone.rememberFile('profile'))?.path ?? data.lastProfileFile;
      return { ...answer, data };
    },

    /** The phone remembers its last files itself, its own ones since they were opened or written. */
    async saveDorvEditorPrefs({ lastSaveFile: path = '', lastProfileFile, ...changes }: EditorPrefs) {
      if (isPcPath(path)) await phone.rememberFile('save', { ok: true, path });
      return ask('saveDorvEditorPrefs', changes);
    },

    async previewSaveItems(request: Request<'previewSaveItems'>) {
      if (request.retry) return ask('previewSaveItems', request);
      const file = await phone.chooseFile();
      return file ? ask('previewSaveItems', { ...request, file }) : CANCELED;
    },

    saveReportFile: (text: string) => phone.saveDocument('QELT-Report.txt', text, 'text/plain'),

    async exportUserDataBackup() {
      const answer = await ask('exportUserDataBackup');
      const backup = answer?.download;
      return backup ? phone.saveDocument(backup.name, backup.base64, backup.mime, true) : answer;
    },

    async saveNativeCardScreenshot(card: Request<'captureNativeCard'>) {
      const picture = await ask('captureNativeCard', card);
      if (!picture?.ok || !picture.base64) return picture;
      return phone.saveDocument('BL4-item-card.png', bareBase64(picture.base64), 'image/png', true);
    },
  };
}
