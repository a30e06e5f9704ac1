/** The part browser finds a part by searching the catalogue. It opens under a part's card or in the part builder. */
import { all, make, maybeById } from '../../../../shared/dom/elements';
import { leadingInt } from '../../../../shared/text';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { numberIn } from '../../host_catalogue/records';
import { boxText } from '../form/fields';
import { classicForm, classicOperations, currentItem, currentTypeId } from '../form/form_state';
import { pickForBuilder } from '../parts/part_builder';
import { pickedPart } from '../parts/part_edits';
import { browserHead, filtersOf, searchInput, showPartTypes } from './browser_head';
import {
  ALL,
  type Browsing,
  BUILDER,
  emptyMessage,
  type Filters,
  listedParts,
  partTypesOf,
} from './browser_list';
import { browserRow } from './browser_row';

const BUILDER_BROWSER = 'tempPartBrowser';
const CARD_BROWSER = 'partBrowser';
const BUILDER_PLACES = ['.part-builder-modern', '.part-builder', '#quickAddBuilder', '.parts-quick-add'];

const UNFILTERED: Filters = { search: '', rarity: ALL, partType: ALL };

/** The search field of a browser that a caller brings along empty. */
const EXPLAINED_SEARCH = {
  placeholder:
    '🔍 Search by name, ID, stats, effects, part type, spawn code, manufacturer, legendary name, perk, rarity, skill, description...',
  title:
    'Search across all part fields: name, ID, stats, effects, part type, spawn code, manufacturer, weapon type, legendary name, perk name, rarity, skill name, tree name, description, colors, model name, and more',
};

/** What each browser was last listed for. Its filters list for the same again. */
const listedFor = new WeakMap<HTMLElement, Browsing>();

const builderTypeId = () => leadingInt(boxText('newPartTypeId'));

/** Opens the browser of the part at a position, or of the builder, and closes all others. A card's own is toggled. */
export function showPartBrowser(index: number, form: string, typeId: number | null = null): void {
  const browser = index === BUILDER ? builderBrowser() : maybeById(CARD_BROWSER + index);
  if (!browser) return;
  const wasOpen = browser.classList.contains('active');
  for (const other of all('.part-browser')) {
    other.classList.remove('active');
    other.replaceChildren();
  }
  if (wasOpen && index !== BUILDER) return;
  browser.classList.add('active');
  const browsing = { form, typeId, index };
  const id = `part-browser-search-${index}`;
  const placeholder = '🔍 Search parts by name, stats, or effects...';
  showHead(browser, browsing, UNFILTERED, { id, name: id, placeholder });
  populatePartBrowser(browser, browsing, UNFILTERED);
}

/** Opens the builder's browser for the form of part that is chosen there. */
export function showNewPartBrowser(): void {
  const form = boxText('newPartType');
  const typeId = form === 'typed' ? builderTypeId() : form === 'simple' && currentTypeId();
  showPartBrowser(BUILDER, form, typeId || null);
}

function builderBrowser(): HTMLElement {
  const known = maybeById(BUILDER_BROWSER);
  if (known) return known;
  const browser = make('div', { id: BUILDER_BROWSER, class: 'part-browser' });
  BUILDER_PLACES.map((selector) => document.querySelector(selector))
    .find(Boolean)
    ?.append(browser);
  return browser;
}

/** Lists the parts for the form and type that the builder has now, if its browser is open. */
export function followBuilderType(): void {
  const browser = maybeById(BUILDER_BROWSER);
  if (!browser?.classList.contains('active')) return;
  const form = boxText('newPartType');
  const browsing = { form, typeId: form === 'typed' ? builderTypeId() : null, index: BUILDER };
  populatePartTypeFilter(browser, browsing, ALL);
  populatePartBrowser(browser, browsing, filtersOf(browser));
}

/** Lists a browser for some filters. One without a head gets one that shows them. */
export function filterParts(browser: HTMLElement, browsing: Browsing, filters: Filters): void {
  const input = searchInput(browser);
  if (!input) showHead(browser, browsing, filters, EXPLAINED_SEARCH);
  else if (input.value !== filters.search) input.value = filters.search;
  populatePartBrowser(browser, browsing, filters);
}

function showHead(browser: HTMLElement, browsing: Browsing, filters: Filters, field: Record<string, string>) {
  browser.replaceChildren(browserHead(field, filters, () => listAgain(browser, browsing)));
  populatePartTypeFilter(browser, browsing, filters.partType);
}

function listAgain(browser: HTMLElement, opened: Browsing): void {
  filterParts(browser, listedFor.get(browser) ?? opened, filtersOf(browser));
}

/** Offers the part types of all that a browser draws from, whatever its filters are. */
export function populatePartTypeFilter(browser: HTMLElement, browsing: Browsing, chosen: string): void {
  const partTypes = partTypesOf(currentItem(), browsing, builderTypeId());
  showPartTypes(browser, partTypes, chosen, () => listAgain(browser, browsing));
}

/** Replaces a browser's list. Its head stays, with what is being typed there. */
export function populatePartBrowser(browser: HTMLElement, browsing: Browsing, filters: Filters): void {
  listedFor.set(browser, browsing);
  const item = currentItem();
  const pick = (record: ClassicPartRecord) =>
    browsing.index === BUILDER ? pickForBuilder(browsing.form, record) : pickForCard(browser, record);
  const rows = listedParts(item, browsing, filters).map((record) => browserRow(record, () => pick(record)));
  if (!rows.length) rows.push(make('p', { class: 'empty-state', text: emptyMessage(item, browsing) }));
  browser.querySelector('.parts-list')?.remove();
  browser.append(make('div', { class: 'parts-list' }, ...rows));
}

function pickForCard(browser: HTMLElement, record: ClassicPartRecord): void {
  const index = numberIn(browser.id.slice(CARD_BROWSER.length));
  const part = classicForm.currentParts[index];
  if (!part) return;
  classicForm.currentParts[index] = pickedPart(part, record, currentTypeId());
  classicOperations.renderParts?.();
}
