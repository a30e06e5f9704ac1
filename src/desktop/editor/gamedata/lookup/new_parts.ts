/**
 * What the latest refresh of the part catalogue added: new content of the game, and older content that was
 * not listed before. The editor marks these parts as new.
 */

/** Part numbers by item type: `5:87,90-94` stands for 87 and 90 to 94 of type 5. */
const NUMBERS =
  '1:62 2:83-87 3:84-91 4:86-89 5:87,90-94,99-102 6:87-88 7:59,65,84-85 8:59-60,81-84 9:103-106 ' +
  '10:81-86 11:83-93 12:80-86 13:88,91-93 14:80-81,93 15:79-85 16:89-94 17:86-90 18:104-107 19:82-83 ' +
  '20:59,73-74 21:91-93 22:93-94,104-105 23:82-83 24:79,82-87 25:83-87,90-92 26:80-82,85-87 ' +
  '27:82-84,86-89 234:106 243:120 244:29 245:90-91 246:67 247:250 254:541-542,545-546 ' +
  '255:542-543,546-547 256:542-543,546-547 259:544-545,548-549 261:8-9 263:21-22 265:8-9 269:8-9 ' +
  '270:11-12 272:13-16 273:44-45 274:8-9 275:37-38 278:16-17 282:32-33 287:13-14 289:29-30 290:8-9 ' +
  '300:13-14 306:11-12 311:13-14 321:11-12 402:1-546 404:541-542 474:1-2 475:1-2 477:1-2 478:1-2 ' +
  '479:1-2 480:1-2 482:1-2 484:1-2 485:1-2 503:1-2 504:1-2 506:1-2 521:1-2';

/** Part keys by what they begin with. */
const KEYS: Readonly<Record<string, string>> = {
  comp_05_legendary_:
    'accretion aerodramatic alignment assembler aura avarice barrel blackout bloodiron brickhouse brudder ' +
    'burrow cannonbrawl clarity cormano devourer discybusiness dlc2 draupner earlyexcess enumeration ' +
    'exfoliatrix exhibition extinction fishward flashfuel font fourier handfrag harddark harmonica ' +
    'hippogun hotmod hugger hydrowerks infection ishmael kaos lightgun loiter manifest ordinance outback ' +
    'outburst overswarm patience pchonk pellet petanque plumbbob pocketbuddies pragmate pressurecooker ' +
    'quattro raiden relay rhythm ripple shardenfreude shoals silversliver sledge stealth testament ' +
    'triplicate tuba verce vitae',
  comp_tediore:
    'army_framesprayerl army_framesprayerr army_sprayer glider_flamethrower glider_rapidlaser ' +
    'gliderarm_rocketlauncher glidercore_rocketlauncher turret_gatemission4 turret_mg ' +
    'turret_microplasticsmg turret_rapidlaser turret_rocketlauncher',
  comp_:
    '03_relievingguard 03_tradingup 06_pearl_sharkbait digishotgun fl4k_weapon flak_weapon harmony_weapon ' +
    'zanemurder_weapon',
  leg_body_: 'dlc2 harmonica tuba',
  part_augment_unique_: 'bloodiron font hugger outburst vitae',
  part_barrel_01_:
    'aerodramatic assembler blackout discybusiness enumeration extinction fl4k flashfuel fourier lightgun ' +
    'manifest raiden sharkbait silversliver triplicate',
  part_barrel_02_:
    'accretion avarice barrel burrow clarity cormano devourer draupner earlyexcess exhibition fishward ' +
    'handfrag harddark hotmod ishmael kaos outback pchonk petanque quattro shardenfreude sledge stealth ' +
    'testament tradingup',
  part_barrel_:
    'aura brickhouse cannonbrawl hippogun infection_corrosive infection_cryo infection_fire ' +
    'infection_radiation infection_shock loiter patience pragmate relievingguard rhythm ripple shoals ' +
    'verce',
  part_underbarrel_:
    '01_cannonbrawl 01_hotmod 02_crank_fishward 02_crank_flashfuel 02_knifelauncher_blackout ' +
    '02_rockets_earlyexcess 02_tether_snare_ishmael 02_tether_snare_ishmael_0',
  part_foregrip_: '01_cormano 01_ripple 02_cormano 02_ripple 03_cormano 03_ripple',
  part_grip_05:
    'a_ted_legs_earlyexcess a_ted_legs_mirv_sharkbait a_ted_legs_sharkbait b_ted_homing_sharkbait ' +
    'c_ted_jav_sharkbait',
  part_mag_:
    '04_cov_flashfuel 05_borg_acc_manifest 05_borg_clarity 05_borg_fourier torgue_normal_accretion ' +
    'torgue_normal_assembler torgue_normal_outback torgue_normal_sharkbait torgue_sticky_assembler ' +
    'torgue_sticky_outback torgue_sticky_sharkbait',
  part_:
    '01_mirv_brudder alignment body_armor_exfoliatrix body_digishotgun body_energy_overswarm ' +
    'body_pocketbuddies brudder firmware_bruiser ord_alignment ordinance payload_pressurecooker ' +
    'payload_unique_pellet radiation_testament scope_02_lens_01_tradingup shield_ricochet_testament ' +
    'stat_05_elemental_power_alignment unique_barrel_02_plumbbob unique_barrel_02_relay unique_hydrowerks',
};

/**
 * The lists above, unfolded into sets so that a part is found by one lookup instead of a search
 * through ranges.
 */
interface ReleaseNewPartSets {
  /** Item type and part number, as in `5:87`. */
  readonly serialIds: ReadonlySet<string>;
  /** In lower case. */
  readonly partKeys: ReadonlySet<string>;
  /**
   * The item types that have at least one entry in the number list. The check for a single part
   * does not consult them.
   */
  readonly typeIds: ReadonlySet<number>;
}

/**
 * Empty until the first request, then kept for as long as the module lives.
 */
let sets: ReleaseNewPartSets | undefined;

/**
 * Unfolds both lists on the first call and hands out the same object from then on. The sets are
 * shared by all callers, so a change made to one would show up in every later answer.
 */
export function getReleaseNewPartSets(): ReleaseNewPartSets {
  // Both lists are split at single blanks, so each string piece but the last of a list must end in
  // one, or two entries would run together. Beginnings and ends are simply joined: "comp_" and
  // "06_pearl_sharkbait" give "comp_06_pearl_sharkbait". They have to be written in lower case,
  // because only the key that is asked about gets lowered. For the types, parseInt stops at the
  // colon, so "5:87,90-94" gives 5.
  sets ??= {
    serialIds: new Set(NUMBERS.split(' ').flatMap(numbersOfType)),
    partKeys: new Set(
      Object.entries(KEYS).flatMap(([start, ends]) => ends.split(' ').map((end) => start + end)),
    ),
    typeIds: new Set(NUMBERS.split(' ').map((type) => Number.parseInt(type, 10))),
  };
  return sets;
}

/** The same for hosts and tools. The sets are made when somebody first asks for one. */
export const bl4ReleaseNewParts = Object.freeze({
  gameBuild: '25234898',
  meaning: 'Added to the catalog in this refresh, including previously unindexed content.',
  // A getter, so that loading the module or freezing this object does not unfold the lists; that
  // happens when one of the three sets is read. Freezing fixes the members of the object, not the
  // contents of the sets.
  get serialIds() {
    return getReleaseNewPartSets().serialIds;
  },
  get partKeys() {
    return getReleaseNewPartSets().partKeys;
  },
  get typeIds() {
    return getReleaseNewPartSets().typeIds;
  },
});

/**
 * Turns one entry of the number list into keys of the form type:number. "5:87,90-94" gives "5:87"
 * and then "5:90" to "5:94", six keys in all.
 */
function numbersOfType(text: string): string[] {
  const [type, ranges = ''] = text.split(':');
  return ranges.split(',').flatMap((range) => {
    // A single number has no second half, so it is its own end: "87" becomes 87 to 87.
    const [first = 0, last = first] = range.split('-').map(Number);
    // Both ends belong to the range, hence the added one: 90 to 94 makes five keys. A range
    // written backwards would give none.
    return Array.from({ length: last - first + 1 }, (_, at) => `${type}:${first + at}`);
  });
}

/** Whether a part is new, by its item type and number or by its key. */
export function isReleaseNewPart(typeId: number | null, number: number | null, key = ''): boolean {
  // Either match is enough. Type 3 with number 1 is not listed, yet the key "
  // Comp_06_Pearl_Sharkbait" still makes the part new once it is trimmed and lowered.
  const { serialIds, partKeys } = getReleaseNewPartSets();
  // A type or number of null yields a text such as "null:5", which is never in the set, so the key
  // alone decides. The default empty key matches nothing either, since each listed key has a
  // beginning.
  return serialIds.has(`${typeId}:${number}`) || partKeys.has(key.trim().toLowerCase());
}
