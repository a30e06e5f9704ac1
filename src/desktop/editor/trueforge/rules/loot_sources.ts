/** Whether the game ever drops an item of a composition: from the pool of all items, or from a pool that names it. */
import { lacksTable } from '../../gamedata/load/file_set';
import type { GameDataRecord, TableItem } from '../../gamedata/record';
import { type Composition, compositionFact } from './composition';
import { lowerTags } from './tags';

type PoolFlag = 'bexcludefromglobalpooloverride' | 'bexcludefromglobalpool';

/** Game files write flags as booleans, numbers or texts. */
function parseBooleanLikeFlag(flag: unknown): boolean {
  if (typeof flag === 'string') return flag.trim().toLowerCase() === 'true';
  return flag === true || (typeof flag === 'number' && flag !== 0);
}

/** Whether the pool of all items leaves a composition out. */
export function classifyGlobalPoolState(composition: Composition): 'excluded' | 'allowed' {
  const flag = (name: PoolFlag) =>
    parseBooleanLikeFlag(
      (composition as Partial<Record<PoolFlag, unknown>>)[name] ?? composition.item?.[name],
    );
  return flag('bexcludefromglobalpooloverride') || flag('bexcludefromglobalpool') ? 'excluded' : 'allowed';
}

const compKeyOf = ({ key }: Pick<TableItem, 'key'>) => {
  const lower = key.trim().toLowerCase();
  return lower.startsWith('comp_') ? lower : null;
};

/** The name by which loot pools list a composition of a root; null for anything that is no composition. */
export function getInvCompQualifiedEntryKey(composition: Composition, rootKey: string): string | null {
  const compKey = compKeyOf(composition);
  const root = (rootKey.trim() || composition.rootKey.trim()).toLowerCase();
  return compKey && root ? `${root}.${compKey}` : null;
}

/** The loot pools that list a composition by name. */
export function getDedicatedLootPoolSources(
  data: GameDataRecord,
  composition: Composition,
  rootKey: string,
): readonly string[] {
  const key = getInvCompQualifiedEntryKey(composition, rootKey);
  return [...((key !== null && data.itemPoolIndex.get(key)) || [])];
}

/**
 * Whether a composition is the legendary grade without a name. Real legendary items have a composition of their
 * own; only enhancements drop without one.
 */
export function isBareGenericLegendaryInvalidDrop(composition: Composition, rootKey: string): boolean {
  const root = (rootKey.trim() || composition.rootKey.trim()).toLowerCase();
  return compKeyOf(composition) === 'comp_05_legendary' && !/(?:^|_)enhancement$/.test(root);
}

/** Whether no loot pool of the loaded data leads to a composition. */
export function isInvCompMissingIndexedLootSource(
  data: GameDataRecord,
  composition: Composition,
  rootKey: string,
): boolean {
  return (
    compKeyOf(composition) !== null &&
    !isBareGenericLegendaryInvalidDrop(composition, rootKey) &&
    classifyGlobalPoolState(composition) === 'excluded' &&
    !getDedicatedLootPoolSources(data, composition, rootKey).length &&
    !lacksTable(data, 'itempool') &&
    !lacksTable(data, 'itempoollist')
  );
}

/** Whether only characters of the game carry items of a composition. */
export function entryHasNpcWeaponBasetag(composition: Composition): boolean {
  return lowerTags(compositionFact(composition, 'basetags')).some((tag) => tag.includes('npc_weapon'));
}
