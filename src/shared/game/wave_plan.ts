import { fieldsOf, listOf } from '../loose_data';
import { sameData } from '../records';
import { clamp, textOf } from '../text';

/** One kind of actor in a wave. */
interface HoardEntry {
  actor_id: string;
  count: number;
}

/** A hoard is a run of waves: the game spawns the next one when all enemies of the last one are dead. */
export interface HoardWave {
  entries: HoardEntry[];
  distance: number;
  spacing: number;
  scale: number;
  aggro: string;
  spawn_points: number;
  /** How many enemies come out of one spawn point at a time. */
  burst: number;
  /** Seconds between two bursts. */
  stagger: number;
  cleanup_loot: boolean;
}

/** What a page edits: the waves in the order of the run, never none, and the one that is being changed. */
export interface WavePlan {
  waves: HoardWave[];
  selectedIndex: number;
}

export const HOARD_MAX_WAVE_TOTAL = 60;
const HOARD_MAX_WAVE_TYPES = 12;

/** The numbers of a wave. Nearer than the least distance, enemies land on top of the player. */
export const WAVE_NUMBERS = {
  distance: { min: 600, max: 4000, usual: 900 },
  spacing: { min: 1, max: 5000, usual: 125 },
  scale: { min: 0.05, max: 20, usual: 1 },
  spawn_points: { min: 1, max: 12, usual: 6 },
  burst: { min: 1, max: 6, usual: 2 },
  stagger: { min: 0.15, max: 5, usual: 0.45 },
} as const;

export type WaveNumber = keyof typeof WAVE_NUMBERS;

function finiteOr(value: unknown, fallback: number): number {
  return Number.isFinite(Number(value)) ? Number(value) : fallback;
}

function clampHoardNumber(value: unknown, name: WaveNumber): number {
  const { min, max, usual } = WAVE_NUMBERS[name];
  return clamp(finiteOr(value, usual), min, max);
}

const countOf = (value: unknown) => clamp(Number(value) || 1, 1, HOARD_MAX_WAVE_TOTAL);

function defaultHoardEntry(source: unknown): HoardEntry {
  const { actor_id, count } = fieldsOf(source);
  return { actor_id: textOf(actor_id), count: countOf(count) };
}

const entriesOf = (sources: readonly unknown[]) =>
  sources.map(defaultHoardEntry).filter(({ actor_id }) => actor_id);

/** A sound wave from whatever was stored, or a new one from nothing. It shares nothing with its source. */
export function defaultHoardWave(source?: unknown): HoardWave {
  const wave = fieldsOf(source);
  const entries = entriesOf(listOf(wave.entries));
  return {
    // Older plans had one actor a wave, named in the wave itself.
    entries: entries.length ? entries : entriesOf([wave]),
    distance: clampHoardNumber(wave.distance, 'distance'),
    // Not held to their limits: 0, which an emptied field gives, stands for the usual value, not for the least.
    spacing: finiteOr(wave.spacing, WAVE_NUMBERS.spacing.usual),
    scale: finiteOr(wave.scale, WAVE_NUMBERS.scale.usual),
    aggro: textOf(wave.aggro) || 'passive',
    spawn_points: clampHoardNumber(wave.spawn_points, 'spawn_points'),
    burst: clampHoardNumber(wave.burst, 'burst'),
    stagger: clampHoardNumber(wave.stagger, 'stagger'),
    cleanup_loot: wave.cleanup_loot === true,
  };
}

/** A sound plan with copies of these waves. */
export function planOf(stored?: unknown, selected: unknown = 0): WavePlan {
  const waves = listOf(stored).map(defaultHoardWave);
  if (!waves.length) waves.push(defaultHoardWave());
  return { waves, selectedIndex: clamp(Math.trunc(Number(selected)) || 0, 0, waves.length - 1) };
}

/** Shows other waves in a plan. The selected one stays selected while it is among them. */
export function followWaves(plan: WavePlan, waves: readonly HoardWave[]): void {
  const selected = JSON.stringify(selectedHoardWave(plan));
  const at = [plan.selectedIndex, ...waves.keys()].find((each) => JSON.stringify(waves[each]) === selected);
  Object.assign(plan, planOf(waves, at ?? plan.selectedIndex));
}

/** Copies of the waves that hold an enemy: what is worth keeping as a favourite. */
export const filledWaves = (waves: unknown) =>
  listOf(waves)
    .map(defaultHoardWave)
    .filter(({ entries }) => entries.length);

/** The wave that is being changed. */
export const selectedHoardWave = ({ waves, selectedIndex }: WavePlan) => waves[selectedIndex]!;

/** How many enemies these waves hold together. */
export const hoardWaveTotal = (...waves: readonly HoardWave[]) =>
  waves.flatMap(({ entries }) => entries).reduce((sum, { count }) => sum + count, 0);

/** The numbers, from 1, of the waves without an enemy. A plan that has one cannot run. */
export const emptyWaveNumbers = (waves: readonly HoardWave[]) =>
  waves.flatMap(({ entries }, at) => (entries.length ? [] : [at + 1]));

/** What is asked before others take the place of these waves; empty when they are saved, or hold no enemy. */
export function replacePlanQuestion(waves: unknown, saved: readonly { waves: HoardWave[] }[]): string {
  const edited = filledWaves(waves);
  const isSaved = !edited.length || saved.some((plan) => sameData(plan.waves, edited));
  return isSaved ? '' : 'The plan on the screen is not among your saved plans. Replace it?';
}

/** A list of favourites with one in the place of that with its id, else at the front. */
export function withFavorite<Favorite extends { id: string }>(
  favorites: readonly Favorite[],
  saved: Favorite,
): Favorite[] {
  const isOld = ({ id }: Favorite) => id === saved.id;
  return favorites.some(isOld)
    ? favorites.map((favorite) => (isOld(favorite) ? saved : favorite))
    : [saved, ...favorites];
}

/** A kept plan as a list of favourites names it. */
export const favoriteChoice = ({ id, name, waves }: { id: string; name: string; waves: HoardWave[] }) => ({
  value: id,
  label: `${name} · ${waves.length} wave(s) · ${hoardWaveTotal(...waves)} enemies`,
  data: true,
});

const entryOf = (wave: HoardWave, actor: string) => wave.entries.find(({ actor_id }) => actor_id === actor);

/** Adds as many of an actor as fit. False when the wave has no room for that actor at all. */
export function addActorToHoardWave(wave: HoardWave, actor: string, count: number): boolean {
  const entry = entryOf(wave, actor);
  const room = HOARD_MAX_WAVE_TOTAL - hoardWaveTotal(wave) + (entry?.count ?? 0);
  if (!actor || room < 1) return false;
  if (entry) entry.count = Math.min(entry.count + countOf(count), room);
  else if (wave.entries.length >= HOARD_MAX_WAVE_TYPES) return false;
  else wave.entries.push({ actor_id: actor, count: Math.min(countOf(count), room) });
  return true;
}

/** Takes an actor out of a wave. */
export function removeActorFromHoardWave(wave: HoardWave, actor: string): void {
  wave.entries = wave.entries.filter(({ actor_id }) => actor_id !== actor);
}

/** One more of an actor where there is room, or one fewer; the last one takes its entry with it. */
export function bumpHoardEntry(wave: HoardWave, actor: string, step: 1 | -1): void {
  const entry = entryOf(wave, actor);
  if (!entry) return;
  if (step > 0) addActorToHoardWave(wave, actor, step);
  else if (entry.count > 1) entry.count = Math.max(1, entry.count + step);
  else removeActorFromHoardWave(wave, actor);
}

/** Puts a wave into the plan, by default at its end, and selects it. */
export function insertWave(plan: WavePlan, wave: HoardWave, at = plan.waves.length): void {
  plan.waves.splice(at, 0, wave);
  plan.selectedIndex = at;
}

/** Removes the selected wave and selects the one that is then at `next`. The only wave becomes a new one. */
export function removeSelectedWave(plan: WavePlan, next: number): void {
  const others = plan.waves.filter((_, at) => at !== plan.selectedIndex);
  Object.assign(plan, planOf(others, next));
}

/** Lets the selected wave come one earlier or later, unless it is at that end already. */
export function moveSelectedWave(plan: WavePlan, step: 1 | -1): void {
  const to = plan.selectedIndex + step;
  if (plan.waves[to]) insertWave(plan, plan.waves.splice(plan.selectedIndex, 1)[0]!, to);
}

/** A wave with the usual spacing and scale in place of 0, which an emptied field gives. */
export function withUsualSizes(wave: HoardWave): HoardWave {
  const { spacing, scale } = WAVE_NUMBERS;
  return { ...wave, spacing: wave.spacing || spacing.usual, scale: wave.scale || scale.usual };
}

/** The waves as the game takes them. A stored wave may be above the limits; what is too much is left out. */
export function wavesPayload(waves: readonly HoardWave[]): HoardWave[] {
  return waves.map((wave) => {
    let budget = HOARD_MAX_WAVE_TOTAL;
    const entries = wave.entries.slice(0, HOARD_MAX_WAVE_TYPES).flatMap(({ actor_id, count: wanted }) => {
      const count = Math.min(wanted, budget);
      budget -= count;
      return count > 0 ? [{ actor_id, count }] : [];
    });
    return withUsualSizes({ ...wave, entries });
  });
}
