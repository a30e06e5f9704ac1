/*
 * Has the Android app fetch newer data files at a tap, then reads the catalogues anew and tells
 * the outcome in the activity log and the result line. The app answers through a published
 * callback, which `waitForDataCatalogRefresh` turns into a promise with a time limit. Where the
 * app offers no such download, only the item codes are read again.
 */
import { byId } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { type LineKind, setLine } from '../../shared/dom/status_text';
import { publish } from '../../shared/publish';
import { errorText } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { hostAssets } from '../frame/android_host';
import { showResult } from '../live/result_line';
import { loadPoolCatalog } from '../pools/pools';
import { loadDevCatalog } from '../spawn/actor_browser';
import { loadTravelCatalog } from '../travel/travel';
import { loadCatalogs } from './catalogue_load';

const FAILED = 'Catalog refresh soft-failed.';

interface RefreshResult {
  ok?: boolean;
  /** The app could not reach its source and kept the files it had. */
  offline?: boolean;
  message?: string;
}

/** Binds the button that looks for newer codes. */
export const wireCatalogueRefresh = () => onPress(byId('refreshCodes'), refreshRemoteDataCatalogs);

/** Lets the Android app download newer data files, and reads them again whatever came of it. */
async function refreshRemoteDataCatalogs(): Promise<void> {
  const host = hostAssets();
  if (!host.refreshDataCatalogs) {
    if (await loadCatalogs()) tell('Reloaded bundled BL4 Codes (native data refresh unavailable).', 'ok');
    else tell(FAILED, 'bad');
    return;
  }
  setLine(byId('catalogStatus'), 'Refreshing data catalogs…');
  // The callback must be in place before the download starts, or an answer given during that call
  // would find nobody waiting.
  const refreshed = waitForDataCatalogRefresh();
  try {
    host.refreshDataCatalogs();
  } catch (error) {
    await loadCatalogs();
    tell(`Catalog refresh failed to start: ${errorText(error)}`, 'bad');
    return;
  }
  const { ok, offline, message } = await refreshed;
  await loadCatalogs();
  await Promise.all([loadTravelCatalog(), loadPoolCatalog(), loadDevCatalog()]);
  // A success that kept the old files shows as a warning, but `ok: false` is bad even with
  // `offline` set, as after a timeout.
  const kind = offline ? 'warning' : 'ok';
  tell(message || (ok ? 'Catalogs refreshed.' : FAILED), ok ? kind : 'bad');
  if (offline) logActivity('Offline/cached catalog manifest kept; last-good files were not wiped.');
}

function tell(message: string, kind: LineKind): void {
  logActivity(message);
  showResult(message, kind);
}

/** What the app reports at the end of its download. */
function waitForDataCatalogRefresh(milliseconds = 180_000): Promise<RefreshResult> {
  // This promise never rejects: a timeout and a payload that is no object both become a result
  // with `ok: false`. Whichever comes first, timer or callback, decides, since a promise settles
  // only once.
  return new Promise((resolve) => {
    const timedOut = { ok: false, offline: true, message: 'Catalog refresh timed out.' };
    const timer = setTimeout(resolve, milliseconds, timedOut);
    publish({
      __qeltDataCatalogRefresh(result: unknown) {
        clearTimeout(timer);
        const told = typeof result === 'object' && result !== null;
        resolve(told ? result : { ok: false, message: 'empty refresh payload' });
      },
    });
  });
}
