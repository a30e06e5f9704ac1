/** A place of the page that the finder leads to. */
export interface FinderEntry {
  title: string;
  /** Where it lies. */
  hint: string;
  /** Further words that find it. */
  aliases: readonly string[];
  tab: string;
  /** Given for whole pages of the task layout; empty for a tab's first one. */
  section?: string;
  /** The panel that holds it. */
  panel?: string;
  /** The control itself. */
  node?: HTMLElement;
}

const words = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}%]+/gu, ' ')
    .trim();

const SHOWN = 14;

/** The best entries for what the user typed, best first; equally good ones keep their order. */
export function findEntries(entries: readonly FinderEntry[], text: string): FinderEntry[] {
  const query = words(text);
  if (!query) return [];
  return entries
    .map((entry) => ({ entry, score: scoreOf(entry, query) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, SHOWN)
    .map(({ entry }) => entry);
}

function scoreOf({ title, hint, tab, aliases }: FinderEntry, query: string): number {
  const name = words(title);
  if (name === query) return 100;
  if (aliases.some((alias) => words(alias) === query)) return 90;
  if (name.startsWith(query)) return 80;
  if (name.includes(query)) return 60;
  if (name.replaceAll(' ', '').includes(query.replaceAll(' ', ''))) return 50;
  const everything = words([title, hint, tab, ...aliases].join(' '));
  return query.split(' ').every((word) => everything.includes(word)) ? 20 : 0;
}
