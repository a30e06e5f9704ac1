/** What lists of items say about an item: its summary, the text that a search goes through, its special part. */
import { indexOf } from '../../gamedata/index';
import type { GameDataRecord } from '../../gamedata/record';
import { getModdedInvCompBrowseDisplayName } from '../names/composition_names';
import { getOrValidateSerialResult } from './item_results';
import type { ValidatedPart } from './validated_part';

type Data = GameDataRecord | null;

const detailsOf = (data: Data, line: string) => getOrValidateSerialResult(data, line).details;
const partsOf = (data: Data, line: string) => detailsOf(data, line)?.validatedParts ?? [];

const nameOf = ({ displaySerial, partKey }: ValidatedPart) => displaySerial || partKey || '';

/** A part by name and key: `Hot Shot (part_barrel_02)`. */
function labelOf(part: ValidatedPart): string {
  const [name, key] = [part.displaySerial ?? '', part.partKey ?? ''];
  return name && key && name !== key ? `${name} (${key})` : name || key;
}

/** An item in one line: its type and its parts; the beginning of its code when that says nothing to the game data. */
export function getValidatorDerivedString(data: Data, line: string): string {
  const details = detailsOf(data, line);
  if (!details) return line.slice(0, 80);
  return [details.rootName, ...partsOf(data, line).map(nameOf)].filter(Boolean).join('  ');
}

/** The words by which a search finds an item, in lower case. */
export function getValidatorSearchText(data: Data, line: string): string {
  const details = detailsOf(data, line);
  if (!data || !details) return line.toLowerCase();
  const words = partsOf(data, line).flatMap((part) => {
    const { partType, partKey, foundPart, foundInRoot } = part;
    const root = indexOf(data).root(foundInRoot ?? '') ?? null;
    const grade =
      foundPart && partType === 'inv_comp' ? getModdedInvCompBrowseDisplayName(data, root, foundPart) : '';
    return [partType, nameOf(part), partKey, grade, ...(partKey ?? '').split('_')];
  });
  const all = [details.rootName, details.rootKey, ...words].map((word) => word?.trim().toLowerCase());
  return [...new Set(all)].filter(Boolean).join(' ');
}

const mentions = (part: ValidatedPart, word: string) =>
  part.found && [part.partType, part.partKey ?? ''].some((text) => text.toLowerCase().includes(word));

const firstLabel = (parts: readonly ValidatedPart[], word: string) => {
  const part = parts.find((candidate) => mentions(candidate, word));
  return part ? labelOf(part) : '';
};

/** The part that makes an enhancement special; empty when it has none, as below. */
export const getValidatorEnhancementCorePart = (data: Data, line: string): string =>
  firstLabel(partsOf(data, line), 'part_core');

/** The part that makes a shield special, else its body. */
export function getValidatorShieldBodyPart(data: Data, line: string): string {
  const parts = partsOf(data, line);
  return firstLabel(parts, 'part_unique') || firstLabel(parts, 'part_body');
}

/** Barrels that only lend another maker's trait or look. */
const SIDE_BARREL = /licensed|cosmetic|visual\s*accessory|no\s*stat\s*changes/i;

/** The barrel that makes a weapon special: a unique one, else the one with the longest key. */
export function getValidatorWeaponBarrelPart(data: Data, line: string): string {
  const rank = (part: ValidatedPart) =>
    (mentions(part, 'part_unique') ? 1000 : 0) + (part.partKey || part.partType).length;
  const barrels = partsOf(data, line).filter(
    (part) => mentions(part, 'part_barrel') && !SIDE_BARREL.test(labelOf(part)),
  );
  const [first] = barrels.sort((a, b) => rank(b) - rank(a));
  return first ? labelOf(first) : '';
}
