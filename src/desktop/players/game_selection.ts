import { callHost } from '../../bridges/desktop_contract';
import { type ActionData, type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { untilSelected } from '../../bridges/selection_wait';
import { byId } from '../../shared/dom/elements';
import { type Player, playerValue, resolveTargetValue } from '../../shared/players';
import { textOf } from '../../shared/text';
import { bridgeAction } from '../shell/actions';
import { setOutput } from '../shell/form';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { slotOf } from './scopes_model';

// The game selects one player, whom its commands reach. The page asks for that player before each command, so the
// selection wanders, while the player whom the user has named stays.

type Selecting = Pick<GameStatus, 'selected_player' | 'selected_player_index'> | ActionData;

const selectedPlayer = ({ selected_player, selected_player_index }: Selecting): Player => ({
  index: slotOf(selected_player_index),
  name: textOf(selected_player),
});

/** The target value of the player whom a status or a reply of the game selects; empty for nobody. */
export const selectedTargetFromStatus = (record: Selecting) => playerValue(selectedPlayer(record));

type Selection = { ok: true; selected: string } | { ok: false; message: string };

/** What the game was asked for last, until it has answered. */
let latest: { target: string; outcome: Promise<Selection> } | undefined;

/**
 * Has the game select a player. Answers ok only when it selects exactly this one and was not asked for another
 * meanwhile: what follows must not hit anybody else.
 */
export function selectInGame(target: string): Promise<Selection> {
  if (latest?.target === target) return latest.outcome;
  const number = ++state.selectionsAsked;
  const wanted = () => number === state.selectionsAsked;
  const outcome = ask(target, wanted).then((selection) => {
    // A choice without an answer may still be made.
    if (selection.ok) state.expectedSelections = [selection.selected];
    else state.expectedSelections.push(target);
    if (wanted()) latest = undefined;
    state.selectionSettled = !latest;
    return selection;
  });
  latest = { target, outcome };
  state.selectionSettled = false;
  return outcome;
}

async function ask(target: string, wanted: () => boolean): Promise<Selection> {
  const party = state.players;
  const reply = await bridgeAction('set_target_player', { target_player: target }, TIME_LIMITS.naming);
  const data = unwrapActionData(reply);
  // The game may leave the choice to its next tick.
  const later = data.queued === true && (await untilSelected({ target, party, look, wanted }));
  if (!wanted()) return { ok: false, message: 'Named player selection changed.' };
  setOutput(byId('statusOutput'), reply);
  if (later) return later;
  return actionSucceeded(reply)
    ? confirmed(target, data, party)
    : { ok: false, message: resultMessage(reply) };
}

function confirmed(target: string, data: ActionData, party: readonly Player[]): Selection {
  const selected = selectedTargetFromStatus(data) || target;
  // The player may have moved to another slot. With a namesake in the party it may be the wrong one.
  if (selected === target || resolveTargetValue(target, [selectedPlayer(data)], party) === selected)
    return { ok: true, selected };
  return { ok: false, message: `The game selected ${selected} instead. Refresh players and choose again.` };
}

async function look() {
  const reply = await callHost('bridgeRequest', {
    method: 'GET',
    path: '/status',
    timeoutMs: TIME_LIMITS.naming,
  });
  const status: GameStatus = reply.data ?? {};
  return { players: status.players ?? [], selected: selectedTargetFromStatus(status) };
}

let borrowers = 0;

/** Does work for which the game has to select other players. Afterwards it selects the named one again. */
export async function borrowSelection<Result>(work: () => Promise<Result>): Promise<Result> {
  borrowers++;
  try {
    return await work();
  } finally {
    borrowers--;
    const named = state.selectedTarget;
    if (!borrowers && named && state.expectedSelections.some((other) => other !== named))
      void selectInGame(named);
  }
}
