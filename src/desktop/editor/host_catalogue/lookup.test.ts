/*
 * Checks which record each part of an item line leads to, and which value a location leads to. The
 * item cases share one catalogue, and a lookup may add to it.
 */
import { expect, test } from 'vitest';
import { parseItemLine } from '../serial/item_line';
import { catalogueOf, nestedExport } from './fixtures/sample_export';
import { resolvePath } from './locations';
import { getPartInfo } from './lookup';

const catalogue = catalogueOf({
  ...nestedExport(),
  unread: { parts: [{ id: 200, name: 'Indexed' }] },
  id_index: { '3:200': { path: 'unread.parts[0]' } },
});

// In the second case the first token files the indexed part under "200" as well; `{21:200}` then
// meets that record and must reject it, because its type is 3.
test.each([
  [3, '{5} {21:5} {13:59} {59}', ['Barrel 01', 'Barrel 01', 'Jakobs Ricochet', undefined]],
  [3, '{200} {21:200}', ['Indexed', undefined]],
  [0, '{103} "Weapon.part_fire" "nothing" {1:[10 11]}', ['Small', 'Fire', undefined, 'Type 1 Array']],
  [268, '{247:76} {7} {6}', ['Legendary', 'Enhancement Rarity: Epic', 'Rare']],
  [268, '{268:1} {268:9} {9}', ['Sequencer', 'Manufacturer Perk: 9', undefined]],
])('on an item of type %i, %s are found', (typeId, tokens, names) => {
  const { parts } = parseItemLine(`1, 0, 1, 1|| ${tokens}|`);
  const item = { catalogue, typeId, parts };
  expect(parts.map((part, at) => getPartInfo(item, part, at)?.name)).toEqual(names);
});

// Digits do not pick from a record, and inherited members such as `constructor` do not count.
test.each([
  ['parts[1]', 'b'],
  ['parts..1', 'b'],
  ['parts[5].name', null],
  ['record.7', null],
  ['constructor', null],
])('the location %s leads to %s', (path, value) => {
  expect(resolvePath(path, { parts: ['a', 'b'], record: { 7: 'c' } })).toBe(value);
});
