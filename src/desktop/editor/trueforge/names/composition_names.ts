import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import type { Composition } from '../rules/composition';
import { getDisplayNameForPartOrFallback } from './part_names';
import { resolveInvCompDisplaySuffix } from './unique_names';

/** The compositions of plain items, and those on which others are based. */
const PLAIN: ReadonlyMap<string, string> = new Map([
  ['comp_01_common', 'Generic Common composition'],
  ['comp_02_uncommon', 'Generic Uncommon composition'],
  ['comp_03_rare', 'Generic Rare composition'],
  ['comp_04_epic', 'Generic Epic composition'],
  ['comp_05_legendary', 'Generic Legendary composition'],
  ['base_comp_01_common', 'Common (base)'],
  ['base_comp_02_uncommon', 'Uncommon (base)'],
  ['base_comp_03_rare', 'Rare (base)'],
  ['base_comp_04_epic', 'Epic (base)'],
  ['base_comp_05_legendary', 'Legendary (base)'],
  ['base_comp_06_pearlescent', 'Pearlescent (base)'],
]);

/** What users read for a composition: `05 Legendary Zephyr (Zephyr Fang)` for that of a unique item. */
export function getModdedInvCompBrowseDisplayName(
  data: GameDataRecord,
  root: RootDefinition | null,
  composition: Composition,
): string {
  const key = composition.key.trim();
  const plain = PLAIN.get(key.toLowerCase());
  if (plain) return plain;
  if (!/^comp_(?:05_legendary|06_pearl(?:escent)?)_./i.test(key)) {
    return getDisplayNameForPartOrFallback(composition, data.invNamePartDisplayNames) ?? key;
  }
  return formatInvCompWithUniqueSuffix(
    getInvCompFriendlyBaseFromKey(key),
    resolveInvCompDisplaySuffix(data, root, composition) ?? '',
  );
}

/** `05 Legendary Zephyr` of `comp_05_legendary_zephyr`. */
export function getInvCompFriendlyBaseFromKey(key: string): string {
  const words = key
    .trim()
    .replace(/^comp_/i, '')
    .replaceAll('_', ' ');
  return words.replace(/[a-z\d]+/gi, (word) => word.charAt(0).toUpperCase() + word.slice(1));
}

/** Adds the name of the unique item to a composition's own, unless that says it already. */
export function formatInvCompWithUniqueSuffix(base: string, uniqueName: string): string {
  const name = uniqueName.trim();
  const says = base.toLowerCase() === name.toLowerCase() || base.includes(`(${name})`);
  return !name || says ? base : `${base} (${name})`;
}
