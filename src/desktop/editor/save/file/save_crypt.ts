import type { EditorFileKind } from '../../../../bridges/host_records';
import { fromBase64, toBase64 } from '../../../../shared/platform/bytes';
import { errorText } from '../../../../shared/text';
import { getSaveApiBaseUrl } from '../../serial/addresses';
import { askService } from '../../serial/service';
import { parseYaml, writeYaml } from '../../yaml/yaml_document';

/** Large saves travel over slow lines; after this time (ms) nobody answers any more. */
const TIME_LIMIT = 120_000;

const NOT_DECRYPTED: { readonly [Kind in EditorFileKind]: `Failed to decrypt ${Kind} file` } = {
  save: 'Failed to decrypt save file',
  profile: 'Failed to decrypt profile file',
};

type Result<T> = ({ ok: true } & T) | { ok: false; message: string };

interface CryptReply {
  success?: unknown;
  yaml_content?: string;
  yaml_data?: unknown;
  encrypted?: string;
  encrypted_data?: string;
  sav_data?: string;
  data?: string;
  error?: string;
  message?: string;
  reason?: string;
}

/** The text of an encrypted save. One that came as a record may have lost the last digits of long numbers. */
export async function decryptSave(
  bytes: Uint8Array,
  id: string,
  kind: EditorFileKind,
): Promise<Result<{ text: string; cameAsRecord: boolean }>> {
  const reply = await ask({ command: 'decrypt', steamid: id, sav_data: toBase64(bytes) });
  if (!reply.ok) return reply;
  const { success, yaml_content, yaml_data, error } = reply.body;
  if (!success) return { ok: false, message: error || NOT_DECRYPTED[kind] };
  const cameAsRecord = !yaml_content && !!yaml_data;
  return { ok: true, cameAsRecord, text: cameAsRecord ? writeYaml(yaml_data) : (yaml_content ?? '') };
}

/** JSON is YAML too, and our own reader keeps the long numbers of a save that comes as a record. */
function readReply(text: string): unknown {
  const reply = JSON.parse(text) as CryptReply | null;
  return reply?.yaml_data && !reply.yaml_content ? parseYaml(text, { keepsQuotes: false }) : reply;
}

/** The encrypted file of a save's text. */
export async function encryptSave(
  text: string,
  id: string,
  kind: EditorFileKind,
): Promise<Result<{ bytes: Uint8Array<ArrayBuffer> }>> {
  const reply = await ask({ command: 'encrypt', steamid: id, yaml_content: text, yaml_data: text });
  if (!reply.ok) return reply;
  const { success, encrypted, encrypted_data, sav_data, data, error, message, reason } = reply.body;
  const file = encrypted || encrypted_data || sav_data || data;
  if (!success || !file) {
    console.warn('The save service gave no file; its reply has the fields', Object.keys(reply.body));
    const told = error || message || reason;
    if (kind === 'profile') return { ok: false, message: told || 'Failed to encrypt profile file' };
    const facts = `success: ${success}, encrypted data present: ${Boolean(file)}`;
    return { ok: false, message: told || `API returned ${facts}. Check console for full response.` };
  }
  try {
    return { ok: true, bytes: fromBase64(file) };
  } catch (problem) {
    return { ok: false, message: errorText(problem) };
  }
}

async function ask(order: Record<string, string>): Promise<Result<{ body: CryptReply }>> {
  const reply = await askService(getSaveApiBaseUrl(), order, TIME_LIMIT, readReply);
  if (reply.ok) return { ok: true, body: (reply.body ?? {}) as CryptReply };
  return { ok: false, message: reply.text ? `${reply.message} - ${reply.text}` : reply.message };
}
