import type { Definition } from './parts';

export type Rows = Readonly<Record<string, Definition>>;

/** Rows as a game file holds a table. */
export function table(name: string, rows: Rows) {
  return tableOf(
    name,
    Object.entries(rows).map(([key, row]) => ({ [key]: row })),
  );
}

/** The same for entries that are more than one row each. */
export function tableOf(name: string, entries: readonly Definition[]) {
  return { [name]: { records: [{ entries }] } };
}

/** A text that the game translates: where it comes from, its key, and the text itself. */
export function translated(text: string): string {
  let hash = 0x811c9dc5;
  for (const sign of text) hash = Math.imul(hash ^ sign.codePointAt(0)!, 0x01000193) >>> 0;
  return `RavorSerialized, ${hash.toString(16).toUpperCase().padStart(8, '0').repeat(4)}, ${text}`;
}

/** "Dark Siren" for `dark_siren`. */
export const title = (key: string) =>
  key
    .split('_')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ');
