import { CLASS_MODS, ITEM_TYPES, type ItemKind } from './item_types';
import type { Definition } from './parts';
import { type Rows, title, translated } from './table';
import { CLASS_MOD_UNIQUES, UNIQUES } from './uniques';
import { STATS } from './weapons';

const BASE_NAMES: Readonly<Record<ItemKind, string>> = {
  ps: 'Sidearm',
  sm: 'Rattler',
  ar: 'Carbine',
  sg: 'Scattergun',
  sr: 'Longshot',
  shield: 'Barrier',
  repkit: 'Repair Kit',
  grenade_gadget: 'Grenade',
  hw: 'Launcher',
  enhancement: 'Enhancement',
};

const nameRow = (id: string, name: string): [string, Definition] => [
  `np_${id}`,
  { inv_name_part: `np_${id}`, partname: translated(name) },
];

/** The names that parts give to items. */
export function partNames(): Rows {
  return Object.fromEntries([
    ...ITEM_TYPES.map(({ key, kind }) => nameRow(`${key}_base`, BASE_NAMES[kind])),
    ...UNIQUES.map(({ slug, name }) => nameRow(slug, name)),
    ...CLASS_MODS.flatMap(({ key, title: character }) => [
      nameRow(`${key}_base`, character),
      ...CLASS_MOD_UNIQUES.map((name) => nameRow(`${key}_${name.toLowerCase()}`, `${character} ${name}`)),
    ]),
  ]);
}

/** Names of the add-ons; one replaces a name of the base game. */
export const addOnNames = (): Rows => Object.fromEntries([nameRow('shardenfreude', 'Shardenfreude')]);
export const laterNames = (): Rows =>
  Object.fromEntries([nameRow('verce', 'Verce'), nameRow('slugger', 'The Slugger')]);

export function statLabels(): Rows {
  return Object.fromEntries(
    STATS.map((stat) => [`inv_stat_${stat}`, { inv_stat: stat, statlabel: translated(title(stat)) }]),
  );
}

type Group = 'Primary' | 'Secondary' | 'RedText' | 'Text';

const line = (group: Group, formattext: string, argsmap?: Definition): Definition => ({
  displaygroup: `ui_stat_display_group'${group}'`,
  statvalue: { formattext: translated(formattext), ...(argsmap && { argsmap }) },
});

export const argument = (attribute: string, { percentage = false, plusSign = false } = {}): Definition => ({
  attributedef: `attribute'${attribute}'`,
  ...(percentage && { bdisplayaspercentage: 'true' }),
  ...(plusSign && { bdisplayplussign: true }),
});

const DAMAGE = {
  pairs: { first: { key: '0', value: argument('Att_Unique_Damage', { percentage: true, plusSign: true }) } },
};

/** The texts on item cards. */
export function statTexts(): Rows {
  return Object.fromEntries([
    ...UNIQUES.flatMap(({ slug, description, redText }): [string, Definition][] => [
      [`${slug}_text`, line('Secondary', description)],
      [`${slug}_red`, line('RedText', redText)],
    ]),
    ...['skillcraft', 'airstrike', 'daybreak', 'lifeboat'].map((firmware): [string, Definition] => [
      `firmware_${firmware}`,
      line(
        'Primary',
        `[primary]${title(firmware)}[/primary]: {0} damage[newline]for three of a kind`,
        DAMAGE,
      ),
    ]),
  ]);
}

/** A later file may add one text to a line and leave the others. */
export const addOnTexts = (): Rows => ({
  shardenfreude_text: line('Secondary', '[fire]Burning[/fire] enemies drop shards.'),
  hotmod_text: line('Text', 'Reloads {0} faster.', {
    pairs: { first: { key: '0', value: argument('Att_Unknown') } },
  }),
});
