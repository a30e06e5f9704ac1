import { byId, make } from '../../../shared/dom/elements';
import { bindSavedCardTitle, nearView, savedItemCard } from '../../cards/lazy_tiles';
import { state } from '../../state';
import { reconcileCards } from '../card_list';
import { bookmarkSummarySerial, type SerialBookmark } from './saved_model';

// People save thousands of items. Only the first tiles stand in the page, and more come as the end draws near.

const PORTION = 60;
/** How near, in pixels. */
const NEAR = '800px';

interface Tile extends HTMLElement {
  /** The sign before the title, as it was last drawn. */
  mark?: string;
}

let items: readonly SerialBookmark[] = [];
let drawn = PORTION;

/** All tiles that were made, by key. One that has its card comes back with it, so that no card is fetched twice. */
const made = new Map<string, Tile>();

const keyOf = ({ id, name, group, serial, image_url }: SerialBookmark) =>
  [id, name, group, serial, image_url].join('\0');

/** Shows the tiles of these items; from the first on when it is another list. */
export function drawTiles(wanted: readonly SerialBookmark[], isOtherList: boolean): void {
  items = wanted;
  if (isOtherList) drawn = PORTION;
  reconcileCards(byId('bookmarkRows'), items.slice(0, drawn), {
    key: keyOf,
    create: tileOf,
    update: markTile,
  });
}

/** Forgets the tiles of items that are no longer saved as they were. */
export function forgetTiles(collection: readonly SerialBookmark[]): void {
  const saved = new Set(collection.map(keyOf));
  for (const key of made.keys()) if (!saved.has(key)) made.delete(key);
}

/** Adds tiles whenever the end of the list comes near the view. */
export function wireTiles(): void {
  const end = byId('bookmarkRowsEnd');
  const observer = new IntersectionObserver((sightings) => {
    if (!sightings.at(-1)?.isIntersecting || drawn >= items.length) return;
    drawn += PORTION;
    drawTiles(items, false);
    // The end may still be near, which would be no news.
    observer.unobserve(end);
    observer.observe(end);
  }, nearView(NEAR));
  observer.observe(end);
}

const hasCard = (tile: Tile) =>
  tile.querySelector('.bl4-item-card') !== null && !tile.querySelector('.bl4-card-stand-in');

function tileOf(item: SerialBookmark): Tile {
  const key = keyOf(item);
  const known = made.get(key);
  // Two items may be alike in everything.
  const tile = known && !known.isConnected && hasCard(known) ? known : makeTile(item);
  made.set(key, tile);
  return tile;
}

function makeTile(item: SerialBookmark): Tile {
  const card = savedItemCard(item);
  const name = make('span');
  bindSavedCardTitle(card, name, item);
  const mark = make('span', { class: 'bookmark-mark', 'aria-hidden': 'true' });
  return make(
    'div',
    { class: 'item-tile bookmark-row', 'data-i18n-skip': true, data: { id: item.id } },
    make('button', { type: 'button', class: 'item-tile-head item-tile-title' }, mark, name),
    make('span', { hidden: true, text: `${bookmarkSummarySerial(item.serial)} | ${item.group}` }),
    card,
  );
}

function markTile(tile: Tile, { id }: SerialBookmark): void {
  const [open, marked] = [id === state.bookmarkActiveId, state.bookmarkCheckedIds.has(id)];
  const mark = `${open ? '> ' : '  '}${marked ? '[X]' : '[ ]'} `;
  if (tile.mark === mark) return;
  tile.mark = mark;
  tile.classList.toggle('active', open);
  tile.classList.toggle('checked', marked);
  const title = tile.firstElementChild!;
  title.setAttribute('aria-pressed', String(marked));
  title.firstElementChild!.textContent = mark;
}
