import { type ActionId, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { errorText } from '../../shared/text';
import { untilWorkedOff } from '../players/game_queue';
import { bridgeAction } from '../shell/actions';
import { showResult } from '../shell/activity';
import { resultMessage, unwrapActionData } from '../shell/replies';
import { GONE, HALTED, type LongJobRecord, MOST_ASKED } from './long_job';

/** The way of every long job to the game. Rejects when nobody knows what became of a command. */
export async function bridgeCall<Reply>(action: ActionId, payload: Payload = {}): Promise<Reply> {
  const reply = await bridgeAction(action, payload, TIME_LIMITS.usual);
  if (reply.unanswered) throw new Error(reply.message);
  return unwrapActionData(reply) as Reply;
}

/**
 * Asks the game something that changes nothing. A paused game queues the question and never answers it, so it is asked
 * again when the game goes on; `tell` gets what it says until then. Rejects when the game does not answer.
 */
export async function askGame<Reply>(
  action: ActionId,
  payload: Payload,
  tell: (message: string) => void,
  wanted?: () => boolean,
): Promise<Reply> {
  for (let asked = 1; ; asked++) {
    const reply = await bridgeAction(action, payload, TIME_LIMITS.usual);
    // An error on the way is nobody's word on the question.
    if (!reply.data || Number(reply.status) >= 500) throw new Error(resultMessage(reply));
    if (reply.data.queued !== true) return reply.data as Reply;
    tell(resultMessage(reply));
    if (asked === MOST_ASKED || !(await untilWorkedOff(wanted))) throw new Error('The game did not answer.');
  }
}

/** What went wrong, to stand inside a sentence. */
export const failureText = (error: unknown) => errorText(error).replace(/\.$/, '');

/** The colour of a record. Only a job that has reached its end counts as done. */
export function recordKind({ ok, state = '' }: LongJobRecord): LineKind | undefined {
  if ([...HALTED, GONE, 'partial', 'cancelled'].includes(state)) return 'warning';
  if (ok !== true) return 'bad';
  return state === 'finished' || state === 'completed' ? 'ok' : undefined;
}

/** What the user reads when an action's outcome is unknown: what stands before the reason, and what after it. */
export type Doubt = readonly [what: string, advice: string];

/** The text in which a panel tells of its jobs. */
export function jobOutput(id: string) {
  /** What was said last of an action; nothing when the text need not tell of one. */
  let latest: Parameters<typeof showResult> = [''];
  const say = (text: string, kind?: LineKind) => {
    latest = [text.split('\n', 2).join(' '), kind];
    setLine(byId(id), text, kind);
  };
  return {
    say,
    /** Tells what was read, unless the text tells of an action. */
    sayRead(text: string, kind?: LineKind): void {
      if (!latest[0]) setLine(byId(id), text, kind);
    },
    forgetAction(): void {
      latest = [''];
    },
    /** Does an action, and says its last words in the status bar too: on a small screen the text is out of sight. */
    async act(work: () => Promise<void>, [what, advice]: Doubt): Promise<void> {
      latest = [''];
      // What came of the press before is no answer to this one.
      showResult('');
      await work().catch((error) => say(`${what}: ${failureText(error)}. ${advice}`, 'warning'));
      showResult(...latest);
    },
  };
}

/** Whether a box of the page is checked. */
export const isChecked = (id: string) => byId<HTMLInputElement>(id).checked;

/** Disables and enables controls, by their ids. */
export function setDisabled(controls: Record<string, unknown>): void {
  for (const [id, off] of Object.entries(controls)) byId(id).toggleAttribute('disabled', Boolean(off));
}

/** Binds buttons by their ids. What their work leaves unhandled goes to `onFailure`. */
export function bindButtons(
  buttons: Record<string, () => unknown>,
  onFailure: (error: unknown) => void,
): void {
  for (const [id, work] of Object.entries(buttons))
    onPress(byId(id), async () => {
      try {
        await work();
      } catch (error) {
        onFailure(error);
      }
    });
}
