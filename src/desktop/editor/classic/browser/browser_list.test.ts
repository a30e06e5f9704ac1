/*
 * Runs listedParts over one small made-up catalogue and checks the first record and the number of
 * records listed. The filters stay off and the index is BUILDER, so the result hangs on the form,
 * the two type ids and the row limits.
 */
import { expect, test } from 'vitest';
import { catalogueOf } from '../../host_catalogue/fixtures/sample_export';
import { ALL, BUILDER, listedParts } from './browser_list';

/**
 * The 600 records exceed both limits, so a count of 100 or 500 shows which one cut the list.
 */
const entries = [
  ...Array.from({ length: 600 }, (_, at) => ({ id: `7:${at}` })),
  ...['6:1', '8:0', '8:1', '268:4'].map((id) => ({ id, spawn_code: `comp_${id}` })),
];
const catalogue = catalogueOf({ parts_by_id: { ...entries } });

test.each([
  ["the item's own parts but 0", 7, 'simple', null, '7:1', 100],
  ['the rarities of others while the item has no type', 0, 'simple', null, '8:1', 2],
  ['only those of enhancements for an enhancement', 271, 'simple', null, '268:4', 1],
  ['the parts of a chosen type', 7, 'typed', 8, '8:1', 1],
  ['more rows for all types', 7, 'typed', null, '7:1', 500],
  ['nothing for an array', 7, 'array', 7, undefined, 0],
])('the browser lists %s', (_, itemType, form, typeId, first, count) => {
  const item = { catalogue, typeId: itemType, parts: [] };
  const listed = listedParts(
    item,
    { form, typeId, index: BUILDER },
    { search: '', rarity: ALL, partType: ALL },
  );
  expect([listed[0]?.fullId, listed.length]).toEqual([first, count]);
});
