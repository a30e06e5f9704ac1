import type { GameStatus } from '../../bridges/game_contract';
import { cardTexts, valuesOf } from '../../bridges/player_readback';
import { numberText } from '../../i18n/number_text';
import { byId, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { setText } from '../../shared/dom/status_text';
import { NO_READING, watchFreshness } from '../../shared/game/reading_age';
import { resolveTargetValue } from '../../shared/players';
import { state } from '../state';
import { selectedTargetFromStatus } from './game_selection';

const isFresh = watchFreshness();

/** Whether the game's reading tells of the player who is named now; of anybody while nobody is. */
export function isReadingOf(named: string, status: GameStatus): boolean {
  const reading = status.player_readback;
  return Boolean(
    reading?.available &&
      reading.name === status.selected_player &&
      (!named || resolveTargetValue(selectedTargetFromStatus(status), status.players ?? []) === named),
  );
}

/** Shows the live stats of the named player; without a status it waits for some. */
export function renderPlayerReadback(status: GameStatus = {}): void {
  const isCurrent = isFresh(status.player_readback?.sampled_at, Date.now());
  const reading =
    isCurrent && isReadingOf(state.named.chosen.value, status) ? status.player_readback : undefined;
  setText(byId('playerReadbackName'), reading ? `Live stats · ${reading.name}` : 'Live player stats');
  setText(
    byId('playerReadbackStatus'),
    reading ? `Read from game · ${new Date(reading.sampled_at! * 1000).toLocaleTimeString()}` : NO_READING,
  );
  drawRows('playerReadbackValues', reading ? valuesOf(reading, numberText) : [], ([term]) =>
    make('div', {}, make('dt', { text: term }), make('dd')),
  );
  drawRows('playerReadbackCards', reading ? Object.entries(cardTexts(reading, numberText)) : [], () =>
    make('div', { class: 'status-line', 'data-i18n-ui': true }, make('span')),
  );
}

/** A name and what stands beside it. */
type Row = [name: string, text: string];

/** Draws what changed: a reading comes every few seconds, mostly the same. */
function drawRows(id: string, rows: Row[], create: (row: Row) => HTMLElement): void {
  const update = (node: HTMLElement, [, text]: Row) => setText(node.lastElementChild, text);
  reconcile(byId(id), rows, { key: ([name]) => name, create, update });
}
