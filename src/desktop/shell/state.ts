import type { InventoryEntry, VersionInfo } from '../../bridges/desktop_contract';
import type { Player } from '../../shared/players';
import type { BoostScope, PartyScope, SpawnAnchor } from '../players/scopes_model';
import type { GameStatus, LevelCap } from './game_status';

type Timer = ReturnType<typeof setTimeout> | undefined;

/** The game as the status loop last saw it. */
const connection = {
  bridgeOnline: false,
  /** The game has loaded far enough to take settings. */
  snapshotReady: false,
  bridgeDiagnostics: {} as NonNullable<GameStatus['diagnostics']>,
  bridgeStatusPollTimer: undefined as Timer,
  bridgeStatusPollInFlight: false,
  gameParameters: {
    player_level_cap: 70,
    item_level_cap: 70,
    specialization_level_cap: 701,
    vault_card_level_cap: 9999,
  } as Record<LevelCap, number>,
};

/** Long work in the game, which is followed more closely while it runs. */
const watches = {
  serialDeliveryWatch: false,
  /** Readings since the watched delivery was last active. */
  serialDeliveryIdlePolls: 0,
  challengeStatusWatch: false,
  itempoolStatusWatch: false,
  hoardRunning: false,
  /** A run over several players, one after another; raising its number cancels it. */
  scopedRunActive: false,
  scopedRunId: 0,
};

/** Who plays, and whom actions address. Targets are player values such as "2|Ana". */
const party = {
  players: [] as Player[],
  hostPlayerIndex: null as number | null,
  /** A list in use kept another player than wanted, so the next reading draws the lists again. */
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

const shell = {
  activity: [] as string[],
  activityFlushTimer: undefined as Timer,
  opacitySaveTimer: undefined as Timer,
};

/** What the shell reads of other features. */
const features = {
  versionInfo: undefined as VersionInfo | undefined,
  quickMenuSnapshot: undefined as { catalog?: Record<string, { basic?: string }> } | undefined,
  invEquipped: [] as InventoryEntry[],
  invBackpack: [] as InventoryEntry[],
  invGiveTarget: '',
};

/**
 * Everything that changes on the page, in one record that is made once and never replaced.
 * Each feature adds its slice here and alone writes to it; everybody may read. Nothing of it is stored.
 */
export const state = { ...connection, ...watches, ...party, ...shell, ...features };
