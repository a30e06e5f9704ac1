import { type ActionId, actionsFor, TIME_LIMITS } from '../../bridges/game_contract';
import { NotSent } from '../../shared/outcome';
import { stayConnected } from '../connection/same_pc';
import { after } from '../operations';
import { state } from '../state';
import { PLAYER_SCOPED, SCOPED } from './scope_model';

/**
 * Commands for nobody in particular, and looks into a backpack. They wait for no boost, which may go on for minutes over
 * a whole party. Only the size of all backpacks would be undone by it.
 */
const PASSES_BOOSTS: ReadonlySet<ActionId> = new Set(
  [...actionsFor('lobby'), 'read_inventory' as const].filter((action) => action !== 'set_backpack_bank_all'),
);

/** The PC may be there all the time, and busy with the whole party. */
const TOO_LATE = 'What was pressed before took too long, so this was not sent. Try again.';

/** The presses that are under way at one PC. */
const noPresses = () => ({
  /** What they ask for, the latest last. */
  wishes: [] as string[],
  boosts: Promise.resolve() as Promise<unknown>,
  others: Promise.resolve() as Promise<unknown>,
  count: 0,
});

let presses = noPresses();

/** A PC that has fallen silent holds up no press for the next one. */
export function wirePressQueue(): void {
  after('otherPc', () => {
    presses = noPresses();
    state.busy = false;
  });
}

/**
 * Does what a press asks for. Whoever asks for the very same again while that is under way has lost patience, unless he
 * has asked for something else since: on, off and on again means on. What a second time undoes, as with a toggle, is
 * not asked for again before it is done.
 */
export async function oncePerWish(wish: unknown, work: () => Promise<void>, isToggle = false): Promise<void> {
  const { wishes } = presses;
  const mine = JSON.stringify(wish);
  if (isToggle ? wishes.includes(mine) : wishes.at(-1) === mine) return;
  wishes.push(mine);
  try {
    await work();
  } finally {
    wishes.splice(wishes.indexOf(mine), 1);
  }
}

/**
 * Does what a press asks of the game, once everything that was pressed before is done: on a slow line a command takes
 * seconds, and whoever saves a position and travels on means the one where he stood. `check` throws when the phone has
 * been connected to another PC since the press.
 */
export async function inTurn<T>(
  actions: readonly ActionId[],
  work: (check: () => void) => Promise<T>,
): Promise<T> {
  const check = stayConnected();
  const mine = presses;
  const { boosts, others } = mine;
  const passes = actions.every((action) => PASSES_BOOSTS.has(action));
  // The clock decides, as a phone's timers sleep with it: what has waited as long as the earlier ones may take is out of date.
  const end = Date.now() + (passes ? TIME_LIMITS.phone : TIME_LIMITS.maxAll);
  const turn = Promise.allSettled(passes ? [others] : [others, boosts]).then(() => {
    check();
    if (Date.now() > end) throw new NotSent(TOO_LATE);
    return work(check);
  });
  const ended = turn.catch(() => {});
  // A boost that may reach whom the game selects has to arrive before somebody else is selected.
  if (actions.every((action) => SCOPED.has(action) && PLAYER_SCOPED.has(action))) mine.boosts = ended;
  // A full backpack takes a while to read, and nothing changes by that. So nobody waits for it.
  else if (!actions.includes('read_inventory')) mine.others = ended;
  mine.count++;
  state.busy = true;
  try {
    return await turn;
  } finally {
    mine.count--;
    state.busy = presses.count > 0;
  }
}
