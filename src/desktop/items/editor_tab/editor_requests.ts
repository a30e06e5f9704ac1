import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import type { EditorFileKind, EditorPrefs } from '../../../bridges/host_records';
import { byId } from '../../../shared/dom/elements';
import { errorText, textOf } from '../../../shared/text';

// The editor runs in a frame and asks this page for its files and preferences; the PC's host answers.

type Payload = Record<string, unknown>;
type Answer = Pick<HostReply<'dorvEditorOpenFile'>, 'ok' | 'message'>;

const kindOf = ({ kind }: Payload) => (kind === 'profile' ? 'profile' : 'save') satisfies EditorFileKind;

const REQUESTS: Record<string, (payload: Payload) => Promise<Answer>> = {
  loadPrefs: () => callHost('loadDorvEditorPrefs'),
  savePrefs: (payload) => callHost('saveDorvEditorPrefs', payload as EditorPrefs),
  openFile: (payload) => callHost('dorvEditorOpenFile', kindOf(payload)),
  reopenFile: (payload) => callHost('dorvEditorReopenFile', kindOf(payload)),
  saveFile: (payload) =>
    callHost('dorvEditorSaveFile', {
      base64: textOf(payload.base64),
      suggestedName: textOf(payload.suggestedName),
      overwritePath: textOf(payload.overwritePath),
      overwrite: payload.overwrite === true,
    }),
};

async function answer(type: string, payload: Payload): Promise<Answer & { result: unknown }> {
  if (!window.qelt) return { ok: false, result: null, message: 'Desktop app bridge is unavailable.' };
  const request = Object.hasOwn(REQUESTS, type) ? REQUESTS[type] : undefined;
  if (!request) return { ok: false, result: null, message: `Unknown editor request: ${type}` };
  const reply = await request(payload);
  return { ok: reply.ok, result: reply, message: reply.message };
}

let installed = false;

/** Answers what the editor in the frame asks for, each request on its own; nobody else gets an answer. */
export function installDorvEditorPrefsBridge(): void {
  if (installed) return;
  installed = true;
  window.addEventListener('message', async ({ source, origin, data }) => {
    const { qeltEditorRequest: type, id, payload } = Object(data);
    const editor = byId<HTMLIFrameElement>('editorFrame').contentWindow;
    if (!type || !id || !editor || source !== editor) return;
    const record = payload !== null && typeof payload === 'object' && !Array.isArray(payload) ? payload : {};
    const reply = await answer(String(type), record);
    try {
      // Replies hold saves: they go to the page that asked, even if the frame shows another one by now.
      editor.postMessage({ qeltEditorReply: id, ...reply }, origin === 'null' ? '*' : origin);
    } catch (error) {
      console.warn('[QELT] editor prefs reply failed:', errorText(error));
    }
  });
}
