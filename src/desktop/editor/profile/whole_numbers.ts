/** The least and the most that a value may be. */
export type Range = readonly [min: number, max: number];

/** What the game can count. */
export const AMOUNTS: Range = [0, 2 ** 31 - 1];

/** Why a number does not fit a range; empty when it does. */
export function refusalOfNumber(value: number, [min, max]: Range): string {
  return Number.isInteger(value) && value >= min && value <= max
    ? ''
    : `Enter a whole number from ${min} to ${max}.`;
}
