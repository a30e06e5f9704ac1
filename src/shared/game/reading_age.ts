/** A reading of a player that is older says nothing about him any more, in milliseconds. */
const FRESH = 10_000;

/** What stands in the place of a player's values. The game may select another one, whose values it reads instead. */
export const NO_READING =
  'Waiting for a current reading from the selected player. If none comes, pick again.';

/**
 * Tells whether a player's reading is fresh, by the time that the game has noted on it. The clocks of a game, a PC and a
 * phone may differ by minutes, so its age is measured here, from when that time was first seen.
 */
export function watchFreshness(): (sampledAt: unknown, now: number) => boolean {
  let latest: unknown;
  let since = 0;
  return (sampledAt, now) => {
    if (sampledAt !== latest) [latest, since] = [sampledAt, now];
    return Number.isFinite(sampledAt) && now - since < FRESH;
  };
}
