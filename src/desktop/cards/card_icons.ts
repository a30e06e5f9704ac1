import { textOf } from '../../shared/text';
import { invGameUiRoot } from './card_settings';

const LAUNCHER = 'ico_art_item_card_heavy_weapon_torgue_rocket_launcher';

/** The game's picture of each item type, by its file's name. */
export const INV_GAME_TYPE_ICON: ReadonlyMap<string, string> = new Map([
  ['Assault Rifle', 'ico_art_item_card_weap_assault'],
  ['Pistol', 'ico_art_item_card_weap_pistol'],
  ['Shotgun', 'ico_art_item_card_weap_shotgun'],
  ['SMG', 'ico_art_item_card_weap_smg'],
  ['Sniper', 'ico_art_item_card_weap_sniper'],
  ['Heavy Gun Ordnance', LAUNCHER],
  ['Heavy Weapon', LAUNCHER],
  ['Shield', 'ico_art_item_card_energy_shield'],
  ['Enhancement', 'ico_art_item_card_enhancement'],
  ['Repkit', 'ico_art_item_card_rep_kit'],
  ['Ordnance', 'ico_art_item_card_grenade_tediore'],
]);

const INV_GAME_ELEMENT_ICON = new Map(
  ['Fire', 'Shock', 'Cryo', 'Corrosive', 'Radiation', 'Kinetic'].map((element) => [
    element,
    `pearl_elemental_${element.toLowerCase()}`,
  ]),
);

const INV_GAME_STAT_ICON = new Map([['fire_rate', 'primary/ui_art_primary_stat_rateoffire']]);

const iconsIn = (folder: string, stems: ReadonlyMap<string, string>) => (key: unknown) => {
  const stem = stems.get(textOf(key));
  return stem ? `${invGameUiRoot}/${folder}/${stem}.png` : '';
};

/** The address of an item type's icon; empty when it has none. */
export const invGameTypeIconUrl = iconsIn('_Shared/assets/ico_ui_art_item_card_type', INV_GAME_TYPE_ICON);

/** The address of an element's icon; empty when it has none. */
export const invGameElementIconUrl = iconsIn('pearl_elemental_icons', INV_GAME_ELEMENT_ICON);

/** The address of a stat's icon; empty when it has none. */
export const invGameStatIconUrl = iconsIn('item_card/assets/weapon_stat_icons', INV_GAME_STAT_ICON);
