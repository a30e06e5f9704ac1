import type { BoostScope, SpawnAnchor } from '../../bridges/game_contract';
import type { Player } from '../../shared/players';
import type { PartyScope } from './scopes_model';

/** Who plays, and whom actions address. Targets are player values such as "2|Ana". */
export const playersState = {
  players: [] as Player[],
  hostPlayerIndex: null as number | null,
  /** The page held on to another player than the game names, so the next reading counts as news. */
  playerSelectSyncPending: false,
  selectedTarget: '',
  selectedTargetName: '',
  /** Sent to the game, not confirmed yet. */
  pendingTargetValue: '',
  /** Refused or queued by the game. */
  unconfirmedTargetValue: '',
  targetSetGeneration: 0,
  publicBoostScope: 'local' as BoostScope,
  boostTargetScope: 'selected' as PartyScope,
  spawnAnchor: 'local' as SpawnAnchor,
};
