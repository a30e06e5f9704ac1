import { type Player, resolveTargetValue } from '../shared/players';
import { delay } from '../shared/time';
import { TIME_LIMITS } from './game_contract';

/** One look at the game: who plays, and whom it selects. */
interface Look {
  players: readonly Player[];
  /** As the status names them; empty for nobody. */
  selected: string;
}

interface Order {
  target: string;
  /** The party in which the target was chosen. */
  party: readonly Player[];
  /** Reads the status; answers nothing when it can't be read. */
  look: () => Promise<Look | undefined>;
  /** Whether the answer is still of use. */
  wanted: () => boolean;
}

type Outcome = { ok: true; selected: string } | { ok: false; message: string };

/** The game's ticks are short; reading its status may not be. */
const BETWEEN_LOOKS = 150;

/**
 * Waits until the game has made a choice of player that it had only queued. Commands that follow would otherwise
 * reach the player before.
 */
export async function untilSelected({ target, party, look, wanted }: Order): Promise<Outcome> {
  const end = Date.now() + TIME_LIMITS.naming;
  while (wanted() && Date.now() < end) {
    await delay(BETWEEN_LOOKS);
    const { players = [], selected = '' } = (await look()) ?? {};
    const present = resolveTargetValue(target, players, party);
    if (present && present === resolveTargetValue(selected, players)) return { ok: true, selected: present };
    if (players.length && !present) return { ok: false, message: `${target} is no longer in the party.` };
  }
  return {
    ok: false,
    message: 'The named player selection is queued. Wait for the game to confirm it.',
  };
}
