import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { type Loan, lend, ownerNow, untilSelected, untilTick } from '../../bridges/selection_wait';
import {
  choosePlayer,
  expectSelected,
  followNamed,
  NOBODY_NAMED,
  namePlayer,
  presentValue,
} from '../../shared/chosen_player';
import { all } from '../../shared/dom/elements';
import { fillSelect } from '../../shared/dom/select';
import { readStored, writeStored } from '../../shared/platform/storage';
import { type Player, playerLabel, playerValue, resolveTargetValue } from '../../shared/players';
import { textOf } from '../../shared/text';
import { inTurn } from '../live/press_queue';
import { readParty } from '../live/receiver';
import { after, operations } from '../operations';
import { state } from '../state';
import { fetchStatus, gatewayAction } from './gateway';
import { outdateReadings, refreshStatus } from './refresh';
import { stayConnected } from './same_pc';
import { targetOfGame } from './targets_model';

const KEY = 'qelt.mobile.target.v1';
let push: ReturnType<typeof setTimeout> | undefined;
/** The game's selection, while it is lent to a command of this phone. */
let loan: Loan | undefined;

/** The lists in which a player is chosen. All of them always show the same choice. */
export const targetSelects = () => all<HTMLSelectElement>('select[data-player-target]');

const storeTarget = (target: string) => writeStored(KEY, { target });

/** Chooses the player of the last visit, who is there again once the party is known. */
export function recallTarget(): void {
  const value = textOf(readStored<{ target?: string }>(KEY, {}).target);
  state.named = { ...NOBODY_NAMED, chosen: { value, party: [], away: value !== '' } };
}

/** Lets every list of players change the target. */
export function wireTargets(): void {
  for (const select of targetSelects())
    select.addEventListener('change', () => onTargetSelectChange(select.value));
  after('otherPc', forgetTarget);
}

/** Another PC may have a player of the same name. */
function forgetTarget(): void {
  clearTimeout(push);
  loan = undefined;
  state.named = NOBODY_NAMED;
  state.targetEpoch++;
  storeTarget('');
}

/** The player whom commands address; empty when nobody is chosen, or he is away. */
export const currentTarget = () => presentValue(state.named.chosen);

/** Takes over what a report with a party tells of the chosen player, and of whom somebody has picked elsewhere. */
export function followTarget(status: GameStatus): void {
  const { players } = state;
  // Whom the game selects for a command of this phone is nobody's pick.
  const selected = loan ? undefined : targetOfGame(status, players);
  state.named = followNamed(state.named, players, selected, status.queue);
}

/** Shows the party and the choice in all lists of players: what they show is whom commands address. */
export function fillPlayerSelects(): void {
  const { players } = state;
  // Between two maps, or when the game is off, there is no party. Whom the game selects after that is nobody's pick.
  if (!players.length) state.named = followNamed(state.named, players, '');
  const prompt = players.length ? 'Choose player' : 'No players loaded';
  const choices = [
    { value: '', label: prompt },
    ...players.map((player) => ({ value: playerValue(player), label: playerLabel(player), data: true })),
  ];
  const unusable = !state.online || !players.length;
  for (const select of targetSelects()) {
    fillSelect(select, choices, currentTarget());
    if (select.disabled !== unusable) select.disabled = unusable;
  }
  if (state.named.chosen.value) storeTarget(state.named.chosen.value);
}

function onTargetSelectChange(value: string): void {
  const target = textOf(value);
  state.named = namePlayer(state.named, choosePlayer(target, state.players));
  state.targetEpoch++;
  storeTarget(target);
  fillPlayerSelects();
  operations.updateConnectionChrome();
  clearTimeout(push);
  // The game then reports the values of this player, which need not wait for the next poll.
  push = setTimeout(pushSelectedTarget, 150);
}

/** Tells the game whom the user has chosen, so that the phone and the desktop tools mean the same player. */
async function pushSelectedTarget(): Promise<void> {
  if (!currentTarget() || !state.online) return;
  // What was pressed before may reach whom the game selects, and that is still the player of that press.
  const selects = inTurn(['set_target_player'], async () => {
    loan = undefined;
    if (currentTarget()) await selectInGame(currentTarget(), state.players);
  });
  // He stays chosen when the game does not select him: most commands name their player.
  await selects.then(refreshStatus, () => {});
}

/**
 * Has the game select a player for a command whose turn it is, and whomever it did before once that turn is over. Rejects
 * with a sentence for the user when it does not select him.
 */
export async function pinTarget(target: string): Promise<void> {
  const { players: party } = state;
  const now = lookAt(await readParty(stayConnected()));
  const player = resolveTargetValue(target, now.players, party);
  if (!player) throw new Error(`${target} left the party; stopped.`);
  if (now.selected === player && !now.queue) return;
  // That comes after everything pressed by now, which may borrow the selection too.
  if (!loan) void inTurn(['set_target_player'], giveBack).then(endLoan, endLoan);
  loan = lend(loan, now, player);
  await selectInGame(player, now.players);
}

async function giveBack(check: () => void): Promise<void> {
  const owner = loan && ownerNow(loan, await look());
  check();
  if (!owner) return;
  await order(owner);
  await untilTick();
}

function endLoan(): void {
  loan = undefined;
  outdateReadings();
}

const order = (target_player: string) =>
  gatewayAction('set_target_player', { target_player }, TIME_LIMITS.naming);

/** Has the game select a player of this party, and waits until it does, which may take until its next tick. */
async function selectInGame(target: string, party: readonly Player[]): Promise<void> {
  state.named = expectSelected(state.named, choosePlayer(target, party));
  const { ok, data } = await order(target);
  if (!ok) throw new Error(data.message || data.error || 'Could not set target player.');
  if (!data.queued) return;
  // Whoever is chosen meanwhile has to wait: this player is still the one of the press.
  const selection = await untilSelected({ target, party, look, wanted: () => true, again: order });
  if (!selection.ok) throw new Error(selection.message);
}

async function look() {
  const reply = await fetchStatus().catch(() => undefined);
  return reply && lookAt(reply.data);
}

function lookAt({ players = [], ...status }: GameStatus) {
  return { players, selected: targetOfGame(status, players), queue: status.queue };
}
