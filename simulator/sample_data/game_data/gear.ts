import { attributeEffect, named, statLines, statModifier } from './effects';
import type { GearKind, GearType } from './item_types';
import { composition, GRADES, type Part, part, type SlotParts, series } from './parts';
import { gearUnique } from './uniques';
import { elements, STATS } from './weapons';

type Slots = Record<string, SlotParts>;

const FIRMWARE =
  'skillcraft god_killer airstrike bruiser daybreak overclock lifeboat gadget_ahoy reel_big_fist high_caliber ' +
  'heating_up jacked baker deadeye trickshot lifeblood atlas_infinum bullets_to_spare action_fist rubberband';

/** Firmware comes with every kind of gear under the same keys. */
const firmware = (): Part[] =>
  series('part_firmware', FIRMWARE).map(({ key }, at) =>
    at % 2 ? part(key) : part(key, statLines(key.slice('part_'.length))),
  );

const augments = (stem: string, endings: string): Part[] =>
  series(stem, endings).map(({ key }, at) => part(key, statModifier(STATS[at % STATS.length]!)));

/** Five compositions, the better ones with more parts. */
const generic = (prefix: string, rules: (grade: number) => string): Part[] =>
  GRADES.map((name, at) => composition(`${prefix}${name}`, { rules: rules(at + 1) }));

const upTo = (grade: number, most: number) => `0..${Math.min(most, Math.floor(grade / 2))}`;

/** The roots that the manufacturers' gear leans on. */
export const GENERIC_GEAR: Readonly<
  Record<string, { id: number; type: string; slots?: string; parts: Slots }>
> = {
  armor_shield: {
    id: 237,
    type: 'shield',
    parts: {
      inv_comp: generic('comp_', shieldRules),
      primary_augment: augments(
        'part_ra',
        'armor_segment_primary nova_segment_primary flanking_primary spike_primary',
      ),
      secondary_augment: augments(
        'part_ra',
        'nova_segment_secondary flanking_secondary armor_segment_secondary',
      ),
    },
  },
  repair_kit: {
    id: 243,
    type: 'repair_kit',
    parts: {
      inv_comp: generic(
        'base_comp_',
        (grade) => `body 1..1, payload 1..1, element ${upTo(grade, 1)}, firmware 0..1`,
      ),
      payload: series('part_payload', 'heal regen burst overheal'),
      element: [...elements('part_'), part('part_normal')],
      primary_augment: augments(
        'part_aug',
        'u_move_speed_on_use u_gadget_cooldown_on_use u_askill_cooldown_on_use u_alldmg_on_use ' +
          'o_reload_speed_on_use o_melee_boost_on_use o_fire_rate_on_use o_elemental_dmg_on_use d_lifesteal',
      ),
      secondary_augment: augments(
        'part_aug',
        'u_move_speed_on_use_sec u_gadget_cooldown_on_use_sec o_reload_speed_on_use_sec o_melee_boost_on_use_sec ' +
          'o_fire_rate_on_use_sec o_splashdmg_on_use_sec d_lifesteal_sec d_dmg_reduction_on_use_sec',
      ),
      augment_element_resist: series('part_aug_ele_resist', 'fire cryo shock corrosive radiation'),
      augment_element_immunity: series('part_aug_ele_immunity', 'fire cryo shock corrosive radiation'),
      augment_element_nova: series('part_aug_ele_nova', 'Fire Cryo Shock Corrosive Radiation'),
      augment_element_splat: series('part_aug_ele_splat', 'fire cryo shock corrosive radiation'),
      firmware: firmware(),
      endgame: series('part_endgame', 'grit focus frenzy'),
    },
  },
  heavy_weapon_gadget: {
    id: 244,
    type: 'Weapon',
    slots: 'inv_comp body body_acc barrel barrel_acc firmware',
    parts: {
      inv_comp: generic(
        'comp_',
        (grade) => `body 1..1, body_acc 0..2, barrel 1..1, barrel_acc ${upTo(grade, 2)}, firmware 0..1`,
      ),
      firmware: firmware(),
    },
  },
  grenade_gadget: {
    id: 245,
    type: 'Grenade_Gadget',
    slots: 'inv_comp body element payload payload_augment stat_augment firmware endgame',
    parts: {
      inv_comp: generic(
        'comp_',
        (grade) => `payload 1..1, element 0..1, payload_augment ${upTo(grade, 2)}, stat_augment 0..2`,
      ),
      element: elements('part_'),
      payload: [
        ...series('part', '01_mirv 02_divider 03_spring 04_artillery 05_homing'),
        part('part_06_lingering +lingering'),
        part('part_07_damage_amp'),
      ],
      payload_augment: [
        ...series(
          'part',
          '01_mirv_03_micro_mirv 02_divider_02_seeker 02_divider_04_repeater 03_spring_01_bounce',
        ),
        ...series('part_06_lingering', 'fire cryo shock corrosive radiation').map(({ key }) =>
          part(`${key} ?lingering`),
        ),
      ],
      stat_augment: series(
        'part_stat',
        '01_damage 02_cooldown 03_charges 04_radius 05_elemental_power 07_nuke 08_force',
      ),
      firmware: firmware(),
      endgame: series('part_endgame', 'grit focus frenzy'),
    },
  },
  shield: {
    id: 246,
    type: 'shield',
    slots:
      'inv_comp body element primary_augment secondary_augment firmware endgame unique pearl_elem pearl_stat',
    parts: {
      inv_comp: generic('comp_', shieldRules),
      element: [...elements('part_element_'), ...elements('part_resistance_')],
      primary_augment: augments(
        'part_core',
        'absorb adaptive amp booster capacity nova reflect spike turtle vagabond',
      ),
      secondary_augment: augments(
        'part_support',
        'absorb adaptive amp booster capacity nova reflect spike turtle',
      ),
      firmware: firmware(),
      endgame: series('part_endgame', 'grit focus frenzy'),
      unique: series('part_unique', 'supernova beam_anchor'),
    },
  },
  enhancement: {
    id: 247,
    type: 'enhancement',
    slots: 'inv_comp body core_augment stat_group1 stat_group2 stat_group3 firmware',
    parts: {
      inv_comp: generic(
        'base_comp_enhancement_',
        (grade) =>
          `body 1..1, core_augment 1..1, stat_group1 ${grade > 2 ? '1..1' : '0..1'}, stat_group2 0..1, firmware 0..1`,
      ),
      stat_group1: statGroup('stat_', ['weapon', 'gadget', 'melee']),
      stat_group2: statGroup('stat2_', ['weapon', 'gadget', 'melee']),
      stat_group3: statGroup('stat3_', ['weapon', 'gadget']),
      firmware: firmware(),
    },
  },
  energy_shield: {
    id: 248,
    type: 'shield',
    parts: {
      inv_comp: GRADES.map((name) => composition(`comp_${name}`, { base: `shield.comp_${name}` })),
      primary_augment: augments(
        'part_eng',
        'recharge_primary delay_primary capacity_primary overload_primary',
      ),
      secondary_augment: augments('part_eng_secondary', 'recharge delay capacity overload surge echo ward'),
    },
  },
};

function shieldRules(grade: number): string {
  return `body 1..1, element ${upTo(grade, 1)}, primary_augment 1..1, secondary_augment ${upTo(grade, 2)}, firmware 0..1`;
}

/** Parts that raise one stat of something. */
export function statGroup(stem: string, subjects: readonly string[]): Part[] {
  return subjects.flatMap((subject) =>
    STATS.map((stat) =>
      part(`${stem}${subject}_${stat}`, attributeEffect(`Att_${subject}_${stat}`, { constant: 0.12 })),
    ),
  );
}

/** Which generic root a kind leans on, how that one calls its compositions, and the slot that makes it special. */
const BASES: Readonly<Record<GearKind, readonly [root: string, prefix: string, slot: string, part: string]>> =
  {
    shield: ['energy_shield', 'comp_', 'body', 'part_body_energy_'],
    repkit: ['repair_kit', 'base_comp_', 'primary_augment', 'part_augment_unique_'],
    grenade_gadget: ['grenade_gadget', 'comp_', 'payload', 'part_payload_unique_'],
    hw: ['heavy_weapon_gadget', 'comp_', 'barrel', 'part_barrel_'],
    enhancement: ['enhancement', 'base_comp_enhancement_', 'core_augment', 'part_core_'],
  };

/** What each kind has of its own, besides its compositions and its special part. */
const OWN_PARTS: Readonly<Record<GearKind, () => Slots>> = {
  shield: () => ({
    element: [6, ...elements('part_')],
    secondary_augment: [13, ...augments('part_aug', 'capacity delay recharge resist spike nova amp absorb')],
    body: [29, ...series('part_body', '01_common 02_uncommon 03_rare 04_epic 05_legendary')],
    primary_augment: [
      50,
      ...augments('part_aug', 'primary_capacity primary_delay primary_nova primary_amp'),
      ...augments('part_aug', 'primary_absorb primary_spike primary_reflect'),
    ],
  }),
  repkit: () => ({ body: series('Part_Body', '01_Common 02_Uncommon 03_Rare 04_Epic 05_Legendary') }),
  grenade_gadget: () => ({ body: series('part_body', '01 02 03 04 05') }),
  hw: () => ({
    body: [part('part_body')],
    body_acc: series('part_body', 'a b c d', statModifier('damage')),
    barrel: series('part_barrel', '01 02'),
    barrel_acc: series('part_barrel', '01_a 01_b 02_a 02_b'),
    body_ele: elements('part_'),
  }),
  enhancement: () => ({
    body: series('part_body', '01 02 03 04 05'),
    core_augment: series('part_core', 'bottomfeeder boxmagazine bullethose'),
  }),
};

/** The generic root that one manufacturer's gear leans on. Half of the shields are armor. */
export const baseOf = ({ kind }: GearType, place: number) =>
  kind === 'shield' && place % 2 ? 'armor_shield' : BASES[kind][0];

/** The compositions and parts of one manufacturer's gear; `place` counts the types of its kind. */
export function gear(type: GearType, place: number): Slots {
  const { key, kind, maker } = type;
  const [, prefix, slot, stem] = BASES[kind];
  const { slug } = gearUnique(kind, place);
  const base = baseOf(type, place);
  const own = OWN_PARTS[kind]();
  const special = part(
    `${stem}${slug} +unique ?uni_${slug}`,
    named(`${key}_base`, slug),
    statLines(`${slug}_text`, `${slug}_red`),
  );
  return {
    inv_comp: [
      ...GRADES.map((name) => composition(`comp_${name}`, { base: `${base}.${prefix}${name}` })),
      12,
      composition(`comp_05_legendary_${slug}`, {
        base: `${base}.${prefix}05_legendary`,
        tags: `uni_${slug}`,
        rules: `${slot} ${stem}${slug} 1..1`,
        excludedFromPool: true,
      }),
    ],
    ...own,
    [slot]: [...(own[slot] ?? []), special, ...(slot === 'body' ? [] : [part(`part_${maker}_special`)])],
  };
}
