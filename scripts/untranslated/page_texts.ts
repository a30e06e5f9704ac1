import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { ShownText } from '../../tests/shown_texts';

/** Runs the browser journeys, all or those whose files are named, and answers what the pages showed meanwhile. */
export function pageTexts(journeys: string[]): Map<string, string> {
  const folder = mkdtempSync(join(tmpdir(), 'varnokit-texts-'));
  const file = join(folder, 'shown.jsonl');
  try {
    const playwright = createRequire(import.meta.url).resolve('@playwright/test/cli');
    const { status } = spawnSync(process.execPath, [playwright, 'test', '--reporter=dot', ...journeys], {
      env: { ...process.env, SHOWN_TEXTS: file },
      stdio: 'inherit',
    });
    if (status !== 0) console.warn('Some journeys failed: what they would have shown is not listed.');
    const lines = readFileSync(file, 'utf8').split('\n').filter(Boolean);
    return new Map(lines.map((line): ShownText => JSON.parse(line)));
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
