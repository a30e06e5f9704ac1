/*
 * Pins the sizes of the three sets, then tries both sides of a range's end and a key with a blank
 * and capitals.
 */
import { expect, it } from 'vitest';
import { getReleaseNewPartSets, isReleaseNewPart } from './new_parts';

it('knows the new parts by number and by key', () => {
  const { serialIds, partKeys, typeIds } = getReleaseNewPartSets();
  expect([serialIds.size, partKeys.size, typeIds.size]).toEqual([774, 202, 70]);
  expect([isReleaseNewPart(402, 546), isReleaseNewPart(402, 547)]).toEqual([true, false]);
  expect(isReleaseNewPart(3, 1, ' Comp_06_Pearl_Sharkbait')).toBe(true);
});
