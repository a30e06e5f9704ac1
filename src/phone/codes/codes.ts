import { all, byId, fieldText } from '../../shared/dom/elements';
import { focusOn } from '../../shared/dom/focus';
import { numberIn } from '../../shared/dom/number_fields';
import { onEnter } from '../../shared/dom/press';
import { fillSelect } from '../../shared/dom/select';
import { setText } from '../../shared/dom/status_text';
import { bringIntoView } from '../frame/screens';
import { addSerialSource } from '../live/serial_sender';
import { operations } from '../operations';
import { state } from '../state';
import { wireCatalogueRefresh } from './catalogue_refresh';
import { type CodeFilters, codeTest, completeRow, filterChoices } from './code_filters';
import { forgetCodeRows, renderCodes, wireCodeList } from './code_list';

type Filter = Exclude<keyof CodeFilters, 'search'>;

/** The lists to choose from. Names of people and catalogues are data, which is not translated. */
const FILTERS: Record<Filter, { id: string; every: string; data?: boolean }> = {
  listing: { id: 'listingFilter', every: 'All listings' },
  creator: { id: 'creatorFilter', every: 'All creators', data: true },
  source: { id: 'sourceFilter', every: 'All sources', data: true },
  type: { id: 'typeFilter', every: 'All types' },
  manufacturer: { id: 'manufacturerFilter', every: 'All manufacturers' },
  rarity: { id: 'rarityFilter', every: 'All rarities' },
  dlc: { id: 'mobileDlcFilter', every: 'All content packs' },
  level: { id: 'mobileLevelFilter', every: 'All item levels' },
};
const NAMES = Object.keys(FILTERS) as Filter[];
const select = (name: Filter) => byId<HTMLSelectElement>(FILTERS[name].id);

/** Binds the screen of item codes. */
export function wireCodes(): void {
  Object.assign(operations, { populateFilters, filterCodes });
  byId('codeSearch').addEventListener('input', () => operations.filterCodes());
  onEnter(byId('codeSearch'), leadToRows);
  for (const name of NAMES) select(name).addEventListener('change', () => operations.filterCodes());
  wireCatalogueRefresh();
  wireCodeList();
  byId('codeDelivery').addEventListener('input', showHiddenChoices);
  byId('codeDelivery').addEventListener('change', showHiddenChoices);
  addSerialSource('codes', () => ({
    serials: selectedSerials(),
    copies: fieldText('codeCopies'),
    override: fieldText('codeOverride') === 'yes',
    level: fieldText('codeLevel'),
  }));
}

/** Has the phone's keyboard go, and what was found come into sight. */
async function leadToRows(): Promise<void> {
  const [first] = all('#codeRows input');
  if (!first) return;
  focusOn(first);
  await bringIntoView(byId('codeRows'), { block: 'start' });
}

/** The card's bar tells what its fields change about a delivery, also while they are folded away. */
function showHiddenChoices(): void {
  const [copies = 1, itemLevel] = ['codeCopies', 'codeLevel'].map((id) => numberIn(byId(id)));
  const level = fieldText('codeOverride') === 'yes' && itemLevel && `Level ${itemLevel}`;
  setText(byId('codeDeliveryChoices'), [copies > 1 && `× ${copies}`, level].filter(Boolean).join(' · '));
}

/** The serials of the ticked codes in the order they were ticked, also of those that the filters hide. */
function selectedSerials(): string[] {
  const serials = new Map(state.codes.map(({ id, serial }) => [id, serial]));
  const selected = [...state.selectedCodes].flatMap((id) => serials.get(id) ?? []);
  if (!selected.length) throw new Error('Select one or more codes first.');
  return selected;
}

/** Takes up new rows: completes them and offers what they hold in the filters. */
function populateFilters(): void {
  forgetCodeRows();
  state.codes.forEach(completeRow);
  for (const [name, values] of Object.entries(filterChoices(state.codes))) {
    const { every, data } = FILTERS[name as Filter];
    const offered = values.map((value) => ({ value, label: value, data }));
    fillSelect(select(name as Filter), [{ value: '', label: every }, ...offered]);
  }
}

/** Chooses the codes that pass the search and all filters, and shows the first page of them. */
function filterCodes(): void {
  const chosen = Object.fromEntries(NAMES.map((name) => [name, select(name).value]));
  const wanted = { ...chosen, search: fieldText('codeSearch') } as CodeFilters;
  state.filteredCodes = state.codes.filter(codeTest(wanted));
  state.codePage = 0;
  const active = Object.values(chosen).filter(Boolean).length;
  setText(byId('codeFilterCount'), active ? String(active) : '');
  renderCodes();
}
