/*
 * Draws the catalogue's rows as cards and keeps them in step with the shared state. reconcileCards
 * matches cards to rows by entry id, so makeCard builds the fixed parts and updateCard fills in
 * what may change. Whether a card is active or selected is read from the state at each update, so
 * a change there shows after the next call of drawCards.
 */
import { byId, make } from '../../../shared/dom/elements';
import { setLine, setText } from '../../../shared/dom/status_text';
import { discardSavedCards, savedItemCard } from '../../cards/lazy_tiles';
import { state } from '../../state';
import { reconcileCards } from '../card_list';
import { type Bl4CatalogEntry, bl4EntryId, firstPerk, metaLine, verdictOf } from './catalogue_model';

const grid = () => byId('bl4Cards');

/** Shows a card for each row. One that stands already keeps its picture, and only its words and marks change. */
export function drawCards(rows: readonly Bl4CatalogEntry[]): void {
  reconcileCards(grid(), rows, { key: bl4EntryId, create: makeCard, update: updateCard });
}

/** Takes all cards away, and says why. */
export function showNoCards(reason: string): void {
  // The grid is handed over with its cards still inside, so this has to run before it is emptied.
  discardSavedCards(grid());
  grid().replaceChildren(make('p', { class: 'muted-line', text: reason }));
}

/**
 * Leaves title, perk and verdict empty for updateCard, which finds them by class; the id in the
 * card's data is what a click is traced back to its row by.
 */
function makeCard(row: Bl4CatalogEntry): HTMLElement {
  return make(
    'div',
    { class: 'item-tile bl4-code-card', 'data-i18n-skip': true, data: { id: bl4EntryId(row) } },
    make(
      'div',
      { class: 'item-tile-head' },
      make('input', {
        type: 'checkbox',
        'data-i18n-ui': true,
        title: 'Select for bulk actions',
        'aria-label': `Select ${row.name || 'Unnamed Code'}`,
      }),
      make('button', { type: 'button', class: 'item-tile-title' }),
    ),
    savedItemCard({ ...row, serial: row.serial || row.base85 }),
    make('p', { class: 'bl4-code-meta' }, make('span', { 'data-i18n-ui': true }), make('span')),
    make('p', { class: 'bl4-code-perk muted' }),
    make('span', { class: 'bl4-code-verdict', 'data-i18n-ui': true }),
  );
}

function updateCard(card: HTMLElement, row: Bl4CatalogEntry): void {
  const id = bl4EntryId(row);
  const { label, kind } = verdictOf(row);
  setText(card.querySelector('.item-tile-title'), row.name || 'Unnamed Code');
  const meta = card.querySelector('.bl4-code-meta')!;
  setText(meta.firstElementChild, metaLine(row));
  setText(meta.lastElementChild, row.creator ? ` | ${row.creator}` : '');
  setText(card.querySelector('.bl4-code-perk'), firstPerk(row) ?? '');
  setLine(card.querySelector('.bl4-code-verdict'), label, kind);
  card.classList.toggle('active', id === state.bl4ActiveId);
  card.classList.toggle('checked', state.bl4SelectedIds.has(id));
  // Set from the state, whatever the browser made of the click on the box.
  card.querySelector('input')!.checked = state.bl4SelectedIds.has(id);
}
