import { expect, onTestFinished, test } from 'vitest';
import { sampleRecord } from '../../../../../../simulator/sample_data/game_data/record_fixture';
import { type ClassicPartRecord, classicCatalogue } from '../../../host_catalogue/catalogue';
import { buildSlotModel } from '../../cards/slot_model';
import { gameDataOf, sampleRoot } from '../../rules/fixture';
import { tokenOfPartKey } from '../../text/part_tokens';
import { secondaryValues } from '../simple/item_types';
import { planSlots } from '../slots/slot_plan';
import { candidateOf, makeMiSlotItemRef, matching } from './candidate';
import { getMiGlobalPartCatalog } from './catalogue';

const data = gameDataOf({
  jak_ps: { number: 3, parts: { barrel: ['part_long'], grip: ['part_wood'] } },
  classmod_siren: { number: 254, parts: { passive_points: ['glow_tier_1', 'glow_tier_2', 'spark'] } },
  ted_turret_gadget: { number: 9, parts: { mount: ['part_tripod'] } },
  twins: { number: 5, parts: { stat_group1: ['stat_a'], stat_group2: ['stat_a'] } },
});

test.each([
  ['', true, 'glow_tier_1 part_long part_wood spark stat_a stat_a'],
  ['tripod', true, ''],
  ['tripod', false, 'part_tripod'],
  ['  GRIP   jakobs ', true, 'part_wood'],
  ['{254:', true, 'glow_tier_1 spark'],
  ['{1}', true, 'part_long'],
])('a search for "%s" (simple view: %s) finds "%s"', (query, isSimple, keys) => {
  const found = matching(
    data,
    sampleRoot('jak_ps', data),
    getMiGlobalPartCatalog(data, isSimple).parts,
    query,
  );
  expect(found.map(({ entry }) => entry.key).join(' ')).toBe(keys);
});

test('two parts of one key write their own tokens', () => {
  const pistol = sampleRoot('jak_ps', data);
  const keys = sampleRoot('twins', data).depEntries.map((entry) => makeMiSlotItemRef(data, pistol, entry));
  expect(keys.map((key) => tokenOfPartKey(data, pistol, key))).toEqual(['{5:1}', '{5:2}']);
});

test('class-mod parts that only the classic catalogue has are offered, also when it is filled later', () => {
  const data = gameDataOf({
    classmod_siren: { number: 254, parts: {} },
    classmod: { number: 234, parts: { stat_group1: ['stat_known'] } },
  });
  const siren = sampleRoot('classmod_siren', data);
  const offered = (query: string) =>
    matching(data, siren, getMiGlobalPartCatalog(data, true).parts, query).map(
      ({ slot, name, entry }) =>
        `${tokenOfPartKey(data, siren, makeMiSlotItemRef(data, siren, entry))} ${slot} ${name}`,
    );
  expect(offered('')).toEqual(['{234:1} stat_group1 stat_known']);

  const parts = [
    { fullId: '234:1', spawnCode: 'stat_known' },
    { fullId: '234:7', spawnCode: 'stat2_firmware', description: 'Faster' },
    { fullId: '234:7', spawnCode: 'stat_twice' },
    { fullId: '234:8', spawnCode: 'statspecial_stat_x' },
    {
      fullId: '234:9',
      spawnCode: 'stat_y',
      slotKey: 'firmware',
      stats: 'Source: mod',
      searchAliases: ['Luck'],
    },
    { fullId: '234:10', spawnCode: 'without a slot' },
    { fullId: 'stat_no_number', spawnCode: 'stat_z' },
  ].map((part) => ({ name: '', description: '', stats: '', ...part }) as ClassicPartRecord);
  classicCatalogue.partsByTypeId.set(234, parts);
  onTestFinished(() => classicCatalogue.partsByTypeId.clear());
  expect(offered('')).toEqual([
    '{234:7} stat_group2 Faster — stat2_firmware — 234:7',
    '{234:1} stat_group1 stat_known',
    '{234:9} firmware stat_y — 234:9',
  ]);
  expect(offered('luck')).toHaveLength(1);
});

test.each([
  ['comp_03_rare', 'pearlescent', 'rare', 'comp_03'],
  ['comp_odd', "Rarity'06", 'pearlescent', 'tier6'],
  ['comp_05_legendary_x', null, 'legendary', 'orange'],
  ['comp_02_uncommon', null, 'uncommon', 'comp_02'],
  ['comp_odd', 'rarity_pearlescent', null, 'rarity_pearlescent'],
])('%s of the rarity %s is %s and found by "%s"', (key, rarity, grade, word) => {
  const entry = { ...data.rootDefinitions[0]!.depEntries[0]!, depTableName: 'inv_comp', key, rarity };
  expect(candidateOf(data, entry)).toMatchObject({
    rarity: grade,
    searchText: expect.stringContaining(word),
  });
});

test('every line has a card; only an empty endgame slot has none in the simple view', () => {
  const lastCards = (isSimple: boolean, ...tables: string[]) => {
    const lines = tables.map((tableName) => ({ tableName, partKey: 'x', qty: 1 }));
    const model = buildSlotModel({
      data,
      root: sampleRoot('jak_ps', data),
      picks: [],
      isModded: true,
      isSimple,
    });
    const slots = planSlots(model, lines, ['mount', 'endgame']).map(({ slot }) => slot);
    return slots.filter((slot) => !model.order.includes(slot));
  };
  const all = ['endgame', 'mount', 'odd', '_mi_cross_manufacturer'];
  expect(lastCards(true, 'odd', 'endgame')).toEqual(all);
  expect(lastCards(true, 'odd')).toEqual(all.slice(1));
  expect(lastCards(false, 'odd')).toEqual(all);
});

test('every type of item has its makers', () => {
  const sample = sampleRecord();
  const types =
    'shield grenades heavy_weapon repkit enhancement smg assault_rifle pistol sniper_rifle shotgun';
  expect(types.split(' ').filter((type) => !secondaryValues(sample, type).length)).toEqual([]);
  expect(secondaryValues(sample, 'classmod')).toContain('Dark Siren');
});
