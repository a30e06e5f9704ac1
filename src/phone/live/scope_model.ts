import { type ActionId, actionsFor, type BoostScope, type GameStatus } from '../../bridges/game_contract';
import { type Player, playerValue } from '../../shared/players';

/** Commands that the boost scope sends to several players, one after another. */
export const SCOPED = actionsFor('boost');

/**
 * Commands for one player, who is named in them, also when a slot of the quick menu has stored another one.
 * "Customs + Hovers" is the exception: from a slot of the quick menu, it reaches whom the game selects.
 */
export const PLAYER_SCOPED: ReadonlySet<ActionId> = new Set(
  [...actionsFor('boost', 'named')].filter((action) => action !== 'devperk_4'),
);

const NEEDS_TARGET: ReadonlySet<ActionId> = new Set([...PLAYER_SCOPED, ...actionsFor('selected')]);

/**
 * Commands that reach nobody in another one's place. A journey takes the whole party along, whoever is named, and a drop
 * is repeated for whom it was.
 */
const FOR_ALL: ReadonlySet<ActionId> = new Set([
  ...actionsFor('lobby'),
  'travel_to_map',
  'travel_to_station',
  'repeat_last_drop',
]);

/**
 * Whether a command goes out only for a player who is there. Some do without one, but not when the one whom the user
 * has chosen is away: it would reach somebody else.
 */
export const needsPlayer = (action: ActionId, isAway: boolean) =>
  NEEDS_TARGET.has(action) || (isAway && !FOR_ALL.has(action));

/** The players of a party whom a scope reaches, as player values. Without a report of the host, he has the first slot. */
export function scopeTargets(
  scope: Exclude<BoostScope, 'selected'>,
  players: readonly Player[],
  host: GameStatus['host_player_index'],
): string[] {
  const isHost = ({ index }: Player) => Number(index) === Number(host ?? 0);
  const reached = players.filter((player) => scope === 'all' || isHost(player) === (scope === 'local'));
  return reached.map(playerValue);
}

/** What became of each player of a run over several, by player value. */
export interface RunTally {
  served: string[];
  /** The PC took the command for them; the game has not carried it out yet. */
  waiting: string[];
  /** The command went out for them and got no answer. */
  open: string[];
  skipped: string[];
}

const TALLY_LABELS: Record<keyof RunTally, string> = {
  served: 'Done for',
  waiting: 'Still queued for',
  open: 'Not confirmed for',
  skipped: 'Not done for',
};

/** Names who was served and who was not, one line for each kind that occurs. */
export function tallyLines(tally: RunTally): string[] {
  return Object.entries(TALLY_LABELS).flatMap(([kind, label]) => {
    const players = tally[kind as keyof RunTally];
    return players.length ? `${label}: ${players.join(', ')}` : [];
  });
}
