import { type ActionData, type ActionId, type Payload, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { checkNumbers } from '../../shared/dom/number_fields';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { emptyWaveNumbers, wavesPayload } from '../../shared/game/wave_plan';
import { textOf } from '../../shared/text';
import { addCommands, isQuickControl, type LiveControl, type Outcome } from '../live/commands';
import { afterQueue } from '../live/game_queue';
import { kindOf } from '../live/result_line';
import { messageOf, sendCommand, sendOnce } from '../live/send';
import { after } from '../operations';
import { state } from '../state';

/** Writes the hoard builder's status line. */
export const showHoardStatus = (text: string, kind?: LineKind) => setLine(byId('hoardStatus'), text, kind);

/** Takes on the commands that run a plan in the game. */
export function wireHoardRun(): void {
  addCommands(['hoard_set_plan'], { payload: hoardPlanPayload, after: showOutcome });
  addCommands(['hoard_start'], { payload: planToRun, before: sendPlan, after: showOutcome });
  addCommands(['hoard_stop', 'hoard_status', 'hoard_clear'], { after: showOutcome });
  after('otherPc', forgetRun);
}

/** The earlier PC's hoard goes on, out of this phone's reach. */
function forgetRun(): void {
  told++;
  showHoardStatus('Plan is saved on this phone.');
}

/** The plan holds the last sound number of each field, which may not be the one that is shown. */
export const checkWaveNumbers = () => checkNumbers(byId('hoardWaveSettings'));

/** A slot of the quick menu runs the plan that the game has, as it does there. */
const planToRun = (_: ActionId, control: LiveControl): Payload =>
  isQuickControl(control) ? {} : hoardPlanPayload();

function hoardPlanPayload() {
  checkWaveNumbers();
  const [empty] = emptyWaveNumbers(state.hoard.waves);
  if (empty) throw new Error(`Wave ${empty} needs at least one actor.`);
  return { waves: wavesPayload(state.hoard.waves) };
}

async function sendPlan(payload: Payload): Promise<void> {
  const { waves } = payload;
  if (!waves) return;
  delete payload.waves;
  const reply = await sendOnce('hoard_set_plan', { waves }, TIME_LIMITS.quick);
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

/** The game reports its hoard only when it is asked. One that queues the question itself is not asked for ever. */
async function followRun(asked: number, tries = 3): Promise<void> {
  const outcome = await sendCommand('hoard_status', {}).catch(() => undefined);
  if (asked !== told) return;
  if (outcome?.ok && !outcome.queued) showOutcome(outcome);
  else if (tries > 1) afterQueue(() => followRun(asked, tries - 1));
  else showHoardStatus('The game does not say how the hoard goes.', 'warning');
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
