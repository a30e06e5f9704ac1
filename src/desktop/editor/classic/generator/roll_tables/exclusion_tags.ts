import { once } from './once';
import { names } from './slot_rule';

/** Parts that share their tags. */
const tagged = (): readonly [parts: string[], tags: string[]][] => [
  [['part_ra_armor_segment_primary'], ['armor']],
  [
    names('part_ra_', 'flanking_primary flanking_secondary nova_segment_primary nova_segment_secondary'),
    ['ozoneexcluded'],
  ],
  [['part_barrel_01'], ['unique', 'exclude_from_ai']],
  [['part_barrel_01_a'], ['barrel_mod_d', 'licensed', 'licensed_ted', 'barrel_mod_b', 'barrel_mod_c']],
  [['part_barrel_01_b'], ['barrel_mod_a', 'barrel_mod_c', 'barrel_mod_d']],
  [['part_barrel_01_c'], ['barrel_mod_a', 'barrel_mod_b', 'barrel_mod_d']],
  [['part_barrel_01_d'], ['barrel_mod_a', 'licensed_topacc', 'barrel_mod_b', 'barrel_mod_c']],
  [['part_barrel_01_axc'], ['barrel_mod_b']],
  [['part_barrel_01_aXd'], ['barrel_mod_b', 'barrel_mod_c']],
  [['part_barrel_01_bxd'], ['barrel_mod_a', 'barrel_mod_c']],
  [['part_barrel_01_cxd'], ['barrel_mod_a', 'barrel_mod_b']],
  [['part_barrel_02'], ['unique', 'underbarrel_barrel']],
  [['part_barrel_02_a'], ['barrel_mod_c', 'barrel_mod_d', 'licensed', 'licensed_ted', 'underbarrel_barrel']],
  [['part_barrel_02_c'], ['barrel_mod_a', 'barrel_mod_d']],
  [['part_barrel_02_d'], ['barrel_mod_a', 'barrel_mod_c', 'licensed_topacc']],
  [['part_barrel_02_c_d'], ['barrel_mod_d']],
  [['part_barrel_02_d_c'], ['barrel_mod_c']],
  [['part_unique_barrel_02_ravenfire'], ['barrel_mod_a']],
  [names('part_barrel_licensed_', 'hyp ted multi'), ['barrel_mod_d', 'licensed_topacc']],
  [['part_barrel_licensed_jak'], ['barrel_mod_d', 'licensed_topacc', 'licensed']],
  [['part_barrel_licensed_ted_combo'], ['barrel_mod_d', 'licensed_topacc', 'ted_combo']],
  [['part_barrel_licensed_ted_mirv'], ['barrel_mod_d', 'licensed_topacc', 'ted_mirv']],
  [['part_barrel_licensed_ted_shooting'], ['barrel_mod_d', 'licensed_topacc', 'ted_shooting']],
  [['part_barrel_licensed_ted_replicator'], ['ted_multimod', 'ted_replicator']],
  [['part_barrel_licensed_ted_replicator_multi', 'part_multi_ted_replicator'], ['ted_replicator']],
  [['part_multi_ted_combo', 'part_multi_ted_combo_ATLien'], ['ted_combo']],
  [['part_multi_ted_mirv', 'part_grip_05a_ted_legs'], ['ted_mirv']],
  [['part_multi_ted_shooting'], ['ted_shooting']],
  [names('part_scope_acc_', 'S01_L01_a S01_L01_b S02_L01_a S02_L01_b'), ['lens_02']],
  [names('part_scope_acc_', 'S01_L02_a S01_L02_b S02_L02_a S02_L02_b'), ['lens_01']],
  [
    ['part_scope_ironsight'],
    ['barrel_02_b', 'hyp_shield', 'barrel_mod_d', 'ted_shooting', 'ted_mirv', 'barrel_mod_a'],
  ],
  [['part_shield_ammo'], ['hyp_shield_ammo']],
  [['part_shield_amp'], ['hyp_shield_amp']],
  [['part_shield_default'], ['hyp_shield_default']],
  [['part_shield_ricochet'], ['hyp_shield_ricochet']],
  [['part_mag_torgue_sticky'], ['exclude_from_ai']],
  [
    [
      'part_mag_02',
      'part_underbarrel_secondbarrel_acc_A',
      'part_underbarrel_secondbarrel_acc_B',
      'part_underbarrel_secondbarrel_acc_C',
    ],
    ['barrel_02'],
  ],
  [['part_mag_02_B02'], ['barrel_01']],
  [['part_mag_05_borg_barrel_01'], ['uni_complexroot']],
  [['part_underbarrel_07_secondbarrel'], ['barrel_02', 'barrel_01']],
  [['part_underbarrel_02_crank'], ['borg_mag']],
  [['part_underbarrel_03_flamethrower'], ['underbarrel_flamethrower']],
  [names('part_foregrip_', '01 02 03'), ['underbarrel_barrel', 'underbarrel_flamethrower']],
  [['part_core_vla_bottomfeeder', 'part_core_vla_underdog'], ['not_underbarrel']],
  [['part_core_vla_boxmagazine', 'part_core_vla_bullethose'], ['underbarrel_mode']],
  [['part_core_cov_coldopen', 'Part_Core_COV_Ventilator'], ['cov_high_heat']],
  [['Part_Core_CoV_DuctTape', 'Part_Core_COV_Smelter'], ['cov_low_heat']],
  [['part_body_bolt'], ['cov_mag']],
  [names('part_', 'corrosive cryo fire radiation shock'), ['elem', 'jakobs', 'order']],
  [['part_sonic'], ['elem']],
  [['part_normal'], ['maliwan', 'body_acc_ele', 'elem']],
  [['part_borg', 'part_mal'], ['normal']],
  [
    [
      'part_01_mirv_03_micro_mirv',
      'part_03_spring',
      'part_06_lingering_corrosive',
      'part_06_lingering_cryo',
      'part_06_lingering_fire',
      'part_06_lingering_radiation',
      'part_06_lingering_shock',
      'part_stat_04_radius',
      'part_stat_07_nuke',
      'part_stat_08_force',
    ],
    ['jakobs'],
  ],
  [names('part_02_', 'divider divider_02_seeker divider_04_repeater'), ['borg', 'jakobs', 'maliwan']],
  [['part_04_artillery'], ['borg', 'jakobs']],
  [['part_06_lingering_01_duration_bursts', 'part_06_lingering_05_alchemic'], ['cryo']],
  [['part_stat_05_elemental_power'], ['jakobs', 'order']],
  [['passive_green_right_5_2_tier_1'], ['green_right_5_2_tier_1']],
  [['part_secondary_barrier_barred_aggression'], ['term_aug_barrier_barred_aggro']],
  [['part_secondary_barrier_bullet_amp_gate'], ['term_aug_barrier_bullet_amp']],
  [
    names('part_secondary_barrier_elemental_field_', 'corrosive cryo fire radiation shock sonic'),
    ['term_aug_barrier_elemental_field'],
  ],
];

/** The terminals' augments that are tagged with their own name. */
const terminalAugments = () => [
  ...names('barrier_', 'dome health reflection scopes_up speed_gate'),
  ...names('combat_', 'cold_shoulder contamination kill_clip orbiting potency radius reverb to_the_nth'),
  ...names('healing_', 'iron_skin leech_seed life_steal overshield potency radius shield_recharge thorns'),
];

/** A part is ruled out beside any part whose name holds one of its tags. */
export const exclusionTags = once(
  (): Readonly<Record<string, readonly string[]>> =>
    Object.fromEntries([
      ...tagged().flatMap(([parts, tags]) => parts.map((part) => [part, tags])),
      ...terminalAugments().map((augment) => [`part_secondary_${augment}`, [`term_aug_${augment}`]]),
    ]),
);
