/*
 * Checks which rarity is read from a part's facts and which colours a rarity name gets.
 */
import { expect, it } from 'vitest';
import { detectRarity, getRarityStyle, type PartFacts } from './rarity';

// `spawnCode` is read only when `string` is empty, so 'part_barrel' hides a legendary spawn code.
// Bare grades such as comp_05 count only for a rarity part.
it.each<[PartFacts | null, string | undefined]>([
  [null, undefined],
  [{ rarity: 'Uncommon' }, 'Uncommon'],
  [{ rarity: 'Pearlescent' }, undefined],
  [{ rarity: '', modelName: 'Purple Rain' }, 'Epic'],
  [{ spawnCode: 'comp_05_legendary_body' }, 'Legendary'],
  [{ string: 'part_non-legendary' }, undefined],
  [{ string: 'part_barrel', spawnCode: 'comp_05_legendary' }, undefined],
  [{ type: 'Rarity Level', spawnCode: 'comp_05' }, 'Legendary'],
  [{ type: 'Body', spawnCode: 'comp_05' }, undefined],
  [{ name: 'Epic Sight' }, 'Epic'],
  [{ name: 'Epicenter' }, undefined],
  [{ name: 'Bluebird' }, 'Rare'],
])('reads %o as %s', (part, rarity) => {
  expect(detectRarity(part)).toBe(rarity);
});

it('has colours for the rarities as they are spelled, and neutral ones for everything else', () => {
  expect(getRarityStyle('Legendary')).toMatchObject({ badge: '🟠', color: '#FF8000' });
  // Every object inherits `toString`, so only a lookup of own keys gives neutral colours here.
  expect(getRarityStyle('legendary')).toEqual(getRarityStyle('toString'));
});
