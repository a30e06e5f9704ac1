import type { BoostScope } from '../../bridges/game_contract';

/** What the live controls remember beside their fields. */
export const liveState = {
  movementAutoAppliedThisSession: false,
  /** Around whom ground loot is collected. */
  lootScope: 'local' as BoostScope,
  /** Which of the game's changes to the rarity weights the sliders have seen. */
  rarityBridgeRevision: undefined as number | undefined,
};
