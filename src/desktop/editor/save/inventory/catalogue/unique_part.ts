/** The part that sets an item apart. The validator's game data are asked first, then the classic catalogue. */

import type { GameDataRecord } from '../../../gamedata/record';
import type { ClassicCatalogue } from '../../../host_catalogue/catalogue';
import { firstText } from '../../../host_catalogue/records';
import {
  grenadeTypeIds,
  isEnhancementTypeId,
  PERK_NUMBERS,
  repkitTypeIds,
  SHIELD_PART_TYPES,
  shieldTypeIds,
} from '../../../host_catalogue/type_ids';
import {
  getValidatorEnhancementCorePart,
  getValidatorShieldBodyPart,
  getValidatorWeaponBarrelPart,
  SIDE_BARREL,
} from '../../../trueforge/validator/item_summary';
import { codeOf, getPartFromGameData } from './export_lookup';
import { recordOf, typeOfLine } from './item_info';

/** A part of an item's own type, as far as the catalogue knows it. */
interface Part {
  readonly number: number;
  /** Its code in the game; its full id when that is not known. */
  readonly code: string;
  readonly name: string;
  /** Its slot, or what comes closest to that. */
  readonly slot: string;
}

const classModTypeIds = new Set([254, 255, 256, 259, 404]);

function partsOf(catalogue: ClassicCatalogue, type: number, line: string): Part[] {
  return [...line.matchAll(/\{\s*(\d+)\s*\}/g)].map(([, digits]) => {
    const number = Number(digits);
    const record = recordOf(catalogue, type, number);
    const entry = getPartFromGameData(catalogue, `${type}:${number}`);
    return {
      number,
      code: firstText(record?.spawnCode, record?.string, codeOf(entry), record?.path, `${type}:${number}`),
      name: firstText(record?.name, record?.legendaryName, entry?.name, entry?.legendary_name),
      slot: firstText(record?.partType, record?.path, entry?.type, entry?.part_type, entry?.path),
    };
  });
}

const label = (part: Part | undefined) => (part?.name ? `${part.code} (${part.name})` : (part?.code ?? ''));

const mentioning = (words: RegExp) => (part: Part) => words.test(`${part.slot} ${part.code}`);

/** The second of a grenade's own parts is its special one; the first is what all of its maker have. */
function grenadePart(parts: readonly Part[]): Part | undefined {
  const [first, second] = parts.filter(({ code }) => /\.part_|part_[a-z_]/i.test(code));
  return second ?? first;
}

/** The barrel with the longest code, passing over those that only lend a trait or a look. */
function barrel(parts: readonly Part[]): Part | undefined {
  const barrels = parts.filter(({ code }) => /part_barrel/i.test(code));
  const proper = barrels.filter((part) => !SIDE_BARREL.test(label(part)));
  const [longest] = (proper.length > 0 ? proper : barrels).sort((a, b) => b.code.length - a.code.length);
  return longest ?? parts.find(({ slot, name }) => /barrel/i.test(`${slot} ${name}`));
}

/** The barrel of a weapon, the body of a shield or class mod, the cores of an enhancement; empty when none is known. */
export function getFirstBarrelPartDisplay(
  data: GameDataRecord | null,
  catalogue: ClassicCatalogue,
  line: string,
): string {
  const type = typeOfLine(line);
  if (Number.isNaN(type)) return '';
  const parts = partsOf(catalogue, type, line);
  if (grenadeTypeIds.has(type)) return label(grenadePart(parts));
  if (classModTypeIds.has(type)) return label(parts.find(({ slot, code }) => /body/i.test(slot || code)));
  if (repkitTypeIds.has(type)) return label(parts.find(mentioning(/augment_unique/i)));
  if (isEnhancementTypeId(type)) {
    const cores = parts.filter(({ number }) => PERK_NUMBERS.includes(number)).slice(0, PERK_NUMBERS.length);
    return getValidatorEnhancementCorePart(data, line).name || cores.map(label).join(', ');
  }
  return shieldTypeIds.has(type) || SHIELD_PART_TYPES.includes(type)
    ? getValidatorShieldBodyPart(data, line).name || label(parts.find(mentioning(/part_(unique|body)/i)))
    : getValidatorWeaponBarrelPart(data, line).name || label(barrel(parts));
}
