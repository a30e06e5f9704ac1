import { type ActionId, type ActionReply, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { humanActionLabel, runAction } from '../shell/actions';
import { outcomeOf, resultMessage } from '../shell/replies';

/** A reply as a panel's status line tells it. Only what is certainly done is shown as done. */
export function replyLine(reply: ActionReply): [text: string, kind: LineKind] {
  return [resultMessage(reply), outcomeOf(reply) === 'ok' ? 'ok' : 'warning'];
}

/** Says in a panel's status line that a command is on its way, and then what came of it. */
export async function tellInLine(
  line: Element,
  action: ActionId,
  send: () => Promise<ActionReply>,
): Promise<ActionReply> {
  setLine(line, `Sending ${humanActionLabel(action)}...`, 'warning');
  const reply = await send();
  setLine(line, ...replyLine(reply));
  return reply;
}

/** Where a panel shows its results. */
interface PanelResults {
  line: Element;
  output?: Element | null;
  timeoutMs?: number;
}

/** Runs a command of a panel that has a status line. */
export function runPanelAction(
  action: ActionId,
  payload: Payload,
  { line, output = byId('boostOutput'), timeoutMs = TIME_LIMITS.usual }: PanelResults,
): Promise<ActionReply> {
  return tellInLine(line, action, () => runAction(action, payload, output, timeoutMs));
}
