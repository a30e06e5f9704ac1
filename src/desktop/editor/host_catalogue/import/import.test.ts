/*
 * Runs whole imports on small exports written in place and checks the catalogue that comes out:
 * type names, the order of each list, and which part a key leads to. The helpers at the top build
 * fragments of an export and turn a catalogue into short text or key sets for comparison. The
 * sample exports are tested first, then the flattened layout, the supplements, and the nested
 * layout with its tables of cases. Most calls go through catalogueOf; the last test calls
 * buildCatalogue itself to watch the log.
 */
import { describe, expect, test, vi } from 'vitest';
import type { ClassicCatalogue } from '../catalogue';
import { catalogueOf, SAMPLE_EXPORTS, SAMPLE_TYPES } from '../fixtures/sample_export';
import { buildCatalogue } from './build_catalogue';

/**
 * Turns ids into a section's list: parts(1, 'x:1') gives { parts: [{ id: 1 }, { id: 'x:1' }] }.
 * Spread into a literal, it can stand beside a type_id or nested sections.
 */
const parts = (...ids: (number | string)[]) => ({ parts: ids.map((id) => ({ id })) });

/** A type's list, each part as "full id, part type @ path". */
const listed = ({ partsByTypeId }: ClassicCatalogue, typeId: number) =>
  partsByTypeId
    .get(typeId)
    ?.map(({ fullId, partType, path }) => `${fullId} ${partType}${path ? ` @${path}` : ''}`);

/** The keys that lead to parts of a full id. */
const keysTo = ({ partsMap }: ClassicCatalogue, fullId: string) =>
  new Set([...partsMap].filter(([, record]) => record.fullId === fullId).map(([key]) => key));

/**
 * The given section is spread after type_id, so a case could replace the 13, and an empty section
 * still opens type 13.
 */
const pistol = (section: object) => ({
  weapons: { manufacturers: { Jakobs: { weapon_types: { Pistol: { type_id: 13, ...section } } } } },
});
const gadgets = (subsections: object) => ({ gadgets: subsections });
const heavy = (maker: object) => ({ heavy_weapons: { manufacturers: { Torgue: maker } } });
/**
 * Wraps a Torgue maker in the key "ordonances", spelled as the importer has to find it in the
 * data.
 */
const ordnance = (kind: string, maker: object) =>
  gadgets({ ordonances: { [kind]: { manufacturers: { Torgue: maker } } } });
const amon = (class_mods: object) => ({ characters: { Amon: { class_mods } } });

test.each(Object.entries(SAMPLE_EXPORTS))(
  'the %s sample holds every kind of item with its rarities',
  (_, data) => {
    const { partsByTypeId, partsMap } = catalogueOf(data());
    // A type that was never filed gives undefined here, which fails toContain just as a list
    // without the rarity does.
    for (const typeId of Object.values(SAMPLE_TYPES)) {
      expect(partsByTypeId.get(typeId)?.map(({ name }) => name)).toContain('Legendary');
    }
    // Found by its spawn code, the part must come out the same from each sample, whatever the
    // layout.
    expect(partsMap.get('JAK_PS.part_barrel_01')).toMatchObject({
      fullId: '3:5',
      typeId: 3,
      name: 'Barrel 01',
      partType: 'Barrel',
      category: 'Weapon',
      manufacturer: 'Jakobs',
      weaponType: 'Pistol',
    });
  },
);

describe('the flattened layout', () => {
  // Spreading the array makes its positions the keys of parts_by_id, so entries are read in the
  // order given. An entry without a location gets a list holding undefined, which the import takes
  // as an empty path.
  const flat = (...entries: [id: string, location?: string][]) =>
    catalogueOf({ parts_by_id: { ...entries.map(([id, location]) => ({ id, locations: [location] })) } });

  // Each row lists the locations of successive parts of one type. Rows with two of them check that
  // a later part improves a poor first name, as when "Type 9" becomes "Repkit".
  test.each([
    [['weapons.manufacturers.Vladof.weapon_types.SMG.part_types.Barrel.parts[2]'], 'SMG', 'Weapon', 'Vladof'],
    [['weapons.manufacturers.Vladof.parts[0]'], 'Vladof Weapon', 'Weapon', 'Vladof'],
    [['', 'weapons.manufacturers.Order.weapon_types.SMG.part_types.Body.parts[0]'], 'SMG', 'Weapon', 'Order'],
    [['characters.SIREN.class_mods.Body.parts[0]'], 'Vex Class Mod', 'Class Mod', 'Vex'],
    [
      ['elements.parts[0]', 'characters.Amon.class_mods.Body.parts[0]'],
      'Amon Class Mod',
      'Class Mod',
      'Amon',
    ],
    [['gadgets.ordonances.grenades.parts[0]'], 'Grenades', 'Grenades', null],
    [['gadgets.Ordnance.heavy.parts[0]'], 'Ordnance', 'Ordnance', null],
    [['gadgets.other.parts[0]'], 'Type 9', 'Gadget', null],
    [['gadgets.other.parts[0]', 'gadgets.repkits.Torgue.parts[0]'], 'Repkit', 'Repkit', null],
    [
      ['gadgets.enhancements.Universal.x', 'gadgets.enhancements.CoV.x'],
      'CoV Enhancement',
      'Enhancements',
      'CoV',
    ],
  ])('parts at %j name their type', (locations, name, category, manufacturer) => {
    // Every location gets its own part, 9:0, 9:1 and so on, because the import reads no more than
    // the first location of an entry.
    const catalogue = flat(...locations.map((location, at): [string, string] => [`9:${at}`, location]));
    expect(catalogue.typeIdMap.get(9)).toMatchObject({ name, category, manufacturer });
  });

  test('ids without a type are left out, and a bare number leads to the part read last', () => {
    const catalogue = flat(['abc:5'], ['17'], ['3:5'], ['12a:5'], ['257:1']);
    // "12a:5" counts as type 12 and takes over the keys "5" and 5 from 3:5. A Map leaves an
    // overwritten key at its old place, so both still stand before "12a:5" in this list.
    expect([...catalogue.partsMap.keys()]).toEqual(['3:5', '5', 5, '12a:5', '257:1', '1', 1]);
    expect(catalogue.partsMap.get(5)?.typeId).toBe(12);
    // The entry has no location, so the name can only come from the table of class mod types.
    expect(catalogue.typeIdMap.get(257)).toMatchObject({ name: 'Rafa Class Mod', context: 'Rafa' });
  });

  test('beside weapons it counts only with its flag', () => {
    const data = { parts_by_id: { a: { id: '9:1' } }, ...pistol({}) };
    // Without the flag the weapons decide and the nested import runs, which ignores 9:1. Types 1
    // and 23 come from the built-in elements and ammunition, not from this data.
    expect([...catalogueOf(data).typeIdMap.keys()]).toEqual([13, 1, 23]);
    expect([...catalogueOf({ ...data, metadata: { flattened: true } }).typeIdMap.keys()]).toEqual([9]);
  });
});

test('supplements fill gaps and take nothing from the export or from an earlier table', () => {
  // The extra fields are spread last, so a case can replace even the type id, as the one with
  // "abc" does.
  const entry = (partId: number, more: object) => ({ fullId: `7:${partId}`, typeId: 7, partId, ...more });
  // The first argument is the export, the second holds the supplement tables. 7:1 is already in
  // the export, "abc" is no type, and null is no record, so the first table adds nothing. The
  // second adds 7:2, which leaves no gap for the entry named "Late".
  const { typeIdMap, partsMap, partsByTypeId } = catalogueOf(
    { parts_by_id: { a: { id: '7:1', name: 'Own' }, b: { id: '8:2' } } },
    {
      QELT_LOCAL_GAME_PART_SUPPLEMENT: [
        entry(1, { typeLabel: 'Skipped' }),
        entry(3, { typeId: 'abc' }),
        null,
      ],
      QELT_RYX_FAMILY_PART_SUPPLEMENT: [
        entry(2, {
          typeLabel: 'Rifle',
          category: 'Class Mod',
          description: 'Hot',
          examples: ['a', 'b'],
          source: 'x',
        }),
      ],
      QELT_OBSERVED_MODDED_PART_SUPPLEMENT: [entry(2, { name: 'Late' })],
    },
  );
  // The supplement's label names the type, yet its category "Class Mod" is not taken over.
  expect(typeIdMap.get(7)).toMatchObject({ name: 'Rifle', category: 'Weapon' });
  // The new part has no name or code of its own, so its full id serves as both. Description,
  // examples and source are joined into one text of stats.
  expect(partsByTypeId.get(7)).toMatchObject([
    { name: 'Own' },
    { id: '2', name: '7:2', spawnCode: '7:2', partType: 'Rifle', stats: 'Hot | Examples: a; b | Source: x' },
  ]);
  // The export's 8:2 held the bare number first, and the supplement's 7:2 must not take it, either
  // as text or as number.
  expect([partsMap.get('2')?.typeId, partsMap.get(2)?.typeId]).toEqual([8, 8]);
});

// The rows of the first table give an export, a type id and the expected list. An empty list means
// that the type was opened but got no parts, undefined that it has no list at all.
describe('the nested layout', () => {
  // An entry with a code but no id. The expected number depends on where it stands: 103 among
  // class mod firmware, but the code itself in lower case with an underscore for the dot under a
  // repkit maker.
  const skillcraft = { spawn_code: 'X.Part_Firmware_Skillcraft' };

  // biome-ignore format: one case a line
  test.each<[string, object, number, string[] | undefined]>([
    ['typed perks get the type', { Perk: { type_id: 234, parts: [{ id: 0 }, { spawn_code: 'stat_123' }, {}] } }, 234, ['234:0 Perk @Perk', '234:123 Perk @Perk', '234:3 Perk @Perk']],
    ['a type written as text marks nothing', { Perk: { type_id: '234', ...parts('234:1', 7) } }, 234, ['234:1 Perk @Perk']],
    ['firmware without ids', { class_mods: { firmware: { type_id: 234, parts: [{}, skillcraft] } } }, 234, ['234:74 Firmware @Firmware', '234:103 Firmware @Firmware']],
    ["a weapon's rarity section", pistol({ part_types: { Rarity: parts(1) } }), 13, ['13:1 Rarity @Rarity', '13:1 Rarity']],
    ['rarities in children', pistol({ part_types: { Rarities: { Rarity: parts(1), count: 1 } } }), 13, ['13:1 Rarity', '13:1 Rarity', '13:1 Rarity @Rarities.Rarity', '13:1 Rarity']],
    ['a section that only groups', pistol({ part_types: { A: { part_types: { B: parts(1) } } } }), 13, ['13:1 B @A.part_types.B', '13:1 B @A.B']],
    ['a section with a list of its own', pistol({ part_types: { A: { ...parts(1), Rarities: { R: parts(2) }, part_types: { B: parts(3) } }, C: null } }), 13, ['13:1 A @A', '13:2 R', '13:3 B @A.B']],
    ['a part that names another type', pistol({ Rarities: { R: { part_types: { Comp: parts('9:1') } } } }), 9, ['9:1 Comp']],
    ['resistances complete a shield list', { ...pistol({ Rarities: { R: parts('246:21', '246:22', '246:23', '246:24', '246:26') } }), elements: {} }, 246, ['246:21 R', '246:22 R', '246:23 R', '246:24 R', '246:26 R', '246:25 Resistance @gadgets.shields.Resistance']],
    ["a character's substats", amon({ Substats: { Perk: { type_id: 234, ...parts(5, 'abc', '12:5') } }, part_types: {} }), 234, ['234:5 Perk @Substats.Perk', '234:abc Perk @Substats.Perk']],
    ['unmarked substats', amon({ Perk: parts(5) }), 234, []],
    ['firmware as a character', { characters: { Firmware: { ...parts('234:1'), More: parts('234:2'), Other: parts(3) } } }, 234, ['234:1 Firmware @Firmware', '234:2 Firmware @Firmware.More']],
    ['class mod sections, last first', amon({ type_id: 255, A: parts(1), B: { type_id: '9', C: parts(2) }, count: parts(3) }), 255, ['255:2 B > C', '255:1 A']],
    ['a heavy type told by its rarity', heavy({ part_types: { Rarities: { Rarity: parts('290:1'), Common: parts(2) }, Body: parts(3) } }), 290, ['290:1 Rarity', '290:3 Body']],
    ['a heavy type learned on the way', heavy({ part_types: { A: parts('0:9', '290:5', 6), B: { part_types: { C: parts(7) } } } }), 290, ['290:5 A', '6 A', '290:7 C']],
    ['a heavy type told by any id', { heavy_weapons: { Torgue: { part_types: { Body: { ...parts(3), note: [{ id: 'abc', of: { id: '291:2' } }] } } } } }, 291, ['291:3 Body']],
    ['grenade rarities before and after', ordnance('grenades', { type_id: 267, Rarities: { R: parts(1) }, part_types: { A: { ...parts(2), Rarities: { S: parts(4) }, part_types: { B: parts(3) } } } }), 267, ['267:1 R', '267:2 A', '267:3 B', '267:4 S', '267:1 R']],
    ['no type from rarities alone', ordnance('grenades', { Rarities: { R: parts('267:1') } }), 267, undefined],
    ['heavy ordnance', ordnance('heavy_weapons', { Rarities: { R: parts(4) }, part_types: { Rarities: { ...parts('290:1'), Rarity: parts(2), Rarities: { S: parts(3) } } } }), 290, ['290:2 Rarity', '290:1 Rarities', '290:1 Rarities', '290:3 S', '290:4 R']],
    ['base bodies under a maker', gadgets({ enhancements: { CoV: { type_id: 300, part_types: { MainBody: parts(77, 81, 'x:1') } } } }), 247, ['300:77 Main Body @MainBody', 'x:1 Main Body @MainBody']],
    ['repkit slots', gadgets({ repkits: { U: { type_id: 243, part_types: { nova: parts(1), shield: parts(2), stats: parts(3) } } } }), 243, ['243:1 Nova @nova', '243:2 Shield @shield', '243:3 stats @stats']],
    ['repkit firmware', gadgets({ repkits: { Torgue: { type_id: 277, firmware: { 2: { id: 12 }, 0: { id: '245:88' }, 3: skillcraft }, Extra: { type_id: 243, part_types: { Firmware: parts(4) } } } } }), 243, ['243:12 Firmware @repkits.Torgue.Firmware', '243:x_part_firmware_skillcraft Firmware @repkits.Torgue.Firmware', '243:4 Firmware @repkits.Extra.Firmware']],
    ['firmware of a heavy maker', gadgets({ ordonances: { heavy_weapons: {}, manufacturers: { T: { part_types: { A: parts('290:1') }, Firmware: [{ id: 2 }] } } } }), 290, ['290:1 A @A', '290:2 Firmware @ordonances.T.Firmware']],
    ['universal grenade parts', gadgets({ grenades: { Universal: { type_id: 245, part_types: { Stat: { ...parts(1), part_types: { B: parts('246:3') } } } } } }), 245, ['245:1 Stats @Stat', '245:1 Stats @Universal.Stat', '246:3 B @Universal.Stat.B']],
    ['enhancement sections', gadgets({ enhancements: { manufacturers: {}, Firmware: [{ spawn_code: 'part_firmware_skillcraft_07' }], K: { type_id: 247, part_types: { firmware: parts(2), 'Main Body': parts(76, 'abc'), Stats: parts(3) } }, stats: { type_id: 247, ...parts(0, '246:5', 'abc') } } }), 247, ['247:0 Stats @enhancements.Stats', '247:abc Stats @enhancements.Stats', '247:76 Main Body @enhancements.K.Main Body', '247:2 Firmware @enhancements.K.Firmware', '247:07 Firmware @gadgets.enhancements.Firmware']],
    ['shield sections', gadgets({ shields: { Resistance: [{ id: '237:4' }], perk: { part_types: { A: parts(7, '237:4', 'abc') } } } }), 246, ['246:7 Perk @gadgets.shields.Perk', '237:4 Resistance @gadgets.shields.Resistance']],
    ['resistances must be a list', gadgets({ shields: { Resistance: parts(1) } }), 246, []],
  ])('%s', (_, data, typeId, expected) => {
    // Order and repeats count in this comparison. A rarity section of a weapon, for example, is
    // expected twice, once with its path and once without.
    expect(listed(catalogueOf(data), typeId)).toEqual(expected);
  });

  // Carries a number, a spawn code and a text, so each row below shows which of them its importer
  // turns into keys.
  const coded = { parts: [{ id: 700, spawn_code: 'code', string: 'text' }] };

  // biome-ignore format: one case a line
  test.each<[string, object, string, (string | number)[]]>([
    ['a weapon part', pistol({ part_types: { A: coded } }), '13:700', ['13:700', '700', 700, 'code', 'text']],
    ['a word before the colon', pistol({ part_types: { A: parts('abc:700') } }), 'abc:700', ['abc:700']],
    ['a heavy part without the map of makers', { heavy_weapons: { T: { type_id: 290, part_types: { A: coded } } } }, '290:700', ['290:700', '700', 'code', 'text']],
    ["a class mod's own part", amon({ type_id: 255, A: parts('255:700') }), '255:700', ['255:700']],
    ["a class mod's perk", amon({ Perk: { type_id: 234, ...coded }, part_types: {} }), '234:700', ['234:700', '700', 700]],
    ['a shield perk', gadgets({ shields: { Perk: coded } }), '246:700', ['246:700', '700', 700, 'code']],
    ['a resistance', gadgets({ shields: { Resistance: coded.parts } }), '246:700', ['246:700', '700', 700, 'code', 'text']],
    ['a built-in element', pistol({}), '1:30', ['1:30', '30', 30, 'Weapon.part_secondary_elem_fire_radiation']],
    ['ammunition, which comes last', pistol({ part_types: { A: parts(62) } }), '23:62', ['23:62', '62', 62, 'BOR_SR.part_secondary_ammo_smg']],
  ])('the keys of %s', (_, data, fullId, keys) => {
    // The sets ignore order but tell the text "700" from the number 700. A key that a later part
    // has taken over no longer counts: 13:62 loses the bare 62 to the ammunition 23:62.
    expect(keysTo(catalogueOf(data), fullId)).toEqual(new Set(keys));
  });

  test('the types of the sample', () => {
    const { typeIdMap } = catalogueOf();
    // Object turns an unknown type into an empty object, so a gap shows up as undefined values in
    // the comparison instead of an exception.
    const named = (id: number) =>
      ['name', 'category', 'manufacturer'].map((key) => Object(typeIdMap.get(id))[key]);
    expect([234, 243, 246, 247, 254, 263, 277, 282].map(named)).toEqual([
      ['Class Mod Substats', 'Class Mod', null],
      ['Firmware', 'Repkits', 'Universal'],
      ['Shield Perks', 'Shield', null],
      ['Enhancement Substats', 'Enhancement', null],
      ['Vex Class Mod', 'Class Mod', 'Vex'],
      ['Ordnance', 'Grenades', 'Maliwan'],
      ['repkit', 'Repkits', 'Torgue'],
      ['Heavy Weapon', 'Heavy Weapon', 'Vladof'],
    ]);
  });

  test('the shared class mod parts are never named after a character', () => {
    // Type 234 is met beneath the character Amon here, which must not lend it his name.
    const catalogue = catalogueOf(amon({ Substats: { Perk: { type_id: 234, ...parts(1) } } }));
    expect(catalogue.typeIdMap.get(234)?.name).toBe('Class Mod Substats');
  });

  test('a skill is filed with each of its tiers', () => {
    // Only tier_1 can be filed: dlc is no tier, and tier_2 has no id.
    const skill = { skill_name: 'Focus', skill_ids: { tier_1: { id: 27 }, dlc: { id: 1 }, tier_2: {} } };
    const catalogue = catalogueOf(amon({ part_types: { SkillTree: { type_id: 255, parts: [skill] } } }));
    // toMatchObject compares the length of arrays too, so the skill and its one tier must be the
    // whole list.
    expect(catalogue.partsByTypeId.get(255)).toMatchObject([
      { fullId: '255:Focus', skillIds: skill.skill_ids },
      { fullId: '255:27', name: 'Focus (Tier 1)', rarity: '1' },
    ]);
    // The number 27 leads to the tier, and the table of all tiers stays with the skill's own
    // record.
    expect(catalogue.partsMap.get(27)).not.toHaveProperty('skillIds');
  });

  test('built-in elements stand in for a missing section, and only the licensed ones complete a given one', () => {
    const ids = (data: object) =>
      catalogueOf(data)
        .partsByTypeId.get(1)
        ?.map(({ id }) => id);
    // The 49 are 5 primary, 6 Maliwan, 34 licensed and 4 stat parts.
    expect(ids(pistol({}))).toHaveLength(49);
    const given = ids({
      elements: { primary: { parts: [{ part_id: 10 }] }, licensed_underbarrel: parts(15) },
    });
    // The export's own 15 keeps its bare id and still displaces the built-in 1:15, so the
    // additions begin at 1:16.
    expect(given?.slice(0, 3)).toEqual(['1:10', '15', '1:16']);
    // Two given parts and the 33 licensed ones that remain of 34 make 35.
    expect(given).toHaveLength(35);
  });

  test('a gadget part without a code keeps the one it had as a rarity', () => {
    // Both entries have the number 700, but only the one in the rarities carries a code and a
    // text.
    const maker = { type_id: 300, Rarities: { R: coded }, part_types: { A: parts(700) } };
    const list = catalogueOf(gadgets({ shields: { Ripper: maker } })).partsByTypeId.get(300);
    expect(list?.[1]).toMatchObject({ path: 'A', spawnCode: 'code', string: 'text' });
  });

  test('a class mod is read twenty levels deep', () => {
    // At level 0 the spread of the number 0 adds nothing, which ends the recursion.
    const nest = (levels: number): object => ({
      ...parts(levels),
      ...(levels && { deeper: nest(levels - 1) }),
    });
    // nest(25) holds 26 lists of one part each, of which 21 are filed: the outermost and twenty
    // below it.
    expect(listed(catalogueOf(amon({ type_id: 255, ...nest(25) })), 255)).toHaveLength(21);
  });

  test('missing types are counted in a warning', () => {
    const log = { info: vi.fn(), warn: vi.fn() };
    buildCatalogue(pistol({}), {}, log);
    // Of the 69 expected types this export opens two, 13 and 23. Type 1 is opened as well but is
    // not among those expected.
    expect(log.warn).toHaveBeenCalledWith('Missing count:', 67);
  });
});
