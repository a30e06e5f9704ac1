import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import type { EditorFileKind, EditorPrefs } from '../../../bridges/host_records';
import { fieldsOf } from '../../../shared/loose_data';
import { isUnknown, type Unknown } from '../../../shared/outcome';
import { errorText, textOf } from '../../../shared/text';
import { stay } from '../../shell/leaving';
import { editorFrame, onEditorMessage, postToEditor } from './editor_frame';

// The editor runs in a frame and asks this page for its files and preferences; the PC's host answers.

type Payload = Record<string, unknown>;
type Answer = Unknown | Pick<HostReply<'dorvEditorOpenFile'>, 'ok' | 'message'>;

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
      ...(payload.kind === 'profile' && { kind: 'profile' }),
    }),
};

async function answer(type: string, payload: Payload) {
  if (!window.qelt) return { ok: false, result: null, message: 'Desktop app bridge is unavailable.' };
  const request = Object.hasOwn(REQUESTS, type) ? REQUESTS[type] : undefined;
  if (!request) return { ok: false, result: null, message: `Unknown editor request: ${type}` };
  const reply = await request(payload);
  return { ok: reply.ok, result: reply, message: isUnknown(reply) ? reply.reason : reply.message };
}

let installed = false;
let unwritten = false;

/** Whether the editor has said that it holds edits which no file has yet. */
export const editorHasUnwrittenEdits = () => unwritten;

/** Answers what the editor in the frame asks for, each request on its own; nobody else gets an answer. */
export function installDorvEditorPrefsBridge(): void {
  if (installed) return;
  installed = true;
  onEditorMessage(async ({ qeltEditorRequest: type, id, payload, qeltEditorUnwritten }) => {
    if (typeof qeltEditorUnwritten === 'boolean') {
      unwritten = qeltEditorUnwritten;
      if (unwritten) stay();
    }
    if (!type || !id) return;
    const asker = editorFrame();
    const reply = await answer(String(type), fieldsOf(payload));
    try {
      postToEditor({ qeltEditorReply: id, ...reply }, asker);
    } catch (error) {
      console.warn('[QELT] editor prefs reply failed:', errorText(error));
    }
  });
}
