import type { BoostScope, SpawnAnchor } from '../../bridges/game_contract';
import type { Player } from '../../shared/players';
import type { PartyScope } from './scopes_model';

/** Who plays, and whom actions address. Targets are player values such as "2|Ana". */
export const playersState = {
  players: [] as Player[],
  hostPlayerIndex: null as number | null,
  /** The page held on to another player than the game names, so the next reading counts as news. */
  playerSelectSyncPending: false,
  /** The named player: whom the user has picked, here or on a phone. */
  selectedTarget: '',
  selectedTargetName: '',
  /** Was named, and is missing now; with the party in which he was last seen. */
  absent: { target: '', party: [] as readonly Player[] },
  /** Picked, and not confirmed by the game yet. */
  pendingTargetValue: '',
  /** Picked, and refused by the game or still queued there. */
  unconfirmedTargetValue: '',
  /** Counts the picks. */
  targetSetGeneration: 0,
  /**
   * Whom the game may select without anybody having picked them: whom it selected at the last reading, or was asked
   * for by this page. Anybody else was picked on a phone, in the game or in another window, or is just being boosted.
   */
  expectedSelections: [] as string[],
  /** Whom the last reading found selected unexpectedly. If the next one does too, somebody has picked them. */
  likelyPick: '',
  /** Counts how often this page has asked the game to select somebody. */
  selectionsAsked: 0,
  /** No such request is under way, nor work for which the game selects others than the named player. */
  selectionSettled: true,
  publicBoostScope: 'local' as BoostScope,
  boostTargetScope: 'selected' as PartyScope,
  spawnAnchor: 'local' as SpawnAnchor,
};
