import { rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { build, type Plugin } from 'vite';
import { type Size, writeBundledFiles } from '../simulator/sample_data/bundled_files';
import { languageScripts } from '../vite_languages';
import { licenceNotices } from '../vite_notices';
import { partials } from '../vite_partials';

const src = resolve(import.meta.dirname, '../src');
const PAGES = ['index.html', 'desktop/renderer.html', 'desktop/editor/index.html'];

/**
 * Hosts open the pages from files or schemes of their own, where module scripts and credentialed links are refused.
 * Nothing is drawn before the script has run: it rearranges the page, which would be laid out twice, and flicker.
 */
const plainTags: Plugin = {
  name: 'plain-tags',
  transformIndexHtml: {
    order: 'post',
    handler: (html) =>
      html
        .replaceAll('<script type="module" crossorigin', '<script defer blocking="render"')
        .replaceAll(' crossorigin', ''),
  },
};

/** Builds each page into one classic script, into a folder that is emptied first. */
export async function buildPages(folder: string): Promise<void> {
  for (const [index, page] of PAGES.entries()) {
    await build({
      configFile: false,
      root: src,
      base: './',
      publicDir: index ? false : 'assets',
      logLevel: 'warn',
      plugins: [partials(), licenceNotices(), plainTags, index === 0 && languageScripts()],
      build: {
        outDir: folder,
        emptyOutDir: index === 0,
        modulePreload: false,
        cssCodeSplit: false,
        chunkSizeWarningLimit: 4000,
        rollupOptions: { input: resolve(src, page), output: { format: 'iife' } },
      },
    });
  }
}

/**
 * Builds the pages for tests and benchmarks, which neither depend on the lists and game data that this installation
 * ships nor reach the services that it uses: all of them are the simulator's.
 */
export async function buildSamplePages(folder: string, size?: Size): Promise<void> {
  await buildPages(folder);
  writeFileSync(join(folder, 'settings.js'), '');
  rmSync(join(folder, 'desktop/editor/VuzedItems'), { recursive: true, force: true });
  writeBundledFiles(folder, size);
}
