import type { InventoryEntry } from '../../../bridges/desktop_contract';
import { datum, make } from '../../../shared/dom/elements';
import { reconcile } from '../../../shared/dom/list';
import { invDisplayName } from '../../cards/card_entry';
import { createBl4ItemCard } from '../../cards/card_fill';
import { invEntryKey, invRarityClass } from './inventory_model';
import { invSelectEntry } from './inventory_selection';

/** An item, or an equipment slot with its label, which may be empty. */
interface Place {
  label?: string;
  entry?: InventoryEntry;
}

/**
 * A tile takes a click anywhere. It is no button itself, because its card has buttons of its own:
 * its heading is the one that keyboards and screen readers use.
 */
function invMakeCard({ label, entry }: Place): HTMLElement {
  const tile = make('div', {
    class: `${label ? 'inv-slot-card' : 'inv-item-card'} ${invRarityClass(entry)}`,
  });
  if (!entry) {
    tile.classList.add('empty');
    const lines = { 'inv-slot-label': label, 'inv-item-name': 'Empty', 'inv-item-meta': '—' };
    tile.append(...Object.entries(lines).map(([name, text]) => make('span', { class: name, text })));
    return tile;
  }
  const heading = make(
    'button',
    { type: 'button', class: 'inv-pick' },
    label && make('span', { class: 'inv-slot-label', text: label }),
    datum(invDisplayName(entry), 'inv-item-name'),
  );
  tile.classList.add('inv-has-item-card');
  tile.dataset.invKey = invEntryKey(entry);
  tile.append(heading, createBl4ItemCard(entry));
  tile.addEventListener('click', (click) => invSelectEntry(entry, click));
  return tile;
}

/** Rows are replaced, never changed, so a tile holds for as long as its very row is shown. */
const rowNumbers = new WeakMap<InventoryEntry, number>();
let lastNumber = 0;

function tileKey({ label = '', entry }: Place): string {
  if (entry && !rowNumbers.has(entry)) rowNumbers.set(entry, ++lastNumber);
  return `${label}:${entry ? rowNumbers.get(entry) : ''}`;
}

/** Shows a tile for each place; those that stood there before keep their cards. */
export function drawTiles(grid: HTMLElement, places: readonly Place[]): void {
  reconcile(grid, places, { key: tileKey, create: invMakeCard });
}
