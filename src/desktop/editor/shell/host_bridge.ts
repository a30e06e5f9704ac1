import { hasOrigin, targetOrigin, trustedParentOrigin } from '../../../bridges/editor_origins';
import type { EditorFile, EditorFileKind, EditorPrefs } from '../../../bridges/host_records';
import { isPcPath, phoneBridgeOf } from '../../../bridges/phone_bridge';
import { MaybeDone } from '../../../shared/outcome';

/** How long (ms) the desktop tools may take for an answer, unless they ask the user something. */
const PARENT_TIMEOUT_MS = 120_000;

/** What the editor asks of the desktop tools around it, and the answers. */
interface Requests {
  loadPrefs: [payload: Record<string, never>, result: { data?: EditorPrefs }];
  savePrefs: [payload: EditorPrefs, result: { data?: EditorPrefs }];
  openFile: [payload: { kind: EditorFileKind }, result: HostFile];
  reopenFile: [payload: { kind: EditorFileKind }, result: HostFile];
  saveFile: [
    payload: {
      base64: string;
      suggestedName: string;
      overwritePath: string;
      overwrite: boolean;
      kind: EditorFileKind;
    },
    result: WrittenFile,
  ];
}

export type HostFile = Partial<EditorFile> & { ok?: boolean; message?: string };

export interface WrittenFile {
  ok?: boolean;
  canceled?: boolean;
  /** It was handed out as a download, and the user has to put it in its place. */
  downloaded?: boolean;
  path?: string;
  name?: string;
  message?: string;
}

let sequence = 0;

/** Whether the desktop tools show this page and keep its files. */
export function inQeltFrame(): boolean {
  const { IS_ELECTRON_APP: isHosted } = window as { IS_ELECTRON_APP?: unknown };
  return window.parent !== window && Boolean(isHosted) && hostOrigin() !== undefined;
}

/** The phone whose desktop tools show this page, if it is one. */
export const phoneAround = () => phoneBridgeOf(window.parent.parent);

/** Whether the user is asked for a file or a place, which takes as long as he does. */
const isLeftToUser = (type: keyof Requests, payload: object) =>
  type === 'openFile' ||
  (type === 'saveFile' && !isPcPath((payload as Requests['saveFile'][0]).overwritePath));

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
    const giveUp = () => {
      end();
      reject(new MaybeDone('Desktop app did not answer in time.'));
    };
    const timer = isLeftToUser(type, payload) ? undefined : setTimeout(giveUp, PARENT_TIMEOUT_MS);
    const listen = (message: MessageEvent) => {
      const { data } = message;
      if (!isFromParent(message) || data?.qeltEditorReply !== id) return;
      end();
      if (data.ok || data.result?.canceled) resolve(data.result ?? null);
      else reject(failureOf(data));
    };
    window.addEventListener('message', listen);
    tellParent({ qeltEditorRequest: type, id, payload });
  });
}

function failureOf({ message, result }: { message?: string; result?: { unknown?: boolean } }): Error {
  const text = message || 'Desktop app request failed.';
  return result?.unknown ? new MaybeDone(text) : new Error(text);
}

/** Tells the desktop tools something that needs no answer. */
export function tellParent(message: object): void {
  if (inQeltFrame()) postToParent(message);
}

/** Posts to the page around the editor, whether that keeps its files or not, if it can be its host. */
export function postToParent(message: object): void {
  const host = hostOrigin();
  if (host) window.parent.postMessage(message, targetOrigin(host));
}

/** Whether a message comes from the page around the editor, and that can be its host. */
export function isFromParent({ source, origin }: MessageEvent): boolean {
  const host = hostOrigin();
  return source === window.parent && host !== undefined && hasOrigin(origin, host);
}

/** Messages carry saves and account ids, so any web site that frames this page must not pass for its host. */
function hostOrigin(): string | undefined {
  return trustedParentOrigin(location.href, location.ancestorOrigins?.[0]);
}
