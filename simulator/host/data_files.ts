import { existsSync, readFileSync } from 'node:fs';
import { assetPath } from '../assets';

const NAME = /^\w+\.json$/;

interface Manifest {
  data_version: string;
  data_version_label: string;
  published_at: string;
  files: { id: string; path: string; bytes: number }[];
}

/** The text of a data file that comes with the apps. Throws when there is none of this name. */
export function bundledFile(name: string): string {
  const file = assetPath(name);
  if (!NAME.test(name) || !existsSync(file)) throw new Error(`There is no data file ${name}.`);
  // Unlike `readFileSync(file, 'utf8')`, this drops a byte-order mark, at which JSON.parse fails.
  return new TextDecoder().decode(readFileSync(file));
}

export const bundledManifest = () => JSON.parse(bundledFile('catalog_manifest.json')) as Manifest;
