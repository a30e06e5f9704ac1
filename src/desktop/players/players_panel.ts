import { type GameStatus, TIME_LIMITS } from '../../bridges/game_contract';
import { all, byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { type Choice, fillSelect } from '../../shared/dom/select';
import { setLine, setText } from '../../shared/dom/status_text';
import { type Player, playerLabel, playerValue, resolveTargetValue, targetName } from '../../shared/players';
import { refuse, runForNamedPlayer } from '../boosts/scoped_run';
import { state } from '../state';
import type { Reading } from '../status/status_loop';
import { selectedTargetFromStatus } from './game_selection';
import { renderPlayerReadback } from './players_panel_readback';
import { setBoostTargetScope, setPublicBoostScope } from './scopes';
import { labelOf, slotOf } from './scopes_model';
import { updateBoostTargetSummary } from './scopes_summary';
import { sayTarget, setTarget, takePick } from './targets';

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
  state.playerSelectSyncPending = false;
  state.players = Array.isArray(status.players) ? status.players : [];
  if ('host_player_index' in status) state.hostPlayerIndex = slotOf(status.host_player_index);
  const follow = (value: string) => resolveTargetValue(value, state.players, before);
  followNamedPlayer(resolveTargetValue(selectedTargetFromStatus(status), state.players), before, reading);

  const named = state.pendingTargetValue || state.selectedTarget;
  for (const id of NAMED_LISTS) fillPlayers(id, follow(named), follow);
  // Whose inventory is shown or gets items is a choice of its own.
  fillPlayers('invTargetSelect', follow(chosenIn('invTargetSelect') || named), follow);
  const receiver = chosenIn('invGiveTargetSelect') || state.invGiveTarget || named;
  fillPlayers('invGiveTargetSelect', follow(receiver), follow);
  state.invGiveTarget = chosenIn('invGiveTargetSelect');

  updateBoostTargetSummary();
  sayTarget(`Named player: ${labelOf(named, state.players)}`, state.selectedTarget ? 'ok' : 'warning');
  const inventoryOf = chosenIn('invTargetSelect') || named;
  if (!state.invEquipped.length && !state.invBackpack.length)
    setText(
      byId('invReading'),
      inventoryOf ? `Reading: ${labelOf(inventoryOf, state.players)} (press Refresh)` : 'Reading: none',
    );
}

type Follow = (value: string) => string;

/** Brings the named player up to date with the party, and with whom somebody has picked on a phone or in the game. */
function followNamedPlayer(
  selection: string,
  before: readonly Player[],
  { quiet, predatesNaming }: Reading,
): void {
  const follow = (value: string) => resolveTargetValue(value, state.players, before);
  const found = selection ? meaningOf(selection, follow, quiet) : 'expected';
  // Whom the game selects meanwhile is still news afterwards.
  if (predatesNaming || found === 'perhaps a pick') state.playerSelectSyncPending = true;
  if (!predatesNaming) {
    if (found === 'a pick') takePick(selection);
    state.likelyPick = found === 'perhaps a pick' ? selection : '';
    state.expectedSelections = state.likelyPick ? state.expectedSelections.map(follow) : [selection];
  }
  const { selectedTarget: named, absent } = state;
  const present = named ? follow(named) : resolveTargetValue(absent.target, state.players, absent.party);
  // All are missing while the game is off, and who has just come is missing in an old reading. While the lists don't
  // show him, he gets nothing; once they do, he is the named one again.
  const mayCome = !present && (predatesNaming || !state.players.length);
  if (!mayCome) state.absent = { target: '', party: [] };
  else if (named) state.absent = { target: named, party: before };
  state.selectedTarget = present;
  state.selectedTargetName = targetName(present) || (present && state.selectedTargetName);
}

/**
 * Whether the player whom the game selects is somebody's choice. While another window boosts the party, each of its
 * players is selected for a moment: only whom two readings in a row find selected was picked.
 */
function meaningOf(
  selection: string,
  follow: Follow,
  quiet: boolean,
): 'expected' | 'perhaps a pick' | 'a pick' {
  const { unconfirmedTargetValue: unconfirmed, expectedSelections: expected } = state;
  // Whoever asks for the status wants to see whom the game has selected, whatever became of an earlier choice.
  if (unconfirmed) return !quiet || follow(unconfirmed) === selection ? 'a pick' : 'expected';
  // A player who has left, or may have left, is not replaced by whomever the game selects next.
  if (expected.some((player) => player !== '' && ['', selection].includes(follow(player)))) return 'expected';
  // A game that was off selects somebody by itself. That is nobody's choice, and must not replace one.
  if (!expected.length && state.absent.target) return 'expected';
  return !expected.length || follow(state.likelyPick) === selection ? 'a pick' : 'perhaps a pick';
}

const chosenIn = (id: string) => byId<HTMLSelectElement>(id).value;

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
  state.pendingTargetValue = '';
  renderPlayerReadback();
  renderPlayers({});
  state.expectedSelections = [];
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
  const value = playerValue(first);
  for (const id of ['targetSelect', 'devTargetSelect']) byId<HTMLSelectElement>(id).value = value;
  setTarget(value);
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
