import { fieldsOf } from '../../shared/loose_data';
import { readStored, readStoredText, writeStored, writeStoredText } from '../../shared/platform/storage';
import type { SavedPanelLayout } from './saved_layout';

const STORAGE_PREFIX = 'qelt.panelLayout.v2.';
const LAYOUT_LOCK_KEY = 'qelt.panelLayout.locked.v1';
const MODE_KEY = 'qelt.tabLayoutMode.v1';

/** Windows up to this width have an arrangement of their own. */
const COMPACT_WIDTH = 1180;

/** A tab shows its panels as a plain page, or on a grid where they can be arranged. */
export type LayoutMode = 'fixed' | 'panels';

/** Narrow and wide windows have an arrangement each. */
type WindowWidth = 'compact' | 'wide';

export const windowWidth = (): WindowWidth => (innerWidth <= COMPACT_WIDTH ? 'compact' : 'wide');

/** Where a tab's arrangement may stand: for windows of this width, for the others, and from before there were two. */
function storageKeys(tab: string, width = windowWidth()): [string, ...string[]] {
  const key = STORAGE_PREFIX + tab;
  return [`${key}.${width}`, `${key}.${width === 'compact' ? 'wide' : 'compact'}`, key];
}

/** The stored record that fits windows of this width best. */
export function loadState(tab: string, width: WindowWidth): unknown {
  return storageKeys(tab, width)
    .map((key) => readStored<unknown>(key, undefined))
    .find((value) => typeof value === 'object');
}

/** A tab's arrangement for windows of this width as it is written, to see whether another window has changed it. */
export const writtenState = (tab: string, width: WindowWidth) => readStoredText(storageKeys(tab, width)[0]);

/** Stores a tab's arrangement for windows of this width. */
export function saveState(tab: string, width: WindowWidth, record: SavedPanelLayout): void {
  writeStored(storageKeys(tab, width)[0], record);
}

/** Forgets a tab's arrangement for windows as wide as this one is now. */
export function forgetState(tab: string): void {
  writeStoredText(storageKeys(tab)[0], null);
}

/** Forgets every arrangement that was ever stored for a tab. */
export function forgetAllStates(tab: string): void {
  for (const key of [...storageKeys(tab), `qelt.panelLayout.${tab}`]) writeStoredText(key, null);
}

const recordAt = (key: string) => fieldsOf(readStored(key, {}));

/** Whether the user has locked a tab's panels in place. */
export function isLayoutLocked(tab: string): boolean {
  return recordAt(LAYOUT_LOCK_KEY)[tab] === true;
}

/** Stores a tab's lock. It is no part of the arrangement, so a reset keeps it. */
export function setLayoutLocked(tab: string, locked: boolean): void {
  writeStored(LAYOUT_LOCK_KEY, { ...recordAt(LAYOUT_LOCK_KEY), [tab]: locked || undefined });
}

/** The mode that the user chose for a tab. */
export function getTabLayoutMode(tab: string): LayoutMode {
  return recordAt(MODE_KEY)[tab] === 'fixed' ? 'fixed' : 'panels';
}

/** Stores a tab's mode, for windows of any width. */
export function saveTabLayoutMode(tab: string, mode: LayoutMode): void {
  writeStored(MODE_KEY, { ...recordAt(MODE_KEY), [tab]: mode });
}
