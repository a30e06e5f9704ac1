/*
 * Starts the phone page by running a list of named steps that bind its features, load what was
 * saved and then connect. The language step is started on its own; the long list waits until
 * readSavedConnection has settled, and begins even when that rejects. The operations step assigns
 * over what the shared operations object holds, so a step that wraps applyStatus,
 * updateConnectionChrome or showScreen has to come later, or its wrapper is lost. Saved movement,
 * bookmarks, quick menu and connection are loaded behind the steps that bind those features, and
 * reconnect comes later still, when the catalogue hooks are in place.
 */
import { startPageTranslator } from '../i18n/page_translator';
import { startLanguage } from '../i18n/runtime';
import { wireFocus } from '../shared/dom/focus';
import { wireNumberFields } from '../shared/dom/number_fields';
import { wirePresses } from '../shared/dom/press';
import { QeltRyxCodesForm } from '../shared/game/catalogue';
import { QeltRyxDlcContract } from '../shared/game/content_packs';
import { publish } from '../shared/publish';
import { readMissing, untilThere } from '../shared/read_until_there';
import { runSteps, type Step } from '../shared/steps';
import { wireAfk } from './afk/afk';
import { initBookmarks, wireBookmarks } from './codes/bookmarks';
import { wireBookmarkPull } from './codes/bookmarks_pull';
import { loadMissingCatalogs } from './codes/catalogue_load';
import { wireCodes } from './codes/codes';
import { loadConnection, reconnect, wireConnection } from './connection/connect';
import { updateConnectionChrome } from './connection/connection_view';
import { readSavedConnection } from './connection/saved_connection';
import { applyStatus } from './connection/status';
import { wireTargets } from './connection/targets';
import { readActivity, renderActivity } from './frame/activity';
import { wireAppFinder } from './frame/finder';
import { setLiveEnabled } from './frame/live_controls';
import { showScreen, wireNavigation, wireSupport } from './frame/screens';
import { initHoard } from './hoard/hoard';
import { wireHome } from './home/home';
import { wireInventory } from './inventory/inventory';
import { wireBoost } from './live/boost';
import { wireChallenges } from './live/challenges';
import { loadMovement, wireMovement } from './live/movement';
import { wireMovementPicks } from './live/movement_picks';
import { wireReadback } from './live/readback';
import { wireLiveActions } from './live/runner';
import { wireScopeSummary } from './live/scope_summary';
import { wireSerialSender } from './live/serial_sender';
import { wireFeedback } from './more/feedback';
import { requestUpdateCheck, wireUpdate } from './more/update';
import { after, operations } from './operations';
import { wirePairing } from './pairing/pairing';
import { loadPoolCatalog, wirePools } from './pools/pools';
import { wireQuickMenu } from './quick_menu/quick_menu';
import { loadQuick } from './quick_menu/quick_sync';
import { loadDevCatalog } from './spawn/actor_browser';
import { wireSpawnRisk } from './spawn/risk';
import { wireDevSpawner } from './spawn/spawn';
import { wireSubmission } from './submission/submission';
import { loadTravelCatalog, wireTravel } from './travel/travel';
import { wireXyzBookmarks } from './travel/xyz_bookmarks';
import { wireWindowsTools } from './windows_tools/windows_tools';

/** The start of the page, in order. Each feature brings its own step. */
const STEPS: readonly Step[] = [
  ['presses', wirePresses],
  ['focus', wireFocus],
  ['number fields', wireNumberFields],
  ['operations', () => Object.assign(operations, { applyStatus, updateConnectionChrome, showScreen })],
  ['catalogue rules', () => publish({ QeltRyxDlcContract, QeltRyxCodesForm })],
  ['navigation', wireNavigation],
  ['home screen', wireHome],
  ['app finder', wireAppFinder],
  ['connection', wireConnection],
  ['pairing', wirePairing],
  ['player targets', wireTargets],
  ['item codes', wireCodes],
  ['code submission', wireSubmission],
  ['serial bookmarks', wireBookmarks],
  ['bookmark pull', wireBookmarkPull],
  ['movement', wireMovement],
  ['movement picks', wireMovementPicks],
  ['live actions', wireLiveActions],
  ['boost screen', wireBoost],
  ['serial sender', wireSerialSender],
  ['player readback', wireReadback],
  ['boost receivers', wireScopeSummary],
  ['challenges', wireChallenges],
  ['quick menu', wireQuickMenu],
  ['inventory', wireInventory],
  ['travel', wireTravel],
  ['saved positions', wireXyzBookmarks],
  ['item pools', wirePools],
  ['spawner risk', wireSpawnRisk],
  ['dev spawner', wireDevSpawner],
  ['hoard builder', initHoard],
  ['AFK lobby', wireAfk],
  ['app update', wireUpdate],
  ['feedback', wireFeedback],
  ['activity log', readActivity],
  ['live controls', setLiveEnabled],
  ['movement preset', loadMovement],
  ['saved bookmarks', initBookmarks],
  ['saved quick menu', loadQuick],
  ['saved connection', loadConnection],
  ['activity view', renderActivity],
  ...untilThere([
    ['code catalogue', loadMissingCatalogs],
    ['travel catalogue', loadTravelCatalog],
    ['item pool catalogue', loadPoolCatalog],
    ['actor catalogue', loadDevCatalog],
  ]),
  [
    'missing catalogues',
    () => {
      // The wrapper goes around the showScreen that the operations step put in, so it takes effect
      // for calls made through the operations object, such as operations.showScreen('boost') in
      // the serial sender; a direct call of the imported function passes it by. That call first
      // shows the screen and then runs readMissing with the same arguments, unless the answer was
      // false: a name without a screen triggers no read. Running this step twice would stack two
      // wrappers and call readMissing twice per screen.
      after('showScreen', readMissing);
      // The operations step leaves gameCameOnline alone, so this wraps the empty default or what
      // earlier steps have joined to it. The default answers undefined, which is not false, so
      // readMissing still gets its turn. Registering here, ahead of the reconnect step, matters: a
      // game that comes online through that reconnect would otherwise be announced before anyone
      // listens for it.
      after('gameCameOnline', readMissing);
    },
  ],
  ['update check', requestUpdateCheck],
  ['reconnect', reconnect],
  ['support button', wireSupport],
  ['Windows tools', wireWindowsTools],
  ['page translator', startPageTranslator],
];

// The language needs no secrets, and its texts can load meanwhile.
runSteps([['language', startLanguage]]);
// The secrets of the connection are unsealed next: from then on every step finds them in their place.
readSavedConnection().finally(() => runSteps(STEPS));
