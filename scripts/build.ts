import { resolve } from 'node:path';
import { samplesIn } from '../simulator/sample_data/phone';
import { buildPages } from './pages';

/** Builds the three pages into `dist`. */
export async function main(): Promise<void> {
  const folder = resolve(import.meta.dirname, '../dist');
  await buildPages(folder);
  console.log(`The pages are in ${folder}`);
  const samples = samplesIn(folder);
  if (!samples.length) return;
  console.log(`
These lists are invented samples, and what they name means nothing to a real game:
  ${samples.join('\n  ')}
Replace them in src/assets before others use the pages. README.md tells which game data are needed, too.`);
}
