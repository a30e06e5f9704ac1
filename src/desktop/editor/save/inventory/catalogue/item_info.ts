/** What an item-code line and the classic catalogue tell of an item, without the validator's game data. */
import { fieldsOf } from '../../../../../shared/loose_data';
import { lowerText } from '../../../../../shared/text';
import type { ClassicCatalogue, ClassicPartRecord } from '../../../host_catalogue/catalogue';
import { resolvePath } from '../../../host_catalogue/locations';
import { isFirstClassMod } from '../../../host_catalogue/type_ids';
import { withoutRavorPrefix } from '../../../trueforge/names/root_names';
import { normalizeGameRarityRaw, rarest, rarityName, TIERS } from '../items/rarity_tiers';
import { findItemInGameDataById } from './export_lookup';

interface DecodedItemInfo {
  readonly manufacturer: string;
  readonly type: string;
  readonly rarity: string | null;
}

const CLASS_MODS = 'Class Mods';
const PEARLESCENT_CODE = /pearlescent|\bcomp_06\b|\bpearl\b|comp_pearl|rarity_pearl/i;
const TYPED_PART = /\{\s*(\d+)\s*:\s*(\d+)\s*\}/g;

/** The part numbers 4 to 8 stand for the rarities from common to legendary. */
const RARITY_CODE = /\{([4-8])\}/g;
const COMMON_CODE = 4;

/** The type with which a line begins; NaN when it has no sound header. */
export const typeOfLine = (line: string) => Number(/^(\d+)(?:,\s*\d+){3}\|/.exec(line)?.[1]);

/** Whether a type's number alone shows it to be a class mod. */
export const isClassModType = (type: number) => isFirstClassMod(type) || type === 404;

/** The catalogue's record of a numbered part of a type. */
export function recordOf(catalogue: ClassicCatalogue, type: number, part: number) {
  const key = `${type}:${part}`;
  const isPart = ({ id, fullId }: ClassicPartRecord) => id === String(part) || fullId === key;
  return catalogue.partsMap.get(key) ?? catalogue.partsByTypeId.get(type)?.find(isPart);
}

/** "uncommon" holds "common", so the rarest is tried first. */
const tierIn = (text = '') => TIERS.findLast((tier) => lowerText(text).includes(tier));

function deriveRarityFromPartRecord(catalogue: ClassicCatalogue, type: number, part: number) {
  const { spawnCode = '', modelName, rarity, name } = recordOf(catalogue, type, part) ?? {};
  if (PEARLESCENT_CODE.test(spawnCode)) return 'pearlescent';
  return (
    tierIn(spawnCode) ??
    tierIn(modelName) ??
    normalizeGameRarityRaw(rarity) ??
    TIERS.find((tier) => tier === lowerText(rarity || name)) ??
    findItemInGameDataById(catalogue, `${type}:${part}`)
  );
}

/** The first part of a line is its composition; a part of another type may be rarer still. */
function getRarityFromDecodedSerial(catalogue: ClassicCatalogue, line: string): string | undefined {
  const parts = /\|\|(.*)/s.exec(line)?.[1] ?? '';
  const composition = /\{(\d+)\}(?![:[])/.exec(parts)?.[1];
  return rarest([
    composition && deriveRarityFromPartRecord(catalogue, typeOfLine(line), Number(composition)),
    ...[...parts.matchAll(TYPED_PART)].map(([, type, part]) =>
      deriveRarityFromPartRecord(catalogue, Number(type), Number(part)),
    ),
  ]);
}

const rarityCodes = (text: string) => [...text.matchAll(RARITY_CODE)].map(([, code]) => Number(code));

/** The name that a manufacturer's own tables give the first of these codes that they know. */
function rarityInTables({ gameData }: ClassicCatalogue, manufacturer: string, codes: readonly number[]) {
  return ['weapons', 'shields', 'classMods']
    .map((table) => fieldsOf(resolvePath(`${table}.manufacturers.${manufacturer}.rarities`, gameData)))
    .flatMap((names) => codes.map((code) => Object.keys(names).find((name) => names[name] === code)))
    .find(Boolean);
}

/** A guess from the numbers alone, which any other part of such a number misleads. */
function getRarityFromDecoded(catalogue: ClassicCatalogue, line: string, manufacturer: string) {
  const byCode = ([code = Number.NaN]: readonly number[]) => TIERS[code - COMMON_CODE];
  const afterMarker = manufacturer === CLASS_MODS ? (line.split('{247}')[1] ?? '') : '';
  return (
    [...line.matchAll(TYPED_PART)]
      .map(([, type, part]) => findItemInGameDataById(catalogue, `${type}:${part}`))
      .find(Boolean) ??
    TIERS[Number(/\{247:([1-6])\}/.exec(line)?.[1]) - 1] ??
    byCode(rarityCodes(afterMarker)) ??
    rarityInTables(catalogue, manufacturer, rarityCodes(line)) ??
    byCode(rarityCodes(line))
  );
}

function lookupManufacturerTypeForSaveRow({ typeIdMap }: ClassicCatalogue, typeId: number) {
  const known = typeIdMap.get(typeId);
  if (known && isClassModType(typeId))
    return { manufacturer: CLASS_MODS, type: known.name.replace(/class mod\s*$/i, '').trim() };
  return { manufacturer: known?.manufacturer ?? '', type: known?.name ?? '' };
}

/** Manufacturer, type and rarity of an item. With an empty catalogue there is only a guess at the rarity. */
export function getItemInfoFromDecoded(catalogue: ClassicCatalogue, decoded: string): DecodedItemInfo {
  const line = withoutRavorPrefix(decoded);
  const typeId = typeOfLine(line);
  if (Number.isNaN(typeId)) return { manufacturer: '', type: '', rarity: null };
  const { manufacturer, type } = lookupManufacturerTypeForSaveRow(catalogue, typeId);
  const rarity =
    getRarityFromDecodedSerial(catalogue, line) ?? getRarityFromDecoded(catalogue, line, manufacturer);
  return { manufacturer, type, rarity: rarity ? rarityName(rarity) : null };
}
