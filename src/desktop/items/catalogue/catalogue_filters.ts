/*
 * Describes the drop-down filters of the catalogue in one table, keyed by the id of the select
 * that shows each. An entry supplies both the choices to offer and the test a row must pass, so
 * filling the lists and filtering rows walk the same table. The selects themselves hold the
 * current choices, while search text and section come from shared state. Filtering starts from the
 * index sorted by votes and narrows it.
 */
import type { Catalog } from '../../../bridges/desktop_contract';
import { all, byId } from '../../../shared/dom/elements';
import { markPressed } from '../../../shared/dom/press';
import { type Choice, fillSelect } from '../../../shared/dom/select';
import { setText } from '../../../shared/dom/status_text';
import * as rules from '../../../shared/game/catalogue_filters';
import { matchesListingSection } from '../../../shared/game/catalogue_listing';
import { searchTest } from '../../../shared/game/catalogue_search';
import { textOf } from '../../../shared/text';
import { state } from '../../state';
import { type Bl4CatalogEntry, sortedUniqueText, VERDICT_LABELS, verdictOf } from './catalogue_model';
import { catalogueIndex } from './catalogue_rows';

/**
 * Doubles as the value that means no filtering, so a real choice of this name could not be told
 * from it.
 */
const ALL = 'All';

interface Filter {
  choices(offered: NonNullable<Catalog['filters']>): readonly (Choice | string | number)[];
  matches(row: Bl4CatalogEntry, choice: string): boolean;
  /** What its first entry says. */
  everything?: string;
}

/** The filter lists, by id. */
export const FILTERS: Record<string, Filter> = {
  bl4TypeFilter: {
    choices: rules.mergeTypeFilters,
    // A row passes by its own fields or by those of its listed form, where it has one.
    matches: (row, type) =>
      rules.matchesItemTypeFilter(row, type) ||
      (row.listed !== undefined && rules.matchesItemTypeFilter(row.listed, type)),
  },
  bl4ManufacturerFilter: {
    choices: rules.mergeManufacturerFilters,
    matches: rules.matchesManufacturerFilter,
  },
  bl4RarityFilter: { choices: rules.mergeRarityFilters, matches: rules.matchesRarityFilter },
  bl4DlcFilter: { choices: rules.mergeDlcFilters, matches: rules.matchesDlcFilter },
  bl4CreatorFilter: {
    choices: ({ creators }) => sortedUniqueText(creators),
    matches: (row, creator) => textOf(row.creator) === creator,
    everything: 'All creators',
  },
  bl4LevelFilter: {
    // Anything but a list offers no levels.
    choices: ({ levels }) => (Array.isArray(levels) ? levels : []),
    matches: (row, level) => textOf(row.item_level) === level,
  },
  bl4DorvaneFilter: {
    // Ignores what the host offers: the labels come from the model's own table, and a row with an
    // unknown verdict matches "Unchecked".
    choices: () => VERDICT_LABELS,
    matches: (row, label) => verdictOf(row).label === label,
  },
};

/** Fills the lists for a catalogue. Each keeps its choice while that is offered. */
export function populateBl4Filters(offered: Catalog['filters']): void {
  for (const [id, { choices, everything = ALL }] of Object.entries(FILTERS)) {
    // A bare 50 becomes value and label "50". Blank choices and a further "All" are dropped, as
    // the first entry already stands for no filter.
    const further = choices(offered ?? {})
      .map((choice) =>
        typeof choice === 'object' ? choice : { value: String(choice), label: String(choice) },
      )
      .filter(({ value }) => value && value !== ALL);
    fillSelect(byId<HTMLSelectElement>(id), [{ value: ALL, label: everything, ui: true }, ...further]);
  }
}

/** Shows which section is listed, and how many codes each has. */
export function updateBl4ListingPills(): void {
  setText(byId('bl4VuzedCount'), String(catalogueIndex.sections.vuzed));
  setText(byId('bl4ModdedCount'), String(catalogueIndex.sections.modded));
  byId<HTMLSelectElement>('bl4ListingFilter').value = state.bl4ListingSection;
  for (const pill of all('[data-listing-section]', byId('bl4Sections'))) {
    const shown = pill.dataset.listingSection === state.bl4ListingSection;
    markPressed(pill, shown);
  }
}

/** The rows that pass the search, the section and every list, by votes. */
export function filteredBl4Entries(): Bl4CatalogEntry[] {
  let rows = catalogueIndex.byVotes
    .filter(searchTest(state.bl4SearchQuery))
    .filter((row) => matchesListingSection(row, state.bl4ListingSection));
  for (const [id, { matches }] of Object.entries(FILTERS)) {
    const { value } = byId<HTMLSelectElement>(id);
    // A select without entries has an empty value, which filters nothing, just like "All".
    if (value && value !== ALL) rows = rows.filter((row) => matches(row, value));
  }
  // Filtering keeps order, so the rows are still sorted by votes.
  return rows;
}
