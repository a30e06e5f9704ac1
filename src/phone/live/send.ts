import { askText } from '../../shared/dom/dialogs';
import { errorText, textOf } from '../../shared/text';
import {
  type GameStatusSnapshot,
  type GatewayReply,
  gatewayAction,
  gatewayFetch,
} from '../connection/gateway';
import { setLiveEnabled } from '../frame/live_controls';
import { operations } from '../operations';
import { state } from '../state';
import type { Outcome, Payload } from './commands';

/** Keeps all live controls locked and the status poll waiting while commands run. */
export async function whileBusy<T>(work: () => Promise<T>): Promise<T> {
  state.busy = true;
  setLiveEnabled();
  try {
    return await work();
  } finally {
    state.busy = false;
    setLiveEnabled();
  }
}

/** Answers that leave open what became of a command: somebody on the way gave up waiting for the game. */
const TIMED_OUT = [408, 504];

/**
 * Sends a command and answers how it ended. It is never sent again by itself: without an answer
 * nobody knows whether the game has carried it out, and this rejects with a message that says so.
 */
export async function sendCommand(
  action: string,
  payload: Payload,
  failure = `${action} failed.`,
): Promise<Outcome> {
  const limit = action === 'max_all' ? 180_000 : 45_000;
  const send = async (extra: Payload = {}) => {
    const reply = await gatewayAction(action, { ...payload, ...extra }, limit).catch((error) =>
      unanswered(errorText(error)),
    );
    return TIMED_OUT.includes(reply.status) ? unanswered(messageOf(reply)) : reply;
  };
  const first = await send();
  const reply = await withPassword(first, send);
  const { ok, data } = reply;
  const queued = ok && data.queued === true;
  const done = queued ? 'Command queued on PC. Waiting for the game to process it.' : `${action} sent.`;
  return { ok, queued, message: messageOf(reply) || (ok ? done : failure), data };
}

function unanswered(reason: string): never {
  const known = reason || 'The game did not answer.';
  throw new Error(`${known} The command may still arrive: check the game before you send it again.`);
}

/** Large deliveries need a password, which is asked for once and kept nowhere. */
async function withPassword(
  reply: GatewayReply,
  send: (extra: Payload) => Promise<GatewayReply>,
): Promise<GatewayReply> {
  const { password_required: required, password_kind: kind } = reply.data;
  if (required !== true || kind !== 'bulk_loot') return reply;
  const password = await askText({
    message: 'Authorize delivery above 70 items',
    label: 'Password',
    action: 'Unlock',
    password: true,
  });
  if (password !== null) return send({ bulk_loot_password: password });
  return { ...reply, data: { message: 'Delivery cancelled.' } };
}

/** What a reply says to the user; empty when it says nothing. */
export const messageOf = ({ data }: GatewayReply) => textOf(data.message) || textOf(data.error);

/** Shows what the game reports now. Nothing changes when it can't be read. */
export async function refreshStatus(): Promise<void> {
  const { connection, targetEpoch } = state;
  const reply = await gatewayFetch<GameStatusSnapshot>('/status', { timeoutMs: 8000 }).catch(() => undefined);
  // Meanwhile the user may have disconnected, or picked another target, which this answer does not know.
  const current = state.online && connection === state.connection && targetEpoch === state.targetEpoch;
  if (current && (reply?.status === 200 || reply?.status === 502)) operations.applyStatus(reply.data);
}
