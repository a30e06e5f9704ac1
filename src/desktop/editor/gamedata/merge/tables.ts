import type { Raw } from '../record';

/**
 * Game files hold one table each: `{ <table>: { records: [{ entries: [{ <name>: <definition> }] }] } }`.
 * These readers pass over whatever does not have that form.
 */

/** A JSON object, not a list. */
export function isRecord(value: unknown): value is Raw {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** A member of a value that may or may not be a record. */
export function member(value: unknown, name: string): unknown {
  return isRecord(value) ? value[name] : undefined;
}

export function isText(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}

export function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : NOTHING;
}

/** One list for all that have none: a game's parts lack some hundred thousand. */
const NOTHING: readonly unknown[] = [];

/** Whether a parsed file holds this table. */
export function hasTable(file: unknown, table: string): boolean {
  return Array.isArray(member(member(file, table), 'records'));
}

/** The entries of a table in file order. */
export function tableEntries(file: unknown, table: string): Raw[] {
  const entries: Raw[] = [];
  for (const record of listOf(member(member(file, table), 'records'))) {
    for (const entry of listOf(member(record, 'entries'))) if (isRecord(entry)) entries.push(entry);
  }
  return entries;
}

export const NO_INVENTORY_LIST = 'The inventory holds no list of entries';

/** The entries of an inventory table. Passing over broken ones would leave the game without items, so this throws. */
export function inventoryEntries(file: unknown): Raw[] {
  const records = member(member(file, 'inv'), 'records');
  const isBroken = (record: unknown) =>
    isRecord(record) && 'entries' in record && !Array.isArray(record.entries);
  if (!Array.isArray(records) || records.some(isBroken)) throw new Error(NO_INVENTORY_LIST);
  if (records.length && !records.some((record) => member(record, 'entries')))
    throw new Error(NO_INVENTORY_LIST);
  return tableEntries(file, 'inv');
}

/** The named definitions of a table's entries that are records, in file order. */
export function definitions(file: unknown, table: string): [name: string, definition: Raw][] {
  const found: [string, Raw][] = [];
  for (const entry of tableEntries(file, table)) {
    for (const name of Object.keys(entry)) {
      const definition = entry[name];
      if (isRecord(definition)) found.push([name, definition]);
    }
  }
  return found;
}

/** The name inside the first reference of a type, as in `missionset'MissionSet_Main'`; empty when there is none. */
export function referredName(text: unknown, type: string): string {
  return isText(text) ? (new RegExp(`${type}'([^']+)'`, 'i').exec(text)?.[1] ?? '') : '';
}

/**
 * The last part of a translated text, which reads "table, key, text". The text may hold commas of its own.
 * `comma` is what parts the pieces: `,` in tooltips, which may have no blank behind it, and `, ` in names of skins, where
 * a plain "Black,White" has to stay whole.
 */
export function translatedText(text: unknown, comma: string): string {
  if (!isText(text)) return '';
  const pieces = text.split(comma);
  return pieces
    .slice(Math.min(2, pieces.length - 1))
    .join(comma)
    .trim();
}

/** Every text within a value, however deep; the names of members too. */
export function forEachText(node: unknown, visit: (text: string) => void): void {
  if (typeof node === 'string') visit(node);
  else if (typeof node === 'object' && node !== null) {
    for (const [name, value] of Object.entries(node)) {
      visit(name);
      forEachText(value, visit);
    }
  }
}
