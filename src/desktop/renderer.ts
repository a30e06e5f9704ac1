/*
 * Starts the desktop page by running tables of named steps in a fixed order. First the controls
 * are bound, then the reads of stored data are set off without waiting for them. Next the version
 * reads and the first contact with the game run side by side, and the upkeep checks follow when
 * both are through. Offers to the user come last, held back until the welcome has closed. To add a
 * feature, put its step in the table whose moment fits; within a table, the place matters wherever
 * one step builds on what an earlier one did.
 */
import { startPageTranslator } from '../i18n/page_translator';
import { startLanguage } from '../i18n/runtime';
import { wireFocus } from '../shared/dom/focus';
import { QeltListSelection } from '../shared/dom/list_selection';
import { wireNumberFields } from '../shared/dom/number_fields';
import { wirePresses } from '../shared/dom/press';
import { wireTouchSliders } from '../shared/dom/touch_sliders';
import { publish } from '../shared/publish';
import { untilThere } from '../shared/read_until_there';
import { runSteps, type Step } from '../shared/steps';
import { buildAfkAmounts } from './afk/config_form';
import { wireAfkHandOffs } from './afk/item_handoff';
import { wireAfkLobby } from './afk/lobby';
import { wireRemoteAfk } from './afk/remote_afk';
import { wireBoostButtons } from './boosts/boost_buttons';
import { wireItemCards } from './cards/start';
import { wireAppFinder } from './finder/finder';
import { wireCatalogue } from './items/catalogue/catalogue';
import { wireCodeSubmission } from './items/catalogue/submission/submission';
import { wireAfkCommunityPicker } from './items/community/afk_picker';
import { wireCommunityLibrary } from './items/community/library';
import { wireGiveItems } from './items/delivery/give_items';
import { postToEditor } from './items/editor_tab/editor_frame';
import { wireEditorTab } from './items/editor_tab/editor_tab';
import { wireInventoryEvents } from './items/inventory/inventory';
import { restoreInventorySnapshot } from './items/inventory/inventory_reader';
import { loadSerialBookmarks, wireSavedItems } from './items/saved/saved_items';
import { wireSerialConverter } from './items/serial_tools/converter';
import { wireSerialValidator } from './items/serial_tools/validator';
import { wireMissions } from './jobs/missions/mission_panel';
import { wireCapacity } from './live/capacity/capacity';
import { wireChallenges } from './live/challenges/challenges';
import { wireCombat } from './live/combat/combat';
import { wireVehicles } from './live/combat/vehicles';
import { wireDebugCamera } from './live/debug_camera';
import { wireFarmingLab } from './live/farming/farming';
import { wireGameButtons } from './live/game_buttons';
import { loadItemPools, wireItemPoolList } from './live/item_pools/pool_list';
import { wireItemPoolSpawning } from './live/item_pools/pool_spawning';
import { wireLiveToggles } from './live/live_toggles';
import { wireLocationBookmarks } from './live/locations/locations';
import { wireGroundLoot } from './live/loot/ground_loot';
import { loadRaritySettings, wireRarity } from './live/loot/rarity';
import { wireMovement } from './live/movement/movement';
import { loadMovementSettings, wireMovementPreset } from './live/movement/movement_preset';
import { loadTravelResources, wireTravel } from './live/travel/travel';
import { loadTravelFavorites, wireTravelFavorites } from './live/travel/travel_favorites';
import { UPKEEP_CHECKS, UPKEEP_LOADS, UPKEEP_WIRING, VERSION_LOADS } from './maintenance/start';
import { releaseStartNotices } from './maintenance/start_notices';
import { adoptPhoneHost, foldHeaderOnPhone, keepAnswersInSight } from './on_phone/on_phone';
import { wirePanelLayout } from './panel_layout/panel_layout';
import { initViewChrome } from './panel_layout/view/view_menu';
import { wirePlayersPanel } from './players/players_panel';
import { wireSpawnAnchor } from './players/players_panel_anchor';
import { wireScopes } from './players/scopes';
import { wireQuickMenuPins } from './quick_menu/pins/pin_buttons';
import { wireQuickMenu } from './quick_menu/quick_menu';
import { wireBridgeLog } from './shell/actions';
import { wireActivity } from './shell/activity';
import { checkCommands } from './shell/commands';
import { wireHeader } from './shell/header';
import { wireLeaving } from './shell/leaving';
import { wireLevelCaps } from './shell/level_caps';
import { wireLinks } from './shell/links';
import { loadWindowSettings, wireOpacity } from './shell/opacity';
import { runBootSplash } from './shell/splash';
import { runInOrder } from './shell/start';
import { wireTabs } from './shell/tabs';
import { wireHoardBuilder } from './spawning/hoard/hoard_builder';
import { loadDevSpawnerFavorites } from './spawning/spawner/browser';
import { wireDevSpawnerLayout } from './spawning/spawner/layout_modes';
import { wireDevSpawner } from './spawning/spawner/spawner';
import { QeltPollCoordinator } from './status/poll_coordinator';
import {
  followStatus,
  readFirstStatus,
  startBridgeStatusPolling,
  wireStatusButtons,
} from './status/status_loop';
import { PROGRESS_SUBSCRIBERS, STATUS_CONSUMERS } from './status_followers';
import {
  applyRemoteTutorialCopy,
  isTourRunning,
  maybeStartWalkthrough,
  wireWalkthroughs,
} from './tours/walkthrough';
import { wirePanelShortcuts } from './workspace/panel_shortcuts';
import { openMissionsReview, wireWorkspace, workspace } from './workspace/workspace';
import { wireTargetPickers } from './workspace/workspace_targets';

/**
 * Set by the 'boot splash' step of WIRING and awaited in init before the offers. It is a variable
 * of the module because the steps are run from a table and init has no other hold on that one
 * promise. As long as it is undefined, Promise.allSettled treats it as settled already, so init
 * would go straight on to the offers.
 */
let welcomeGone: Promise<void> | undefined;

/**
 * Binds the page, in one turn: when it is over, every control works. The task layout moves controls about,
 * so it comes first. Each feature brings its own step.
 */
const WIRING: readonly Step[] = [
  ['presses', wirePresses],
  ['focus', wireFocus],
  ['number fields', wireNumberFields],
  ['touch sliders', wireTouchSliders],
  ['phone host', adoptPhoneHost],
  ['published names', () => publish({ QeltPollCoordinator, QeltListSelection })],
  ['AFK amounts', buildAfkAmounts],
  ['language', () => startLanguage({ siteRoot: '../', post: postToEditor })],
  ['task layout', wireWorkspace],
  ['spawner layout', wireDevSpawnerLayout],
  ['app finder', wireAppFinder],
  ['tabs', wireTabs],
  ['view preferences', initViewChrome],
  ['header', () => wireHeader(workspace)],
  ['links', wireLinks],
  ['panel shortcuts', wirePanelShortcuts],
  ['window opacity', wireOpacity],
  ['activity log', () => wireActivity(workspace)],
  ['game log', wireBridgeLog],
  ['question before leaving', wireLeaving],
  ['status followers', () => followStatus(STATUS_CONSUMERS, PROGRESS_SUBSCRIBERS)],
  ['status buttons', wireStatusButtons],
  ['players panel', wirePlayersPanel],
  ['boost scopes', wireScopes],
  ['spawn anchor', wireSpawnAnchor],
  ['level caps', wireLevelCaps],
  ['boost buttons', wireBoostButtons],
  ['game buttons', wireGameButtons],
  ['live toggles', wireLiveToggles],
  ['debug camera', wireDebugCamera],
  ['gameplay toggles', wireFarmingLab],
  ['movement', wireMovement],
  ['movement preset', wireMovementPreset],
  ['ground loot', wireGroundLoot],
  ['rarity', wireRarity],
  ['capacity', wireCapacity],
  ['combat', wireCombat],
  ['vehicles', wireVehicles],
  ['saved positions', wireLocationBookmarks],
  ['challenges', wireChallenges],
  ['item pool list', wireItemPoolList],
  ['item pool spawning', wireItemPoolSpawning],
  ['travel', wireTravel],
  ['travel favorites', wireTravelFavorites],
  ['quick menu', wireQuickMenu],
  ['quick menu pins', wireQuickMenuPins],
  ['give items', wireGiveItems],
  ['item cards', wireItemCards],
  ['serial converter', wireSerialConverter],
  ['serial validator', wireSerialValidator],
  ['inventory', wireInventoryEvents],
  ['saved items', wireSavedItems],
  ['community library', wireCommunityLibrary],
  ['community folders for the lobby', wireAfkCommunityPicker],
  ['code catalogue', wireCatalogue],
  ['code submission', wireCodeSubmission],
  ['missions', wireMissions],
  ['AFK lobby', wireAfkLobby],
  ['AFK hand-offs', wireAfkHandOffs],
  ['remote AFK', wireRemoteAfk],
  ['editor tab', wireEditorTab],
  ['dev spawner', wireDevSpawner],
  ['hoard builder', wireHoardBuilder],
  ...UPKEEP_WIRING,
  ['command check', checkCommands],
  ['target pickers', wireTargetPickers],
  ['panel layout', wirePanelLayout],
  ['walkthroughs', wireWalkthroughs],
  ['missions review', openMissionsReview],
  ['phone header', foldHeaderOnPhone],
  ['phone answers', keepAnswersInSight],
  ['boot splash', () => (welcomeGone = runBootSplash())],
  ['translator', startPageTranslator],
];

/** Reads what the PC keeps for the user. Nobody waits for anybody; who answers false is asked again. */
const LOADS: readonly Step[] = [
  ['window settings load', loadWindowSettings],
  ['movement preset load', loadMovementSettings],
  ['rarity preset load', loadRaritySettings],
  ['saved items load', loadSerialBookmarks],
  ['item pools load', loadItemPools],
  ['travel resources load', loadTravelResources],
  ['travel favorites load', loadTravelFavorites],
  ['saved inventory load', restoreInventorySnapshot],
  ['favorite actors load', loadDevSpawnerFavorites],
  ...UPKEEP_LOADS,
];

/** What comes one after another, beginning with the first look at the game. */
const SEQUENCE: readonly Step[] = [
  ['bridge status', readFirstStatus],
  ['status polling', startBridgeStatusPolling],
];

/** What speaks to the user unasked, once the welcome is gone. */
const OFFERS: readonly Step[] = [
  ['tour texts', applyRemoteTutorialCopy],
  ['first tour', maybeStartWalkthrough],
  // A tour lets them have their turn when it ends.
  ['start notices', () => isTourRunning() || releaseStartNotices()],
];

/**
 * Each await below is a border between phases: what stands after it cannot begin until everything
 * awaited is through. Only the tables wrapped in untilThere get their steps asked again. The
 * wiring, the status sequence and the offers are handed over as they are, so a step that needs
 * another try belongs in one of the wrapped tables, or has to see to it itself.
 */
async function init(): Promise<void> {
  // Must stay ahead of the loads and the status reading. They bring values to controls and
  // followers that the wiring sets up, for example the status followers, which are registered here
  // before readFirstStatus runs.
  runSteps(WIRING);
  // Deliberately not awaited: a slow or repeated read of stored data holds up neither the first
  // status nor the checks. The price is that nothing further down may assume that a load has
  // finished. Saved items or travel favorites can arrive before the first status, after it, or
  // while the welcome is still open.
  runSteps(untilThere(LOADS));
  // Two independent chains. Inside each one the steps keep their order, so polling starts only
  // after the first status has been read. The line is left when the slower chain is done: if the
  // versions take two seconds and the status five, the checks begin after five. A rejection of
  // either chain would end init here, without checks or offers.
  await Promise.all([runInOrder(untilThere(VERSION_LOADS)), runInOrder(SEQUENCE)]);
  // These run after both chains, so they can count on the version reads and the first look at the
  // game having had their turn. They are awaited, and the offers therefore wait for them as well
  // as for the welcome.
  await runInOrder(untilThere(UPKEEP_CHECKS));
  // This wait alone has no limit: the welcome stays until the user closes it.
  await Promise.allSettled([welcomeGone]);
  // The order inside this table matters. The tour texts are applied before a tour can start, and
  // the notices come last because they depend on whether one did. If the first tour is running,
  // isTourRunning() answers true, the right side of || is skipped and the notices stay held.
  // Otherwise they are released at once.
  await runInOrder(OFFERS);
}

// Has to remain the last statement. The call runs the wiring at once, up to the first await, and
// reads the constants above while doing so. Placed higher up, it would reach WIRING before it is
// initialised and reject with a ReferenceError. No caller waits for the result, which is what void
// says; the page works on its own from here.
void init();
