import { expect, test } from 'vitest';
import { addActorToHoardWave, bumpHoardEntry, defaultHoardWave, planOf, wavesPayload } from './wave_plan';

const waveOf = (...counts: number[]) =>
  defaultHoardWave({ entries: counts.map((count, at) => ({ actor_id: `A${at}`, count })) });
const countsOf = ({ entries }: { entries: { count: number }[] }) => entries.map(({ count }) => count);
const ones = (length: number) => Array<number>(length).fill(1);

test.each([
  ['is cut down to what fits', [58], 'New', true, [58, 2]],
  ['is refused in a full wave', [60], 'New', false, [60]],
  ['is refused as a thirteenth kind', ones(12), 'New', false, ones(12)],
  ['raises the count of a kind that is there', [1, 56], 'A0', true, [4, 56]],
])('adding five actors %s', (_, before, actor, added, after) => {
  const wave = waveOf(...before);
  expect(addActorToHoardWave(wave, actor, 5)).toBe(added);
  expect(countsOf(wave)).toEqual(after);
});

test('a step never overfills a wave, and the last one down removes the entry', () => {
  const wave = waveOf(59, 1);
  bumpHoardEntry(wave, 'A0', 1);
  bumpHoardEntry(wave, 'A1', -1);
  expect(wave.entries).toEqual([{ actor_id: 'A0', count: 59 }]);
});

test('stored waves are made sound, those of the older form too', () => {
  const old = { actor_id: ' X ', count: 3, distance: 100, stagger: 9, spawn_points: 'many', cleanup_loot: 1 };
  const plan = planOf([old, null, { entries: [null, { count: 2 }] }], 7);
  expect(plan.selectedIndex).toBe(2);
  expect(plan.waves.map(({ entries }) => entries)).toEqual([[{ actor_id: 'X', count: 3 }], [], []]);
  expect(plan.waves[0]).toMatchObject({ distance: 600, stagger: 5, spawn_points: 6, cleanup_loot: false });
});

test('the game gets at most twelve kinds and sixty enemies a wave', () => {
  const sent = wavesPayload([waveOf(...ones(15)), defaultHoardWave({ ...waveOf(50, 20, 5), spacing: '' })]);
  expect(sent.map(countsOf)).toEqual([ones(12), [50, 10]]);
  expect(sent[1]?.spacing).toBe(125);
});
