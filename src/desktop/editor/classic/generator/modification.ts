/** The modification level piles further parts onto an item, which the game would never drop together. */
import { groupBy } from '../../../../shared/group_by';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { isFirstClassMod, SHARED_TYPE, SHIELD_PART_TYPES } from '../../host_catalogue/type_ids';
import { has, RARITY_NAME, textsOf } from '../record_words';
import { safeAddPart } from './adding';
import { type Generation, isAnyWeapon, listedRecord, partOf, recordsOfType, typeOf } from './generation';
import { drawDistinct, getRandomItem, type Range, randomIn } from './random';

/** How often a level draws. A draw that adds nothing is not repeated. */
const DRAWS: Readonly<Record<number, { parts: Range; arrays?: Range }>> = {
  1: { parts: [1, 2] },
  2: { parts: [3, 5] },
  3: { parts: [6, 10] },
  4: { parts: [11, 15], arrays: [1, 2] },
  5: { parts: [20, 29], arrays: [3, 5] },
  6: { parts: [30, 40], arrays: [6, 8] },
  7: { parts: [50, 60], arrays: [10, 12] },
  8: { parts: [75, 100], arrays: [15, 20] },
  9: { parts: [100, 150], arrays: [25, 35] },
};

const LOCAL_CHANCE = 0.7;
const ARRAY_SIZE: Range = [2, 5];
const SIREN_CLASS_MOD = 254;

const { elements, classMod } = SHARED_TYPE;

type TypeTest = (category: string, typeId: number) => boolean;

/** The types that are kin to an item, by the first of its kinds. */
const LOCAL_TYPES: readonly [isKind: (item: Generation) => boolean, isLocal: TypeTest][] = [
  [isAnyWeapon, (category, id) => has(/weapon/, category) && id !== elements],
  [(item) => item.isGrenade, (category) => has(/grenade|ordnance/, category)],
  [
    (item) => item.isClassMod,
    (category, id) => has(/class mod/, category) || isFirstClassMod(id) || id === classMod,
  ],
  [(item) => item.isEnhancement, (category) => has(/enhancement/, category)],
  [(item) => item.isRepkit, (category) => has(/rep ?kit/, category)],
  [(item) => item.isShield, (category, id) => has(/shield/, category) || SHIELD_PART_TYPES.includes(id)],
];

interface Pool {
  records: ClassicPartRecord[];
  /** The records by type, where there are enough of them for an array. */
  groups: [typeId: number, records: ClassicPartRecord[]][];
  /** The type that a record counts for; NaN for none. */
  sourceType(record: ClassicPartRecord): number;
}

interface Pools {
  local: Pool;
  cross: Pool;
}

/** Whether a record may be an extra part: no second rarity, and none of the siren's class mod. */
function isPartCompatible(item: Generation, record: ClassicPartRecord, poolTypeId: number): boolean {
  if (poolTypeId === SIREN_CLASS_MOD && item.typeId !== classMod) return false;
  const { type, path, name, code } = textsOf(record);
  return !has(/rarity/, type, path, code) && !has(RARITY_NAME, name);
}

function poolOf(item: Generation, typeIds: number[], sourceType: Pool['sourceType']): Pool {
  const records = typeIds.flatMap((typeId) =>
    recordsOfType(item, typeId).filter((record) => isPartCompatible(item, record, typeId)),
  );
  const groups = [...groupBy(records, sourceType)].filter(([, group]) => group.length >= ARRAY_SIZE[0]);
  return { records, groups, sourceType };
}

function poolsOf(item: Generation): Pools {
  const { typeIdMap, partsByTypeId } = item.catalogue;
  const typeIds = [...partsByTypeId.keys()];
  const [, isLocal] = LOCAL_TYPES.find(([isKind]) => isKind(item)) ?? [];
  const isKin = (typeId: number) => {
    const type = typeIdMap.get(typeId);
    return type && isLocal?.(type.category.toLowerCase(), typeId);
  };
  const local = isLocal ? typeIds.filter(isKin) : [item.typeId];
  const cross = typeIds.filter((typeId) => typeId !== item.typeId && !local.includes(typeId));
  return {
    local: poolOf(item, local, (record) => typeOf(item, record)),
    cross: poolOf(item, cross, (record) => record.typeId),
  };
}

/** Mostly the kin. Where those are too few the others stand in, but never the kin for the others. */
function drawPool(item: Generation, { local, cross }: Pools, fewest: number): Pool {
  return item.random() < LOCAL_CHANCE && local.records.length >= fewest ? local : cross;
}

function drawExtraPart(item: Generation, pools: Pools): void {
  const pool = drawPool(item, pools, 1);
  const record = getRandomItem(pool.records, item.random);
  const part = record && pool.sourceType(record) ? partOf(item, record) : undefined;
  if (part && listedRecord(item, part.type === 'typed' ? part.typeId : item.typeId, part.value)) {
    safeAddPart(item, part);
  }
}

function drawArray(item: Generation, pools: Pools): void {
  const group = getRandomItem(drawPool(item, pools, ARRAY_SIZE[0]).groups, item.random);
  if (!group) return;
  const [typeId, records] = group;
  const drawn = drawDistinct(records, randomIn(ARRAY_SIZE, item.random), item.random);
  const values = new Set(drawn.flatMap((record) => partOf(item, record, typeId)?.value || []));
  const listed = [...values].filter((value) => listedRecord(item, typeId, value));
  safeAddPart(item, { type: 'array', typeId, values: listed });
}

/** Adds the extra parts and arrays of a level from 1 to 9; any other adds nothing. */
export function addModifications(item: Generation, modLevel: number): void {
  const draws = DRAWS[modLevel];
  if (!draws) return;
  const pools = poolsOf(item);
  const parts = randomIn(draws.parts, item.random);
  const arrays = draws.arrays ? randomIn(draws.arrays, item.random) : 0;
  for (let draw = 0; draw < parts; draw++) drawExtraPart(item, pools);
  for (let draw = 0; draw < arrays; draw++) drawArray(item, pools);
}
