import { expect, test } from 'vitest';
import { gameDataOf } from '../rules/fixture';
import { getInvCompBadges, getInvCompRarityOutlineColor } from './badges';

const data = {
  ...gameDataOf({
    jak_sg: {
      number: 9,
      compositions: {
        comp_02_uncommon: { tags: ['npc_weapon_guard'] },
        comp_05_legendary: { excludedFromPool: true },
        comp_05_legendary_boom: { excludedFromPool: true },
        comp_06_pearl_lost: { excludedFromPool: true },
      },
    },
  }),
  itemPoolIndex: new Map([['jak_sg.comp_05_legendary_boom', new Set(['b', 'A', 'c'])]]),
};

test.each([
  ['comp_02_uncommon', 'allowed npc_weapon_only', '#4caf50'],
  ['comp_05_legendary', 'excluded generic_legendary_invalid', '#f57c00'],
  ['comp_05_legendary_boom', 'excluded dedicated A b c', '#f57c00'],
  ['comp_06_pearl_lost', 'excluded missing_indexed_loot', '#00e5ff'],
])('%s is marked %s', (key, marks, outline) => {
  const composition = data.rootDefinitions[0]!.depEntries.find((entry) => entry.key === key)!;
  const badges = getInvCompBadges(data, composition, 'jak_sg');
  expect(badges.flatMap(({ state, subtextLines = [] }) => [state, ...subtextLines]).join(' ')).toBe(marks);
  expect(getInvCompRarityOutlineColor(composition, '')).toBe(outline);
});
