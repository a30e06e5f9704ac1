import type { LobbyAction } from '../../bridges/game_contract';
import { addCommands, commandsFor, runPlainly } from '../shell/commands';

/** Commands for the host or the whole lobby that need nothing from the user, and whose reply is only shown. */
const PLAIN_ACTIONS: readonly LobbyAction[] = [
  'chaos_drop_backpack',
  'drop_all_shinies',
  'reset_skills',
  'devperk_3',
  'rewards_open_everyone',
  'open_bank',
  'open_firmware_transfer',
  'reset_gravity_default',
  'open_golden_chest',
  'close_golden_chest',
  'spawn_golden_chest',
  'spawn_black_market',
  'black_market_clear_cooldown',
  'black_market_status',
  'party_reveal_start',
  'party_reveal_abort',
  'fog_of_war_on',
  'fog_of_war_off',
  'fog_of_war_toggle',
];

/** Binds the buttons that simply send their action. */
export function wireGameButtons(): void {
  addCommands(commandsFor(PLAIN_ACTIONS, runPlainly));
}
