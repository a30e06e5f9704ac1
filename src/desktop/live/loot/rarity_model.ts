import type { GameStatus } from '../../../bridges/game_contract';
import type { LineKind } from '../../../shared/dom/status_text';
import { clamp, textOf, wholeTextNumber } from '../../../shared/text';

/** The rarities that have a weight, the most common first. */
export const RARITIES = ['common', 'uncommon', 'rare', 'epic', 'legendary', 'pearlescent'] as const;

export type Rarity = (typeof RARITIES)[number];

/** How often each rarity drops, in percent of the usual. */
export type RarityPreset = Partial<Record<Rarity, number>>;

export const USUAL_PERCENT = 100;

/** A preset from the percent of each rarity. */
export function rarityPreset(percentOf: (rarity: Rarity) => number): RarityPreset {
  return Object.fromEntries(RARITIES.map((rarity) => [rarity, percentOf(rarity)]));
}

const wholePercent = (value: number) => clamp(Math.round(value), 0, USUAL_PERCENT);

/** A saved preset as the sliders show it: a rarity that it lacks drops as usual. */
export function savedPercents(saved: Record<string, unknown>): RarityPreset {
  return rarityPreset((rarity) => wholePercent(wholeTextNumber(saved[rarity] ?? USUAL_PERCENT)));
}

/** A weight is a factor up to 1, give or take a rounding error; a larger one is a percent already. */
const LARGEST_FACTOR = 1.0001;

/** The weights that the game tells of, in percent. */
export function rarityWeightsToPercentPreset(weights: GameStatus['rarity_weights']): RarityPreset {
  const preset: RarityPreset = {};
  for (const rarity of RARITIES) {
    const weight = wholeTextNumber(weights?.[rarity], Number.NaN);
    if (!Number.isNaN(weight)) preset[rarity] = wholePercent(weight > LARGEST_FACTOR ? weight : weight * 100);
  }
  return preset;
}

/** Whether every drop happens, in one line. */
export function describeDropRate(rate: GameStatus['drop_rate']): [text: string, kind: LineKind] {
  if (typeof rate?.active !== 'boolean')
    return ['100% Drop Rate: unavailable in the connected SDK build.', 'warning'];
  const error = textOf(rate.last_error);
  if (rate.conflict)
    return [`100% Drop Rate: code conflict. ${error || 'Restoration requires attention.'}`, 'warning'];
  const onOrOff = rate.active ? '100% Drop Rate: ON' : '100% Drop Rate: OFF';
  return [error ? `100% Drop Rate: ${error}` : onOrOff, rate.active ? 'ok' : 'warning'];
}
