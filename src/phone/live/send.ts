import {
  type ActionData,
  type ActionId,
  gaveUpWaiting,
  type Payload,
  TIME_LIMITS,
  unansweredMessage,
} from '../../bridges/game_contract';
import { askText } from '../../shared/dom/dialogs';
import { wantsLootPassword } from '../../shared/game/afk_lobby';
import { MaybeDone, NotSent } from '../../shared/outcome';
import { errorText, textOf } from '../../shared/text';
import { gatewayAction } from '../connection/gateway';
import type { GatewayReply } from '../connection/replies';
import { watchPc } from '../connection/same_pc';
import type { Outcome } from './commands';

/** What is said of a command that waits, when the PC has no words of its own for it. */
export const QUEUED = 'Command queued on PC. Waiting for the game to process it.';

type Reply = GatewayReply<ActionData>;

/** How long the game may take for a command, in milliseconds. */
export const timeLimitOf = (action: ActionId) =>
  action === 'max_all' ? TIME_LIMITS.maxAll : TIME_LIMITS.phone;

/** Sends a command and answers how it ended. */
export async function sendCommand(
  action: ActionId,
  payload: Payload,
  failure = `${action} failed.`,
): Promise<Outcome> {
  const texts = { cancelled: 'Delivery cancelled.' };
  const reply = await sendUnlocked(action, payload, texts, timeLimitOf(action));
  const { ok, data } = reply;
  const queued = ok && data.queued === true;
  const done = queued ? QUEUED : `${action} sent.`;
  return { ok, queued, message: messageOf(reply) || (ok ? done : failure), data };
}

/**
 * Sends a command, and never again by itself: when it went out and got no answer, nobody knows
 * whether the game has carried it out, and this rejects with a message that says so.
 */
export async function sendOnce(action: ActionId, payload: Payload, limit?: number): Promise<Reply> {
  const reply = await gatewayAction(action, payload, limit).catch((error) => {
    throw error instanceof NotSent ? error : new MaybeDone(unansweredMessage(errorText(error)));
  });
  if (gaveUpWaiting(reply.status)) throw new MaybeDone(unansweredMessage(messageOf(reply)));
  return reply;
}

/** The words around the question for the password. */
interface PasswordTexts {
  note?: string;
  cancelled: string;
}

/** Sends a command, and once more when the game wants the password of large deliveries, which is kept nowhere. */
export async function sendUnlocked(
  action: ActionId,
  payload: Payload,
  { note = '', cancelled }: PasswordTexts,
  limit?: number,
): Promise<Reply> {
  const isSamePc = watchPc();
  const reply = await sendOnce(action, payload, limit);
  if (!wantsLootPassword(reply.data)) return reply;
  const label = 'Password';
  const password = await askText({
    title: 'Authorize delivery above 70 items',
    // The last line stands right above the field.
    message: `${note}\n\n${label}`.trim(),
    label,
    action: 'Unlock',
    password: true,
  });
  // The password goes only to the PC that asked for it.
  if (password === null || !isSamePc()) return { ...reply, ok: false, data: { message: cancelled } };
  return sendOnce(action, { ...payload, bulk_loot_password: password }, limit);
}

/** What a reply says to the user; empty when it says nothing. */
export const messageOf = ({ data }: Reply) => textOf(data.message) || textOf(data.error);
