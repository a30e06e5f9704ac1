/** The panel of the items that lie in other places of a save. Most saves have none, and it stays away. */
import { byId, make } from '../../../../../shared/dom/elements';
import { pageOf } from '../../../../../shared/dom/pager';
import { setText } from '../../../../../shared/dom/status_text';
import { groupBy } from '../../../../../shared/group_by';
import { hideVuzedActivityPill } from '../../../shell/activity_pill';
import { onPanelOpen } from '../../../shell/panels';
import type { Inventory } from '../../text/inventory';
import { findOtherItems, type OtherItem } from '../../text/other_items';
import { decodeSerials, lineOf } from '../items/item_lines';
import { validationRowOf } from '../items/validation_rows';
import { countInBrackets, createPagingBar } from './paging';

const CONTENT = 'other-locations-content';
const PAGING = { storageKey: 'saveEditorOtherLocItemsPerPage', sizes: [10, 20, 50, 100], allPagesUpTo: 7 };

export function wireOtherLocations(inventory: Inventory): void {
  const bar = createPagingBar('other-locations', PAGING, draw);
  const sections = make('div', { class: 'save-decoded-other-locations save-inv-list' });
  let page = 1;
  let timer = 0;
  let isDecoding = false;

  // Without an argument it redraws the current page; the paging bar passes the page to turn to.
  // The size is read from the bar each time, so a new choice counts at once.
  function draw(wanted = page): void {
    const withCards = inventory.items().filter(({ location }) => location !== 'bank');
    const places = groupBy(findOtherItems(inventory.buffer.read(), withCards), ({ location }) => location);
    // Grouping before paging keeps the items of a place together. With 25 items in the first place
    // and 20 to a page, page 1 shows 20 of them and page 2 starts with the other 5.
    const shown = pageOf([...places.values()].flat(), wanted, bar.size());
    page = shown.page;
    byId('save-decoded-items-content').hidden = shown.total === 0;
    setText(byId('other-locations-count'), countInBrackets(shown.total));
    // A closed panel needs only its visibility and count. The sections are drawn when it opens.
    if (byId(CONTENT).hidden) return;
    bar.show(shown);
    sections.replaceChildren(
      ...[...groupBy(shown.pageItems, ({ location }) => location)].map(([location, items]) =>
        section(location, places.get(location)!.length, items),
      ),
    );
    void decode(shown.pageItems.map(({ serial }) => serial).filter((serial) => lineOf(serial) === undefined));
  }

  async function decode(serials: readonly string[]): Promise<void> {
    // A request during a running decoding is dropped. Nothing is lost by it, as the `draw` at the
    // end asks again for the lines that the page then lacks.
    if (isDecoding || serials.length === 0) return;
    isDecoding = true;
    // The same serial may lie in several places, and the set asks for it once.
    await decodeSerials([...new Set(serials)], () => true);
    hideVuzedActivityPill();
    isDecoding = false;
    draw();
  }

  byId('save-decoded-items-display').append(bar.element, sections);
  onPanelOpen(CONTENT, () => draw());
  inventory.onChange(() => {
    // The changed card is drawn first.
    clearTimeout(timer);
    // Clearing the timer joins several changes in a row into one drawing. The timer passes no
    // argument, so the page stays.
    timer = window.setTimeout(draw);
  });
}

function section(location: string, total: number, items: readonly OtherItem[]): HTMLElement {
  const code = (text: string) => make('code', { text, 'data-i18n-skip': true });
  const fact = (label: string, value: Node | string) => [
    make('dt', { class: 'backpack-slot-field-label', text: label }),
    make('dd', {}, value),
  ];
  const boxes = items.map(({ serial }) => {
    // While there is no decoded line, the status label stands in its place.
    const { line, statusLabel } = validationRowOf(serial);
    return make(
      'dl',
      {},
      ...fact('Serial:', code(serial)),
      ...fact('Deserialized:', line ? code(line) : statusLabel),
    );
  });
  return make(
    'div',
    { class: 'save-other-loc-section save-inv-list' },
    make('h3', {}, '📍 ', location, ' ', countInBrackets(total)),
    ...boxes,
  );
}
