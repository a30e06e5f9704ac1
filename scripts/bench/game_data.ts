/*
 * Measures how long a page takes to turn large game data into the finished record, and how long it
 * is blocked meanwhile. A bare page is built from the measuring code and put in the served folder;
 * it is then reloaded for each run and asked to measure itself. Each figure is the middle one of
 * all runs.
 */
import { writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { build } from 'vite';
import { type Figure, middleOf } from '../bench';
import { withLivePage } from '../live_page';
import type { Measured } from './game_data/page';

export const title = 'Game data: from 50 MB of files to the finished record';

/**
 * An odd number has a true middle: of 11 sorted values, the sixth.
 */
const RUNS = 11;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page, { pc }) => {
    pc.faults.set('game-data.large', {});
    await page.goto('/');
    const runs: Measured[] = [];
    for (let at = 0; at < RUNS; at++) {
      // As for the user, a page loads its data once.
      await page.reload();
      runs.push(await page.evaluate(() => (window as unknown as { measure(): Promise<Measured> }).measure()));
    }
    // Each figure is sorted on its own, so the middles may come from different runs. The ratio is
    // taken within a run first: 600 ms of loading against 500 ms of parsing gives 1.2, below the
    // limit of 1.5.
    const middle = (figure: (run: Measured) => number) => middleOf(runs.map(figure));
    return [
      { name: 'files', value: middle(({ megabytes }) => megabytes), unit: 'MB' },
      { name: 'ready', value: middle(({ loading }) => loading), unit: 'ms' },
      {
        name: 'ready, against parsing alone',
        value: middle(({ loading, parsing }) => loading / parsing),
        unit: '×',
        limit: 1.5,
      },
      {
        name: 'longest pause of the page',
        value: middle(({ longestPause }) => longestPause),
        unit: 'ms',
        limit: 50,
      },
    ];
  }, buildPage);
}

/** A page with nothing on it but the code that reads game data. */
async function buildPage(folder: string): Promise<void> {
  // The project's own Vite settings are left out, and what already lies in the folder is kept. The
  // iife format gives a plain script that runs as soon as it is loaded and sets window.measure.
  await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      outDir: folder,
      emptyOutDir: false,
      lib: {
        entry: resolve(import.meta.dirname, 'game_data/page.ts'),
        formats: ['iife'],
        name: 'bench',
        // The script tag of index.html below asks for this very name.
        fileName: () => 'bench.js',
      },
    },
  });
  writeFileSync(join(folder, 'index.html'), '<!doctype html><head><script src="bench.js"></script></head>');
}
