import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { entriesOf } from '../../gamedata/index';
import type { DepEntry, Raw } from '../../gamedata/record';
import { lineOf, sampleRoot } from '../rules/fixture';
import { validateSerialCore } from '../validator/validate_serial';
import { getPartDebugDisplayDescription } from './debug_names';
import { getElementalDamageTypesForValidationPart } from './element_types';
import { getDisplayNameForPartOrFallback } from './part_names';
import { getFriendlyName } from './root_names';
import { resolveInvCompDisplaySuffix } from './unique_names';

const [plain] = sampleRoot('jak_sg').depEntries;
const partOf = (aspects: readonly Raw[], rest: Partial<DepEntry> = {}): DepEntry => ({
  ...plain!,
  aspects,
  ...rest,
});

const named = (...ids: string[]): Raw => ({
  structtype: 'Script.InventoryNamingAspect',
  titlepartlist: ids.map((id) => `inv_name_part'${id}'`),
});

const NAMES = new Map([
  ['np_base', 'Scattergun'],
  ['np_special', 'Hot Shot'],
  ['np_blank', ' '],
  ['other', 'Other'],
]);

test.each([
  ['np_base', 'Scattergun'],
  ['np_base NP_Special', 'Hot Shot'],
  ['np_base np_blank', 'Scattergun'],
  ['np_gone np_missing np_special', 'Hot Shot'],
  ['other', 'Other'],
  ['other np_lucky_star', 'Lucky Star'],
  ['np_gone_cm_01', null],
  ['np_a_b_c_d_e_f_g', null],
])('a part with the name ids %s is called %s', (ids, name) => {
  // The second half of the names may stand in an aspect of the part's own record.
  const [first = '', ...others] = ids.split(' ');
  const part = partOf([named(first)], { item: { aspects: [named(...others)] } });
  expect(getDisplayNameForPartOrFallback(part, NAMES)).toBe(name);
});

const stat = (name: string): Raw => ({ parent: `inv_aspect'stat_mod_${name}'` });

test.each([
  ['Damage mod, +10% fire rate', 'Damage mod'],
  ['Damage modifier, x', 'Damage modifier, x'],
  ['Damage mod\n, x', 'Damage mod\n, x'],
  ['', 'Damage mod, Swap Speed mod'],
])('the note "%s" on a part reads "%s"', (debugdisplaydescription, text) => {
  const part = partOf([stat('damage'), stat('swap_speed'), stat('Damage')], { debugdisplaydescription });
  expect(getPartDebugDisplayDescription(part)).toBe(text);
});

test.each([
  ['body_ele', 'part_shock', [], 'shock', {}],
  ['secondary_ele', 'part_shock_fire', ['radiation_secondary', 'firework'], 'fire shock radiation', {}],
  ['body_ele', 'part_x', [], 'cryo', { damagetype: "damagetype'Cryo'" }],
  ['body_ele', 'part_x', [], 'normal', { behavior: { damagetype: 'Normal' } }],
  ['barrel', 'part_fire', [], '', {}],
])('a %s part %s with the tags %j deals %s damage', (partType, partKey, addtags, elements, aspect) => {
  const foundPart = partOf([aspect], { addtags });
  expect(getElementalDamageTypesForValidationPart({ partType, partKey, foundPart }).join(' ')).toBe(elements);
});

test.each([
  ['jak_sg', 'comp_05_legendary_papertiger', 'Paper Tiger'],
  ['jak_sg', 'comp_05_legendary', null],
  // Class mods of all classes share their compositions, but not their names.
  ['classmod_dark_siren', 'comp_05_legendary_harmonica', 'Dark Siren Harmonica'],
  ['classmod_paladin', 'comp_05_legendary_harmonica', 'Paladin Harmonica'],
])('the unique item of %s with %s is %s', (key, compKey, name) => {
  const data = sampleRecord();
  const root = sampleRoot(key, data);
  expect(resolveInvCompDisplaySuffix(data, root, entriesOf(root).entry(compKey)!)).toBe(name);
});

test('a class mod whose body has no name does not take that of another class', () => {
  const sample = sampleRecord();
  const unnamed = (entry: DepEntry) =>
    entry.depTableName === 'class_mod_body' ? { ...entry, aspects: [], item: null } : entry;
  const data = {
    ...sample,
    rootDefinitions: sample.rootDefinitions.map((root) =>
      root.key === 'classmod_paladin' ? { ...root, depEntries: root.depEntries.map(unnamed) } : root,
    ),
  };
  const line = lineOf('classmod_paladin', 'comp_05_legendary_harmonica leg_body_harmonica', data);
  const { details } = validateSerialCore(data, line, { includePartDetails: true });
  expect(details?.validatedParts?.map(({ displaySerial }) => displaySerial)).toEqual([
    'Harmonica',
    expect.stringMatching(/^\{\d+\}$/),
  ]);
});

test.each([
  ['bor_sm', 'Ripper SMG'],
  ['heavy_weapon_gadget', 'HEAVY Heavy Weapon'],
  ['classmod_dark_siren', 'CLASSMOD Dark Siren'],
  ['weapon', 'Weapon'],
])('the root %s is called %s', (key, name) => {
  expect(getFriendlyName(key)).toBe(name);
});
