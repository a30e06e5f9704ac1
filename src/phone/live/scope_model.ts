import { type Player, playerValue } from '../../shared/players';

export type BoostScope = 'selected' | 'local' | 'all' | 'nonhost';

const BOOSTS = [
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
export const SCOPED: ReadonlySet<string> = new Set([...BOOSTS, 'devperk_4']);

/** Commands for one player: when they are sent as they are, the game is told first whom they mean. */
export const PLAYER_SCOPED: ReadonlySet<string> = new Set([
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
  host?: number | null;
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
