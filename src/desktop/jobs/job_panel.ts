import { type ActionId, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import type { LineKind } from '../../shared/dom/status_text';
import { errorText } from '../../shared/text';
import { bridgeAction } from '../shell/actions';
import { unwrapActionData } from '../shell/replies';
import { GONE, HALTED, type LongJobRecord } from './long_job';

/** The way of every long job to the game. Rejects when nobody knows what became of a command. */
export async function bridgeCall<Reply>(action: ActionId, payload: Payload = {}): Promise<Reply> {
  const reply = await bridgeAction(action, payload, TIME_LIMITS.usual);
  if (reply.unanswered) throw new Error(reply.message);
  return unwrapActionData(reply) as Reply;
}

/** What went wrong, to stand inside a sentence. */
export const failureText = (error: unknown) => errorText(error).replace(/\.$/, '');

/** The colour of a record. Only a job that has reached its end counts as done. */
export function recordKind({ ok, state = '' }: LongJobRecord): LineKind | undefined {
  if ([...HALTED, GONE, 'partial', 'cancelled'].includes(state)) return 'warning';
  if (ok !== true) return 'bad';
  return state === 'finished' || state === 'completed' ? 'ok' : undefined;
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
