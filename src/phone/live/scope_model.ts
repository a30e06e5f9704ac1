import type { ActionId, BoostScope, GameStatus } from '../../bridges/game_contract';
import { type Player, playerValue } from '../../shared/players';

const BOOSTS: readonly ActionId[] = [
  'max_all',
  'max_currency',
  'max_eridium',
  'max_player_level',
  'max_spec_level',
  'max_sdu',
  'give_currency',
  'set_level',
  'set_backpack_bank_selected',
  'shiny_selected',
];

/** Commands that the boost scope sends to several players, one after another. */
export const SCOPED: ReadonlySet<ActionId> = new Set<ActionId>([...BOOSTS, 'devperk_4']);

/** Commands for one player: when they are sent as they are, the game is told first whom they mean. */
export const PLAYER_SCOPED: ReadonlySet<ActionId> = new Set<ActionId>([
  ...BOOSTS,
  'give_serial_selected',
  'movement_apply_all',
  'movement_infinite_jump_selected_on',
  'movement_infinite_jump_selected_off',
  'movement_infinite_jump_toggle_selected',
  'movement_teleport_to_slot',
  'read_inventory',
  'read_equipped_serials',
  'read_backpack_serials',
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
