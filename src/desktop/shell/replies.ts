import type { ActionData, ActionReply } from '../../bridges/game_contract';
import type { LineKind } from '../../shared/dom/status_text';
import { pretty, textOf } from '../../shared/text';

/** The game's own record in a reply, or the reply itself when the host answered alone. */
export function unwrapActionData(reply: ActionReply): ActionData {
  return reply.data ?? (reply as unknown as ActionData);
}

/** Whether a command counts as done. A queued one does, so that nobody sends it again. */
export function actionSucceeded(reply: ActionReply): boolean {
  const { queued, ok } = unwrapActionData(reply);
  return queued === true || (typeof ok === 'boolean' ? ok : reply.ok);
}

/** The colour of a reply. One that is queued or lost is neither done nor failed. */
export function outcomeOf(reply: ActionReply): LineKind {
  if (reply.unanswered || reply.cancelled || unwrapActionData(reply).queued === true) return 'warning';
  return actionSucceeded(reply) ? 'ok' : 'bad';
}

/** What a reply says to the user. */
export function resultMessage(reply: ActionReply): string {
  const { message: said, error } = unwrapActionData(reply);
  const message = [said, reply.message, error].find((text) => textOf(text) !== '');
  return typeof message === 'string' ? message : pretty(reply);
}

/** A reply for the output box: what the game says, then whatever else it tells. */
export function describeReply(reply: ActionReply): string {
  const { ok: _ok, queued: _queued, message, ...details } = unwrapActionData(reply);
  if (!reply.data || !textOf(message)) return resultMessage(reply);
  return Object.keys(details).length ? `${message}\n\n${pretty(details)}` : String(message);
}
