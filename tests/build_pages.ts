import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildSamplePages } from '../scripts/pages';

/** Builds the pages once for this run, into a folder of its own, so that edits meanwhile disturb no test. */
export default async function setup(): Promise<() => void> {
  const folder = mkdtempSync(join(tmpdir(), 'varnokit-pages-'));
  await buildSamplePages(folder);
  process.env.PAGES = folder;
  return () => rmSync(folder, { recursive: true, force: true });
}
