import { fieldsOf } from '../../shared/loose_data';
import { readStored, writeStored, writeStoredText } from '../../shared/platform/storage';
import type { SavedPanelLayout } from './saved_layout';

const STORAGE_PREFIX = 'qelt.panelLayout.v2.';
const LAYOUT_LOCK_KEY = 'qelt.panelLayout.locked.v1';
const MODE_KEY = 'qelt.tabLayoutMode.v1';

/** Windows up to this width have an arrangement of their own. */
const COMPACT_WIDTH = 1180;

/** A tab shows its panels as a plain page, or on a grid where they can be arranged. */
export type LayoutMode = 'fixed' | 'panels';

/** Where a tab's arrangement may stand: for this window's width, for the other, and from before there were two. */
function storageKeys(tab: string): [string, ...string[]] {
  const [own, other] = innerWidth <= COMPACT_WIDTH ? ['compact', 'wide'] : ['wide', 'compact'];
  const key = STORAGE_PREFIX + tab;
  return [`${key}.${own}`, `${key}.${other}`, key];
}

/** The stored record that fits this window best. */
export function loadState(tab: string): unknown {
  return storageKeys(tab)
    .map((key) => readStored<unknown>(key, undefined))
    .find((value) => typeof value === 'object');
}

/** Stores a tab's arrangement for windows of this width. */
export function saveState(tab: string, record: SavedPanelLayout): void {
  writeStored(storageKeys(tab)[0], record);
}

/** Forgets a tab's arrangement for windows of this width. */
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
