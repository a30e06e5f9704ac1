import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import { MI_CROSS_TABLE, MI_DOES_NOT_EXIST_TABLE } from '../modded/part_lines';
import { titleWords } from './part_names';

/** The titles of the known slots. Any other is called by the words of its key. */
const MI_PART_TYPE_LABELS: ReadonlyMap<string, string> = new Map([
  ['inv_comp', 'Inventory Comp'],
  ['body', 'Body'],
  ['body_acc', 'Body Accessories'],
  ['body_ele', 'Body Element'],
  ['barrel', 'Barrel'],
  ['barrel_acc', 'Barrel Accessories'],
  ['barrel_licensed', 'Licensed Barrel'],
  ['hyperion_secondary_acc', 'Secondary Accessories'],
  ['magazine', 'Magazine'],
  ['magazine_acc', 'Magazine Accessories'],
  ['magazine_ted_thrown', 'Thrown Magazine'],
  ['scope', 'Scope'],
  ['scope_acc', 'Scope Accessories'],
  ['grip', 'Grip'],
  ['foregrip', 'Foregrip'],
  ['underbarrel', 'Underbarrel'],
  ['secondary_ammo', 'Secondary Ammo'],
  ['secondary_ele', 'Secondary Element'],
  ['pearl_elem', 'Pearl Elem'],
  ['pearl_stat', 'Pearl Stat'],
  ['element', 'Element'],
  ['primary_augment', 'Primary Augment'],
  ['secondary_augment', 'Secondary Augment'],
  ['firmware', 'Firmware'],
  ['endgame', 'Endgame'],
  ['unique', 'Unique'],
  ['payload', 'Payload'],
  ['class_mod_body', 'Class Mod Body'],
  ['passive_points', 'Passive Points'],
  ['stat_group1', 'Stat Group 1'],
  ['stat_group2', 'Stat Group 2'],
  ['stat_group3', 'Stat Group 3'],
  ['special_passive', 'Special Passive'],
  ['core_augment', 'Core Augment'],
  ['augment_element_resist', 'Elemental Resistances'],
  ['augment_element_immunity', 'Elemental Immunities'],
  ['augment_element_nova', 'Elemental Novas'],
  ['augment_element_splat', 'Elemental Splats'],
  [MI_CROSS_TABLE, 'Cross-manufacturer'],
  [MI_DOES_NOT_EXIST_TABLE, 'Not in dataset'],
]);

/** What players call a slot. */
const MI_PART_TYPE_DUMMY_TAGS: ReadonlyMap<string, string> = new Map([
  ['inv_comp', 'Rarity'],
  ['body', 'Required Gun Mid Section'],
  ['body_acc', 'Body Mods'],
  ['body_ele', 'Primary Element'],
  ['barrel', 'Legendary Perk'],
  ['barrel_acc', 'Barrel Mods'],
  ['barrel_licensed', 'Licensed Barrel'],
  ['magazine', 'Ammo / Mag Type'],
  ['magazine_acc', 'Magazine Mods'],
  ['scope', 'Optic'],
  ['scope_acc', 'Scope Mods'],
  ['grip', 'Grip Mod'],
  ['foregrip', 'Foregrip Mod'],
  ['underbarrel', 'Underbarrel'],
  ['secondary_ele', 'Secondary Element'],
  ['pearl_elem', 'Pearl Element'],
  ['pearl_stat', 'Pearl Stat'],
  ['element', 'Element'],
  ['primary_augment', 'Primary Augment'],
  ['secondary_augment', 'Secondary Augment'],
  ['firmware', 'Firmware'],
  ['unique', 'Unique Part'],
  ['payload', 'Payload'],
  ['passive_points', 'Passive Points'],
  ['stat_augment', 'Stat Augment'],
  ['payload_augment', 'Payload Augment'],
]);

/** The title of a slot: "Barrel Accessories". */
export function getMiPartTypeLabel(tableName: string): string {
  const slot = normalizeDepTableName(tableName);
  return MI_PART_TYPE_LABELS.get(slot) ?? titleWords(slot).join(' ');
}

/** The same with what players call it, "Inventory Comp (Rarity)", in pieces that are translated one by one. */
export function getMiPartTypeDisplayLabel(tableName: string): string[] {
  const hint = MI_PART_TYPE_DUMMY_TAGS.get(normalizeDepTableName(tableName));
  return [getMiPartTypeLabel(tableName), ...(hint ? [' (', hint, ')'] : [])];
}
