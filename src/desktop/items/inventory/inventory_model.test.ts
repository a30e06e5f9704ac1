/*
 * Checks how backpack rows are filtered and ordered, how worn items are placed in slots, and which
 * colour class a rarity gets. The backpack cases share four rows with one-letter labels, so an
 * expected order reads as a short word.
 */
import { expect, it } from 'vitest';
import type { InventoryEntry } from '../../../bridges/desktop_contract';
import { type BackpackView, equippedSlots, invRarityClass, viewBackpack } from './inventory_model';

/**
 * B has no backpack_index and so counts as the newest. Its missing category and the "Keys" of D
 * both fall under "Other".
 */
const ROWS: InventoryEntry[] = [
  { label: 'A', backpack_index: 0, rarity: 'Rare', level: 50, category: 'Guns', serial: '@UxyZ' },
  { label: 'D', backpack_index: 1, rarity: 'Pearlescent', level: 9, category: 'Keys' },
  {
    label: 'C',
    backpack_index: 2,
    rarity: 'Rare',
    level: 60,
    category: 'Class Mods',
    character_class: 'Siren',
  },
  { label: 'B', rarity: 'Shiny' },
];

// By rarity D ranks 5, A and C both 2, and B, whose rarity is unknown, -1. That gives DACB
// downwards and BACD upwards: A stays before C either way. "rare guns" finds nothing, as the
// search text holds the category before the rarity.
it.each<[view: Partial<BackpackView>, shown: string]>([
  [{}, 'BCDA'],
  [{ sort: 'rarity' }, 'DACB'],
  [{ sort: 'rarity', direction: 'asc' }, 'BACD'],
  [{ sort: 'level' }, 'CADB'],
  [{ category: 'Other' }, 'BD'],
  [{ chosen: { invTypeFilter: 'Siren', invRarityFilter: 'Rare' } }, 'C'],
  [{ search: ' XYz ' }, 'A'],
  [{ search: 'rare guns' }, ''],
])('shows the backpack for %j', (view, shown) => {
  const usual = { category: 'All', search: '', chosen: {}, sort: 'recent', direction: 'desc' } as const;
  expect(viewBackpack(ROWS, { ...usual, ...view }).map(({ label }) => label)).toEqual([...shown]);
});

// Slots run from 0 to 8, so 9 and -1 both land behind "Class Mod".
it('shows the later of two items in a slot, and what is worn elsewhere after the slots', () => {
  const slots = equippedSlots([
    { slot: 4 },
    { slot: 4, serial: 'later' },
    { slot: 9, label: 'Held' },
    { slot: -1 },
  ]);
  expect(slots[4]).toMatchObject({ label: 'Shield', entry: { serial: 'later' } });
  expect(slots.slice(8).map(({ label }) => label)).toEqual(['Class Mod', 'Held', 'Equipped']);
});

it('colours by rarity, however it is written', () => {
  const classes = [' UNCOMMON', 'Pearl', 'Common', 'Shiny'].map((rarity) => invRarityClass({ rarity }));
  expect(classes).toEqual(
    ['uncommon', 'pearlescent', 'common', 'unknown'].map((name) => `inv-rarity-${name}`),
  );
});
