import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { gameDataOf, type ShortRoot, sampleRoot } from '../rules/fixture';
import { categorizeRoot, extractManufacturer, inferSaveEditorItemTypeDisplay } from './classify';
import { genericRootForCounts, getBaseGenericRootForPartLookup, ruleFamilyOf } from './families';
import { rootSections } from './root_order';
import { getPartSelectionOrderFromRoot } from './slot_order';
import { sharedRoots, sourceFilesOf } from './source_files';

test.each([
  ['classmod', {}, 'Universal', 'Class Mod'],
  ['classmod_x', {}, 'Class Mod', 'Class Mod'],
  ['ammo_pistol', { basetype: 'weapon_ps' }, 'Ammo Types', 'Pistol'],
  ['jak_grenade', {}, 'Ordnance', 'Weapon'],
  ['x', { inv: 'vla_turret_gadget' }, 'Ordnance', 'Ordnance'],
  ['x_artifact_1', { inv: 'artifact' }, 'Weapon', 'Artifact'],
  ['x', { inv: 'jak_hw', basetype: 'weapon_sr' }, 'Ordnance', 'Sniper'],
  ['bor_sm', {}, 'Other', 'SMG'],
  ['ted_ar_2', {}, 'Other', 'Assault Rifle'],
  ['tor_hw_x', {}, 'Ordnance', 'Heavy Weapon'],
  ['xyz', {}, 'Other', ''],
])('%s %j is listed under %s and shown as "%s"', (key, texts, category, type) => {
  expect(categorizeRoot({ key, ...texts })).toBe(category);
  expect(inferSaveEditorItemTypeDisplay({ key, ...texts })).toBe(type);
});

test.each([
  ["manufacturer'BORG'", 'Ripper'],
  ["manufacturer'Daedalus'", 'Daedalus'],
  ["manufacturer'cov'", 'CoV'],
  ['torgue', 'Torgue'],
  ['order', 'Order'],
  ['', 'Unknown'],
])('the manufacturer "%s" is shown as %s', (manufacturer, name) => {
  expect(extractManufacturer({ manufacturer })).toBe(name);
});

/** Roots by key, each with its base type. */
function rootsOf(types: Readonly<Record<string, string>>) {
  const roots = Object.entries(types).map(([key, type], at): [string, ShortRoot] => [
    key,
    { number: at + 1, type },
  ]);
  return gameDataOf(Object.fromEntries(roots));
}

// The three questions look alike, and their answers differ on purpose.
test.each([
  ['mal_sg', 'Weapon_SG', 'weapon', 'weapon', 'weapon'],
  ['vla_hw', 'heavy_weapon_gadget', 'weapon', 'heavy_weapon_gadget', 'weapon'],
  ['heavy_weapon_gadget', 'Weapon', 'weapon', 'weapon', 'weapon'],
  ['jak_terminal_combat', '', 'terminal_gadget', 'terminal_gadget', 'terminal_gadget'],
  ['tor_repkit', '', 'weapon', 'repair_kit', 'weapon'],
  ['tor_repkit', 'repair_kit', 'repair_kit', 'repair_kit', 'repair_kit'],
  ['dad_enhancement', 'enhancement', 'enhancement', 'enhancement', 'enhancement'],
])(
  '%s of the type "%s" leans on %s for rules, %s for parts and %s for counts',
  (key, type, rules, parts, counts) => {
    const generic = {
      weapon: 'Weapon',
      heavy_weapon_gadget: 'Weapon',
      terminal_gadget: '',
      repair_kit: '',
      enhancement: '',
    };
    const data = rootsOf({ jak_enhancement: 'enhancement', ...generic, [key]: type });
    const root = sampleRoot(key, data);
    expect(ruleFamilyOf(root)).toBe(rules);
    expect(getBaseGenericRootForPartLookup(data, root)?.key).toBe(parts);
    expect(genericRootForCounts(data, root)?.key).toBe(counts);
  },
);

test.each([
  ['jak_sg', 'Body InvComp  barrel body', 'inv_comp body barrel'],
  ['classmod_siren', '', 'inv_comp skills'],
  ['vla_hw', '', 'inv_comp heavy'],
  ['repair_shield', '', 'inv_comp body element primary_augment'],
])('the slots of %s, which lists "%s", are laid out as %s', (key, slots, order) => {
  const data = gameDataOf({
    classmod: { number: 1, slots: 'skills' },
    mal_hw: { number: 2, slots: 'heavy' },
    [key]: { number: 3, slots },
  });
  expect(getPartSelectionOrderFromRoot(sampleRoot(key, data), data).join(' ')).toMatch(
    new RegExp(`^${order}`),
  );
});

test('the simple view lists gear by kind, the advanced one everything by manufacturer', () => {
  const titles = (isSimple: boolean) => rootSections(sampleRecord(), { isSimple }).map(({ title }) => title);
  expect(titles(true)).toEqual(
    'ClassMods,Shields,Grenades,Heavy Weapons,Repkits,Enhancements,SMG,Assault Rifle,Pistol,Sniper,Shotgun'.split(
      ',',
    ),
  );
  expect(titles(false).slice(0, 5)).toEqual(['ClassMods', 'Universal', 'Ground Pickups', 'Atlas', 'CoV']);
  expect(titles(false).slice(-2)).toEqual(['Unknown', 'Hover Drive']);
});

test('files are listed by how many roots they hold, and paired by those that they share', () => {
  const held = { a: ['z.json', 'b.json'], b: ['b.json', 'z.json', 'm.json'], c: ['b.json'], d: [] };
  const files = sourceFilesOf(
    Object.entries(held).map(([key, sourceFiles]) => ({ key, sourceFiles, sourceFile: '' })),
  );
  const told = (list: typeof files) => list.map(({ name, rootKeys }) => `${name}: ${rootKeys.join('')}`);
  expect(told(files)).toEqual(['b.json: abc', 'z.json: ab', 'm.json: b', 'Unknown: d']);
  expect(told(sharedRoots(files))).toEqual([
    'b.json ↔ z.json: ab',
    'b.json ↔ m.json: b',
    'm.json ↔ z.json: b',
  ]);
});
