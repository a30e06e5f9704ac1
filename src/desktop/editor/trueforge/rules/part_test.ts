import type { TableItem } from '../../gamedata/record';
import { isPartAllowedForTable } from './allowed_parts';
import type { CompRules, SlotRules } from './model';
import { lowerTags } from './tags';

/** The rules against which a part is tested: what the slots take, and the tags in play. */
export type TestedRules = SlotRules & Pick<CompRules, 'tagPool'>;

interface PartTestOptions {
  /** Whether the part is already picked: tags that it adds itself then no longer shut it out. */
  readonly isSelected?: boolean;
  /** The Modded builder takes every part. */
  readonly relaxed?: boolean;
}

/** Whether an item may take a part in a slot. Without rules, no composition is picked and every part will do. */
export function isPartValid(
  part: TableItem,
  rules: TestedRules | null,
  tableName: string,
  { isSelected = false, relaxed = false }: PartTestOptions = {},
): boolean {
  if (relaxed || !rules) return true;
  const { tagPool } = rules;
  const own = isSelected ? lowerTags(part.addtags) : [];
  // Asked of every part that a slot could take, so no lists of tags are made here.
  return (
    !lowerTags(part.exclusiontags).some((tag) => tagPool.has(tag) && !own.includes(tag)) &&
    lowerTags(part.dependencytags).every((tag) => tagPool.has(tag)) &&
    fitsRarity(lowerTags(part.addtags), tagPool) &&
    isPartAllowedForTable(part, rules, tableName)
  );
}

/** The tags in play that shut a part out. */
export function exclusionConflicts(part: TableItem, pool: ReadonlySet<string>, isSelected = false): string[] {
  const own = isSelected ? lowerTags(part.addtags) : [];
  return [...new Set(lowerTags(part.exclusiontags))].filter((tag) => pool.has(tag) && !own.includes(tag));
}

/** The tags that a part needs and that are not in play. */
export function missingDependencies(part: TableItem, pool: ReadonlySet<string>): string[] {
  return [...new Set(lowerTags(part.dependencytags))].filter((tag) => !pool.has(tag));
}

const RARITIES = ['common', 'uncommon', 'rare', 'epic', 'legendary'];

function fitsRarity(adds: readonly string[], pool: ReadonlySet<string>): boolean {
  const own = adds.filter((tag) => RARITIES.includes(tag));
  if (!own.length || pool.has('unique') || adds.includes('unique')) return true;
  return own.some((tag) => pool.has(tag)) || !RARITIES.some((tag) => pool.has(tag));
}
