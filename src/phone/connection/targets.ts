import { TIME_LIMITS } from '../../bridges/game_contract';
import { untilSelected } from '../../bridges/selection_wait';
import { showMessage } from '../../shared/dom/dialogs';
import { all } from '../../shared/dom/elements';
import { fillSelect } from '../../shared/dom/select';
import { readStored, writeStored } from '../../shared/platform/storage';
import { playerLabel, playerValue, resolveTargetValue } from '../../shared/players';
import { errorText, textOf } from '../../shared/text';
import { after, operations } from '../operations';
import { state } from '../state';
import { fetchStatus, gatewayAction } from './gateway';
import { refreshStatus } from './refresh';
import { targetOfGame } from './targets_model';

const KEY = 'qelt.mobile.target.v1';
let push: ReturnType<typeof setTimeout> | undefined;

/** The lists in which a player is chosen. All of them always show the same choice. */
export const targetSelects = () => all<HTMLSelectElement>('select[data-player-target]');

export const storedTarget = () => textOf(readStored<{ target?: string }>(KEY, {}).target);
export const storeTarget = (target: string) => writeStored(KEY, { target });

/** Lets every list of players change the target. */
export function wireTargets(): void {
  for (const select of targetSelects())
    select.addEventListener('change', () => onTargetSelectChange(select.value));
  after('otherPc', forgetTarget);
}

/** Another PC may have a player of the same name. */
function forgetTarget(): void {
  clearTimeout(push);
  Object.assign(state, { selectedTarget: '', pendingTarget: '', targetInvalidated: false });
  state.targetEpoch++;
  storeTarget('');
}

/** The player whom commands address; empty when nobody is chosen. */
export const currentTarget = () => state.selectedTarget;

/** Shows the party and the choice in all lists of players: what they show is whom commands address. */
export function fillPlayerSelects(): void {
  const { players } = state;
  const wanted = resolveTargetValue(state.selectedTarget, players) || state.selectedTarget;
  const prompt = players.length ? 'Choose player' : 'No players loaded';
  const choices = [
    { value: '', label: prompt },
    ...players.map((player) => ({ value: playerValue(player), label: playerLabel(player), data: true })),
  ];
  const unusable = !state.online || !players.length;
  for (const select of targetSelects()) {
    fillSelect(select, choices, wanted);
    if (select.disabled !== unusable) select.disabled = unusable;
  }
  if (players.length) state.selectedTarget = resolveTargetValue(wanted, players);
  if (state.selectedTarget) storeTarget(state.selectedTarget);
}

function onTargetSelectChange(value: string): void {
  const target = textOf(value);
  state.selectedTarget = target;
  state.pendingTarget = target;
  state.targetInvalidated = false;
  state.targetEpoch++;
  storeTarget(target);
  fillPlayerSelects();
  operations.updateConnectionChrome();
  clearTimeout(push);
  // The game then reports the values of this player, which need not wait for the next poll.
  push = setTimeout(async () => (await pushSelectedTarget()) && refreshStatus(), 150);
}

/**
 * Tells the game whom to address, so that the phone and the desktop tools mean the same player. Answers his present
 * value; the empty text when the game does not address him.
 */
export async function pushSelectedTarget({ quiet = true } = {}): Promise<string> {
  const target = currentTarget();
  if (!target || !state.online) return '';
  try {
    return await pinTarget(target);
  } catch (error) {
    if (!quiet) showMessage(errorText(error));
    return '';
  }
}

/**
 * Has the game address a player, waits until it does, which may take until its next tick, and answers his present
 * value: he may have changed seats since the last report. Rejects with a sentence for the user when it does not.
 * A command that names him need not wait: it reaches him also while others have the game address somebody else.
 */
export async function pinTarget(target: string, { wait = true } = {}): Promise<string> {
  const { players: party, targetEpoch } = state;
  const order = (target_player: string) =>
    gatewayAction('set_target_player', { target_player }, TIME_LIMITS.naming);
  let present = target;
  let reply = await order(target);
  if (!reply.ok) {
    present = resolveTargetValue(target, (await look()).players, party);
    if (present && present !== target) reply = await order(present);
  }
  const { ok, data } = reply;
  if (!ok) throw new Error(data.message || data.error || 'Could not set target player.');
  if (!data.queued || !wait) return present;
  const wanted = () => targetEpoch === state.targetEpoch;
  const selection = await untilSelected({ target, party, look, wanted, again: order });
  if (!selection.ok) throw new Error(selection.message);
  return selection.selected;
}

async function look() {
  const reply = await fetchStatus().catch(() => undefined);
  const { players = [], ...status } = reply?.data ?? {};
  return { players, selected: targetOfGame(status, players), queue: status.queue };
}
