import type { SerialBookmark } from './saved_model';

/** The Saved Items, and how they are looked at. Only their store replaces the two lists. */
export const savedState = {
  bookmarks: [] as SerialBookmark[],
  bookmarkFolders: [] as string[],
  /** Why the PC's collection could not be read yet, and isn't shown; empty once it has been. */
  bookmarkLoadProblem: '',
  /** The item that is open in the form. */
  bookmarkActiveId: '',
  /** The marked items. Only those among them that are shown count as selected. */
  bookmarkCheckedIds: new Set<string>(),
  bookmarkSelectionAnchor: '',
  bookmarkMultiSelect: true,
  /** The folder that is shown. */
  bookmarkFilterGroup: 'All',
  /** What the folder and the search leave. */
  bookmarkVisibleRows: [] as SerialBookmark[],
};
