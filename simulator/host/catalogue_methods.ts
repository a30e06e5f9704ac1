import { bundledFile, bundledManifest } from './data_files';
import type { Host } from './desktop_app';
import { type HostTable, refused } from './table';

type CatalogueMethod =
  | 'loadBl4Catalog'
  | 'refreshRyxCatalog'
  | 'submitRyxCode'
  | 'readDevSpawnerCatalog'
  | 'readResourceJson'
  | 'getTutorialCopy'
  | 'refreshDataCatalogs'
  | 'getDataCatalogStatus'
  | 'getDataCacheInfo'
  | 'openDataCacheFolder'
  | 'clearDataCatalogCache';

const OFFLINE = 'No internet connection.';

/** The data files that the app comes with, its newer copies of them, and the item-code catalogue they make up. */
export function catalogueMethods(host: Host): Pick<HostTable, CatalogueMethod> {
  const { pc, documents } = host;
  const offline = () => pc.faults.active.has('internet.off');
  /** Which data files have a downloaded copy. The copies are the built-in files: there are no newer ones. */
  const downloaded = () => documents.read<string[]>('downloaded', []);
  const cache = () => ({
    ok: true,
    path: 'C:\\Users\\Player\\AppData\\Roaming\\Varnokit\\data',
    fileCount: downloaded().length,
    bytes: downloaded().reduce((sum, name) => sum + bundledFile(name).length, 0),
  });
  const refreshReport = (updated: string[], skipped: string[]) => {
    const { data_version_label: dataVersion, published_at: publishedAt } = bundledManifest();
    return {
      dataVersion,
      publishedAt,
      checkedAt: new Date().toISOString(),
      manifestUrl: `${pc.url}catalog_manifest.json`,
      cacheDir: cache().path,
      updated,
      skipped,
      failed: [],
      warnings: [],
    };
  };
  return {
    loadBl4Catalog: () => ({ ok: true, ...host.catalogue() }),
    refreshRyxCatalog() {
      if (offline()) return refused(OFFLINE);
      documents.write('catalogue', { refreshed: true });
      const catalogue = host.catalogue();
      return { ok: true, ...catalogue, refreshed: catalogue.counts?.ryx ?? 0 };
    },
    submitRyxCode(submission) {
      if (offline()) return refused(OFFLINE);
      const missing = (['listing', 'name', 'creator', 'base85'] as const).filter(
        (field) => !submission[field],
      );
      if (missing.length) return refused(`Missing: ${missing.join(', ')}.`);
      const { imageBase64: _picture, ...kept } = submission;
      documents.write('submissions', [...documents.read<object[]>('submissions', []), kept]);
      return { ok: true };
    },
    readResourceJson: (name) => ({ ok: true, data: JSON.parse(bundledFile(name)) }),
    readDevSpawnerCatalog: () => ({ ok: true, data: JSON.parse(bundledFile('dev_spawner_catalog.json')) }),
    getTutorialCopy: () => ({
      ok: true,
      source: 'bundled',
      data: { layout_revision: 2, layout: 'workspace', tours: {} },
    }),
    async refreshDataCatalogs({ quiet }) {
      if (offline()) return { ...refused(`${OFFLINE} The kept data files stay in use.`), offline: true };
      const before = downloaded();
      const { files } = bundledManifest();
      host.send('onDataCatalogProgress', { phase: 'manifest' });
      for (const { id } of files) {
        host.send('onDataCatalogProgress', { id, phase: 'download' });
        await new Promise((resolve) => setTimeout(resolve, 150));
      }
      const paths = files.map(({ path }) => path);
      documents.write('downloaded', paths);
      const isNew = (path: string) => !before.includes(path);
      const report = refreshReport(
        paths.filter(isNew),
        paths.filter((path) => !isNew(path)),
      );
      const result = { ok: true, ...report };
      documents.write('last_refresh', report);
      host.send('onDataCatalogRefreshed', { ...result, quiet });
      return result;
    },
    getDataCatalogStatus() {
      const { data_version_label: dataVersion } = bundledManifest();
      const count = downloaded().length;
      const message = count ? `${count} downloaded data file(s) in use.` : 'Using the built-in data files.';
      return { ok: true, message, ...documents.read<object>('last_refresh', { dataVersion }) };
    },
    getDataCacheInfo: () => cache(),
    openDataCacheFolder: () => cache(),
    clearDataCatalogCache() {
      documents.write('downloaded', []);
      return cache();
    },
  };
}
