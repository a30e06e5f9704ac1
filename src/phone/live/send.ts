import { askText } from '../../shared/dom/dialogs';
import { errorText, textOf } from '../../shared/text';
import { type GatewayReply, gatewayAction, NotSent } from '../connection/gateway';
import { setLiveEnabled } from '../frame/live_controls';
import { state } from '../state';
import type { Outcome, Payload } from './commands';

/** Keeps all live controls locked and the status poll waiting while commands run. */
export async function whileBusy<T>(work: () => Promise<T>): Promise<T> {
  const button = document.activeElement as HTMLElement | null;
  state.busy = true;
  setLiveEnabled();
  try {
    return await work();
  } finally {
    state.busy = false;
    setLiveEnabled();
    // A locked button loses the focus, and with it those who use a keyboard or a screen reader lose their place.
    if (document.activeElement === document.body) button?.focus({ preventScroll: true });
  }
}

/** Answers that leave open what became of a command: somebody on the way gave up waiting for the game. */
const TIMED_OUT = [408, 504];

/** Sends a command and answers how it ended. */
export async function sendCommand(
  action: string,
  payload: Payload,
  failure = `${action} failed.`,
): Promise<Outcome> {
  const limit = action === 'max_all' ? 180_000 : 45_000;
  const send = (extra: Payload = {}) => sendOnce(action, { ...payload, ...extra }, limit);
  const first = await send();
  const reply = await withPassword(first, send);
  const { ok, data } = reply;
  const queued = ok && data.queued === true;
  const done = queued ? 'Command queued on PC. Waiting for the game to process it.' : `${action} sent.`;
  return { ok, queued, message: messageOf(reply) || (ok ? done : failure), data };
}

/**
 * Sends a command, and never again by itself: when it went out and got no answer, nobody knows
 * whether the game has carried it out, and this rejects with a message that says so.
 */
export async function sendOnce(action: string, payload: Payload, limit?: number): Promise<GatewayReply> {
  const reply = await gatewayAction(action, payload, limit).catch((error) => {
    throw error instanceof NotSent ? error : unanswered(errorText(error));
  });
  if (TIMED_OUT.includes(reply.status)) throw unanswered(messageOf(reply));
  return reply;
}

function unanswered(reason: string): Error {
  const known = reason || 'The game did not answer.';
  return new Error(`${known} The command may still arrive: check the game before you send it again.`);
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
