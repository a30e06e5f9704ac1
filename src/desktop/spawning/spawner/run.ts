/*
 * Runs a spawner command from press to report. The form is read first, then come the risk
 * question, the checks of required fields and, for spawns near the selected player, the check of
 * that player; a failure at one of these ends the run before anything is sent. After sending, the
 * log is read and judged together with the reply, and the outcome goes to the result box, the
 * status line and the activity list. The log can also be read by itself.
 */
import { callHost, hostOffers } from '../../../bridges/desktop_contract';
import type { ActionId, Payload } from '../../../bridges/game_contract';
import { confirmAction } from '../../../shared/dom/dialogs';
import { byId } from '../../../shared/dom/elements';
import { NEEDS_AI_ACTOR } from '../../../shared/game/spawner_payload';
import { borrowSelection } from '../../players/game_selection';
import { confirmPlayer } from '../../players/targets';
import { bridgeAction, humanActionLabel } from '../../shell/actions';
import { appendActivity, showResult } from '../../shell/activity';
import { setOutput } from '../../shell/form';
import { state } from '../../state';
import { devSpawnerPayload, tell } from './form';
import {
  analyzeDevSpawnerOutcome,
  devSpawnerResultText,
  formatDevSpawnerLogTail,
  type LogTail,
  SPAWNS,
} from './outcome';

const TIME_LIMIT = 45_000;
/**
 * The analysis sees no more than this: if the command's own line is older, the last 60 lines are
 * judged instead.
 */
const LOG_LINES = 160;

/** These cannot harm the game, and run without the question. */
const LIGHT: readonly ActionId[] = [
  'dev_spawner_set_aggro',
  'dev_spawner_set_anchor',
  'dev_spawner_reaggro',
  'dev_spawner_anchor_info',
  'dev_spawner_status',
  'dev_spawner_clear',
];

const show = (text: string) => setOutput(byId('devSpawnerOutput'), text);

/** Sends a command with what the form says at this moment, and tells what came of it. */
export async function runDevSpawnerAction(action: ActionId): Promise<void> {
  // Form and player are both taken before the first await, so what is edited or selected while the
  // question is open does not alter this command.
  const payload = devSpawnerPayload();
  const player = state.selectedTarget;
  if (!LIGHT.includes(action) && !(await devSpawnerConfirm())) return stop('Dev Spawner action cancelled.');
  if (NEEDS_AI_ACTOR.includes(action) && !payload.dev_ai_name)
    return stop('Select or enter an AI Actor Def / Cache value first.');
  if (action === 'dev_spawner_barrel_logo' && !payload.dev_logo_text)
    return stop(
      'Enter one or more Barrel Logo text lines before running the command.',
      'Barrel Logo text is required.',
    );
  // The game spawns near the player whom it has named, and a phone may have named another one.
  const isNear = SPAWNS.includes(action) && payload.anchor === 'selected';
  // The player check and the sending run in the same callback, so both fall within the borrowed
  // selection.
  return borrowSelection(async () => {
    const problem = isNear && (await confirmPlayer(player));
    // For a command that needs no player check, problem is false and the command is sent straight
    // away.
    if (!problem) return send(action, payload);
    show(problem);
    tell(`Dev Spawner action failed: ${problem}`, 'bad');
  });
}

function stop(reason: string, status = reason): void {
  show(reason);
  tell(status, 'warning');
}

async function devSpawnerConfirm(): Promise<boolean> {
  // A yes holds as long as the page's state does; a no leaves the flag false, so the next risky
  // command asks again.
  if (state.devSpawnerWarningAccepted) return true;
  state.devSpawnerWarningAccepted = await confirmAction({
    message:
      'Experimental Dev Spawner tools can crash the game, corrupt saves, or affect other players in your lobby.\n\nOnly continue if you understand the risk.',
    action: 'Continue',
    danger: true,
    careful: true,
  });
  if (state.devSpawnerWarningAccepted)
    tell('Experimental Dev Spawner actions enabled for this app session.', 'warning');
  return state.devSpawnerWarningAccepted;
}

async function send(action: ActionId, payload: Payload): Promise<void> {
  const sending = `Sending ${humanActionLabel(action)}...`;
  appendActivity(sending);
  showResult(sending);
  show(sending);
  byId<HTMLDetailsElement>('devResultFold').open = true;
  const reply = await bridgeAction(action, payload, TIME_LIMIT);
  // Read after the reply has come, so that the log can already hold the command's report.
  const tail = await readDevSpawnerLogTail();
  const analysis = analyzeDevSpawnerOutcome(action, reply, tail);
  show(`${devSpawnerResultText(action, payload, reply, analysis)}\n\n${formatDevSpawnerLogTail(tail)}`);
  tell(analysis.status, analysis.kind);
  appendActivity(`${action}: ${analysis.status}`);
}

async function readDevSpawnerLogTail(): Promise<LogTail> {
  // A host without the reader gives a failed tail instead of an error, so a command is still
  // judged by its reply.
  if (!hostOffers('readSdkLogTail'))
    return { ok: false, message: 'SDK log reader is not available in this app build.' };
  return callHost('readSdkLogTail', { lines: LOG_LINES });
}

/** Shows the end of the game's log in the result box. */
export async function refreshDevSpawnerLogTail(): Promise<void> {
  show('Reading SDK log...');
  byId<HTMLDetailsElement>('devResultFold').open = true;
  const tail = await readDevSpawnerLogTail();
  show(formatDevSpawnerLogTail(tail));
  if (tail.ok) tell('SDK log refreshed.', 'ok');
  else tell('SDK log could not be read.', 'warning');
  appendActivity(tail.ok ? 'Dev Spawner SDK log refreshed.' : 'Dev Spawner SDK log unavailable.');
}
