import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { readExportedInventory } from '../../gamedata/merge/exported_inventory';
import { parsedDataFile } from './parsed_data';

const data = sampleRecord();

test('the export is indented JSON from which the same roots and tables load again', () => {
  const { name, pieces } = parsedDataFile(data, [], new Date('2025-03-01T17:05:09.042Z'));
  const text = [...pieces].join('');
  const file = JSON.parse(text);
  expect(name).toBe('inventory_data_parsed_2025-03-01_17-05-09.json');
  expect(text === JSON.stringify(file, null, 2)).toBe(true);
  expect(file.metadata).toMatchObject({ exportedAt: '2025-03-01T17:05:09.042Z', sourceFiles: ['unknown'] });

  const { roots, tables } = readExportedInventory(file);
  const partsOf = (list: readonly { depEntries: readonly { key: string; serialIndex: unknown }[] }[]) =>
    list.flatMap(({ depEntries }) => depEntries.map(({ key, serialIndex }) => `${key} ${serialIndex}`));
  expect(partsOf(roots)).toEqual(partsOf(data.rootDefinitions));
  expect([...tables.keys()]).toEqual([...data.subItemsByTable.keys()]);
});
