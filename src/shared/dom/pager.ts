import { clamp } from '../text';

/** One page of a list. Pages count from 1; an empty list has one empty page. */
export interface Page<Item> {
  pageItems: Item[];
  page: number;
  totalPages: number;
  total: number;
  /** The place of the page's first item in the whole list, from 0. */
  start: number;
}

/** The wanted page of a list, or the nearest one that exists. */
export function pageOf<Item>(items: readonly Item[], wanted: number, size: number): Page<Item> {
  const totalPages = Math.max(1, Math.ceil(items.length / size));
  const page = clamp(Math.trunc(wanted) || 1, 1, totalPages);
  const start = (page - 1) * size;
  return { pageItems: items.slice(start, start + size), page, totalPages, total: items.length, start };
}

type Position = Pick<Page<unknown>, 'page' | 'totalPages'>;

/**
 * Binds a list's two page buttons. `turnTo` draws another page; whoever draws one tells the returned
 * function, which enables the buttons that lead somewhere.
 */
export function createPager(
  previous: HTMLButtonElement,
  next: HTMLButtonElement,
  turnTo: (page: number) => void,
): (shown: Position) => void {
  let current = 1;
  for (const button of [previous, next]) button.dataset.repeats = '';
  previous.addEventListener('click', () => turnTo(current - 1));
  next.addEventListener('click', () => turnTo(current + 1));
  return ({ page, totalPages }) => {
    current = page;
    previous.disabled = page <= 1;
    next.disabled = page >= totalPages;
  };
}
