import { type ChosenPlayer, choosePlayer, followPlayer, presentValue } from '../shared/chosen_player';
import { type Player, resolveTargetValue } from '../shared/players';
import { delay } from '../shared/time';
import { TIME_LIMITS } from './game_contract';

/** One look at the game: who plays, and whom it selects. */
interface Look {
  players: readonly Player[];
  /** As the status names them; empty for nobody. */
  selected: string;
  /** How many commands wait for the game's next tick. The choice may be one of them. */
  queue?: number;
}

interface Order {
  target: string;
  /** The party in which the target was chosen. */
  party: readonly Player[];
  /** Reads the status; answers nothing when it can't be read. */
  look: () => Promise<Look | undefined>;
  /** Whether the answer is still of use. */
  wanted: () => boolean;
  /** Has the game select the player once more, by his present value. */
  again?: (target: string) => Promise<unknown>;
}

type Outcome = { ok: true; selected: string } | { ok: false; message: string };

/** Why a command was not sent: the user has named somebody else since the press. */
export const CHANGED = 'The named player changed meanwhile. Nothing was sent.';

/** The game's ticks are short; reading its status may not be. */
const BETWEEN_LOOKS = 150;
/** Waits for the game's next tick. Until then, it tells whom it had selected before. */
export const untilTick = () => delay(BETWEEN_LOOKS);
/** Two windows that both want another player must not flood the game with their choices. */
const BETWEEN_ORDERS = 1000;

/**
 * Waits until the game has made a choice of player that it had only queued. Commands that follow would otherwise
 * reach the player before. When the queue is empty and somebody else is selected, another window, a phone or the
 * game's own menu has overridden the choice, or the player has taken another seat: then the game is asked again.
 */
export async function untilSelected({ target, party, look, wanted, again }: Order): Promise<Outcome> {
  const end = Date.now() + TIME_LIMITS.naming;
  let nextOrder = 0;
  let other = '';
  while (wanted() && Date.now() < end) {
    await untilTick();
    const { players = [], selected = '', queue = 0 } = (await look()) ?? {};
    const present = resolveTargetValue(target, players, party);
    if (present && present === resolveTargetValue(selected, players)) return { ok: true, selected: present };
    if (players.length && !present) return { ok: false, message: `${target} is no longer in the party.` };
    other = queue ? '' : selected;
    if (!again || !present || queue || !wanted() || Date.now() < nextOrder) continue;
    nextOrder = Date.now() + BETWEEN_ORDERS;
    // The looks tell what came of it; its answer may take longer than the whole wait.
    again(present).catch(() => {});
  }
  if (!wanted()) return { ok: false, message: CHANGED };
  return {
    ok: false,
    message:
      again && other
        ? `The game keeps selecting ${other}: somebody else chooses players too. Try again.`
        : 'The named player selection is queued. Wait for the game to confirm it.',
  };
}

/** The game's selection while a page has moved it for a command. */
export interface Loan {
  /** Whom the game had selected just before. He gets it back. */
  readonly owner: ChosenPlayer;
  readonly borrower: ChosenPlayer;
}

const valuesNow = ({ owner, borrower }: Loan, { players }: Look) =>
  [owner, borrower].map((player) => presentValue(followPlayer(player, players)));

/** Notes from whom a page is about to take the selection. What it has borrowed already still belongs to the same one. */
export function lend(loan: Loan | undefined, now: Look, borrower: string): Loan {
  const isLent = loan && valuesNow(loan, now)[1] === now.selected;
  const owner = isLent ? loan.owner : choosePlayer(now.selected, now.players);
  return { owner, borrower: choosePlayer(borrower, now.players) };
}

/**
 * Whom the game has to select again after the command; empty when there is nothing to give back. A third player who is
 * selected by now was picked by somebody. While the borrower has yet to be selected, the owner still is, and comes after
 * him in the game's queue. A lost reading keeps nothing from him.
 */
export function ownerNow(loan: Loan, now: Look | undefined): string {
  if (!now?.players.length) return loan.owner.value;
  const [owner = '', borrower] = valuesNow(loan, now);
  return owner !== borrower && [owner, borrower].includes(now.selected) ? owner : '';
}
