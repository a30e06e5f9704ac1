import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { samplesIn } from '../simulator/sample_data/bundled_files';
import { faultsInSettings } from './check_settings';
import { buildPages } from './pages';

/** Builds the three pages into `dist`. */
export async function main(): Promise<void> {
  const folder = resolve(import.meta.dirname, '../dist');
  await buildPages(folder);
  console.log(`The pages are in ${folder}`);
  const settings = resolve(folder, 'settings.js');
  const faults = existsSync(settings) ? faultsInSettings(readFileSync(settings, 'utf8')) : [];
  if (faults.length)
    console.warn(`
Something is wrong with src/assets/settings.js, so the pages use addresses of the simulator:
  ${faults.join('\n  ')}`);
  const samples = samplesIn(folder);
  if (!samples.length) return;
  console.log(`
These lists are invented samples, and what they name means nothing to a real game:
  ${samples.join('\n  ')}
Replace them in src/assets before others use the pages. README.md tells which game data are needed, too.`);
}
