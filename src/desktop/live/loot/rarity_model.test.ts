import { expect, it } from 'vitest';
import { describeDropRate, rarityWeightsToPercentPreset, savedPercents } from './rarity_model';

it('reads weights as factors up to 1 and as percents above', () => {
  const weights = { common: 0.5, uncommon: 1.0001, rare: 75, epic: 1.5, legendary: 150, mythic: 1 };
  expect(rarityWeightsToPercentPreset(weights)).toEqual({
    common: 50,
    uncommon: 100,
    rare: 75,
    epic: 2,
    legendary: 100,
  });
});

it('gives a rarity that a saved preset lacks its usual weight', () => {
  expect(savedPercents({ common: 0, rare: 'some', epic: 140 })).toMatchObject({
    common: 0,
    uncommon: 100,
    rare: 0,
    epic: 100,
  });
});

it.each<[rate: object, text: string, kind: string]>([
  [{}, 'unavailable in the connected SDK build.', 'warning'],
  [{ active: true }, 'ON', 'ok'],
  [{ active: true, conflict: true }, 'code conflict. Restoration requires attention.', 'warning'],
  [{ active: false, last_error: 'Host only.' }, 'Host only.', 'warning'],
])('tells of the drop rate %o', (rate, text, kind) => {
  expect(describeDropRate(rate)).toEqual([`100% Drop Rate: ${text}`, kind]);
});
