import type { GameParameters, LevelCap } from './game_contract';

/** The highest levels while the game has told none. */
export const USUAL_CAPS: Readonly<Required<GameParameters>> = {
  player_level_cap: 70,
  item_level_cap: 70,
  specialization_level_cap: 701,
  vault_card_level_cap: 9999,
};

/** Which of them bounds the levels of an XP track. */
export function capOfTrack(track: string): LevelCap {
  if (track === 'specialization') return 'specialization_level_cap';
  return track.startsWith('vaultcard_xp_') ? 'vault_card_level_cap' : 'player_level_cap';
}
