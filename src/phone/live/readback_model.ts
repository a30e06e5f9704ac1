import type { GameStatus, PlayerReadback } from '../../bridges/game_contract';

/**
 * The game's reading of the player whom the phone addresses; nothing while the game still reads
 * another player.
 */
export function readbackOf(target: string, status: GameStatus): PlayerReadback | undefined {
  const { player_readback: reading, selected_player: name, selected_player_index: index } = status;
  const isOfTarget = reading?.available && reading.name === name && target === `${index}|${name}`;
  return isOfTarget ? reading : undefined;
}
