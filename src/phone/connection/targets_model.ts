import type { GameStatus } from '../../bridges/game_contract';
import { type Player, playerLabel, playerValue, resolveTargetValue } from '../../shared/players';
import { textOf } from '../../shared/text';

/** The player whom the game addresses at present, as a player value; empty when it names none. */
export function targetOfGame(status: GameStatus, players: readonly Player[]): string {
  const { selected_player: name, selected_player_index: index } = status;
  return name ? resolveTargetValue(playerValue({ name, index }), players) : '';
}

/** A target as people read it. */
export function targetDisplay(value: string, players: readonly Player[]): string {
  const target = resolveTargetValue(value, players) || textOf(value);
  const player = players.find((each) => playerValue(each) === target);
  return player ? playerLabel(player) : target || 'None';
}
