import { resolve } from 'node:path';
import { buildPages } from './pages';

/** Builds the three pages into `dist`. */
export async function main(): Promise<void> {
  const folder = resolve(import.meta.dirname, '../dist');
  await buildPages(folder);
  console.log(`The pages are in ${folder}`);
}
