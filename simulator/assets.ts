import { join, resolve } from 'node:path';

const SOURCE = resolve(import.meta.dirname, '../src/assets');

/**
 * A file or folder of those that come with the pages. Tests and benchmarks name the folder of their own pages in
 * `PAGES`: there these are samples, whatever this installation ships.
 */
export const assetPath = (...names: string[]) => join(process.env.PAGES ?? SOURCE, ...names);
