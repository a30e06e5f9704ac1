/*
 * Exercises the merge together with the lookups that read its record: data tables, attributes,
 * multipliers, skills and unlocks. The first test feeds sample files to a merger as bytes and
 * compares the outcome with the sample record. The others merge small hand-made tables or sample
 * files and check single values through the lookup functions.
 */
import { describe, expect, it } from 'vitest';
import { sampleFiles, sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { multiplierStruct } from '../../../../../simulator/sample_data/game_data/values';
import { indexOf } from '../index';
import { mergePlace } from '../load/file_set';
import { getDatatableCell, mergeDatatables, resolveDatatableRef } from '../lookup/datatables';
import { getSkillInfoForPassive } from '../lookup/skills';
import { collectGrants } from '../manifests/manifest_progress';
import type { GameDataRecord } from '../record';
import { mergeMultipleFiles } from './merge';
import { startMerger } from './merger';

/**
 * One cell on which the two ways of merging differ, so it shows whose value won.
 */
const reloadTime = (data: GameDataRecord) =>
  getDatatableCell(data, 'Weapon_SG_Magazine_Init', 'JAK_MAG_01', 'ReloadTime_Value');

it('reads the whole set in pieces as it does at once, save that add-ons overrule its values', async () => {
  const merger = await startMerger(true);
  const files = sampleFiles().filter(({ name }) => !name.includes('game_region'));
  // The reads start together and are awaited only after `prepare`, so the merger is told to
  // prepare while they may still be under way. Their order in the result rests on `place`, not on
  // which one ends first.
  const reads = files.map(({ name, data }, position) => {
    const bytes = new TextEncoder().encode(JSON.stringify(data)).buffer;
    return merger.read({ name, bytes, place: mergePlace(name, position, true), online: true });
  });
  merger.prepare();
  await Promise.all(reads);
  const { record } = await merger.merge();
  const sample = sampleRecord();
  const { datatableValues, attributeByKey } = sample;
  // The two fields in which add-ons may overrule are taken from the sample itself, so the
  // comparison covers all others.
  expect({ ...record, datatableValues, attributeByKey }).toEqual(sample);
  // The sample keeps 1.9, while the merger's record has 1.6 for the same cell.
  expect([reloadTime(sample), reloadTime(record)]).toEqual([1.9, 1.6]);
});

describe('data tables', () => {
  // Only `Text` and `Number` are expected to stay, '2.5s' as 2.5 and 3 as it is. `Long` drops out
  // although it begins with a digit.
  const cells = {
    Text: '2.5s',
    Long: `7${'0'.repeat(50)}`,
    Packed: 'RavorSerialized, 1',
    Word: 'fast',
    Flag: true,
    Nothing: null,
    Number: 3,
  };
  const values = new Map();
  // The row without values still gives an empty map, while the one without a name leaves no trace.
  const rows = [{ row_name: 'Row', row_value: cells }, { row_name: 'Empty' }, { row_value: cells }];
  mergeDatatables(values, {
    gbx_ue_data_table: { records: [{ entries: [{ t: { gbx_ue_data_table: 'T', data: rows } }] }] },
  });

  it('keep what begins with a number', () => {
    // Column names are stored in lower case, but the row and table names keep their spelling.
    expect(values.get('T')).toEqual(
      new Map([
        [
          'Row',
          new Map([
            ['text', 2.5],
            ['number', 3],
          ]),
        ],
        ['Empty', new Map()],
      ]),
    );
  });

  // Rows and columns are found in any case, as ROW and TEXT show, but the table name must match
  // exactly, so `t` finds nothing. A reference may wrap the name in its type, and without a column
  // the answer is the whole row.
  it.each([
    ["gbx_ue_data_table'T'", 'ROW', 'TEXT', 2.5],
    ['T', 'Row', 'Word', undefined],
    ['t', 'Row', 'Text', undefined],
    ['T', 'Empty', undefined, new Map()],
  ])('answer %s, row %s, column %s', (datatable, rowname, columnname, value) => {
    expect(resolveDatatableRef({ datatableValues: values }, { datatable, rowname, columnname })).toEqual(
      value,
    );
  });
});

it('keeps attributes that are lists, and finds unlocks in the names of members', () => {
  const table = (name: string, entry: unknown) => ({ [name]: { records: [{ entries: [entry] }] } });
  const attributes = table('attribute', { Listed: [1, 2], plain: 3 });
  // `plain` is a bare number and is left out; the list is kept under its key in lower case.
  expect([...mergeMultipleFiles([{ name: 'a.json', data: attributes }]).attributeByKey]).toEqual([
    ['listed', [1, 2]],
  ]);
  // The reference stands in the member's name and its value is empty, so a search of values alone
  // would miss it.
  const challenges = table('challenge', { first: { "unlockable'Echo_Challenges.Log'": {} } });
  expect(collectGrants([challenges])).toEqual(['Echo_Challenges.Log']);
});

it('a struct file gives the parts that refer to its table their multipliers', () => {
  const data = mergeMultipleFiles([
    ...sampleFiles().filter(({ name }) => name.includes('inv0')),
    { name: 'Struct.json', data: multiplierStruct() },
  ]);
  const part = indexOf(data).entry('part_underbarrel_01_shotgun')?.entry;
  expect(part?.multipliers).toEqual({
    Scale: new Map([
      ['Damage_Scale', [{ struct: 'Struct_Weapon_SG_Underbarrel_Init', value: 1.25, rowname: 'Shotgun' }]],
    ]),
  });
  // A part that does not refer to the struct's table must have no `multipliers` at all, not an
  // empty object.
  expect(indexOf(data).entry('part_body')?.entry.multipliers).toBeUndefined();
});

it('tells of the skill behind a part, also when the tree shows it by another node', () => {
  // A fixed text for the placeholder keeps the expected description independent of any computed
  // bonus.
  const fill = (text: string) => text.replace('{0}', '13%');
  const skillOf = (key: string) => {
    const found = indexOf(sampleRecord()).entry(key)!;
    return getSkillInfoForPassive(found.entry, sampleRecord(), fill);
  };
  expect(skillOf('passive_blue_4_3_tier_2')).toEqual({
    character: 'Siren',
    name: 'Sudden Lantern',
    description:
      'Sudden Lantern grows stronger, faster, and louder with every point.[newline]Skill damage: 13%[newline]Lasts 8 seconds.',
  });
  // Two different keys must lead to the same skill, so comparing the answers is enough here.
  expect(skillOf('part_special_capstone')).toEqual(skillOf('passive_blue_4_3_tier_1'));
});
