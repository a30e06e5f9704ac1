import type { LineKind } from '../../../shared/dom/status_text';
import { aimAtOne } from '../../boosts/scoped_run';
import { serialActionByMode } from '../../players/scopes';
import { runAction } from '../../shell/actions';
import { appendActivity } from '../../shell/activity';
import { annotateDeliveryFailureMessage, ensureLiveSdkReady } from '../../shell/delivery_check';
import type { ActionReply } from '../../shell/game_status';
import { actionSucceeded, resultMessage } from '../../shell/replies';
import { startSerialDeliveryProgressWatch } from '../../status/progress_watches';
import { expandSerialTextCopies } from './delivery_text';

interface DeliveryOrder {
  /** Who gets the items: "local", "selected", "all" or "nonhost". */
  mode: string;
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

/** The game takes the order and works on it later, so its answer comes soon; in milliseconds. */
const PATIENCE = 2500;

/** Sends items to players, after a look whether the game is there and has named the right one. */
export async function sendSerialPayload(order: DeliveryOrder): Promise<ActionReply> {
  const { mode, overrideLevel, level, output, label = 'Serial delivery' } = order;
  const { text, copies, totalCount } = expandSerialTextCopies(order.text, order.copies ?? 1);
  if (copies > 1 && totalCount)
    appendActivity(`${label}: ${totalCount / copies} serial(s) × ${copies} = ${totalCount} total.`);
  const ready = await ensureLiveSdkReady(output);
  if (!ready.ok) return ready;
  const action = serialActionByMode(mode);
  if (action === 'give_serial_selected' && (await aimAtOne('selected', output)))
    return { ok: false, message: 'No party player selected.' };
  const payload = {
    serial_text: text,
    serial_override_level: overrideLevel,
    serial_level: level,
    code_delivery_level: level,
  };
  const reply = await runAction(action, payload, output, PATIENCE);
  // Also when no answer came: the items may be on their way all the same.
  startSerialDeliveryProgressWatch();
  return reply;
}

/** What became of an order, for the status line of the screen that sent it. */
export function deliveryOutcome(reply: ActionReply): { text: string; kind: LineKind } {
  const message = resultMessage(reply);
  if (actionSucceeded(reply)) return { text: `Delivery accepted: ${message}`, kind: 'ok' };
  if (reply.unanswered) return { text: `Delivery not confirmed: ${message}`, kind: 'warning' };
  return { text: `Delivery failed: ${annotateDeliveryFailureMessage(message)}`, kind: 'bad' };
}
