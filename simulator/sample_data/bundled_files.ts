import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { sampleActors } from './actors';
import { customCatalogue, lootlemonCatalogue, ryxCatalogue, type SampleSerial } from './code_catalogues';
import { sampleItemPools, sampleMaps, sampleStations } from './places';
import { Random } from './random';

export interface Size {
  codes: number;
  actors: number;
  pools: number;
  stations: number;
}

const SMALL: Size = { codes: 120, actors: 260, pools: 260, stations: 400 };
/** What a user with all data has; made for benchmarks and never committed. */
export const LARGE: Size = { codes: 8000, actors: 6000, pools: 3000, stations: 400 };

/** Samples of the data files that come with the apps, by name. The same size always gives the same files. */
export function bundledFiles(size: Size): Record<string, unknown> {
  const ryx = ryxCatalogue(new Random(1), size.codes) as { entries: SampleSerial[] };
  const maps = sampleMaps();
  return {
    'Qeltmod_ryx_codes.json': ryx,
    'Qeltmod_lootlemon_codes.json': lootlemonCatalogue(new Random(2), Math.ceil(size.codes / 3), ryx.entries),
    'custom_bl4_codes.json': customCatalogue(new Random(3)),
    'travelmaps_flat.json': { maps },
    'travelstations.json': { stations: sampleStations(new Random(4), maps, size.stations) },
    'item_pools.json': sampleItemPools(size.pools),
    'dev_spawner_catalog.json': sampleActors(new Random(5), size.actors),
  };
}

/** The data files of a folder that are still these samples. */
export function samplesIn(folder: string): string[] {
  return Object.entries(bundledFiles(SMALL)).flatMap(([name, sample]) => {
    const file = join(folder, name);
    if (!existsSync(file)) return [];
    try {
      // As browsers do, this passes over the byte-order mark that some Windows tools write.
      const content = JSON.parse(new TextDecoder().decode(readFileSync(file)));
      return JSON.stringify(content) === JSON.stringify(sample) ? name : [];
    } catch (error) {
      throw new Error(`${name} holds no valid JSON. ${(error as Error).message}`);
    }
  });
}

/** Writes the samples with their manifest. */
export function writeBundledFiles(folder: string, size = SMALL): void {
  mkdirSync(folder, { recursive: true });
  const texts = Object.entries(bundledFiles(size)).map(
    ([name, content]) => [name, `${JSON.stringify(content, null, 1)}\n`] as const,
  );
  for (const [name, text] of texts) writeFileSync(join(folder, name), text);
  writeFileSync(join(folder, 'catalog_manifest.json'), `${JSON.stringify(manifest(texts), null, 1)}\n`);
}

/**
 * Run by hand, this writes them:
 *   node scripts/run.mjs simulator/sample_data/bundled_files.ts                  the small ones, into src/assets
 *   node scripts/run.mjs simulator/sample_data/bundled_files.ts FOLDER --large   as many as a user may have
 */
export async function main(args: string[]): Promise<void> {
  const folder = args.find((arg) => !arg.startsWith('--')) ?? join(import.meta.dirname, '../../src/assets');
  writeBundledFiles(resolve(folder), args.includes('--large') ? LARGE : SMALL);
}

/** By this list the hosts see which of their copies are out of date. */
function manifest(texts: (readonly [name: string, text: string])[]): object {
  return {
    schema_version: 1,
    data_version: '1.1.1',
    data_version_label: 'data-v1.1.1',
    published_at: '2026-09-21T00:00:00Z',
    min_app_version: '2.11.0',
    files: texts.map(([path, text]) => ({
      id: path.replace(/^Qeltmod_|\.json$/g, ''),
      path,
      sha256: createHash('sha256').update(text).digest('hex'),
      bytes: Buffer.byteLength(text),
      schema_version: 1,
      kind: 'catalog_json',
    })),
  };
}
