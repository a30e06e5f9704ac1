import { type ActionData, type ActionReply, type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { type Player, playerValue, targetName } from '../../shared/players';
import { textOf } from '../../shared/text';
import { bridgeAction } from '../shell/actions';
import { appendActivity, report } from '../shell/activity';
import { setOutput } from '../shell/form';
import { resultMessage, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { bridgeStatus } from '../status/status_loop';
import { resolveTargetValue, slotOf } from './scopes_model';
import { updateBoostTargetSummary } from './scopes_summary';

type NamedByGame = Pick<GameStatus, 'selected_player' | 'selected_player_index'> | ActionData;

/** The player whom the game names, in a status or in a reply. */
function namedByGame(record: NamedByGame): Player {
  return { index: slotOf(record.selected_player_index), name: textOf(record.selected_player) };
}

/** The target value of the player whom the game names; empty for nobody. */
export function selectedTargetFromStatus(record: NamedByGame): string {
  return playerValue(namedByGame(record));
}

/** Writes what became of the named player on every tab that acts on it. */
export function sayTarget(text: string, kind: LineKind, ...others: string[]): void {
  for (const id of ['bookmarkTargetSummary', 'bl4TargetSummary', 'movementStatus', ...others])
    setLine(byId(id), text, kind);
}

interface TargetOptions {
  /** Leaves the party-action scope as it is. */
  keepBoostScope?: boolean;
  /** Reads no status afterwards. */
  skipStatus?: boolean;
  /** A run over several players moves the named player itself; everybody else cancels such a run. */
  fromScopedRun?: boolean;
}

/**
 * Makes a player the named one, on the page and in the game; the empty value means nobody.
 * Answers ok only when the game confirmed exactly this player: what follows must not hit another one.
 */
export async function setTarget(
  value: string,
  { keepBoostScope = false, skipStatus = false, fromScopedRun = false }: TargetOptions = {},
): Promise<ActionReply | undefined> {
  const target = textOf(value);
  if (!keepBoostScope) state.boostTargetScope = 'selected';
  if (!fromScopedRun) cancelScopedRun();
  const generation = ++state.targetSetGeneration;
  state.unconfirmedTargetValue = '';
  state.pendingTargetValue = target;
  state.selectedTarget = target;
  state.selectedTargetName = target && (targetName(target) || state.selectedTargetName);
  updateBoostTargetSummary();
  if (!target) {
    sayTarget('Named player: none', 'warning', 'devTargetSummary');
    return undefined;
  }
  if (!skipStatus) sayTarget(`Setting target ${target}...`, 'warning', 'devTargetSummary', 'invStatus');

  const answer = await bridgeAction('set_target_player', { target_player: target }, TIME_LIMITS.naming);
  if (generation !== state.targetSetGeneration) return refusal('Named player selection changed.');
  setOutput(byId('statusOutput'), answer);
  const reply = confirmation(target, answer);
  state.pendingTargetValue = '';
  if (reply.data?.ok === true)
    await confirmTarget(selectedTargetFromStatus(reply.data) || target, skipStatus);
  else {
    const reason = resultMessage(reply);
    loseTarget(target, reason);
    // A run reports its players itself.
    if (!fromScopedRun) report(`${target} is not the named player: ${reason}`, 'bad');
  }
  return reply;
}

const refusal = (message: string): ActionReply => ({ ok: false, data: { ok: false, message }, message });

/** The game's reply, or a refusal when it did not name this very player. */
function confirmation(target: string, reply: ActionReply): ActionReply {
  const data = unwrapActionData(reply);
  if (data.queued === true)
    return refusal('The named player selection is queued. Wait for the game to confirm it.');
  const named = selectedTargetFromStatus(data);
  if (data.ok !== true || !named || named === target) return reply;
  // The player may have moved to another slot. With a namesake in the party it may be the wrong one.
  if (resolveTargetValue(target, [namedByGame(data)], state.players) === named) return reply;
  return refusal(`The game selected ${named} instead. Refresh players and choose again.`);
}

async function confirmTarget(target: string, skipStatus: boolean): Promise<void> {
  state.selectedTarget = target;
  state.selectedTargetName = targetName(target);
  // The game may have named this player all along; then its status has no news, and yet the lists have to follow.
  state.playerSelectSyncPending = true;
  sayTarget(`Named player: ${state.selectedTargetName || target}`, 'ok', 'invStatus');
  updateBoostTargetSummary();
  if (!skipStatus) await bridgeStatus({ quiet: true });
}

function loseTarget(target: string, reason: string): void {
  state.unconfirmedTargetValue = target;
  state.selectedTarget = '';
  state.selectedTargetName = '';
  // The lists still show the choice.
  state.playerSelectSyncPending = true;
  updateBoostTargetSummary();
  sayTarget(reason, 'bad', 'devTargetSummary', 'invStatus');
}

function cancelScopedRun(): void {
  if (!state.scopedRunActive) return;
  state.scopedRunId++;
  state.scopedRunActive = false;
  appendActivity('Cancelled scoped boost — named player changed.');
}

export const GAME_OFF = 'The game is not connected: launch Borderlands 4 with Qeltmod loaded.';

/** The confirmation that is under way for a command. Commands for the same player share it. */
let confirming: { target: string; generation: number; problem: Promise<string> } | undefined;

const underWay = (target: string) =>
  confirming?.target === target && confirming.generation === state.targetSetGeneration
    ? confirming
    : undefined;

/**
 * Has the game name this player, just before a command for it: a phone or the game's own menu may have named
 * another one since the last reading. Answers why nothing may be sent; empty when it may.
 */
export function confirmPlayer(target: string, { fromScopedRun = false } = {}): Promise<string> {
  const shared = underWay(target);
  if (shared) return shared.problem;
  const problem: Promise<string> = setTarget(target, {
    keepBoostScope: true,
    skipStatus: true,
    fromScopedRun,
  }).then((reply) => {
    if (confirming?.problem === problem) confirming = undefined;
    if (!reply) return 'No party player selected.';
    return reply.data?.ok === true ? '' : resultMessage(reply);
  });
  confirming = { target, generation: state.targetSetGeneration, problem };
  return problem;
}

/** Why nothing may be done to the named player now; empty when it may. */
export function namedBoostTargetProblem(): string {
  if (!state.bridgeOnline) return GAME_OFF;
  if (state.pendingTargetValue && !underWay(state.pendingTargetValue))
    return 'Waiting for the game to confirm the named player. Try the action again once confirmed.';
  if (state.unconfirmedTargetValue)
    return 'The game has not confirmed the named player. Refresh players or choose a player again.';
  return state.selectedTarget ? '' : 'Choose a named player before sending to Named Player.';
}
