/** Narrows the catalogue of unique items by tier, kind of item and text. */
import { groupBy } from '../../../../shared/group_by';
import type { UniqueCompQuickAccessEntry as Entry } from './catalogue';

export const ALL = 'all';
const MOST_SUGGESTIONS = 80;

/** The kinds of items in the order of their chips, with the root keys that count as one whatever their own kind. */
const CATEGORIES: ReadonlyMap<string, RegExp | null> = new Map([
  ['Assault Rifle', /_ar(?:_|$)/i],
  ['SMG', /_smg?(?:_|$)/i],
  ['Pistol', /_ps(?:_|$)/i],
  ['Sniper', /_sr(?:_|$)/i],
  ['Shotgun', /_sg(?:_|$)/i],
  ['Heavy Weapon', /_hw(?:_|$)|heavy_weapon/i],
  ['Shield', /shield/i],
  ['Grenade', /grenade/i],
  ['Class Mod', /classmod/i],
  ['Enhancement', /enhancement/i],
  ['Repkit', /repkit|repair_kit/i],
  ['Terminal', null],
  ['Artifact', null],
]);
const WITHOUT_CHIP = ['', 'Other', 'Weapon', 'Turret'];

interface Chip {
  readonly category: string;
  readonly text: string;
  readonly count: number;
}

/** The kinds of items that the catalogue holds. */
export function categoryChips(entries: readonly Entry[]): Chip[] {
  const kinds = groupBy(entries, ({ itemType }) => itemType);
  return [...new Set([...CATEGORIES.keys(), ...[...kinds.keys()].sort()])]
    .filter((category) => kinds.has(category) && !WITHOUT_CHIP.includes(category))
    .map((category) => ({
      category,
      text: category === 'Heavy Weapon' ? 'Heavy' : category,
      count: kinds.get(category)?.length ?? 0,
    }));
}

interface Search {
  /** Found as one piece, not word by word. */
  readonly text: string;
  readonly tier: string;
  readonly category: string;
}

interface Suggestions {
  readonly items: readonly Entry[];
  /** What to say below them; may be empty. */
  readonly footer: string;
}

/** The entries to suggest, in the catalogue's order. */
export function filterUniqueCompQuickAccess(
  entries: readonly Entry[],
  { text, tier, category }: Search,
): Suggestions {
  const wanted = text.trim().toLowerCase();
  const inKey = CATEGORIES.get(category);
  const found = entries.filter(
    (entry) =>
      (tier === ALL || entry.tier === tier) &&
      (category === ALL || entry.itemType === category || inKey?.test(entry.rootKey)) &&
      entry.searchText.includes(wanted),
  );
  if (!wanted)
    return { items: found, footer: found.length ? `${found.length} uniques — type to filter` : '' };
  const items = found.slice(0, MOST_SUGGESTIONS);
  const isCut = items.length < found.length;
  return {
    items,
    footer: isCut ? `${items.length} of ${found.length} matches — refine search to see more` : '',
  };
}
