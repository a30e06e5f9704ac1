import type { ActionReply } from '../../../bridges/game_contract';
import { TIME_LIMITS } from '../../../bridges/game_contract';
import type { LineKind } from '../../../shared/dom/status_text';
import type { Player } from '../../../shared/players';
import { refuse, runForPlayer } from '../../boosts/scoped_run';
import { serialActionByMode } from '../../players/scopes';
import { namedPlayerProblem } from '../../players/targets';
import { runAction } from '../../shell/actions';
import { appendActivity } from '../../shell/activity';
import { actionSucceeded, outcomeOf, resultMessage } from '../../shell/replies';
import { state } from '../../state';
import { claimUnderWay } from '../../status/bulk_progress';
import { startSerialDeliveryProgressWatch } from '../../status/progress_watches';
import { annotateDeliveryFailureMessage, ensureLiveSdkReady } from './delivery_check';
import { expandSerialTextCopies } from './delivery_text';

interface DeliveryOrder {
  /** Who gets the items: "local", "selected", "all" or "nonhost". */
  mode: string;
  /** The one player who gets them, where that is not the player named now: a question may have come since the press. */
  receiver?: string;
  /** Who played when the receiver was chosen, if that was before a question. */
  party?: readonly Player[];
  /** Serials or readable item-code lines, one a row. */
  text: string;
  copies?: number;
  /** Whether all items get the level; it is sent in any case. */
  overrideLevel: boolean;
  level: number;
  output: Element | null;
  /** The screen that sends, as the activity log names it. */
  label?: string;
}

/** The text with each item repeated. The activity log tells how many items that makes. */
export function expandAndLogCopies(serials: string, wanted: number, label: string): string {
  const { text, copies, totalCount } = expandSerialTextCopies(serials, wanted);
  if (copies > 1 && totalCount)
    appendActivity(`${label}: ${totalCount / copies} serial(s) × ${copies} = ${totalCount} total.`);
  return text;
}

/** Sends items to players, after a look whether the game is there. Who gets them is fixed at the press. */
export async function sendSerialPayload(order: DeliveryOrder): Promise<ActionReply> {
  const { mode, receiver = state.selectedTarget, party = state.players, label = 'Serial delivery' } = order;
  const { overrideLevel, level, output } = order;
  const text = expandAndLogCopies(order.text, order.copies ?? 1, label);
  const action = serialActionByMode(mode);
  const isForOne = action === 'give_serial_selected';
  const ready = await ensureLiveSdkReady(output);
  if (!ready.ok) return ready;
  if (isForOne && !receiver) return refuse(namedPlayerProblem() || 'No party player selected.', output);
  const payload = {
    serial_text: text,
    serial_override_level: overrideLevel,
    serial_level: level,
    code_delivery_level: level,
  };
  const timeoutMs = TIME_LIMITS.delivery;
  const reply = await (isForOne
    ? runForPlayer(receiver, action, { party, payload, output, timeoutMs })
    : runAction(action, payload, output, timeoutMs));
  // Also when no answer came: the items may be on their way all the same.
  startSerialDeliveryProgressWatch();
  return reply;
}

/** Says on the screen that sent an order what became of it, and later if the game went off before its end. */
export function tellDelivery(reply: ActionReply, say: (text: string, kind: LineKind) => void): void {
  const { text, kind } = deliveryOutcome(reply);
  if (kind !== 'bad') claimUnderWay('serial', say);
  say(text, kind);
}

/** What became of an order. */
export function deliveryOutcome(reply: ActionReply): { text: string; kind: LineKind } {
  const message = resultMessage(reply);
  // The game may still turn down what it has only queued.
  if (actionSucceeded(reply)) return { text: `Delivery accepted: ${message}`, kind: outcomeOf(reply) };
  if (reply.unanswered) return { text: `Delivery not confirmed: ${message}`, kind: 'warning' };
  return { text: `Delivery failed: ${annotateDeliveryFailureMessage(message)}`, kind: 'bad' };
}
