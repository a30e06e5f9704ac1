import { type ActionData, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { checkNumbers } from '../../shared/dom/number_fields';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { emptyWaveNumbers, wavesPayload } from '../../shared/game/wave_plan';
import { textOf } from '../../shared/text';
import { addCommands, type Outcome } from '../live/commands';
import { afterQueue } from '../live/game_queue';
import { kindOf } from '../live/result_line';
import { messageOf, sendCommand, sendOnce } from '../live/send';
import { state } from '../state';

/** Writes the hoard builder's status line. */
export const showHoardStatus = (text: string, kind?: LineKind) => setLine(byId('hoardStatus'), text, kind);

/** Takes on the commands that run a plan in the game. */
export function wireHoardRun(): void {
  addCommands(['hoard_set_plan'], { payload: hoardPlanPayload, after: showOutcome });
  addCommands(['hoard_start'], { payload: checkWaveNumbers, before: sendPlan, after: showOutcome });
  addCommands(['hoard_stop', 'hoard_status', 'hoard_clear'], { after: showOutcome });
}

/** The plan holds the last sound number of each field, which may not be the one that is shown. */
export function checkWaveNumbers(): Payload {
  checkNumbers(byId('hoardWaveSettings'));
  return {};
}

function hoardPlanPayload() {
  checkWaveNumbers();
  const [empty] = emptyWaveNumbers(state.hoard.waves);
  if (empty) throw new Error(`Wave ${empty} needs at least one actor.`);
  return { waves: wavesPayload(state.hoard.waves) };
}

async function sendPlan(): Promise<void> {
  const reply = await sendOnce('hoard_set_plan', hoardPlanPayload(), TIME_LIMITS.quick);
  if (!reply.ok) throw new Error(messageOf(reply) || 'Could not apply hoard plan.');
}

/** Counts the outcomes, so that the answer to an earlier question doesn't stand for a later command. */
let told = 0;

function showOutcome(outcome: Outcome): void {
  const { message, queued, data = {} } = outcome;
  showHoardStatus(textOf(data.message) || describeRun(data) || message, kindOf(outcome));
  const mine = ++told;
  if (queued) afterQueue(() => followRun(mine));
}

/** The game reports its hoard only when it is asked. */
async function followRun(asked: number): Promise<void> {
  const outcome = await sendCommand('hoard_status', {}).catch(() => undefined);
  if (asked !== told) return;
  if (outcome?.ok) showOutcome(outcome);
  else afterQueue(() => followRun(asked));
}

function describeRun({ running, complete, wave_index, wave_total, alive }: ActionData): string {
  return [
    running === true && 'running',
    complete === true && 'complete',
    wave_total && `wave ${(Number(wave_index) || 0) + 1}/${wave_total}`,
    textOf(alive) && `${alive} alive`,
  ]
    .filter(Boolean)
    .join(' · ');
}
