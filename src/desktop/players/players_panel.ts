import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import {
  type ChosenPlayer,
  choosePlayer,
  followNamed,
  followPlayer,
  presentValue,
} from '../../shared/chosen_player';
import { all, byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { type Choice, fillSelect } from '../../shared/dom/select';
import { setLine, setText } from '../../shared/dom/status_text';
import { playerLabel, playerValue, resolveTargetValue } from '../../shared/players';
import { refuse, runForNamedPlayer } from '../boosts/scoped_run';
import { state } from '../state';
import type { Reading } from '../status/status_loop';
import { selectedTargetFromStatus } from './game_selection';
import { renderPlayerReadback } from './players_panel_readback';
import { setBoostTargetScope, setPublicBoostScope } from './scopes';
import { labelOf, slotOf } from './scopes_model';
import { updateBoostTargetSummary } from './scopes_summary';
import { sayTarget, setTarget, withdrawLoss } from './targets';

/** The lists that show the named player, each on its own tab. */
const NAMED_LISTS = [
  'targetSelect',
  'boostSerialTargetSelect',
  'devTargetSelect',
  'bookmarkTargetSelect',
  'bl4TargetSelect',
];

/** Takes over the party of a status and shows it in every player list, without disturbing a choice in progress. */
export function renderPlayers(status: GameStatus, reading: Reading = { quiet: true }): void {
  const before = state.players;
  state.players = Array.isArray(status.players) ? status.players : [];
  if ('host_player_index' in status) state.hostPlayerIndex = slotOf(status.host_player_index);
  const follow = (value: string) => resolveTargetValue(value, state.players, before);
  followGame(status, reading);

  const named = state.selectedTarget;
  for (const id of NAMED_LISTS) fillPlayers(id, named, follow);
  // Whose inventory is shown or gets items is a choice of its own, which begins with the named player.
  const own = (chosen: ChosenPlayer) =>
    chosen.value ? followPlayer(chosen, state.players) : choosePlayer(named, state.players);
  state.invViewed = own(state.invViewed);
  state.invGiveTarget = own(state.invGiveTarget);
  fillPlayers('invTargetSelect', presentValue(state.invViewed), follow);
  fillPlayers('invGiveTargetSelect', presentValue(state.invGiveTarget), follow);

  updateBoostTargetSummary();
  sayTarget(`Named player: ${labelOf(named, state.players)}`, named ? 'ok' : 'warning');
  const viewed = presentValue(state.invViewed);
  if (!state.invEquipped.length && !state.invBackpack.length)
    setText(
      byId('invReading'),
      viewed ? `Reading: ${labelOf(viewed, state.players)} (press Refresh)` : 'Reading: none',
    );
}

type Follow = (value: string) => string;

/** Brings the named player up to date with the party, and with whom somebody has picked on a phone or in the game. */
function followGame(status: GameStatus, { predatesNaming }: Reading): void {
  const selected = resolveTargetValue(selectedTargetFromStatus(status), state.players);
  state.named = followNamed(state.named, state.players, predatesNaming ? undefined : selected, status.queue);
  // Whom the game selects meanwhile is still news afterwards.
  state.playerSelectSyncPending = Boolean(predatesNaming || status.queue || state.named.likely.value);
  if (state.named.pick !== 'refused') withdrawLoss();
}

/** What each list was last set to, by the page or by a finished choice. */
const settled = new WeakMap<HTMLSelectElement, string>();

function fillPlayers(id: string, wanted: string, follow: Follow): void {
  const list = byId<HTMLSelectElement>(id);
  // The focus alone keeps no name: it stays on a list long after the choice was made.
  const choosing = list === document.activeElement && list.value !== settled.get(list);
  const inUse = choosing && list.value !== wanted ? follow(list.value) : '';
  if (inUse && inUse !== wanted) state.playerSelectSyncPending = true;
  const shown = fillSelect(list, playerChoices(), inUse || wanted);
  if (!inUse) settled.set(list, shown);
}

function showNamedPlayer(): void {
  const follow = (value: string) => resolveTargetValue(value, state.players);
  for (const id of NAMED_LISTS) fillPlayers(id, follow(state.selectedTarget), follow);
}

/** What a list of players offers; the first entry means nobody. */
export function playerChoices(): Choice[] {
  const { players } = state;
  return [
    { value: '', label: players.length ? 'Choose player' : 'No players loaded' },
    ...players.map((player) => ({ value: playerValue(player), label: playerLabel(player), data: true })),
  ];
}

/** Empties the party when the game goes off. */
export function forgetPlayers(): void {
  renderPlayers({});
  renderPlayerReadback();
}

/** Names the first player of the party. */
function firstPlayerTarget(): void {
  const [first] = state.players;
  if (!first) {
    const problem = 'Refresh status first; no players are loaded.';
    const { message } = refuse(problem, byId('boostOutput'));
    for (const id of ['targetSummary', 'devTargetSummary']) setLine(byId(id), message, 'warning');
    return;
  }
  setBoostTargetScope('selected');
  setPublicBoostScope('selected');
  setTarget(playerValue(first));
}

function kickNamedPlayer() {
  const payload = { target_player: state.selectedTarget };
  return runForNamedPlayer('kick_player', { payload, timeoutMs: TIME_LIMITS.quick });
}

/** Binds the controls that choose the named player. */
export function wirePlayersPanel(): void {
  onPick('targetSelect', (value) => {
    if (value) setPublicBoostScope('selected');
    setTarget(value);
  });
  onPick('devTargetSelect', (value) => setTarget(value));
  onPick('boostSerialTargetSelect', (value) => setTarget(value, { keepBoostScope: true }));
  for (const button of all('#firstTargetBtn, #devFirstTargetBtn'))
    button.addEventListener('click', firstPlayerTarget);
  for (const button of all('#kickTargetBtn, #devKickTargetBtn')) onPress(button, kickNamedPlayer);
  // A command names its player too, and the lists must not wait for the next reading to show it.
  window.addEventListener('qelt-targets-changed', showNamedPlayer);
  for (const id of NAMED_LISTS) {
    const list = byId<HTMLSelectElement>(id);
    list.addEventListener('change', () => settled.set(list, list.value), { capture: true });
    list.addEventListener('blur', showNamedPlayer);
  }
}

function onPick(id: string, pick: (value: string) => void): void {
  const list = byId<HTMLSelectElement>(id);
  list.addEventListener('change', () => pick(list.value));
}
