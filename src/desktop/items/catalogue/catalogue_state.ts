import type { Bl4CatalogEntry } from './catalogue_model';

/** The catalogue of item codes, and how it is looked at. Rows are replaced, never changed. */
export const catalogueState = {
  /** In the host's order. */
  bl4Entries: [] as Bl4CatalogEntry[],
  bl4CatalogLoaded: false,
  /** What the search and the filters leave, by votes, of all pages. */
  bl4FilteredEntries: [] as Bl4CatalogEntry[],
  bl4ListingSection: 'Vuzed' as 'Vuzed' | 'Modded',
  /** Counts from 1. */
  bl4Page: 1,
  bl4SearchQuery: '',
  /** The checked rows; a filter that hides one leaves it checked. */
  bl4SelectedIds: new Set<string>(),
  bl4SelectionAnchor: '',
  /** The row in the detail pane. */
  bl4ActiveId: '',
};
