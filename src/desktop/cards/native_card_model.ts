import {
  distinctLines,
  type ItemCardEntry,
  isNumber,
  type NativeEquipment,
  type StatEntry,
} from './card_entry';
import { INV_GAME_TYPE_ICON } from './card_icons';

/** The game's own scheme for its art; the card page resolves it. */
const ART = 'coui://uiresources/_shared/assets/';

const RARITIES = new Map([
  ['Pearlescent', 'pearl'],
  ['Legendary', 'legendary'],
  ['Epic', 'epic'],
  ['Rare', 'rare'],
  ['Uncommon', 'uncommon'],
]);

const ELEMENTS = new Map([
  ['Shock', 'electric'],
  ['Fire', 'fire'],
  ['Cryo', 'cryo'],
  ['Corrosive', 'corrosive'],
  ['Radiation', 'radiation'],
]);

/** Every other type is drawn as a weapon. */
const EQUIPMENT_KINDS = new Map([
  ['Shield', 'shield'],
  ['Ordnance', 'gadget'],
  ['Repkit', 'repair_kit'],
  ['Enhancement', 'enhancement'],
  ['Classmod', 'classmod'],
  ['Class Mod', 'classmod'],
]);

/** A class mod with more skills than this gets the wide layout. */
const USUAL_PASSIVES = 3;

const ONE_DECIMAL = { maximumFractionDigits: 1 };
const number = (value: unknown) => (isNumber(value) ? value.toLocaleString('en-US', ONE_DECIMAL) : '—');

/** A number as short as the game's cards write it: "9,999", "12k", "16M". */
function compact(value: unknown): string {
  if (!isNumber(value) || Math.abs(value) < 1e4) return number(value);
  return Math.abs(value) < 1e7
    ? `${number(Math.round(value / 1e3))}k`
    : `${number(Math.round(value / 1e6))}M`;
}

type StatText = (value: number, entry: ItemCardEntry) => string;

const damageText: StatText = (damage, { projectile_count: count }) =>
  compact(damage) + (isNumber(count) && count > 1 ? ` x ${number(count)}` : '');

const PRIMARY: readonly [key: keyof ItemCardEntry, icon: string, text: StatText][] = [
  ['damage', 'wpn_dmg', damageText],
  ['accuracy', 'wpn_prmry_accuracy', (value) => `${number(value)}%`],
  ['reload', 'wpn_prmry_reload_time', (value) => `${number(value)}s`],
  ['fire_rate', 'wpn_prmry_fire_rate', (value) => `${number(value)}/s`],
  ['magazine', 'wpn_prmry_mag_size', compact],
];

/** Stats that are worth a row only above their usual value. */
const TERTIARY: readonly [key: keyof ItemCardEntry, icon: string, text: StatText, usual: number][] = [
  ['crit', 'wpn_scndry_crit_hit_dmg', (value) => `+${number(value)}%`, 0],
  ['damage_radius', 'wpn_scndry_dmg_radius', (value) => `${number(value)}cm`, 0],
  ['shot_cost', 'wpn_scndry_ammo_per_shot', (value) => `${number(value)}/Shot`, 1],
];

const row = (image: string, value: string): StatEntry => ({ image: ART + image, value, comparison: '' });
const statRow = (icon: string, value: string) => row(`ico_ui_art_item_stats/ico_ui_art_${icon}.png`, value);

/** The four lists of a card, each with the flag that shows it. */
function statLists({
  primary = [],
  secondary = [],
  tertiary = [],
  text = [],
}: NativeEquipment['groups'] = {}) {
  return {
    primaryactive: primary.length > 0,
    secondaryactive: secondary.length > 0,
    tertiaryactive: tertiary.length > 0,
    textstatsactive: text.length > 0,
    primary_stat_entries: primary,
    secondary_stat_entries: secondary,
    tertiary_stat_entries: tertiary,
    text_stat_entries: text.map((line): StatEntry => ({ ...line, loc_text: line.value })),
  };
}

function weaponStats(entry: ItemCardEntry, red: string[]) {
  const primary = PRIMARY.flatMap(([key, icon, text]) => {
    const value = entry[key];
    return isNumber(value) ? [{ ident: key, ...statRow(icon, text(value, entry)) }] : [];
  });
  const tertiary = TERTIARY.flatMap(([key, icon, text, usual]) => {
    const value = entry[key];
    return isNumber(value) && value > usual ? [statRow(icon, text(value, entry))] : [];
  });
  const perks = distinctLines(entry.description_lines ?? entry.perk_lines).filter(
    (line) => !red.includes(line),
  );
  const secondary =
    entry.native_secondary ?? perks.map((line) => row('ico_ui_art_discovery/ico_misc_legendaries.png', line));
  return statLists({ primary, secondary, tertiary });
}

/** What the card page can do and these cards never use. */
const UNUSED = {
  abbreviated: false,
  bannertype: '',
  bannertext: '',
  leveltoolow: false,
  horizontalsplit: false,
  cardisflipped: false,
  firmwarevisible: false,
  legendarystatvisible: false,
  mousepositioned: false,
  compare: false,
  comparemode: false,
  showglyphs: false,
  showelement2: false,
  damagetype2: '',
  secondelementtext: '',
  elementswapdelay: 4,
  itemcardshowdelay: 0,
};

function weaponModel(entry: ItemCardEntry, red: string[]) {
  const thumbnail = INV_GAME_TYPE_ICON.get(entry.item_type ?? '');
  const element = ELEMENTS.get(entry.element || entry.damage_type || '') ?? '';
  const showlevel = entry.level !== undefined && entry.level !== null;
  return {
    ...UNUSED,
    ...weaponStats(entry, red),
    glyphs: [],
    itemtype: 'weapon',
    itembasetype: 'weapon',
    name: entry.display_name || entry.card_name || entry.name || 'Item',
    whiteheader: entry.item_type ?? '',
    thumbnailicon: thumbnail ? `${ART}ico_ui_art_item_card_type/${thumbnail}.png` : '',
    showrarity: true,
    rarityident: RARITIES.get(entry.rarity ?? '') ?? 'common',
    manufacturer: entry.manufacturer?.toLowerCase() ?? '',
    showlevel,
    level: showlevel ? `Lvl ${entry.level}` : '',
    hasheadline: isNumber(entry.dps),
    headline: { value: compact(entry.dps), loc_text: 'DPS', comparison: '' } as StatEntry,
    redtext: red.join('\n'),
    showprice: isNumber(entry.value),
    price: number(entry.value),
    showelement1: element !== '',
    damagetype1: element,
    elementtext: entry.element_text ?? '',
  };
}

/** What the host's card page draws an item from. The field names are that page's. */
export type NativeCardModel = ReturnType<typeof weaponModel> & { extendedpassives?: boolean };

/** What the game's own description of a piece of equipment changes on its card. */
function describedEquipment(
  equipment: NativeEquipment,
  kind: string,
  red: string[],
): Partial<NativeCardModel> {
  const { type_label = '', thumbnail, groups } = equipment;
  const headline = groups?.headline?.[0];
  return {
    ...statLists(groups ?? {}),
    whiteheader: type_label,
    elementtext: (groups?.element ?? []).map(({ value }) => value).join(' | '),
    redtext: red[0] ?? groups?.redtext?.[0]?.value ?? '',
    ...(thumbnail && { thumbnailicon: thumbnail }),
    ...(headline && { headline, hasheadline: true }),
    ...(kind === 'classmod' && { extendedpassives: (groups?.primary?.length ?? 0) > USUAL_PASSIVES }),
  };
}

function toNativeCardModel(entry: ItemCardEntry): NativeCardModel {
  const red = distinctLines(entry.red_text);
  const weapon = weaponModel(entry, red);
  const kind = EQUIPMENT_KINDS.get(entry.item_type ?? '');
  if (!kind) return weapon;
  return {
    ...weapon,
    ...statLists({ secondary: weapon.secondary_stat_entries }),
    itemtype: kind,
    itembasetype: kind,
    hasheadline: false,
    headline: { value: '', loc_text: '', comparison: '' },
    ...(entry.native_equipment && describedEquipment(entry.native_equipment, kind, red)),
  };
}

/** Whether the card page has a layout for this item type. */
export const hasGameLayout = (type = '') => INV_GAME_TYPE_ICON.has(type) || EQUIPMENT_KINDS.has(type);

/** Cards in the game's layout; a host that can't draw them sets `enabled` to false. Needs no page. */
export const QELTNativeCard = { enabled: true, toNativeCardModel, compact };
