import type { BoostScope, SpawnAnchor } from '../../bridges/game_contract';
import { type NamedPlayer, NOBODY_NAMED, presentValue } from '../../shared/chosen_player';
import type { Player } from '../../shared/players';
import type { PartyScope } from './scopes_model';

/** Who plays, and whom actions address. Targets are player values such as "2|Ana". */
export const playersState = {
  players: [] as Player[],
  hostPlayerIndex: null as number | null,
  /** The page has not followed the game in full yet, so the next reading counts as news even if it says the same. */
  playerSelectSyncPending: false,
  /** The named player: whom the user has picked, here or on a phone. */
  named: NOBODY_NAMED as NamedPlayer,
  /** The named player's value, as lists show it and commands carry it: empty while he is away, or refused by the game. */
  get selectedTarget(): string {
    return this.named.pick === 'refused' ? '' : presentValue(this.named.chosen);
  },
  /** Counts the picks. */
  targetSetGeneration: 0,
  /** Counts how often this page has asked the game to select somebody. */
  selectionsAsked: 0,
  /** No such request is under way, nor work for which the game selects others than the named player. */
  selectionSettled: true,
  /** Whom the boosts reach. */
  publicBoostScope: 'local' as BoostScope,
  /** Whom the party and chaos actions reach. Boosts go by the scope above. */
  boostTargetScope: 'selected' as PartyScope,
  spawnAnchor: 'local' as SpawnAnchor,
};
