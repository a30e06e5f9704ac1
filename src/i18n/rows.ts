/*
 * Gives each row its text in a language, with the English wording in the table doubling as the
 * lookup key. Named placeholders become numbers for the lookup, and the names are put back into
 * what is found, so callers can fill in values by name. Changing an English wording therefore
 * changes its key, and a language without that key shows the English.
 */
import { textsOf } from './catalogue';
import type { Locale } from './locales';

/** Texts that the pages ask for by key. */
const ROWS = {
  mayhem: 'Mayhem 1–20',
  mayhem_amount: 'Target Mayhem rank',
  level_amount: 'Target character level',
  spec_amount: 'Target specialization level',
  cash_amount: 'Cash added per join',
  eridium_amount: 'Eridium added per join',
  keys_amount: 'Keys added per card (1–5) per join',
  start: 'Start AFK Lobby',
  stop: 'Stop AFK Lobby',
  openShift: 'Open SHiFT',
  closeShift: 'Close SHiFT',
  restore: 'Close SHiFT / restore controls',
  walkthroughs: 'Walkthroughs',
  afkWalkthrough: 'AFK Lobby walkthrough',
  pull: 'Load PC settings',
  refresh: 'Refresh bookmarks',
  addPool: 'Add selected to loot',
  addFixed: 'Add selected to guaranteed items',
  createFolder: 'Create folder',
  moveFolder: 'Move selected to folder',
  folder: 'Folder path',
  count: 'Random delivery size',
  all: 'Send all selected items · password above 70',
  random: 'Guaranteed items + random fill',
  level: 'Max level',
  spec: 'Max specialization rank',
  sdu: 'Max SDUs · 3,225',
  cash: 'Max cash',
  eridium: 'Max Eridium',
  keys: 'Max vault card keys · cards 1–5',
  challenges: 'Complete non-UVHM challenges',
  uvhm: 'UVHM 1–7',
  cosmetics: 'Cosmetics + vehicle unlocks',
  loot: 'Send selected loot',
  auto_accept: 'Auto-accept SHiFT friends',
  auto_kick: 'Kick after everyone on the connection finishes',
  cleanup_rewards: 'Clean reward loot and return originals',
  counts: 'Guest joins: {session} this session · {lifetime} lifetime',
  unavailable: 'unavailable',
} as const;

export type RowKey = keyof typeof ROWS;

export const ROW_KEYS = Object.keys(ROWS) as RowKey[];

const NAMED = /\{[a-z]\w*\}/g;

export function isRowKey(key: string): key is RowKey {
  // Own properties only, so "toString" doesn't pass for a row.
  return Object.hasOwn(ROWS, key);
}

/** A row's key in the language files. Rows name their placeholders, the files number them. */
export function catalogueKey(key: RowKey): string {
  let count = 0;
  // Numbers follow the order in the English: `counts` gives "Guest joins: {0} this session · {1}
  // lifetime".
  return ROWS[key].replace(NAMED, () => `{${count++}}`);
}

/** A row in a language, or in English. */
export function rowText(key: RowKey, language: Locale): string {
  // Same pattern and order as in `catalogueKey`, so index 0 is "{session}", braces included; a row
  // without placeholders gives an empty list.
  const names = ROWS[key].match(NAMED) ?? [];
  const translation = textsOf(language).get(catalogueKey(key));
  // Looked up by number, so a translation may put {1} before {0}.
  return translation?.replace(/\{(\d)\}/g, (_, at) => names[at]!) ?? ROWS[key];
}
