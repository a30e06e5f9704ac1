import { announceSoon } from '../../../../../shared/dom/announce';
import { make } from '../../../../../shared/dom/elements';
import { createPager, type Page } from '../../../../../shared/dom/pager';
import { setText } from '../../../../../shared/dom/status_text';
import { readStoredText, writeStoredText } from '../../../../../shared/platform/storage';
import { leadingInt } from '../../../../../shared/text';

/** How a list is paged. */
export interface Paging {
  /** Where the chosen page size is kept. */
  readonly storageKey: string;
  readonly sizes: readonly number[];
  /** Up to so many pages each has its button. */
  readonly allPagesUpTo: number;
}

const USUAL_SIZE = 20;
const NEIGHBOURS = 2;

export const itemCount = (count: number) => `${count} ${count === 1 ? 'item' : 'items'}`;

/** The count behind a heading. */
export const countInBrackets = (count: number) => `(${count} ${count === 1 ? 'item' : 'items'})`;

/** The pages that get a button: the first, the last and those around the shown one. Null stands for a gap. */
export function pageNumbers(page: number, totalPages: number, allUpTo: number): (number | null)[] {
  const all = Array.from({ length: totalPages }, (_, at) => at + 1);
  const isShown = (each: number) =>
    totalPages <= allUpTo || each === 1 || each === totalPages || Math.abs(each - page) <= NEIGHBOURS;
  return all.flatMap((each) => (isShown(each) ? [each] : isShown(each - 1) ? [null] : []));
}

/** The bar of a paged list. `turnTo` draws a page, at the size that the bar has by then. */
export function createPagingBar(name: string, paging: Paging, turnTo: (page: number) => void) {
  const stored = leadingInt(readStoredText(paging.storageKey));
  let size = stored >= 1 ? stored : USUAL_SIZE;
  const previous = make('button', { type: 'button', id: `${name}-prev-btn`, text: '◀ Previous' });
  const next = make('button', { type: 'button', id: `${name}-next-btn`, text: 'Next ▶' });
  const showEnds = createPager(previous, next, turnTo);
  const numbers = make('span', { class: 'actions' });
  const navigation = make('div', { class: 'actions' }, previous, numbers, next);
  const position = make('span', { class: 'muted' });
  const sizes = make(
    'select',
    { id: `${name}-items-per-page` },
    ...paging.sizes.map((each) => make('option', { text: String(each) })),
  );
  sizes.value = String(size);
  sizes.addEventListener('change', () => {
    size = Number(sizes.value);
    writeStoredText(paging.storageKey, sizes.value);
    turnTo(1);
  });
  const sizeChoice = make('label', { class: 'actions' }, make('span', { text: 'Items per page:' }), sizes);
  const element = make(
    'div',
    { id: `${name}-pagination`, class: 'save-inv-paging' },
    navigation,
    position,
    sizeChoice,
  );

  function pageButton(target: number | null, page: number): HTMLElement {
    if (target === null) return make('span', { text: '...' });
    const button = make('button', {
      type: 'button',
      text: String(target),
      'aria-current': target === page && 'page',
    });
    button.addEventListener('click', () => turnTo(target));
    return button;
  }

  let shown = '';

  function show({ page, totalPages, total }: Page<unknown>): void {
    const before = shown;
    shown = [page, totalPages, total].join();
    if (shown === before) return;
    const hadFocus = navigation.contains(document.activeElement);
    element.hidden = total === 0;
    navigation.hidden = totalPages === 1;
    showEnds({ page, totalPages });
    setText(position, totalPages > 1 ? `Page ${page} of ${totalPages} (${total} items)` : itemCount(total));
    announceSoon(position);
    numbers.replaceChildren(
      ...pageNumbers(page, totalPages, paging.allPagesUpTo).map((each) => pageButton(each, page)),
    );
    // The button that was pressed may be gone, or lead nowhere any more.
    if (hadFocus && !document.activeElement?.matches(':enabled'))
      numbers.querySelector<HTMLElement>('[aria-current]')?.focus();
  }

  return { element, show, size: () => size };
}
