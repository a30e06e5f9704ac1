import { lowerText, textOf } from '../text';
import { breather } from '../time';
import {
  type CatalogueRow,
  classmodSearchAliases,
  compact,
  rowDlcLabel,
  rowManufacturer,
} from './catalogue_row';

/** What players type, and what they may mean by it. */
const ALIASES: Record<string, readonly string[]> = {
  amon: ['paladin'],
  paladin: ['amon'],
  harlowe: ['gravitar'],
  gravitar: ['harlowe'],
  vex: ['siren'],
  siren: ['vex'],
  raffa: ['rafa', 'exo soldier'],
  raffe: ['rafa', 'exo soldier'],
  rafa: ['exo soldier'],
  cash: ['c4sh'],
  c4sh: ['cash'],
  'robo dealer': ['c4sh', 'cash'],
  loveless: ['hacker', 'corpo hacker'],
  hacker: ['loveless'],
};

/** Everything that one word of a query may stand for. */
export function expandTokenTerms(token: unknown): Set<string> {
  const word = lowerText(token);
  const terms = new Set<string>();
  const add = (term: string) => {
    if (term) terms.add(term);
  };
  add(word);
  const key = compact(word);
  add(key);
  for (const [alias, meanings] of Object.entries(ALIASES)) {
    if (!word.includes(alias) && compact(alias) !== key) continue;
    add(alias);
    for (const meaning of meanings) {
      add(meaning);
      add(compact(meaning));
    }
  }
  return terms;
}

/** All that a row can be found by, in lower case. */
export function rowSearchBlob(row: CatalogueRow): string {
  return [
    row.name,
    row.category,
    row.type,
    row.listed?.name,
    row.listed?.type,
    row.creator,
    row.rarity,
    rowManufacturer(row),
    rowDlcLabel(row),
    classmodSearchAliases(row),
    row.listing,
    row.source,
    row.classification,
    row.serial,
    row.notes,
    row.item_level,
    row.dorvane_validator,
    row.url,
    Array.isArray(row.tags) ? row.tags.join(' ') : row.tags,
  ]
    .map(textOf)
    .filter(Boolean)
    .join(' ')
    .toLowerCase();
}

interface SearchText {
  plain: string;
  compact: string;
}

/** Where a prepared row keeps its search text: a look into a map would cost more than the search itself. */
const PREPARED = Symbol('search text');

interface PreparedRow extends CatalogueRow {
  [PREPARED]?: SearchText;
}

function searchText(row: CatalogueRow): SearchText {
  const plain = rowSearchBlob(row);
  return { plain, compact: compact(plain) };
}

/**
 * Works out the search texts of rows that will be searched at every keystroke.
 * Rows that were edited since must be prepared again.
 */
export function prepareSearch(rows: readonly CatalogueRow[]): void {
  for (const row of rows)
    Object.defineProperty(row, PREPARED, { value: searchText(row), configurable: true });
}

/** Prepares a whole catalogue while the page stays usable. */
export async function prepareInTurns(rows: readonly CatalogueRow[]): Promise<void> {
  const breathe = breather();
  for (let at = 0; at < rows.length; at += 100) {
    prepareSearch(rows.slice(at, at + 100));
    await breathe();
  }
}

/** The test for one query, to be used on many rows. Every word of the query must be found. */
export function searchTest(query: unknown): (row: CatalogueRow) => boolean {
  const words = lowerText(query).split(/\s+/).filter(Boolean).map(needles);
  if (!words.length) return () => true;
  return (row: PreparedRow) => {
    const text = row[PREPARED] ?? searchText(row);
    return words.every(
      ({ plain, compact }) =>
        compact.some((term) => text.compact.includes(term)) ||
        plain.some((term) => text.plain.includes(term)),
    );
  };
}

/** The terms of one word; those made of letters and digits need a look at the compact text only. */
function needles(word: string): { plain: string[]; compact: string[] } {
  const terms = [...expandTokenTerms(word)];
  return {
    plain: terms.filter((term) => term !== compact(term)),
    compact: [...new Set(terms.map(compact).filter(Boolean))],
  };
}

export function matchesSearchQuery(row: CatalogueRow, query: unknown): boolean {
  return searchTest(query)(row);
}
