/** A small game for the tests of the item rules and of what stands on them. */
import { entriesOf, partNumber } from '../../gamedata/index';
import type { DepEntry, GameDataRecord, Raw, RootDefinition } from '../../gamedata/record';

/**
 * A part in short: its key, then the tags that it adds (+), needs (?) and excludes (-), as in
 * `part_scope_01 +scope ?barrel_long -irons`. Parts are numbered as they stand, from 1.
 */
type ShortPart = string;

interface ShortComposition {
  /** What it is based on: `weapon.comp_05_legendary`. */
  readonly base?: string;
  readonly rarity?: string;
  readonly tags?: readonly string[];
  /** Slot → the parts that it may take, its count such as `0..1`, or both: `part_a part_b 1..2`. */
  readonly rules?: Readonly<Record<string, string>>;
  /** Tag → how many parts may add it. */
  readonly caps?: Readonly<Record<string, number>>;
  readonly excludedFromPool?: boolean;
}

export interface ShortRoot {
  readonly number: number;
  readonly type?: string;
  readonly maker?: string;
  readonly slots?: string;
  readonly compositions?: Readonly<Record<string, ShortComposition>>;
  readonly parts?: Readonly<Record<string, readonly ShortPart[]>>;
}

/** Writes out a record from short roots. */
export function gameDataOf(roots: Readonly<Record<string, ShortRoot>>): GameDataRecord {
  return {
    rootDefinitions: Object.entries(roots).map(([key, root]) => rootOf(key, root)),
    statistics: {
      totalRootDefinitions: 0,
      totalSubItems: 0,
      dependencyTables: new Map(),
      multiplierStructs: 0,
    },
    subItemsByTable: new Map(),
    multiplierStructs: new Map(),
    compositionSummary: null,
    itemPoolIndex: new Map(),
    invNamePartDisplayNames: new Map(),
    attributeByKey: new Map(),
    invStatByKey: new Map(),
    uiStatByKey: new Map(),
    skilltreesNodeByGraphAndName: new Map(),
    skilltreeNodeAliases: new Map(),
    uitooltipByKey: new Map(),
    datatableValues: new Map(),
  };
}

function rootOf(key: string, { number, type, maker, slots, compositions, parts }: ShortRoot): RootDefinition {
  const entries = [
    ...Object.entries(compositions ?? {}).map(([name, composition]) => compositionOf(name, composition)),
    ...Object.entries(parts ?? {}).flatMap(([table, list]) => list.map((part) => partOf(table, part))),
  ];
  return {
    key,
    serialIndex: number,
    inv: key,
    itembasename: null,
    basetype: type ? `inv'${type}'` : null,
    manufacturer: maker ? `manufacturer'${maker}'` : null,
    parttypes: slots ? ['inv_comp', ...slots.split(' ')] : [],
    depEntries: entries.map((entry, place) => ({
      ...entry,
      rootKey: key,
      rootSerialIndex: number,
      serialIndex: place + 1,
    })),
    sourceFile: 'inv.json',
    sourceFiles: ['inv.json'],
  };
}

const NOTHING: DepEntry = {
  rootKey: '',
  rootSerialIndex: null,
  depTableName: '',
  depTableId: null,
  depIndex: null,
  key: '',
  serialIndex: null,
  addtags: [],
  dependencytags: [],
  exclusiontags: [],
  basetags: [],
  parttypeselectionrules: null,
  aspects: [],
  basecomposition: null,
  rarity: null,
  bexcludefromglobalpool: null,
  bexcludefromglobalpooloverride: null,
  criterionmethod: null,
  item: null,
};

function partOf(depTableName: string, short: ShortPart): DepEntry {
  const [key = '', ...tags] = short.split(' ');
  const tagsAfter = (sign: string) => tags.filter((tag) => tag.startsWith(sign)).map((tag) => tag.slice(1));
  return {
    ...NOTHING,
    key,
    depTableName,
    addtags: tagsAfter('+'),
    dependencytags: tagsAfter('?'),
    exclusiontags: tagsAfter('-'),
  };
}

function compositionOf(key: string, short: ShortComposition): DepEntry {
  const { base, rarity, tags = [], rules, caps, excludedFromPool = false } = short;
  return {
    ...NOTHING,
    key,
    depTableName: 'inv_comp',
    basetags: tags,
    rarity: rarity ?? key,
    basecomposition: base ? `inv'${base}'` : null,
    parttypeselectionrules: rules ? { pairs: Object.entries(rules).map(slotRuleOf) } : null,
    bexcludefromglobalpool: excludedFromPool,
    item: {
      parttagselectionrules: Object.entries(caps ?? {}).map(([tag, max]) => ({ tags: [tag], max: `${max}` })),
    },
  };
}

function slotRuleOf([key, short]: [string, string]): Raw {
  const words = short.split(' ').filter(Boolean);
  const [min, max] = words.find((word) => word.includes('..'))?.split('..') ?? [];
  return {
    key,
    value: {
      parts: words.filter((word) => !word.includes('..')),
      ...((min || max) && { partcount: { ...(min && { min }), ...(max && { max }) } }),
    },
  };
}

/** The sample that most tests use; each test that needs more writes its own. */
export const SAMPLE: Readonly<Record<string, ShortRoot>> = {
  weapon: {
    number: 1,
    type: 'Weapon',
    slots: 'body barrel barrel_acc magazine scope body_ele firmware pearl_elem pearl_stat',
    compositions: {
      comp_01_common: { rules: { body: '', barrel: '', barrel_acc: '0..2', body_ele: '0..0' } },
      comp_05_legendary: {
        rules: { body: '', barrel: '', barrel_acc: '0..2', magazine: '', body_ele: '' },
        caps: { licensed: 2 },
      },
    },
    parts: {
      body_ele: ['part_fire +element -element', 'part_cryo +element -element'],
      firmware: ['part_firmware_airstrike', 'part_firmware_gadget_ahoy'],
      pearl_elem: ['part_pearl_fire ?pearlescent'],
      pearl_stat: ['part_pearl_damage ?pearlescent'],
    },
  },
  jak_sg: {
    number: 9,
    type: 'Weapon_SG',
    maker: 'JAK',
    slots: 'body barrel barrel_acc magazine scope body_ele firmware',
    compositions: {
      comp_01_common: { base: 'Weapon.comp_01_common' },
      comp_05_legendary: { base: 'Weapon.comp_05_legendary' },
      comp_05_legendary_boom: {
        base: 'Weapon.comp_05_legendary',
        tags: ['uni_boom'],
        rules: { barrel: 'part_barrel_boom' },
        caps: { licensed: 1 },
      },
      comp_06_pearl_queen: { base: 'Weapon.comp_05_legendary', rarity: 'pearlescent', tags: ['legendary'] },
    },
    parts: {
      body: ['part_body', 'part_body_b +licensed'],
      barrel: [
        'part_barrel_01 +barrel_01',
        'part_barrel_02 +barrel_02',
        'part_barrel_boom +unique ?uni_boom',
      ],
      barrel_acc: [
        'part_barrel_01_a +licensed ?barrel_01',
        'part_barrel_01_b +licensed ?barrel_01',
        'part_barrel_02_a ?barrel_02',
      ],
      magazine: ['part_mag_01', 'part_mag_02 +drum -scoped', 'part_mag_epic +epic'],
      scope: ['part_scope_01 +scoped -drum', 'part_scope_02 +scoped ?barrel_02'],
    },
  },
  ted_ps: {
    number: 12,
    type: 'Weapon_PS',
    maker: 'TED',
    slots: 'body barrel',
    compositions: { comp_01_common: { base: 'Weapon.comp_01_common' } },
    parts: { body: ['part_ted_body'], barrel: ['part_ted_barrel'] },
  },
  classmod: {
    number: 234,
    type: 'ClassMod',
    slots: 'body passive_points firmware',
    compositions: { comp_05_legendary: { rules: { body: '1..1', passive_points: '0..5' } } },
  },
  classmod_siren: {
    number: 254,
    type: 'ClassMod',
    slots: 'body passive_points firmware',
    compositions: { comp_05_legendary: { base: 'classmod.comp_05_legendary' } },
    parts: {
      body: ['leg_body_01', 'leg_body_02 +glow_tier_1'],
      passive_points: [
        'passive_glow_tier_1 +glow_tier_1',
        'passive_glow_tier_2 +glow_tier_2 ?glow_tier_1',
        'passive_glow_tier_3 +glow_tier_3 ?glow_tier_2',
        'passive_burn_tier_1 +burn_tier_1',
      ],
    },
  },
  shield: {
    number: 246,
    type: 'Shield',
    slots: 'body element primary_augment firmware',
    compositions: { comp_05_legendary: { rules: { body: '', primary_augment: '0..1' } } },
    parts: { primary_augment: ['part_aug_spike', 'part_aug_nova'] },
  },
  energy_shield: {
    number: 248,
    type: 'Shield',
    compositions: { comp_05_legendary: { base: 'Shield.comp_05_legendary' } },
    parts: { primary_augment: ['part_aug_energy'] },
  },
  vla_shield: {
    number: 300,
    type: 'energy_shield',
    maker: 'VLA',
    compositions: { comp_05_legendary_wall: { base: 'energy_shield.comp_05_legendary' } },
    parts: { body: ['part_body_wall'] },
  },
  tor_shield: {
    number: 312,
    type: 'armor_shield',
    maker: 'TOR',
    compositions: { comp_05_legendary: { base: 'Shield.comp_05_legendary' } },
    parts: { primary_augment: ['part_aug_blast'] },
  },
  repair_kit: {
    number: 243,
    type: 'Repair_Kit',
    compositions: {
      base_comp_05_legendary: { rules: { body: '', payload: 'part_payload_heal', element: '0..1' } },
    },
    parts: { payload: ['part_payload_heal', 'part_payload_regen'] },
  },
  tor_repkit: {
    number: 285,
    type: 'Repair_Kit',
    maker: 'TOR',
    compositions: {
      comp_05_legendary_kit: { base: 'repair_kit.base_comp_05_legendary', rules: { body: 'part_body_kit' } },
    },
    parts: { body: ['part_body_kit', 'part_body_plain'] },
  },
  heavy_weapon_gadget: {
    number: 244,
    type: 'Weapon',
    compositions: { comp_05_legendary: { rules: { barrel: '1..1', barrel_acc: '0..0' } } },
    parts: { firmware: ['part_firmware_heavy'] },
  },
  vla_hw: {
    number: 310,
    type: 'heavy_weapon_gadget',
    maker: 'VLA',
    slots: 'body barrel firmware',
    compositions: { comp_05_legendary: { base: 'heavy_weapon_gadget.comp_05_legendary' } },
    parts: { barrel: ['part_hw_barrel'], body_ele: ['part_hw_fire'] },
  },
  grenade_gadget: {
    number: 245,
    type: 'Grenade_Gadget',
    compositions: { comp_05_legendary: { rules: { payload: '', element: '0..0' } } },
    parts: { payload: ['part_payload_bounce'], element: ['part_grenade_fire'] },
  },
  vla_grenade_gadget: {
    number: 311,
    type: 'Grenade_Gadget',
    maker: 'VLA',
    compositions: { comp_05_legendary: { base: 'grenade_gadget.comp_05_legendary', rules: { element: '' } } },
  },
};

export const sampleData = gameDataOf(SAMPLE);

/**
 * An item-code line with the parts of these keys, each on the item's own type or on the one named before a colon:
 * `comp_05_legendary part_body weapon:part_fire`. Numbers stand for themselves.
 */
export function lineOf(rootKey: string, parts: string, data = sampleData): string {
  const tokens = parts.split(' ').map((part) => {
    if (/^[^a-z]/.test(part)) return part;
    const [key = '', type] = part.split(':').reverse();
    const root = sampleRoot(type ?? rootKey, data);
    const entry = entriesOf(root).entry(key);
    if (!entry) throw new Error(`${root.key} has no part ${key}`);
    return type ? `{${root.serialIndex}:${partNumber(entry)}}` : `{${partNumber(entry)}}`;
  });
  return `${sampleRoot(rootKey, data).serialIndex}, 0, 1, 50| 2, 7|| ${tokens.join(' ')}|`;
}

/** A root of the sample. */
export function sampleRoot(key: string, data = sampleData): RootDefinition {
  const root = data.rootDefinitions.find((candidate) => candidate.key === key);
  if (!root) throw new Error(`The sample has no root ${key}`);
  return root;
}
