import { listingCounts, sortItemsByVotes } from '../../../shared/game/catalogue_listing';
import { prepareSearch } from '../../../shared/game/catalogue_search';
import { state } from '../../state';
import { type Bl4CatalogEntry, bl4EntryId } from './catalogue_model';

/** What is worked out once for a catalogue, and not at each keystroke. */
export const catalogueIndex = {
  byVotes: [] as Bl4CatalogEntry[],
  byId: new Map<string, Bl4CatalogEntry>(),
  sections: { vuzed: 0, modded: 0 },
};

/** Makes these rows the catalogue. They are ready for the search. */
export function setRows(rows: Bl4CatalogEntry[]): void {
  state.bl4Entries = rows;
  catalogueIndex.byVotes = sortItemsByVotes(rows);
  catalogueIndex.byId = new Map(rows.map((row) => [bl4EntryId(row), row]));
  catalogueIndex.sections = listingCounts(rows);
}

/** Replaces some rows by newer ones. Each keeps its place whatever it is called now, so that no card moves. */
export function replaceRows(newer: ReadonlyMap<Bl4CatalogEntry, Bl4CatalogEntry>): void {
  const renewed = (rows: Bl4CatalogEntry[]) => rows.map((row) => newer.get(row) ?? row);
  prepareSearch([...newer.values()]);
  state.bl4Entries = renewed(state.bl4Entries);
  catalogueIndex.byVotes = renewed(catalogueIndex.byVotes);
  for (const row of newer.values()) catalogueIndex.byId.set(bl4EntryId(row), row);
}

/** Whether a row is still the catalogue's, after a wait. */
export const isCurrent = (row: Bl4CatalogEntry) => catalogueIndex.byId.get(bl4EntryId(row)) === row;

/** The row in the detail pane. */
export const activeBl4Entry = () =>
  state.bl4ActiveId ? catalogueIndex.byId.get(state.bl4ActiveId) : undefined;

/** What is sent, saved and copied: the checked rows in the host's order, or else the active one. */
export function bl4SelectedEntries(): Bl4CatalogEntry[] {
  const checked = state.bl4Entries.filter((row) => state.bl4SelectedIds.has(bl4EntryId(row)));
  const active = activeBl4Entry();
  return checked.length || !active ? checked : [active];
}
