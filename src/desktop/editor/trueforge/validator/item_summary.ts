/** What lists of items say about an item: its summary, the text that a search goes through, its special part. */
import { distinctIgnoringCase } from '../../../../shared/text';
import { entriesOf, indexOf } from '../../gamedata/index';
import type { GameDataRecord } from '../../gamedata/record';
import { getModdedInvCompBrowseDisplayName } from '../names/composition_names';
import { getDisplayNameForPart } from '../names/part_names';
import { rootNameOf } from '../names/root_names';
import type { Composition } from '../rules/composition';
import { getOrValidateSerialResult } from './item_results';
import type { ValidatedPart } from './validated_part';

type Data = GameDataRecord | null;

const detailsOf = (data: Data, line: string) => getOrValidateSerialResult(data, line).details;
const partsOf = (data: Data, line: string) => detailsOf(data, line)?.validatedParts ?? [];

const nameOf = ({ displaySerial, partKey }: ValidatedPart) => displaySerial || partKey || '';

const nameWithKey = (name: string, key: string) =>
  name && key && name !== key ? `${name} (${key})` : name || key;

/** A part by name and key: `Hot Shot (part_barrel_02)`. */
const labelOf = (part: ValidatedPart) => nameWithKey(part.displaySerial ?? '', part.partKey ?? '');

/** The label of the part at a place of the line, counted from 0; -1 stands for the item's type. */
export function getPartLabelFromValidatorData(data: Data, line: string, position: number): string {
  const details = detailsOf(data, line);
  if (position === -1) return details ? nameWithKey(details.rootName, details.rootKey) : '';
  const part = details?.validatedParts?.find(({ index }) => index === position + 1);
  return part ? labelOf(part) : '';
}

const SHOWN_OF_UNREAD_LINE = 80;

/** An item in one line: its type and its parts; the beginning of its code when that says nothing to the game data. */
export function getValidatorDerivedString(data: Data, line: string): string {
  const details = detailsOf(data, line);
  if (!details?.rootKey) return line.slice(0, SHOWN_OF_UNREAD_LINE);
  return [details.rootName, ...partsOf(data, line).map(nameOf)].filter(Boolean).join('  ');
}

/** All that names an item and its parts, each word once. */
export function getValidatorInventoryFilterCorpus(data: Data, line: string): string {
  const details = detailsOf(data, line);
  if (!data || !details?.rootKey) return '';
  const pieces = partsOf(data, line).flatMap((part) => {
    const { partType, partKey, foundPart, foundInRoot } = part;
    const root = indexOf(data).root(foundInRoot ?? '') ?? null;
    const grade =
      foundPart && partType === 'inv_comp' ? getModdedInvCompBrowseDisplayName(data, root, foundPart) : '';
    const words = (partKey ?? '').split('_').filter((word) => word.length > 1);
    return [partType, partKey ?? '', nameOf(part), labelOf(part), grade, ...words];
  });
  return distinctIgnoringCase([details.rootName, details.rootKey, ...pieces].map((text) => text.trim())).join(
    ' ',
  );
}

/** The words by which a search finds an item, in lower case. */
export const getValidatorSearchText = (data: Data, line: string): string =>
  (getValidatorInventoryFilterCorpus(data, line) || line).toLowerCase();

/** Where the composition stands among the checked parts; -1 when there is none. */
export const getValidatorCompPartIndex = (data: Data, line: string): number =>
  partsOf(data, line).findIndex(({ partType }) => partType === 'inv_comp');

/** One of an item's checked parts: its label and its place among them. Empty and -1 for none. */
interface PartPick {
  readonly name: string;
  readonly partIndex: number;
}

const pickOf = (parts: readonly ValidatedPart[], part: ValidatedPart | undefined): PartPick =>
  part ? { name: labelOf(part), partIndex: parts.indexOf(part) } : { name: '', partIndex: -1 };

const mentioning = (word: string) => (part: ValidatedPart) =>
  part.found && [part.partType, part.partKey ?? ''].some((text) => text.toLowerCase().includes(word));

const isUnique = mentioning('part_unique');

/** The part that makes an enhancement special. */
export function getValidatorEnhancementCorePart(data: Data, line: string): PartPick {
  const parts = partsOf(data, line);
  return pickOf(parts, parts.find(mentioning('part_core')));
}

/** The part that makes a shield special, else its body. */
export function getValidatorShieldBodyPart(data: Data, line: string): PartPick {
  const parts = partsOf(data, line);
  return pickOf(parts, parts.find(isUnique) ?? parts.find(mentioning('part_body')));
}

/** Barrels that only lend another maker's trait or look. */
export const SIDE_BARREL = /licensed|cosmetic|visual\s*accessory|no\s*stat\s*changes/i;

/** The barrel that makes a weapon special: a unique one, else the one with the longest key. */
export function getValidatorWeaponBarrelPart(data: Data, line: string): PartPick {
  const parts = partsOf(data, line);
  const length = ({ partKey, partType }: ValidatedPart) => (partKey || partType).length;
  const [first] = parts
    .filter(mentioning('part_barrel'))
    .filter((part) => !SIDE_BARREL.test(labelOf(part)))
    .sort((a, b) => Number(isUnique(b)) - Number(isUnique(a)) || length(b) - length(a));
  return pickOf(parts, first);
}

/** The name of the item type with this number; empty when there is none. */
export function getRootDisplayName(data: Data, typeId: number): string {
  const root = data && indexOf(data).rootByNumber(typeId);
  return root ? rootNameOf(root) : '';
}

/** The name of an item type's part, else its key; empty when there is no such part. */
export function getSubPartDisplayName(data: Data, typeId: number, partNumber: number): string {
  const root = data && indexOf(data).rootByNumber(typeId);
  const entry = root && entriesOf(root).byNumber(partNumber);
  return entry ? (getDisplayNameForPart(entry, data.invNamePartDisplayNames) ?? entry.key) : '';
}

const NO_COMPOSITION: Composition = {
  key: '',
  depTableName: 'inv_comp',
  rootKey: '',
  rootSerialIndex: null,
  depIndex: null,
  serialIndex: null,
  addtags: [],
  dependencytags: [],
  exclusiontags: [],
  aspects: [],
  item: null,
};

/** What users read for a composition of which only the key is known. */
export function getInvCompBrowseLabelFromKey(data: Data, compKey: string): string {
  const key = compKey.trim();
  if (!data || !key) return key;
  return getModdedInvCompBrowseDisplayName(data, null, { ...NO_COMPOSITION, key }) || key;
}
