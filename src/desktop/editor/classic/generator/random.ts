/** Gives numbers from 0 up to, but not including, 1. */
export type RandomSource = () => number;

/** The lowest and the highest of some whole numbers. */
export type Range = readonly [lowest: number, highest: number];

/** A whole number of a range, each with equal chance. */
export function randomIn([lowest, highest]: Range, random: RandomSource): number {
  return lowest + Math.floor(random() * (highest - lowest + 1));
}

/** One element, each with equal chance; none of an empty list. */
export function getRandomItem<T>(list: readonly T[], random: RandomSource): T | undefined {
  return list.length ? list[Math.floor(random() * list.length)] : undefined;
}

/** Elements from as many different places of a list, or from all places of a shorter one. */
export function drawDistinct<T>(list: readonly T[], count: number, random: RandomSource): T[] {
  const left = [...list];
  const drawn: T[] = [];
  while (drawn.length < count && left.length) {
    drawn.push(...left.splice(randomIn([0, left.length - 1], random), 1));
  }
  return drawn;
}
