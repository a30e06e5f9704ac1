/*
 * Refreshes the downloaded data catalogs, shows and clears their cache, and writes what the host
 * tells into status lines. A refresh is started by a button or announced by a host event, and an
 * answered one ends in `followRefresh` either way. That shows the result, rereads the details and
 * the cache size, and reloads the lists built on the data if files were updated. Progress events
 * write to the same lines in the meantime, so the final texts have to come after them.
 */
import {
  type CacheInfo,
  callHost,
  type DataRefresh,
  type DataStatus,
  type HostEvents,
  hostOffers,
  onHost,
  wasSilent,
} from '../../../bridges/desktop_contract';
import { confirmAction } from '../../../shared/dom/dialogs';
import { all, byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import type { LineKind } from '../../../shared/dom/status_text';
import { isUnknown } from '../../../shared/outcome';
import { reloadBl4Catalog } from '../../items/catalogue/catalogue_load';
import { setBl4Status } from '../../items/catalogue/catalogue_status';
import { loadItemPools } from '../../live/item_pools/pool_list';
import { loadTravelResources } from '../../live/travel/travel';
import { reloadDevSpawnerCatalog } from '../../spawning/actors/actor_store';
import { say, sayUnknown, showReply, wentUnanswered } from '../host_results';
import { formatBytes, formatDataCatalogDetail, refreshKind } from './data_texts';

const SUMMARY = 'dataCatalogSummary';

/**
 * A missing `ok` is a state of its own, not a refusal: `UNSAID` has a text for it and
 * `refreshKind` may leave it without a colour.
 */
type Status = DataStatus & { ok?: boolean; message?: string };

/** What is said of a status that comes without words, by its `ok`. */
const UNSAID = {
  true: 'Data catalog refresh finished.',
  false: 'The data catalogs were not refreshed.',
  undefined: 'Data catalogs not checked yet.',
};

/** Binds the refreshing of the data files that are published apart from the app, and their cache. */
export function wireDataCatalogs(): void {
  onPress(byId('refreshDataCatalogsBtn'), () => refreshQeltDataCatalogs());
  onPress(byId('bl4RefreshCatalogsBtn'), () => refreshQeltDataCatalogs({ fromBl4: true }));
  // The reply to opening the folder carries the cache's figures too, so the same function draws
  // it.
  onPress(byId('dataCacheOpenBtn'), async () => renderDataCacheInfo(await callHost('openDataCacheFolder')));
  onPress(byId('dataCacheClearBtn'), clearDataCatalogCache);
  onHost('onDataCatalogProgress', showProgress);
  // An event without a payload becomes `{}`, which reads as 'Data catalogs not checked yet.'
  onHost('onDataCatalogRefreshed', (result) => void followRefresh(result ?? {}, result?.quiet));
}

function showDetail(status: Status): void {
  const detail = formatDataCatalogDetail(status);
  say('dataCatalogDetail', detail);
  say('bl4DataCatalogStatus', `Data catalogs: ${detail}`);
}

function applyDataCatalogStatusUi(status: Status, quiet = false): void {
  // The template turns `ok` into one of the keys 'true', 'false' and 'undefined'. It is used just
  // when the host sent neither a status line nor a message.
  const message = status.statusLine || status.message || UNSAID[`${status.ok}`];
  // Only a quiet success gets the startup prefix; a quiet failure keeps its plain text.
  say(SUMMARY, quiet && status.ok ? `Startup data check: ${message}` : message, refreshKind(status));
  showDetail(status);
}

async function readStatus() {
  const status = await callHost('getDataCatalogStatus');
  // A feature that the host lacks is no news. Other failures go to the console, since the callers
  // here leave the status lines as they are.
  if (!status.ok && status.failure !== 'missing')
    console.warn('[QELT] data catalog status failed:', status.message);
  return status;
}

async function readDetail(): Promise<void> {
  const status = await readStatus();
  if (status.ok) showDetail(status);
}

/** Shows which data files are in use. Answers false when the host was silent. */
export async function refreshDataCatalogStatusUi(): Promise<boolean> {
  const status = await readStatus();
  if (status.ok) applyDataCatalogStatusUi(status);
  return !wasSilent(status);
}

/** The status that is read afterwards fills the details only: it would wipe out the news of a failed refresh. */
async function followRefresh(result: Status, quiet = false): Promise<void> {
  applyDataCatalogStatusUi(result, quiet);
  await Promise.all([readDetail(), refreshDataCacheInfo()]);
  // `??` passes over null and undefined only, so a count of 0 wins over the list and nothing is
  // reloaded. With neither count nor list nothing is reloaded either.
  if (result.updatedCount ?? result.updated?.length)
    await Promise.all([loadItemPools(), loadTravelResources(), reloadDevSpawnerCatalog()]);
}

function showProgress(progress: HostEvents['onDataCatalogProgress'] | undefined): void {
  const usual = {
    download: `Downloading ${progress?.id || 'catalog'}...`,
    manifest: 'Fetching catalog manifest...',
  };
  // The host's own words come first, then a phrase for the phase: 'download' with the id `maps`
  // gives 'Downloading maps...'. With neither, the lines stay as they are.
  const message = progress?.message || (progress?.phase && usual[progress.phase]);
  if (!message) return;
  say(SUMMARY, message, 'warning');
  say('bl4DataCatalogStatus', `Data catalogs: ${message}`);
}

async function refreshQeltDataCatalogs({ fromBl4 = false } = {}): Promise<void> {
  const tell = (text: string, kind?: LineKind) => {
    say(SUMMARY, text, kind);
    if (fromBl4) setBl4Status(text, kind);
  };
  // Checked before the buttons are disabled, so this way out has nothing to restore.
  if (!hostOffers('refreshDataCatalogs'))
    return tell('Catalog refresh is not available in this app build.', 'bad');
  setRefreshing(true);
  try {
    tell('Refreshing QELT data catalogs (manifest + changed JSON)...', 'warning');
    const result = await callHost('refreshDataCatalogs', { quiet: false, retries: 3 });
    // Covers the failures other than a refusal. A refusal is an answer, so it goes on below and is
    // shown with its record.
    if (wentUnanswered(result)) {
      tell(`Data catalog refresh failed: ${result.message}`, 'bad');
      // Its progress still stands there.
      say('bl4DataCatalogStatus', 'Data catalogs: not checked yet.');
      // The `await` matters: without it `finally` would enable the buttons before the details were
      // read.
      return await readDetail();
    }
    showReply(refreshRecord(result));
    // After a refusal the catalogue isn't reloaded, yet this is true, so that the refusal still
    // reaches the BL4 line. It is false when the reload itself failed, and the line is then not
    // overwritten.
    const isReadable = !result.ok || (await reloadBl4Catalog());
    // The catalogue's own line says how many codes there are, but not that some files are old.
    const kind = refreshKind(result);
    if (fromBl4 && isReadable && kind !== 'ok') setBl4Status(result.message || UNSAID[`${result.ok}`], kind);
    // Awaited inside the `try`, so the buttons stay disabled until the dependent lists have been
    // reloaded.
    await followRefresh(result);
  } finally {
    setRefreshing(false);
  }
}

function setRefreshing(refreshing: boolean): void {
  for (const button of all<HTMLButtonElement>('#refreshDataCatalogsBtn, #bl4RefreshCatalogsBtn'))
    button.disabled = refreshing;
}

/**
 * Picks the fields worth showing. Absent ones become null or an empty list, so the output has the
 * same keys after each refresh.
 */
function refreshRecord(result: DataRefresh): object {
  const { dataVersion = null, publishedAt = null, checkedAt = null, manifestUrl = null } = result;
  const { updated = [], skipped = [], failed = [], warnings = [], cacheDir = null } = result;
  return { dataVersion, publishedAt, checkedAt, manifestUrl, updated, skipped, failed, warnings, cacheDir };
}

/** Shows how much the downloaded files take. Answers false when the host was silent. */
export async function refreshDataCacheInfo(): Promise<boolean> {
  // A host without this feature isn't a silent one, so the answer is true and the line stays
  // untouched.
  if (!hostOffers('getDataCacheInfo')) return true;
  const cache = await callHost('getDataCacheInfo');
  renderDataCacheInfo(cache);
  return !wasSilent(cache);
}

/**
 * Draws the replies of three calls: reading the cache, opening its folder and clearing it. A file
 * count of 0, or none at all, reads as an empty cache and gets no colour.
 */
function renderDataCacheInfo(cache: CacheInfo & { ok: boolean; message: string }): void {
  const { ok, message, fileCount, bytes, path } = cache;
  const line = 'dataCacheSummary';
  if (!ok) say(line, message || 'Catalog cache check failed.', 'bad');
  else if (fileCount)
    say(line, `${fileCount} downloaded cache file(s) · ${formatBytes(bytes)} · ${path}`, 'ok');
  else say(line, `Catalog cache is empty. Bundled offline data remains available. · ${path}`);
}

async function clearDataCatalogCache(): Promise<void> {
  const message = [
    'Clear downloaded BL4/catalog cache?',
    'Saved bookmarks, favorites, presets, and backups are not affected. Bundled offline catalogs remain available.',
  ].join('\n\n');
  if (!(await confirmAction({ message, action: 'Clear Catalog Cache', danger: true }))) return;
  const reply = await callHost('clearDataCatalogCache');
  // Whether the files are gone is open here, so the cache is read again to show what is really
  // there.
  if (isUnknown(reply)) {
    sayUnknown(SUMMARY, 'The catalog cache may have been cleared.', reply);
    await refreshDataCacheInfo();
    return;
  }
  // Drawn before the refusal is handled, so the cache line also reports a failed clearing.
  renderDataCacheInfo(reply);
  if (!reply.ok) return say(SUMMARY, reply.message || 'The catalog cache was not cleared.', 'bad');
  say(SUMMARY, 'Downloaded catalog cache cleared. Refresh Catalogs to download current data again.', 'ok');
  // The details include the number of cached files, which the clearing has changed.
  await readDetail();
}
