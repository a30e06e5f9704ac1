import type { EditorFile, EditorFileKind, EditorPrefs } from '../../../bridges/host_records';

/** How long (ms) the desktop tools may take for an answer; the user may be choosing a file meanwhile. */
const PARENT_TIMEOUT_MS = 120_000;

/** What the editor asks of the desktop tools around it, and the answers. */
interface Requests {
  loadPrefs: [payload: Record<string, never>, result: { data?: EditorPrefs }];
  savePrefs: [payload: EditorPrefs, result: { data?: EditorPrefs }];
  openFile: [payload: { kind: EditorFileKind }, result: HostFile];
  reopenFile: [payload: { kind: EditorFileKind }, result: HostFile];
  saveFile: [
    payload: { base64: string; suggestedName: string; overwritePath: string; overwrite: boolean },
    result: WrittenFile,
  ];
}

export type HostFile = Partial<EditorFile> & { ok?: boolean };

export interface WrittenFile {
  ok?: boolean;
  canceled?: boolean;
  path?: string;
  name?: string;
  message?: string;
}

let sequence = 0;

/** Whether the desktop tools show this page and keep its files. */
export function inQeltFrame(): boolean {
  return window.parent !== window && Boolean((window as { IS_ELECTRON_APP?: unknown }).IS_ELECTRON_APP);
}

/** Asks the desktop tools for something. A choice that the user cancelled is an answer, not a failure. */
export function requestParent<Type extends keyof Requests>(
  type: Type,
  payload: Requests[Type][0],
): Promise<Requests[Type][1] | null> {
  if (!inQeltFrame()) return Promise.reject(new Error('Dorv Editor is not inside the desktop app.'));
  const id = `qelt-editor-${Date.now()}-${++sequence}`;
  return new Promise((resolve, reject) => {
    const end = () => {
      clearTimeout(timer);
      window.removeEventListener('message', listen);
    };
    const timer = setTimeout(() => {
      end();
      reject(new Error('Desktop app did not answer in time.'));
    }, PARENT_TIMEOUT_MS);
    const listen = ({ source, data }: MessageEvent) => {
      if (source !== window.parent || data?.qeltEditorReply !== id) return;
      end();
      if (data.ok || data.result?.canceled) resolve(data.result ?? null);
      else reject(new Error(data.message || 'Desktop app request failed.'));
    };
    window.addEventListener('message', listen);
    window.parent.postMessage({ qeltEditorRequest: type, id, payload }, hostOrigin());
  });
}

/** Requests carry saves and account ids, so they are addressed to the host's origin where it has one. */
function hostOrigin(): string {
  const origin =
    window.location.ancestorOrigins?.[0] ?? (document.referrer && new URL(document.referrer).origin);
  return origin && origin !== 'null' ? origin : '*';
}
