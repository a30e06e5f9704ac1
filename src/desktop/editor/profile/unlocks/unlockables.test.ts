/*
 * Checks where addUnlocks puts an id, when it skips one, which shapes findUnlockables accepts, and
 * how bucketsOf sorts challenge ids by region.
 */
import { expect, test } from 'vitest';
import { addUnlocks, bucketsOf, findUnlockables } from './unlockables';

const CAP = 'Unlockable_Heads.Cap';
const section = (...entries: string[]) => ({ entries });

// Each case gives its title, the sections before, and the sections expected to be new or different
// afterwards.
test.each([
  [
    'the section with its prefix',
    { hats: section('unlockable_heads.hood') },
    { hats: section('unlockable_heads.hood', CAP) },
  ],
  ['the section of that name', { Unlockable_heads: section() }, { Unlockable_heads: section(CAP) }],
  [
    'a new section named like all others',
    { unlockable_echo: section('Unlockable_Echo.A') },
    { unlockable_heads: section(CAP) },
  ],
  ['no section where they are named otherwise', { themes: section('Unlockable_Echo.A') }, {}],
  ['no section where none is a cosmetic one', { echo_challenges: section('echo_challenges.a') }, {}],
  [
    'no section of another shape',
    { unlockable_echo: section('Unlockable_Echo.A'), unlockable_heads: [] },
    {},
  ],
])('a cosmetic goes into %s', (_, before, changed) => {
  const unlockables = structuredClone(before);
  const added = Object.keys(changed).length;
  // The same id in two spellings counts once, so added and skipped sum to 1, not 2.
  expect(addUnlocks(unlockables, [{ id: CAP }, { id: CAP.toLowerCase() }])).toEqual({
    added,
    skipped: 1 - added,
  });
  expect(unlockables).toEqual({ ...before, ...changed });
});

test('a challenge unlock makes its own section, but unlockables are never made', () => {
  const unlockables = { other: section('SHARED.HAD') };
  // Only "Shared.new" is added: the first id is already listed in another section and in other
  // letter case, and the last has no dot.
  addUnlocks(
    unlockables,
    ['Shared.had', 'Shared.new', 'NoDot'].map((id) => ({ id, sectionKey: 'shared' })),
  );
  expect(unlockables).toEqual({ other: section('SHARED.HAD'), shared: section('Shared.new') });
  expect(findUnlockables({ domains: { local: { unlockables: { heads: [CAP] } } } })).toBeUndefined();
});

test('challenge unlocks are listed by the first region that they name', () => {
  const entries = ['echo_challenges.grab', 'echo_challenges.mtn_city', 'echo_challenges.log_city2'];
  // Whole words decide, and the first known one wins: "mtn_city" goes by "mtn", "log_city2" by
  // "city", while "grab" does not count as "gra". The result follows the order of the buckets, not
  // of the entries.
  expect(bucketsOf({ key: 'echo_challenges', entries }).map(({ label, ids }) => [label, ...ids])).toEqual([
    ['Dominion', entries[2]],
    ['Terminus Range', entries[1]],
    ['Other / unknown region', entries[0]],
  ]);
});
