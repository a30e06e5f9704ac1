import { numberText } from '../../i18n/number_text';
import { byId } from '../../shared/dom/elements';
import { letSettle } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import {
  CATALOGUE_FILES,
  type CodeCatalogRow,
  mergeCatalogues,
  readCatalogue,
} from '../../shared/game/catalogue_rows';
import { prepareInTurns } from '../../shared/game/catalogue_search';
import { errorText } from '../../shared/text';
import { inTurns } from '../../shared/turns';
import { logActivity } from '../frame/activity';
import { hostAssets } from '../frame/android_host';
import { operations } from '../operations';
import { state } from '../state';
import { readBundledAssetText } from './bundled_files';

interface LoadedFile {
  label: string;
  rows: CodeCatalogRow[];
  error?: string;
}

let files: LoadedFile[] = [];

/** Reads all item codes that the app has, shows them, and answers whether every file was there. */
export async function loadCatalogs(): Promise<boolean> {
  setLine(byId('catalogStatus'), 'Loading catalog…');
  files = await Promise.all(CATALOGUE_FILES.map((file, at) => loadCatalogFile(file, files[at])));
  await showCatalogs();
  return isWhole();
}

/** Reads the files that are not there yet, and answers whether all are. */
export async function loadMissingCatalogs(): Promise<boolean> {
  if (!files.length) return loadCatalogs();
  const before = files;
  const again = await Promise.all(
    CATALOGUE_FILES.map((file, at) => (before[at]!.error ? loadCatalogFile(file, before[at]) : before[at]!)),
  );
  // A refresh may have read them all meanwhile.
  if (before === files && again.some(({ error }, at) => !error && before[at]!.error)) {
    files = again;
    letSettle(byId('codeRows'));
    await showCatalogs();
  }
  return isWhole();
}

const isWhole = () => files.every(({ error }) => !error);

async function showCatalogs(): Promise<void> {
  const status = byId('catalogStatus');
  state.codes = mergeCatalogues(files.map(({ rows }) => rows));
  operations.populateFilters();
  operations.filterCodes();
  const errors = files.flatMap(({ label, error }) => (error ? `${label}: ${error}` : [])).join(' · ');
  if (!state.codes.length) {
    const message = `Bundled catalog unavailable: ${errors || 'no valid @U serials found in assets'}`;
    setLine(status, message, 'bad');
    logActivity(message);
    return;
  }
  const counts = files.map(({ label, rows }) => `${label} ${rows.length}`).join(' · ');
  const summary = `${totalAndOrigin()} · ${counts}`;
  if (errors) setLine(status, `${summary} · warnings: ${errors}`, 'warning');
  else setLine(status, summary);
  await prepareInTurns(state.codes);
}

/** A file that fails costs only its own codes, and none that it has given `before`. */
async function loadCatalogFile(
  { file, source, label }: (typeof CATALOGUE_FILES)[number],
  before?: LoadedFile,
): Promise<LoadedFile> {
  try {
    return { label, rows: await inTurns(readCatalogue(await readBundledAssetText(file), source)) };
  } catch (error) {
    console.warn('[QELT]', file, 'is not loaded:', error);
    return { label, rows: before?.rows ?? [], error: errorText(error) };
  }
}

/** How many codes there are, and where they come from: the app itself, or copies that it has downloaded since. */
function totalAndOrigin(): string {
  const host = hostAssets();
  const total = numberText(state.codes.length);
  let cached = 0;
  let version = '';
  try {
    cached = CATALOGUE_FILES.filter(({ file }) => host.hasCachedCatalog?.(file)).length;
    const data = JSON.parse(String(host.getDataCatalogStatus?.() ?? 'null'));
    if (data?.dataVersion && !data.__qeltAssetError) version = ` · ${data.dataVersion}`;
  } catch {
    // The note only tells more where the app can.
  }
  return cached
    ? `${total} codes (cache ${cached}/${CATALOGUE_FILES.length}${version})`
    : `${total} codes (bundled${version})`;
}
