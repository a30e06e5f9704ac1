import { all, make } from '../../shared/dom/elements';
import { textOf } from '../../shared/text';
import type { ItemCardEntry } from './card_entry';
import { fillBl4ItemCard } from './card_fill';
import { type CardName, LOADING } from './card_view';

/** How far from the view a tile gets its card. */
const MARGIN = '200px';
const SERIALS_PER_FLUSH = 40;
/** In milliseconds. */
const FLUSH_PAUSE = 30;

/** The names that the game's cards gave to items, by serial, for titles and searches. */
export const savedCardNames = new Map<string, Omit<CardName, 'serial'>>();

const items = new WeakMap<Element, ItemCardEntry>();
/** Tiles near the view that wait for their card, by serial, the oldest first. */
const savedCardPending = new Map<string, HTMLElement[]>();
let flushTimer: ReturnType<typeof setTimeout> | undefined;
let savedCardObserver: IntersectionObserver | undefined;

/**
 * For observers of what comes within `margin` of the view: of the area in which all tabs scroll, or of a list that
 * scrolls inside it.
 */
export const nearView = (margin: string): IntersectionObserverInit => ({
  root: document.querySelector('.tab-shell'),
  rootMargin: margin,
  scrollMargin: margin,
});

/** A tile that becomes the item's card when it comes near the view; long lists stay cheap that way. */
export function savedItemCard(item: ItemCardEntry): HTMLElement {
  const data = { serial: textOf(item.serial), name: item.name || 'Item' };
  const waiting = make('span', { 'data-i18n-ui': true, text: LOADING });
  const tile = make('div', { class: 'saved-item-card', 'data-i18n-skip': true, data }, waiting);
  items.set(tile, { ...item });
  savedCardObserver ??= new IntersectionObserver(queueTiles, nearView(MARGIN));
  savedCardObserver.observe(tile);
  return tile;
}

/** Lets go of the tiles inside an element; comes before emptying or removing it. */
export function discardSavedCards(element: Element): void {
  for (const tile of all('.saved-item-card', element)) savedCardObserver?.unobserve(tile);
}

function queueTiles(sightings: IntersectionObserverEntry[], observer: IntersectionObserver): void {
  for (const { target, isIntersecting } of sightings) {
    if (!isIntersecting) continue;
    observer.unobserve(target);
    const tile = target as HTMLElement;
    const serial = tile.dataset.serial!;
    savedCardPending.set(serial, [...(savedCardPending.get(serial) ?? []), tile]);
    if (flushTimer === undefined) flushTimer = setTimeout(flushSavedCards, FLUSH_PAUSE);
  }
}

function flushSavedCards(): void {
  const due = [...savedCardPending].slice(0, SERIALS_PER_FLUSH);
  for (const [serial] of due) savedCardPending.delete(serial);
  flushTimer = savedCardPending.size ? setTimeout(flushSavedCards, FLUSH_PAUSE) : undefined;
  for (const tile of due.flatMap(([, tiles]) => tiles))
    if (tile.isConnected) fillBl4ItemCard(tile, items.get(tile));
}

/** Has a title show the name that the game gives to the tile's item beside the saved label, once it is told. */
export function bindSavedCardTitle(
  tile: HTMLElement,
  title: HTMLElement,
  item: ItemCardEntry,
  prefix = '',
): void {
  const serial = textOf(item.serial);
  const label = item.name || 'Untitled Serial';
  title.dataset.i18nSkip = 'content';
  const paint = () => {
    const reported = savedCardNames.get(serial);
    const isNews = reported && !label.includes(reported.name);
    title.textContent = prefix + (isNews ? `${reported.name} · ${label}` : label);
    title.title = `${reported ? `${reported.source} name\n` : ''}Saved label: ${label}`;
  };
  tile.addEventListener('qelt-card-name', (event) => {
    const told = (event as CustomEvent<CardName | null>).detail;
    if (!tile.isConnected || told?.serial !== serial || !textOf(told.name)) return;
    savedCardNames.set(serial, { name: textOf(told.name), source: told.source });
    paint();
  });
  paint();
}
