/*
 * Draws the current page of the filtered codes and keeps the selection. Both live in `state`: a
 * tap, a page turn or a selection button changes it there and calls `renderCodes`, which brings
 * rows, pager and summary into line with it. The selection is a set of ids, so it outlasts page
 * turns and changed filters.
 */
import { numberText } from '../../i18n/number_text';
import { byId, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { createPager } from '../../shared/dom/pager';
import { setText } from '../../shared/dom/status_text';
import { catalogPageSlice } from '../../shared/game/catalogue_listing';
import type { CodeCatalogRow } from '../../shared/game/catalogue_rows';
import { isCodePicture } from '../../shared/game/item_pictures';
import { bringIntoView } from '../frame/screens';
import { state } from '../state';
import { codeFacts, showCodeDetail } from './code_detail';

/**
 * Unset until `wireCodeList` has run; `renderCodes` skips the pager until then.
 */
let showPager: ReturnType<typeof createPager> | undefined;

/** Binds the pager and the buttons that choose all codes or none. */
export function wireCodeList(): void {
  showPager = createPager(byId('previousCodes'), byId('nextCodes'), turnTo);
  byId('selectAllCodes').addEventListener('click', () => {
    // Takes the filtered codes of all pages, not just the drawn one, and adds them to what was
    // selected before.
    for (const { id } of state.filteredCodes) state.selectedCodes.add(id);
    renderCodes();
  });
  byId('clearCodeSelection').addEventListener('click', () => {
    // Also drops selected codes that the filters hide at the moment.
    state.selectedCodes.clear();
    renderCodes();
  });
}

function turnTo(page: number): void {
  // The pager counts pages from 1, `state.codePage` from 0: page 3 is stored as 2.
  state.codePage = page - 1;
  renderCodes();
  void bringIntoView(byId('codeRows'), { block: 'start', behavior: 'instant' });
}

/** Shows one page of the codes that pass the filters, and what is selected. */
export function renderCodes(): void {
  const { pageItems, total, totalPages, page } = catalogPageSlice(state.filteredCodes, state.codePage + 1);
  // Stores the page that the slice answered, so that state, text and pager name the same one.
  state.codePage = page - 1;
  reconcile(byId('codeRows'), pageItems, { key: ({ id }) => id, create: codeRow, update: showSelected });
  byId('noCodes').hidden = total > 0;
  byId('codePager').hidden = total === 0;
  setText(byId('codePageText'), `Page ${page} of ${totalPages} · ${total} codes`);
  showPager?.({ page, totalPages });
  updateSelectionSummary();
}

/** Drops the drawn rows, whose data may be of an earlier catalogue. */
export function forgetCodeRows(): void {
  // Rows are matched by id, and a drawn row keeps the name, the facts and the click handler of the
  // data it was made from. With an unchanged id, newer data would not show in it.
  byId('codeRows').replaceChildren();
}

function updateSelectionSummary(): void {
  // The two counts are independent: with 3 codes ticked and a filter that leaves 1, it reads "3
  // selected · 1 filtered".
  const [selected, filtered] = [state.selectedCodes.size, state.filteredCodes.length];
  setText(
    byId('selectionSummary'),
    filtered ? `${selected} selected · ${numberText(filtered)} filtered` : `${selected} selected`,
  );
}

/** One code: a tap anywhere selects it, the button at its end tells more. */
function codeRow(row: CodeCatalogRow): HTMLElement {
  const pick = make('input', { type: 'checkbox', 'aria-label': `Select ${row.name}` });
  const more = make('button', { type: 'button', 'aria-label': `Details of ${row.name}`, text: '›' });
  const { listing, type, manufacturer, rarity, creator } = codeFacts(row);
  const facts = [listing, type, manufacturer, rarity].filter(Boolean).join(' · ');
  pick.addEventListener('change', () => {
    if (pick.checked) state.selectedCodes.add(row.id);
    else state.selectedCodes.delete(row.id);
    // Drawing again updates the highlight of this row and the summary.
    renderCodes();
  });
  more.addEventListener('click', () => showCodeDetail(row));
  // Name and creator are data and stay untranslated; only the span with the facts is marked for
  // translation within the skipped part.
  const text = make(
    'span',
    { class: 'code-text', 'data-i18n-skip': true },
    make('strong', { text: row.name }),
    make('small', {}, make('span', { text: facts, 'data-i18n-ui': true }), creator && ` · ${creator}`),
  );
  return make('div', { class: 'code-row' }, make('label', {}, pick, thumbnail(row), text), more);
}

function showSelected(node: HTMLElement, { id }: CodeCatalogRow): void {
  // The state decides, not the checkbox, so rows also follow the buttons that select all or none.
  const selected = state.selectedCodes.has(id);
  node.classList.toggle('selected', selected);
  node.querySelector('input')!.checked = selected;
}

function thumbnail({ image }: CodeCatalogRow): HTMLElement {
  const frame = make('span', {
    class: 'code-picture',
    'aria-hidden': 'true',
    'data-i18n-skip': true,
    text: 'BL4',
  });
  // Without a usable picture the frame keeps its text, which also comes back when loading fails.
  if (!isCodePicture(image)) return frame;
  const picture = make('img', { alt: '', loading: 'lazy', decoding: 'async', referrerpolicy: 'no-referrer' });
  picture.addEventListener('error', () => frame.replaceChildren('BL4'));
  // Set after the listener is bound, so that no failure to load goes unnoticed.
  picture.src = image;
  frame.replaceChildren(picture);
  return frame;
}
