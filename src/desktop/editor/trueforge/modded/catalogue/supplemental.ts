/** Class-mod parts that the game data lack, and that the classic catalogue lists once a host has filled it. */

import { indexOf, partNumber } from '../../../gamedata/index';
import { normalizeDepTableName } from '../../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord } from '../../../gamedata/record';
import { type ClassicPartRecord, classicCatalogue } from '../../../host_catalogue/catalogue';
import type { Candidate } from './candidate';

const CLASS_MOD_TYPE = 234;
const PSEUDO_ROOT = '__qelt_type_234';
/** No item has a slot for these parts. */
const SPECIAL = 'statspecial';
const NO_PARTS: readonly ClassicPartRecord[] = [];

/** The first word that a part's texts hold tells its slot. */
const SLOT_WORDS = [
  ['stat3_', 'stat_group3'],
  ['stat2_', 'stat_group2'],
  ['firmware', 'firmware'],
  ['statspecial_', SPECIAL],
  ['classmod.statspecial', SPECIAL],
  ['stat_', 'stat_group1'],
] as const;

/** The classic catalogue's parts for all class mods. It is another list after each import. */
export const classicClassModParts = () => classicCatalogue.partsByTypeId.get(CLASS_MOD_TYPE) ?? NO_PARTS;

function miSupplementalAliasText(part: ClassicPartRecord): string {
  const { fullId, sourceName, spawnCode, name, displayName, description, stats, searchAliases = [] } = part;
  return [fullId, sourceName, spawnCode, name, displayName, description, stats, ...searchAliases]
    .join(' ')
    .toLowerCase();
}

function miSupplementalSlotKeyForPartInfo(part: ClassicPartRecord): string | undefined {
  const stated = normalizeDepTableName(part.slotKey ?? '');
  if (stated !== 'unknown') return stated;
  const texts = [miSupplementalAliasText(part), part.string, part.partType, part.originalPartType];
  const text = texts.join(' ').toLowerCase();
  return SLOT_WORDS.find(([word]) => text.includes(word))?.[1];
}

/**
 * What stands for its name in lists: what it does, its source and its id, as in "Faster — stat2_firmware — 234:7". A
 * source that only repeats the part's name is left out.
 */
function miSupplementalPartLabel(part: ClassicPartRecord): string {
  const name = (part.name || part.displayName)?.trim();
  const source = (part.sourceName || part.spawnCode).trim();
  const description = (part.description || part.stats).trim();
  return [!description.startsWith('Source: ') && description, source !== name && source, part.fullId.trim()]
    .filter(Boolean)
    .join(' — ');
}

const entryOf = (slot: string, number: number): DepEntry => ({
  rootKey: PSEUDO_ROOT,
  rootSerialIndex: CLASS_MOD_TYPE,
  key: `${CLASS_MOD_TYPE}:${number}`,
  serialIndex: number,
  depTableName: slot,
  depTableId: null,
  depIndex: null,
  item: null,
  addtags: [],
  basetags: [],
  dependencytags: [],
  exclusiontags: [],
  aspects: [],
  parttypeselectionrules: null,
  basecomposition: null,
  rarity: null,
  bexcludefromglobalpooloverride: null,
  bexcludefromglobalpool: null,
  criterionmethod: null,
});

/** Those of the parts that have a slot and that the game data don't hold, each once. */
export function supplementalCandidates(
  data: GameDataRecord,
  parts: readonly ClassicPartRecord[],
): Candidate[] {
  const listed = new Set(indexOf(data).rootByNumber(CLASS_MOD_TYPE)?.depEntries.map(partNumber));
  return parts.flatMap((part) => {
    const number = Number(/^\d+:(\d+)$/.exec(part.fullId.trim())?.[1]);
    const slot = miSupplementalSlotKeyForPartInfo(part);
    if (!slot || slot === SPECIAL || Number.isNaN(number) || listed.has(number)) return [];
    listed.add(number);
    return {
      entry: entryOf(slot, number),
      slot,
      name: miSupplementalPartLabel(part),
      note: part.description || part.stats ? '' : part.name,
      rarity: null,
      searchText: `${miSupplementalAliasText(part)} ${slot}`,
    };
  });
}

/** Such a part by the token that stands for it in an item. */
export function supplementalPart(data: GameDataRecord, token: string): Candidate | undefined {
  const part = classicClassModParts().find(({ fullId }) => `{${fullId.trim()}}` === token);
  return part && supplementalCandidates(data, [part])[0];
}
