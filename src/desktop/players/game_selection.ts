import { callHost } from '../../bridges/desktop_contract';
import { type ActionData, type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { type Loan, lend, ownerNow, untilSelected, untilTick } from '../../bridges/selection_wait';
import { choosePlayer, expectSelected } from '../../shared/chosen_player';
import { byId } from '../../shared/dom/elements';
import { type Player, playerValue, resolveTargetValue } from '../../shared/players';
import { textOf, withFullStop } from '../../shared/text';
import { bridgeAction } from '../shell/actions';
import { setOutput } from '../shell/form';
import { actionSucceeded, resultMessage, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { slotOf } from './scopes_model';

// The game selects one player, whom its older commands reach. All windows, phones and the game's own menu move that
// selection, so the player whom the user has named is kept apart from it. A command that names its player leaves the
// selection alone: another window may have made it a moment ago, for a command of the older kind.

type Selecting = Pick<GameStatus, 'selected_player' | 'selected_player_index'> | ActionData;

const selectedPlayer = ({ selected_player, selected_player_index }: Selecting): Player => ({
  index: slotOf(selected_player_index),
  name: textOf(selected_player),
});

/** The target value of the player whom a status or a reply of the game selects; empty for nobody. */
export const selectedTargetFromStatus = (record: Selecting) => playerValue(selectedPlayer(record));

type Selection = Awaited<ReturnType<typeof untilSelected>>;

/** The choice that the page waits for. */
let latest: { target: string; outcome: Promise<Selection> } | undefined;
/** How much work is under way for which the game selects other players than the named one. */
let borrowers = 0;
/** Whose selection this page has moved for a command, until he has it back. */
let loan: Loan | undefined;
/** Settles when the player from whom the selection was borrowed last has it back. */
let returned = Promise.resolve();

function settle(): void {
  state.selectionSettled = !latest && !borrowers;
}

/**
 * Has the game select a player. Answers ok only when it selects exactly this one and was not asked for another
 * meanwhile: what follows must not hit anybody else. `party` is the one in which the player was chosen. He stays selected
 * unless the selection is only `lent` to him.
 */
export function selectInGame(
  target: string,
  party: readonly Player[] = state.players,
  lent?: Loan,
): Promise<Selection> {
  loan = lent;
  if (latest?.target === target) return latest.outcome;
  state.named = expectSelected(state.named, choosePlayer(target, party));
  // When all is over the game may select whom it did before. Its status has no news then, and yet it has to be followed.
  state.playerSelectSyncPending = true;
  state.selectionSettled = false;
  const number = ++state.selectionsAsked;
  const wanted = () => number === state.selectionsAsked;
  const outcome = ask(target, party, wanted).then((selection) => {
    if (wanted()) latest = undefined;
    settle();
    return selection;
  });
  latest = { target, outcome };
  return outcome;
}

/** Resolves when the page no longer waits for the game to select this player. */
export const selectionEnds = (target: string) => (latest?.target === target ? latest.outcome : undefined);

const order = (target: string) =>
  bridgeAction('set_target_player', { target_player: target }, TIME_LIMITS.naming);

async function ask(target: string, party: readonly Player[], wanted: () => boolean): Promise<Selection> {
  const reply = await order(target);
  const data = unwrapActionData(reply);
  // The game may leave the choice to its next tick, and may have made one whose answer was lost.
  const open = data.queued === true || reply.unanswered;
  const later = open && (await untilSelected({ target, party, look: lookAtGame, wanted, again: order }));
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

/** Who plays at this moment, and whom the game selects. */
interface PartyNow {
  players: readonly Player[];
  /** The host's slot; null when the game does not say. */
  host: number | null;
  selected: string;
  queue: number;
}

type PartyReading = ({ ok: true } & PartyNow) | { ok: false; message: string };

/** Reads who plays at this moment. Readings of the status loop may be seconds old, and seats change. */
export async function readParty(): Promise<PartyReading> {
  const reply = await callHost('bridgeRequest', {
    method: 'GET',
    path: '/status',
    timeoutMs: TIME_LIMITS.naming,
  });
  const status: GameStatus = reply.data ?? {};
  if (!reply.ok || status.ok !== true) {
    const reason = textOf(status.message) || textOf(reply.message) || 'the game did not answer.';
    return {
      ok: false,
      message: `Nothing was sent, because the party could not be read: ${withFullStop(reason)}`,
    };
  }
  const { players = [], host_player_index, queue = 0 } = status;
  const selected = resolveTargetValue(selectedTargetFromStatus(status), players);
  return { ok: true, players, host: slotOf(host_player_index), selected, queue };
}

async function lookAtGame(): Promise<PartyNow | undefined> {
  const party = await readParty();
  return party.ok ? party : undefined;
}

/** Where a command finds the player it is for: his present value, or why it must not go out. */
export type Receiver = { ok: true; player: string } | { ok: false; message: string };

/** Finds a player just before a command that names him, whatever seat he has by now. */
export async function findReceiver(target: string, party: readonly Player[]): Promise<Receiver> {
  return receiverIn(await readParty(), target, party);
}

function receiverIn(now: PartyReading, target: string, party: readonly Player[]): Receiver {
  if (!now.ok) return now;
  const player = resolveTargetValue(target, now.players, party);
  return player ? { ok: true, player } : { ok: false, message: `${target} is no longer in the party.` };
}

/** Has the game select a player for a command, once it has made the choices before. */
export async function selectForCommand(target: string, party: readonly Player[]): Promise<Receiver> {
  await returned;
  await latest?.outcome;
  const now = await readParty();
  if (latest) return selectForCommand(target, party);
  const receiver = receiverIn(now, target, party);
  if (!now.ok || !receiver.ok) return receiver;
  const { player } = receiver;
  const selection = await selectInGame(player, now.players, lend(loan, now, player));
  return selection.ok ? { ok: true, player: selection.selected } : selection;
}

/** Does work for which the game has to select players, and then has it select whomever it did before. */
export async function borrowSelection<Result>(work: () => Promise<Result>): Promise<Result> {
  borrowers++;
  settle();
  try {
    return await work();
  } finally {
    borrowers--;
    returned = giveBack().finally(settle);
  }
}

async function giveBack(): Promise<void> {
  const now = loan && (await lookAtGame());
  // Whoever else needs the selection by now gives it back.
  if (!loan || borrowers || latest) return;
  const owner = ownerNow(loan, now);
  loan = undefined;
  if (!owner) return;
  await order(owner);
  await untilTick();
}
