import type { TableItem } from '../../gamedata/record';
import { isPartAllowedForTable } from './allowed_parts';
import type { CompRules, SlotRules } from './model';
import { lowerTags } from './tags';

/** The rules against which a part is tested: what the slots take, and the tags in play. */
export type TestedRules = SlotRules & Pick<CompRules, 'tagPool'>;

/**
 * Whether an item may take a part in a slot, or keep one that is picked: tags that it adds itself then don't shut it
 * out. Without rules, no composition is picked and every part will do.
 */
export function isPartValid(
  part: TableItem,
  rules: TestedRules | null,
  tableName: string,
  isSelected = false,
): boolean {
  if (!rules) return true;
  const { tagPool } = rules;
  return (
    !exclusionConflicts(part, tagPool, isSelected).length &&
    lowerTags(part.dependencytags).every((tag) => tagPool.has(tag)) &&
    fitsRarity(lowerTags(part.addtags), tagPool) &&
    isPartAllowedForTable(part, rules, tableName)
  );
}

const NONE: readonly string[] = [];

/**
 * The tags in play that shut a part out. Once it is picked, those that it adds itself are among them because of it:
 * `exceptOwn` leaves them out.
 */
export function exclusionConflicts(
  part: TableItem,
  pool: ReadonlySet<string>,
  exceptOwn = false,
): readonly string[] {
  const excluded = lowerTags(part.exclusiontags);
  // Asked of every part that a slot could take, and most exclude nothing that is in play.
  if (!excluded.some((tag) => pool.has(tag))) return NONE;
  const own = exceptOwn ? lowerTags(part.addtags) : NONE;
  return [...new Set(excluded)].filter((tag) => pool.has(tag) && !own.includes(tag));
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
