import type { GameStatus } from '../bridges/game_contract';
import { announceSoon } from '../shared/dom/announce';
import { byId } from '../shared/dom/elements';
import { readUntilThere } from '../shared/read_until_there';
import { qeltAfkRender } from './afk/lobby_view';
import { applyDeletedBackpackFromStatus } from './boosts/deleted_backpacks';
import { retryMissingPictures } from './cards/card_view';
import { readMissionsAnew } from './jobs/missions/mission_panel';
import {
  missesChallengeList,
  refreshChallengeCatalogList,
  refreshChallengeRunStatus,
  watchReportedChallengeRun,
} from './live/challenges/challenges';
import { updateVehicleCatalogFromStatus } from './live/combat/vehicles';
import { applyDebugCamFromStatus } from './live/debug_camera';
import { syncFarmingLabStatus } from './live/farming/farming';
import { followPoolSpawn } from './live/item_pools/pool_spawning';
import { contradictsLiveToggles, forgetLiveToggles, syncLiveModsFromStatus } from './live/live_toggles';
import { liveTogglesOf } from './live/live_toggles_model';
import { updateLocationBookmarksFromStatus } from './live/locations/locations';
import {
  forgetDropRate,
  forgetRarityWeights,
  syncBoostingRaritySlidersFromBridge,
  syncDropRateStatus,
} from './live/loot/rarity';
import { syncInfiniteJumpFromStatus } from './live/movement/movement';
import { autoApplySavedMovementPresetIfNeeded, endMovementConnection } from './live/movement/movement_preset';
import { updateMvrAutoclearTimer } from './live/spawn_cleanup';
import { followMobileGateway } from './maintenance/pairing/gateway';
import { notePlayerNames } from './maintenance/report/report';
import { refreshVersionInfo } from './maintenance/updates/versions_view';
import { forgetPlayers, renderPlayers } from './players/players_panel';
import { applySpawnAnchorFromStatus } from './players/players_panel_anchor';
import { renderPlayerReadback } from './players/players_panel_readback';
import { loadQuickMenuLayout } from './quick_menu/held_menu';
import { refreshQuickMenuFromStatus } from './quick_menu/quick_menu';
import { syncGameParameterControls } from './shell/level_caps';
import { refreshHoardStatus } from './spawning/hoard/hoard_run';
import { state } from './state';
import {
  forgetBulkProgress,
  updateChallengeBulkProgress,
  updateItempoolBulkProgress,
  updateSerialDeliveryProgress,
} from './status/bulk_progress';
import { serialDeliveryFingerprint } from './status/poll_coordinator';
import { stopChallengeStatusPoll, stopItempoolStatusWatch } from './status/progress_watches';
import type { ProgressSubscriber, StatusConsumer } from './status/status_loop';

/** A short spawn begins and ends between two readings, and may leave the status as it was. */
const watchedSpawnIsOver = ({ itempool_bulk }: GameStatus) =>
  state.itempoolStatusWatch && !itempool_bulk?.active;

const readQuickMenu = async () => (await loadQuickMenuLayout({ quiet: true })) !== undefined;

const announceGameState = () => announceSoon(byId('gameStateLine'));

/** Which mod a game has loaded is known only while it runs, and an app that was silent may have been updated. */
const readVersions = () => {
  if (!state.appSilent) void readUntilThere(refreshVersionInfo);
};

/** Who follows the game, in the order in which they are told. A feature adds its own line. */
export const STATUS_CONSUMERS: readonly StatusConsumer[] = [
  // Once each time the game connects or stops: its line changes with every reading.
  { name: 'announcement', watches: () => true, apply: announceGameState, offline: announceGameState },
  {
    name: 'level caps',
    watches: (status) => status.game_parameters,
    apply: (status) => syncGameParameterControls(status.game_parameters),
  },
  {
    name: 'players',
    watches: ({ players, host_player_index, selected_player, selected_player_index }) => ({
      players,
      host_player_index,
      selected_player,
      selected_player_index,
    }),
    outdated: () => state.playerSelectSyncPending,
    apply: renderPlayers,
    offline: forgetPlayers,
  },
  { name: 'names to keep out of reports', watches: ({ players }) => players, apply: notePlayerNames },
  // The reading grows old, so it is judged anew each time.
  { name: 'player stats', apply: renderPlayerReadback },
  {
    name: 'delivery progress',
    watches: ({ serial_delivery }) => serialDeliveryFingerprint(serial_delivery),
    apply: ({ serial_delivery }) => updateSerialDeliveryProgress(serial_delivery),
    offline: forgetBulkProgress,
  },
  {
    name: 'challenge progress',
    watches: ({ challenge_bulk }) => challenge_bulk,
    apply: ({ challenge_bulk }) => challenge_bulk && updateChallengeBulkProgress(challenge_bulk),
  },
  {
    name: 'item pool progress',
    watches: ({ itempool_bulk }) => itempool_bulk,
    outdated: watchedSpawnIsOver,
    apply: ({ itempool_bulk }) => updateItempoolBulkProgress(itempool_bulk),
  },
  {
    name: 'challenge run',
    apply: watchReportedChallengeRun,
    offline: stopChallengeStatusPoll,
  },
  // Once each time the game connects; the loop doesn't wait for it.
  {
    name: 'challenge list',
    watches: () => true,
    outdated: missesChallengeList,
    apply: () => void readUntilThere(refreshChallengeCatalogList),
  },
  { name: 'versions', watches: () => true, apply: readVersions, offline: readVersions },
  { name: 'missions', watches: () => true, apply: () => void readMissionsAnew() },
  {
    name: 'item pool spawn',
    watches: ({ itempool_bulk: job }) => job?.active,
    outdated: watchedSpawnIsOver,
    apply: ({ itempool_bulk: job }) => followPoolSpawn(job),
    offline: stopItempoolStatusWatch,
  },
  // Only news is shown: fields keep what the user typed and has not sent yet.
  {
    name: 'live toggles',
    watches: liveTogglesOf,
    outdated: contradictsLiveToggles,
    apply: syncLiveModsFromStatus,
    offline: forgetLiveToggles,
  },
  { name: 'debug camera', watches: ({ debug_cam }) => debug_cam, apply: applyDebugCamFromStatus },
  { name: 'AFK lobby', apply: qeltAfkRender, offline: () => qeltAfkRender() },
  { name: 'spawn anchor', apply: applySpawnAnchorFromStatus },
  { name: 'deleted backpacks', apply: applyDeletedBackpackFromStatus },
  { name: 'spawn cleanup', apply: updateMvrAutoclearTimer },
  {
    name: 'rarity weights',
    apply: (status) => syncBoostingRaritySlidersFromBridge(status),
    offline: forgetRarityWeights,
  },
  {
    name: 'drop rate',
    watches: ({ drop_rate }) => drop_rate,
    apply: syncDropRateStatus,
    offline: forgetDropRate,
  },
  {
    name: 'gameplay toggles',
    watches: ({ farming_lab }) => farming_lab,
    apply: syncFarmingLabStatus,
    offline: () => syncFarmingLabStatus(),
  },
  {
    name: 'infinite jump',
    apply: syncInfiniteJumpFromStatus,
    offline: () => syncInfiniteJumpFromStatus({ infinite_jump: {} }),
  },
  {
    name: 'saved positions',
    watches: ({ location_bookmarks }) => location_bookmarks,
    apply: updateLocationBookmarksFromStatus,
  },
  {
    name: 'vehicles',
    watches: ({ vehicle_catalog, vehicle_presets }) => [vehicle_catalog, vehicle_presets],
    apply: updateVehicleCatalogFromStatus,
  },
  // Once each time the game connects: its catalogue says which controls can be pinned.
  { name: 'quick menu layout', watches: () => true, apply: () => void readUntilThere(readQuickMenu) },
  { name: 'quick menu editor', apply: refreshQuickMenuFromStatus },
  { name: 'item cards', watches: ({ snapshot_ready }) => snapshot_ready, apply: retryMissingPictures },
  {
    name: 'saved movement',
    apply: () => void autoApplySavedMovementPresetIfNeeded(),
    offline: endMovementConnection,
  },
];

/** A paused game only queues what it is asked, so that one question more would wait there with each reading. */
const isAnswering = ({ queue }: GameStatus) => !queue;

/** What is asked about after each reading, while it runs or is in sight. */
export const PROGRESS_SUBSCRIBERS: readonly ProgressSubscriber[] = [
  {
    name: 'pairing code',
    wanted: () => byId('mobileGatewayCode').checkVisibility(),
    refresh: followMobileGateway,
  },
  {
    name: 'hoard status',
    wanted: (status) => state.hoardStatusWatch && isAnswering(status),
    refresh: refreshHoardStatus,
  },
  {
    name: 'challenge run',
    wanted: (status) => state.challengeStatusWatch && isAnswering(status),
    refresh: () => refreshChallengeRunStatus({ quiet: true }),
  },
];
