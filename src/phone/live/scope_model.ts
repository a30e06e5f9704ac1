import { type ActionId, type BoostScope, type GameStatus, PLAYER_ACTIONS } from '../../bridges/game_contract';
import { type Player, playerValue } from '../../shared/players';

/** What else is done to one player, whatever the boost scope. */
const UNSCOPED = /^(give_serial|movement|read)_/;

/** Commands that the boost scope sends to several players, one after another. */
export const SCOPED: ReadonlySet<ActionId> = new Set<ActionId>([
  ...PLAYER_ACTIONS.filter((action) => !UNSCOPED.test(action)),
  'devperk_4',
]);

/** Commands for one player, who is named in them: when they are sent as they are, the game is told first whom they mean. */
export const PLAYER_SCOPED: ReadonlySet<ActionId> = new Set<ActionId>(PLAYER_ACTIONS);

/** Commands for one player that name nobody: they reach whom the game selects when they arrive. */
export const REACHES_SELECTED: ReadonlySet<ActionId> = new Set<ActionId>([
  'devperk_0',
  'devperk_1',
  'devperk_2',
  'devperk_5',
  'devperk_6',
  'devperk_7',
]);

interface Party {
  players: readonly Player[];
  /** The host's slot as the game reports it; the first slot when it does not. */
  host?: GameStatus['host_player_index'];
  /** The chosen player. */
  target: string;
}

/** The players whom a scope reaches, as player values in party order. */
export function scopeTargets(scope: BoostScope, { players, host, target }: Party): string[] {
  const isHost = ({ index }: Player) => Number(index) === Number(host ?? 0);
  const reached = players.filter((player) => {
    if (scope === 'all') return true;
    if (scope === 'selected') return playerValue(player) === target;
    return isHost(player) === (scope === 'local');
  });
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
