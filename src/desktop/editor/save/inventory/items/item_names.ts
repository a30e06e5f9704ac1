/** What a card calls an item. */
import type { GameDataRecord } from '../../../gamedata/record';
import { getInvCompBrowseLabelFromKey } from '../../../trueforge/validator/item_summary';
import type { SerialValidationDetails } from '../../../trueforge/validator/result';
import type { ValidatedPart } from '../../../trueforge/validator/validated_part';
import { isClassModType } from '../catalogue/item_info';

const CLASS_MOD_ROOT_SERIAL_DISPLAY: Readonly<Record<number, string>> = {
  254: 'Dark Siren',
  255: 'Paladin',
  256: 'Rafa',
  259: 'Harlowe',
  402: 'Loveless',
  404: 'Robodealer',
};

const LEGENDARY_BODY = /^leg_body|class_mod_body/;

/** The slots whose part names an item, the best first. */
const NAMING_SLOTS = [/^part_unique$/, /^part_barrel$/, /^part_body$/, LEGENDARY_BODY, /^inv_comp$/];
const CLASS_MOD_NAMING_SLOTS = [/part_unique/, LEGENDARY_BODY, /^inv_comp$/, /^part_barrel$/, /^part_body$/];

function isClassMod({ rootSerial, rootKey, rootName }: SerialValidationDetails): boolean {
  return isClassModType(Number(rootSerial)) || /class[\s_]*mod/i.test(`${rootKey} ${rootName}`);
}

/** The name of an item's type, empty when it has only a key. A class mod is called after its character. */
export function rootTitleOf(details: SerialValidationDetails): string {
  const character = isClassMod(details) && CLASS_MOD_ROOT_SERIAL_DISPLAY[Number(details.rootSerial)];
  return character || (details.rootName === details.rootKey ? '' : details.rootName);
}

/** The name of the part that an item is known by; empty without one. */
export function namingPartOf(data: GameDataRecord | null, details: SerialValidationDetails): string {
  const classMod = isClassMod(details);
  const parts = (details.validatedParts ?? []).filter(
    ({ found, isQuotedKeyPart, partType }) =>
      (found || isQuotedKeyPart) && !/passive|^skill(_|$)/i.test(partType),
  );
  for (const slot of classMod ? CLASS_MOD_NAMING_SLOTS : NAMING_SLOTS) {
    const nameOf = classMod && slot.test('part_unique') ? namePartKey : shownName;
    const name = parts
      .filter(({ partType }) => slot.test(partType.toLowerCase()))
      .map(nameOf)
      .find(Boolean);
    const shown = name && /^comp_/i.test(name) ? compositionName(data, name) : name;
    if (shown) return shown;
  }
  return '';
}

const namePartKey = ({ partKey }: ValidatedPart) => (partKey && /^np_/i.test(partKey) ? partKey : '');

/** A part without a name is shown as its token, which says nothing here. */
function shownName({ displaySerial, partKey }: ValidatedPart): string {
  const name = displaySerial?.trim() ?? '';
  return name && !name.startsWith('{') ? name : (partKey ?? '');
}

/** The composition of an ordinary item only repeats its rarity, and names nothing. */
function compositionName(data: GameDataRecord | null, key: string): string {
  const label = getInvCompBrowseLabelFromKey(data, key);
  if (label.startsWith('Generic ')) return '';
  const words = /^comp_\d+_(.+)/i.exec(key)?.[1];
  if (label !== key || !words) return label;
  return words.replaceAll('_', ' ').replace(/\b[a-z]/g, (letter) => letter.toUpperCase());
}
