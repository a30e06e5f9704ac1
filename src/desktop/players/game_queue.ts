import { delay } from '../../shared/time';
import { readParty } from './game_selection';

const BETWEEN_LOOKS = 500;
/** One lost answer is ordinary on a phone's way here. */
const MOST_LOST = 3;

/** The next look at the game, which all who wait share. */
let next: ReturnType<typeof readParty> | undefined;

async function look() {
  await delay(BETWEEN_LOOKS);
  next = undefined;
  return readParty();
}

/**
 * Waits until the game has carried out the commands that it had queued, which takes a paused one as long as its pause.
 * Answers false when it no longer tells, or when nobody wants to know any more.
 */
export async function untilWorkedOff(wanted = () => true): Promise<boolean> {
  for (let lost = 0; lost < MOST_LOST && wanted(); ) {
    next ??= look();
    const game = await next;
    if (game.ok && !game.queue) return true;
    lost = game.ok ? 0 : lost + 1;
  }
  return false;
}
