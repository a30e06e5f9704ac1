import type { ActionId, ActionReply, Payload } from '../../bridges/game_contract';
import { sha256, toBase64 } from '../../shared/platform/bytes';
import { unwrapActionData } from '../shell/replies';

/** From so many bytes on, settings are too long for one request. */
const UPLOAD_FROM = 512 * 1024;
const CHUNK = 192 * 1024;

type Request = (action: ActionId, payload: Payload) => Promise<ActionReply>;

/**
 * Sends a command of the lobby and answers the reply; a start with long loot lists goes in parts.
 * Rejects when the transfer fails, and then no lobby has started.
 */
export async function qeltAfkConfigSend(
  action: ActionId,
  payload: Payload,
  request: Request,
  supported: boolean,
): Promise<ActionReply> {
  const bytes = new TextEncoder().encode(JSON.stringify(payload));
  if (action !== 'afk_lobby_start' || bytes.length < UPLOAD_FROM) return request(action, payload);
  if (!supported)
    throw new Error(
      'Update the SDK mod and restart Borderlands to use large AFK loot lists. Your saved lists have been kept.',
    );
  const { token } = await confirmed(request, { mode: 'begin' });
  const proof = await appendAll(request, token, bytes).catch(async (error) => {
    await request('afk_config_upload', { mode: 'cancel', token }).catch(() => undefined);
    throw error;
  });
  // This uses the upload up, so there is nothing to cancel whatever comes of it.
  return request('afk_lobby_start_uploaded', { token, ...proof });
}

/** Sends the bytes, and answers what the game checks them against. */
async function appendAll(request: Request, token: unknown, bytes: Uint8Array<ArrayBuffer>) {
  const count = Math.ceil(bytes.length / CHUNK);
  for (let index = 0; index < count; index++) {
    const data = toBase64(bytes.subarray(index * CHUNK, (index + 1) * CHUNK));
    const reply = await confirmed(request, { mode: 'append', token, index, data });
    if (reply.count !== index + 1)
      throw new Error('AFK list transfer acknowledgement did not match. Start again.');
  }
  return { count, size: bytes.length, sha256: await sha256(bytes) };
}

async function confirmed(request: Request, step: Payload) {
  const reply = unwrapActionData(await request('afk_config_upload', step));
  if (reply.ok === true && !reply.queued) return reply;
  // What the game says of a queued or lost part would not tell the user that the lobby has not started.
  const reason = reply.queued || reply.unanswered ? '' : reply.message;
  throw new Error(reason || 'AFK list transfer was not confirmed. Start again.');
}
