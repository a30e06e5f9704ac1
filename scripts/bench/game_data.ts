import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { chromium } from '@playwright/test';
import { build } from 'vite';
import { builtPages } from '../../simulator/built_pages';
import { ownAddress, startSimulator } from '../../simulator/simulator';
import type { Figure } from '../bench';
import { findChromium } from '../chromium.mjs';
import type { Measured } from './game_data/page';

export const title = 'Game data: from 50 MB of files to the finished record';

const RUNS = 7;

export async function run(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'varnokit-bench-'));
  const simulator = await startSimulator({
    host: ownAddress(),
    port: 5173,
    pages: builtPages(folder),
    folder,
  });
  const browser = await chromium.launch({ executablePath: findChromium() ?? '' });
  try {
    await buildPage(folder);
    simulator.pc.faults.set('game-data.large', {});
    const page = await browser.newPage();
    await page.goto(simulator.url);
    const runs: Measured[] = [];
    for (let at = 0; at < RUNS; at++) {
      // As for the user, a page loads its data once.
      await page.reload();
      runs.push(await page.evaluate(() => (window as unknown as { measure(): Promise<Measured> }).measure()));
    }
    const middle = (figure: (run: Measured) => number) => runs.map(figure).sort((a, b) => a - b)[RUNS >> 1]!;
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
  } finally {
    await browser.close();
    simulator.close();
    rmSync(folder, { recursive: true, force: true });
  }
}

/** A page with nothing on it but the code that reads game data. */
async function buildPage(folder: string): Promise<void> {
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
        fileName: () => 'bench.js',
      },
    },
  });
  writeFileSync(join(folder, 'index.html'), '<!doctype html><head><script src="bench.js"></script></head>');
}
