import type { Step } from '../../shared/steps';
import { refreshDataCacheInfo, refreshDataCatalogStatusUi, wireDataCatalogs } from './data/catalogs';
import { refreshSavedDataInfo, wireSavedData } from './data/saved_data';
import { wireMobileAnnouncement } from './pairing/announcement';
import { wireMobileGateway } from './pairing/gateway';
import { loadFailureReportingChoice, wireFailureReporting } from './report/failure_reporting';
import { wireReport } from './report/report';
import { wireStartNotices } from './start_notices';
import { checkRez2OnStartup, restoreRememberedUserPaths, wireModInstall } from './updates/mods';
import { checkUpdates, wireUpdates } from './updates/updates';
import { refreshVersionInfo } from './updates/versions_view';

/** Binds the pages for pairing, updates, saved data and reports. */
export const UPKEEP_WIRING: readonly Step[] = [
  ['start notices', wireStartNotices],
  ['mobile gateway', wireMobileGateway],
  ['mobile announcement', wireMobileAnnouncement],
  ['updates', wireUpdates],
  ['mod install', wireModInstall],
  ['data catalogs', wireDataCatalogs],
  ['saved data', wireSavedData],
  ['report', wireReport],
  ['failure reporting', wireFailureReporting],
];

/** One after another: the versions are those of the remembered game folder. */
export const VERSION_LOADS: readonly Step[] = [
  ['remembered paths restore', restoreRememberedUserPaths],
  ['version info load', refreshVersionInfo],
];

export const UPKEEP_LOADS: readonly Step[] = [
  ['saved data info load', refreshSavedDataInfo],
  ['data cache info load', refreshDataCacheInfo],
  ['failure reporting choice load', loadFailureReportingChoice],
];

/** What may lead to a notice. Comes when the game has been looked at. */
export const UPKEEP_CHECKS: readonly Step[] = [
  ['data catalog status', refreshDataCatalogStatusUi],
  ['update check', () => checkUpdates({ startup: true })],
  ['rez2 startup check', checkRez2OnStartup],
];
