/** Makes one random item from a catalogue. */
import { leadingInt } from '../../../../shared/text';
import type { ClassicCatalogue } from '../../host_catalogue/catalogue';
import { ITEM_MAX_LEVEL } from '../../serial/level';
import type { Kind } from '../item_kinds';
import { isRarityLike, textsOf } from '../record_words';
import { sortCandidates } from './candidates';
import { restoreBaseBody } from './completion/base_body';
import { applyClassModRules } from './completion/class_mod';
import { applyEnhancementRules } from './completion/enhancement';
import { applyGrenadeRules } from './completion/grenade';
import { applyRepkitRules } from './completion/repkit';
import { candidatesOf, type Generation, heldParts, type RandomPart, startGeneration } from './generation';
import { addModifications } from './modification';
import { type RandomSource, type Range, randomIn } from './random';
import {
  addOptionalParts,
  addRequiredParts,
  chooseCategoryLists,
  ensureHeavyWeaponFirmware,
  ensureRarityPart,
  ensureShieldArmorOrEnergy,
} from './slot_plan';

/** What the user asked for, as it was typed or stored. A level or seed that is none is drawn at random. */
export interface GeneratorSettings {
  level?: string | number | null;
  pinnedSeed?: string | number | null;
  modLevel?: string | number | null;
}

export interface RandomItem {
  typeId: number;
  /** Under which name the form lists the type: blank when that is unknown. */
  manufacturer: string;
  level: number;
  seed: number;
  /** The rarity comes first. There are none when the catalogue has nothing that the type could use. */
  parts: RandomPart[];
}

const LEVELS: Range = [1, ITEM_MAX_LEVEL];
const SEEDS: Range = [1, 4096];

/** What follows the slots. An item of several kinds takes the steps of all of them. */
const COMPLETION: readonly [kind: Kind, complete: (item: Generation) => void][] = [
  ['isShield', ensureShieldArmorOrEnergy],
  ['isEnhancement', applyEnhancementRules],
  ['isGrenade', applyGrenadeRules],
  ['isRepkit', applyRepkitRules],
  ['isClassMod', applyClassModRules],
  ['isHeavyWeapon', ensureHeavyWeaponFirmware],
];

const MANUFACTURER_PREFIXES: readonly [prefix: string, manufacturer: string][] = [
  ['JAK', 'Jakobs'],
  ['TED', 'Tediore'],
  ['VLAD', 'Vladof'],
  ['MAL', 'Maliwan'],
  ['TOR', 'Torgue'],
  ['HYP', 'Hyperion'],
  ['DAH', 'Dahl'],
  ['COV', 'CoV'],
  ['ATL', 'Atlas'],
];

/** One random item of a type. The same random numbers give the same item. */
export function generateItem(
  catalogue: ClassicCatalogue,
  typeId: number,
  settings: GeneratorSettings,
  random: RandomSource,
): RandomItem {
  const item = startGeneration(catalogue, typeId, random);
  sortCandidates(item);
  const { required, optional } = chooseCategoryLists(item);
  addRequiredParts(item, required);
  ensureRarityPart(item);
  addOptionalParts(item, optional);
  for (const [kind, complete] of COMPLETION) if (item[kind]) complete(item);
  const level = givenOrRandom(settings.level, LEVELS, random);
  const seed = givenOrRandom(settings.pinnedSeed, SEEDS, random);
  addModifications(item, leadingInt(settings.modLevel));
  keepOneRarity(item);
  if (item.isEnhancement) restoreBaseBody(item);
  return { typeId, manufacturer: manufacturerOf(item), level, seed, parts: item.randomParts };
}

function givenOrRandom(given: unknown, range: Range, random: RandomSource): number {
  const number = leadingInt(given, Number.NaN);
  return number >= range[0] && number <= range[1] ? number : randomIn(range, random);
}

/** The first rarity moves to the front. The others go, and with them all parts that only sound like one. */
function keepOneRarity(item: Generation): void {
  const rarities: RandomPart[] = heldParts(item)
    .filter(({ record }) => isRarityLike(textsOf(record)))
    .map(({ part }) => part);
  item.randomParts = [
    ...rarities.slice(0, 1),
    ...item.randomParts.filter((part) => !rarities.includes(part)),
  ];
}

function manufacturerOf(item: Generation): string {
  if (item.isClassMod) return 'Class Mods';
  const type = item.catalogue.typeIdMap.get(item.typeId);
  if (type?.manufacturer?.trim()) return type.manufacturer;
  return item.isHeavyWeapon ? makerOfFirstBody(item) : '';
}

function makerOfFirstBody(item: Generation): string {
  const code = candidatesOf(item, 'body')[0]?.spawnCode.toUpperCase() ?? '';
  const [, maker = ''] = MANUFACTURER_PREFIXES.find(([prefix]) => code.startsWith(`${prefix}_`)) ?? [];
  if (!maker) console.warn(`[QELT] random item: heavy weapon ${item.typeId} has no manufacturer`);
  return maker;
}
