import {
  attributeEffect,
  cell,
  damageType,
  named,
  shooting,
  statLines,
  statModifier,
  statModifiers,
  tableModifier,
  tableRow,
} from './effects';
import type { WeaponKind, WeaponType } from './item_types';
import { composition, GRADES, type Part, part, type SlotParts, series } from './parts';
import { pearl, type Unique, weaponUniques } from './uniques';

/** What every weapon may have: the generic root that all of them lean on. */
export function genericWeapon(): Record<string, SlotParts> {
  return {
    inv_comp: [
      composition('comp_01_common', { rules: weaponRules('0..1', '0..0', '0..0') }),
      composition('comp_02_uncommon', { rules: weaponRules('0..2', '0..1', '0..0') }),
      composition('comp_03_rare', { rules: weaponRules('1..2', '0..1', '0..1') }),
      composition('comp_04_epic', { rules: weaponRules('1..3', '0..2', '0..1') }),
      composition('comp_05_legendary', { rules: weaponRules('2..4', '0..2', '0..1'), caps: { licensed: 1 } }),
      composition('comp_06_pearlescent', { rules: weaponRules('2..4', '0..2', '0..1') }),
    ],
    body_ele: elements('part_'),
    secondary_ele: series('part_secondary_elem', 'fire_cryo shock_radiation corrosive_fire cryo_shock').map(
      ({ key }) => part(`${key} +secondary_element -secondary_element ?mal_switch`),
    ),
    firmware: [
      part('part_firmware_skillcraft', statLines('firmware_skillcraft')),
      ...series('part_firmware', 'airstrike bruiser daybreak overclock lifeboat god_killer'),
    ],
    pearl_elem: series('part_pearl_elem', 'fire cryo shock corrosive radiation').map(({ key }) =>
      part(`${key} ?pearlescent`),
    ),
    pearl_stat: series('part_pearl_stat', 'damage fire_rate mag_size reload_speed').map(({ key }) =>
      part(`${key} ?pearlescent`, statModifier(key.slice('part_pearl_stat_'.length))),
    ),
    endgame: series('part_endgame', 'grit focus frenzy'),
  };
}

export const GENERIC_WEAPON_SLOTS =
  'inv_comp body body_acc barrel barrel_acc magazine scope scope_acc grip foregrip underbarrel body_ele ' +
  'secondary_ele firmware endgame pearl_elem pearl_stat';

function weaponRules(accessories: string, underbarrel: string, elements: string): string {
  return [
    ...['body', 'barrel', 'magazine', 'scope', 'grip'].map((slot) => `${slot} 1..1`),
    ...['body_acc', 'barrel_acc', 'scope_acc'].map((slot) => `${slot} ${accessories}`),
    'foregrip 0..1',
    `underbarrel ${underbarrel}`,
    `body_ele ${elements}`,
    'secondary_ele 0..1',
    'firmware 0..1',
    'endgame 0..1',
  ].join(', ');
}

const ELEMENTS = 'fire cryo shock corrosive radiation';

/** Elements keep each other out: each adds the tag that it excludes. */
export const elements = (stem: string): Part[] =>
  ELEMENTS.split(' ').map((type) =>
    part(
      `${stem}${type} +element +${type} -element`,
      damageType(type.charAt(0).toUpperCase() + type.slice(1)),
    ),
  );

/** The compositions and parts of one manufacturer's weapon; `place` counts the weapons of the game. */
export function weapon({ key, kind, maker }: WeaponType, place: number): Record<string, SlotParts> {
  const [first, second] = weaponUniques(place) as [Unique, Unique];
  const pearlescent = pearl(place);
  const based = (rarity: string) => composition(`comp_${rarity}`, { base: `weapon.comp_${rarity}` });
  const uniqueBarrel = (number: number, { slug }: Unique) =>
    part(
      `part_barrel_0${number}_${slug} +barrel_0${number} +unique ?uni_${slug}`,
      named(`${key}_base`, slug),
      shooting(kind, `Barrel_0${number}`),
      statLines(`${slug}_text`, `${slug}_red`),
    );
  return {
    inv_comp: [
      ...GRADES.map(based),
      composition(`comp_05_legendary_${first.slug}`, {
        base: `${key}.comp_05_legendary`,
        tags: `uni_${first.slug}`,
        rules: `barrel part_barrel_01_${first.slug} 1..1`,
        excludedFromPool: true,
      }),
      // Nothing but a tag leads from this one to its barrel.
      composition(`comp_05_legendary_${second.slug}`, {
        base: `${key}.comp_05_legendary`,
        tags: `uni_${second.slug}`,
        rules: '',
        excludedFromPool: place % 4 === 0,
      }),
      ...(pearlescent
        ? [
            composition(`comp_06_pearl_${pearlescent.slug}`, {
              base: 'weapon.comp_06_pearlescent',
              tags: `pearlescent uni_${pearlescent.slug}`,
              rules: `barrel part_barrel_01_${pearlescent.slug} 1..1, magazine part_mag_01 part_mag_02 1..1`,
            }),
          ]
        : []),
      ...(place === 0
        ? [composition('comp_03_rare_guard', { base: 'weapon.comp_03_rare', tags: 'npc_weapon' })]
        : []),
    ],
    body: [part('part_body', named(`${key}_base`), damageType('Normal'))],
    body_acc: series('part_body', 'a b c d', statModifiers('damage', 'accuracy')),
    barrel: [
      part('part_barrel_01 +barrel_01', shooting(kind, 'Barrel_01'), named(`${maker}_barrel_01`)),
      part('part_barrel_02 +barrel_02', shooting(kind, 'Barrel_02')),
      uniqueBarrel(1, first),
      uniqueBarrel(2, second),
      ...(pearlescent ? [uniqueBarrel(1, pearlescent)] : []),
    ],
    barrel_acc: ['01', '02'].flatMap((barrel) =>
      'a b c d axb axc axd bxc bxd cxd'
        .split(' ')
        .map((ending, at) =>
          part(`part_barrel_${barrel}_${ending} ?barrel_${barrel}`, statModifier(STATS[at % STATS.length]!)),
        ),
    ),
    barrel_licensed: series('part_barrel_licensed', 'jak ted hyp').map(({ key: licensed }) =>
      part(`${licensed} +licensed`),
    ),
    magazine: [
      part('part_mag_01', magazine(kind, `${maker.toUpperCase()}_Mag_01`)),
      part('part_mag_02 +drum -scope_02', magazine(kind, `${maker.toUpperCase()}_Mag_02`)),
      part('part_mag_03_tor +licensed +mag_tor', magazine(kind, 'TOR_Mag_03')),
      part('part_mag_04_cov +licensed +mag_cov', magazine(kind, 'COV_Mag_04')),
      part('part_mag_05_borg +licensed +mag_borg', magazine(kind, 'BOR_Mag_05')),
    ],
    magazine_ted_thrown: series('part_multi_ted', 'shooting combo mirv replicator').map(({ key: thrown }) =>
      part(`${thrown} ?ted_legs`),
    ),
    scope: [
      part('part_scope_ironsight +ironsight'),
      part('part_scope_01_lens_01 +scope_01'),
      part('part_scope_01_lens_02 +scope_01'),
      part('part_scope_02_lens_01 +scope_02 -drum'),
      part('part_scope_02_lens_02 +scope_02 -drum'),
    ],
    scope_acc: ['S01_L01', 'S01_L02', 'S02_L01', 'S02_L02'].flatMap((scope) =>
      ['a', 'b'].map((letter) =>
        part(
          `part_scope_acc_${scope}_${letter} ?scope_${scope.slice(1, 3)}`,
          statModifier('ads_proficiency'),
        ),
      ),
    ),
    grip: [
      part('part_grip_01', statModifier('reload_speed')),
      part('part_grip_02', statModifier('accuracy')),
      part('part_grip_03'),
      part('part_grip_04_hyp +licensed +hyp_grip'),
      part('part_grip_05a_ted_legs +licensed +ted_legs'),
      part('part_grip_05b_ted_homing +licensed'),
    ],
    foregrip: [
      ...series('part_foregrip', '01 02', statModifier('mag_size')),
      part('part_foregrip_03 +long_foregrip -underbarrel'),
    ],
    underbarrel: [
      ...series('part_underbarrel', UNDERBARRELS).map(({ key: underbarrel }) =>
        part(`${underbarrel} +underbarrel -long_foregrip`, underbarrelValues(underbarrel)),
      ),
      part('part_underbarrel_05_ammoswitcher +underbarrel +ammo_switch'),
      part('part_underbarrel_06_malswitch +underbarrel +mal_switch'),
    ],
    secondary_ammo: series('part_secondary_ammo', 'ps smg ar sg').map(({ key: ammo }) =>
      part(`${ammo} ?ammo_switch`),
    ),
    hyperion_secondary_acc: series('part_shield', 'default amp ammo ricochet').map(({ key: shield }) =>
      part(`${shield} ?hyp_grip`),
    ),
    ...(maker === 'mal' && { body_ele: elements('part_mal_') }),
  };
}

const SLOTS =
  'inv_comp body body_acc barrel barrel_acc barrel_licensed magazine magazine_ted_thrown scope scope_acc grip ' +
  'foregrip underbarrel secondary_ammo hyperion_secondary_acc body_ele secondary_ele firmware endgame';

/** The slots of a manufacturer's weapon; one of them writes some with capitals. */
export function weaponSlots({ maker }: WeaponType): string {
  return maker === 'ord' ? SLOTS.replace('inv_comp body', 'Inv_Comp Body') : SLOTS;
}

const UNDERBARRELS =
  '01_shotgun 01_microrocket 01_beam 01_gravtrap 01_shrapnel 02_rocket 02_seeker 02_gauss 02_crank 03_bipod ' +
  '03_flamethrower 03_marked 03_gastrap 03_discharge 04_atlas';

export const STATS = [
  'damage',
  'elemental_power',
  'accuracy',
  'reload_speed',
  'fire_rate',
  'crit_damage',
  'mag_size',
  'ads_proficiency',
];

/** Only two kinds of weapons have a table of magazines; the others name an attribute that nobody defines. */
const magazine = (kind: WeaponKind, row: string) =>
  kind === 'sg' || kind === 'ar'
    ? tableRow(`Weapon_${kind.toUpperCase()}_Magazine_Init`, row)
    : attributeEffect('Att_Magazine', { attribute: `attribute'Att_${row}'` });

const underbarrelValues = (key: string) =>
  key.includes('shotgun')
    ? tableModifier('Weapon_SG_Underbarrel_Init', 'Shotgun', `Damage_Scale_12_${'0A1B2C3D'.repeat(4)}`)
    : attributeEffect('Att_Underbarrel_Damage', { datatablevalue: cell('Weapon_SG_Underbarrel_Init', key) });
