import { CHANGED } from '../../bridges/selection_wait';
import { choosePlayer, namePlayer } from '../../shared/chosen_player';
import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { type Player, targetName } from '../../shared/players';
import { textOf } from '../../shared/text';
import { appendActivity, latestResult, report, withdrawResult } from '../shell/activity';
import { state } from '../state';
import { APP_SILENT, bridgeStatus, GAME_OFF } from '../status/status_loop';
import { type Receiver, selectForCommand, selectInGame, selectionEnds } from './game_selection';
import { updateBoostTargetSummary } from './scopes_summary';

/** Writes what became of the named player on every tab that acts on it. */
export function sayTarget(text: string, kind: LineKind, ...others: string[]): void {
  for (const id of ['bookmarkTargetSummary', 'bl4TargetSummary', 'movementStatus', ...others])
    setLine(byId(id), text, kind);
}

/**
 * Names the player whom the user has picked, on the page and in the game; the empty value means nobody.
 * `keepBoostScope` leaves the party-action scope as it is.
 */
export async function setTarget(value: string, { keepBoostScope = false } = {}): Promise<void> {
  const target = textOf(value);
  if (!keepBoostScope) state.boostTargetScope = 'selected';
  cancelScopedRun();
  const generation = ++state.targetSetGeneration;
  state.named = namePlayer(state.named, choosePlayer(target, state.players));
  updateBoostTargetSummary();
  if (!target) return sayTarget('Named player: none', 'warning', 'devTargetSummary');
  sayTarget(`Setting target ${target}...`, 'warning', 'devTargetSummary', 'invStatus');
  const resultBefore = latestResult();

  const selection = await selectInGame(target);
  if (generation !== state.targetSetGeneration) return;
  if (selection.ok) await confirmTarget(selection.selected);
  else loseTarget(target, selection.message, latestResult() !== resultBefore);
}

async function confirmTarget(target: string): Promise<void> {
  state.named = { ...state.named, chosen: choosePlayer(target, state.players), pick: 'made' };
  sayTarget(`Named player: ${targetName(target) || target}`, 'ok', 'invStatus');
  updateBoostTargetSummary();
  await bridgeStatus({ quiet: true });
}

/** What the page said of the last pick that the game had not made. */
let latestLoss = '';

/** The game has selected the player later than this page waited. */
export function withdrawLoss(): void {
  if (latestLoss) withdrawResult(latestLoss);
  latestLoss = '';
}

function loseTarget(target: string, reason: string, hasGoneOn: boolean): void {
  state.named = { ...state.named, pick: 'refused' };
  updateBoostTargetSummary();
  sayTarget(reason, 'bad', 'devTargetSummary', 'invStatus');
  latestLoss = `${target} is not the named player: ${reason}`;
  // A command names its player too, and may have reached him meanwhile. Whoever no longer reads that does it again.
  if (hasGoneOn) appendActivity(latestLoss);
  else report(latestLoss, 'bad');
}

function cancelScopedRun(): void {
  if (!state.scopedRunActive) return;
  state.scopedRunId++;
  state.scopedRunActive = false;
  appendActivity('Cancelled scoped boost — named player changed.');
}

/** Why no command reaches the game, while none does. */
export const gameAway = () => (state.appSilent ? APP_SILENT : GAME_OFF);

/** How a command has a player selected. */
export interface Confirmation {
  /** The party in which the player was chosen. */
  party?: readonly Player[];
  /** Any run over several players ends, unless it is this run that asks. */
  fromScopedRun?: boolean;
}

/**
 * Has the game select a player, just before a command that reaches whomever it selects: a phone or the game's own
 * menu may have selected another one since the last reading.
 */
export async function selectReceiver(
  target: string,
  { party = state.players, fromScopedRun = false }: Confirmation = {},
): Promise<Receiver> {
  if (!target) return { ok: false, message: 'No party player selected.' };
  if (!fromScopedRun) cancelScopedRun();
  return selectForCommand(target, party);
}

/** Has the game select a player before such a command. Answers why nothing may be sent; empty when it may. */
export async function confirmPlayer(target: string): Promise<string> {
  const receiver = await selectReceiver(target);
  return receiver.ok ? '' : receiver.message;
}

/** Why no command can be meant for the named player who is shown now; empty when one can. */
export function namedPlayerProblem(): string {
  if (!state.bridgeOnline) return gameAway();
  if (state.named.pick === 'refused')
    return 'The game has not confirmed the named player. Refresh players or choose a player again.';
  return state.selectedTarget ? '' : 'Choose a named player before sending to Named Player.';
}

/**
 * Why nothing may be done to whomever the game selects as the named player; empty when it may. Whoever presses a
 * button right after the pick waits for the game to confirm it.
 */
export async function namedBoostTargetProblem(): Promise<string> {
  const generation = state.targetSetGeneration;
  if (state.bridgeOnline && state.named.pick === 'awaited') await selectionEnds(state.selectedTarget);
  return generation === state.targetSetGeneration ? namedPlayerProblem() : CHANGED;
}
