import { expect, test } from 'vitest';
import { type Actor, indexActors, indexCatalog } from './actor_index';
import { devNormalizeSearch, devQuickPickLabelInfo } from './actor_labels';
import { QeltEnemyActorFilter } from './enemy_filter';

const keys = (actors: Actor[]) => actors.map(({ key }) => key);
const favorite = { label: 'Sparring partner', note: '', created_at: '', updated_at: '' };
const index = indexActors(
  indexCatalog({
    categories: { Characters: ['Char_TargetDummy', ' ', 'Char_Zed'], All: ['Char_Zed'], Broken: 7 },
    display_names: { Char_Zed: 'Abe', Loner: 'Loner' },
    favorites: { Char_Zed: 'Abe' },
    actor_metadata: { AI_Ghost: { ai_path: '/Game/Crypt' }, Char_Zed: { is_true_boss: true } },
  }),
  { Char_TargetDummy: favorite, Typed: favorite },
);

test('every source adds its actors, once, in the order of their labels', () => {
  expect(keys(index.members('All'))).toEqual(['Char_Zed', 'AI_Ghost', 'Char_TargetDummy', 'Loner', 'Typed']);
  expect(index.categoryNames).toEqual([
    'Boss',
    '★ Favorites',
    'All',
    'Characters',
    'Broken',
    'Loot Reference',
  ]);
  expect(keys(index.members('Boss'))).toEqual(['Char_Zed']);
  expect(keys(index.members('Characters'))).toContain('AI_Ghost');
  expect(index.actor('AI_Ghost').categories).toEqual(['Loot Reference']);
  expect(index.actor('Loner').primaryCategory).toBe('Other / Uncategorized');
});

test.each([
  ['targetdummy', ['Char_TargetDummy']],
  ['Target-Dummy', ['Char_TargetDummy']],
  ['sparring', ['Char_TargetDummy', 'Typed']],
  ['true boss', ['Char_Zed']],
  ['crypt', ['AI_Ghost']],
])('a search for "%s"', (typed, found) => {
  expect(keys(index.matching(index.members('All'), devNormalizeSearch(typed)))).toEqual(found);
});

test.each([
  ['???', '', 'Big Brute', 'Char_BigBrute'],
  ['char_x', 'Bruno', 'Bruno', 'Reference: char_x'],
  ['Somebody Else', 'Bruno', 'Bruno', 'Reference: Somebody Else'],
  ['The Brute', 'Bruno', 'The Brute', 'Mapped: Bruno'],
  ['Somebody Else', '', 'Somebody Else', ''],
])('an example labelled "%s" with the display name "%s"', (reference, name, primary, secondary) => {
  const { actor } = indexActors(
    indexCatalog({
      favorites: { Char_BigBrute: reference },
      display_names: { Char_BigBrute: name },
    }),
  );
  expect(devQuickPickLabelInfo(actor('Char_BigBrute'))).toEqual({ primary, secondary });
});

test('only bosses and hostile characters are enemies', () => {
  const enemies = ['Char_LootGoblin', 'AI_Bandit', 'TESTChar_NPC_Foo'];
  const harmless = [
    'Char_Loot_Goblin',
    'Char_TurretedBrute',
    'char_ai',
    'AI_Town_Char_NPC',
    'Char_Cat',
    'Crate',
  ];
  const catalog = {
    categories: { Characters: [...enemies, ...harmless] },
    display_names: { Char_Cat: 'My pet' },
    actor_metadata: {
      Giant: { is_true_boss: true },
      Fake: { is_boss: 'true' },
      Door_Lord: { is_boss: true },
    },
  };
  const names = [...enemies, ...harmless, 'Giant', 'Fake', 'Door_Lord', 'Char_Unlisted', ' '];
  expect(QeltEnemyActorFilter.filterEnemyActors(names, catalog)).toEqual([...enemies, 'Giant']);
});
