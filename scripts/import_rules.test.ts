import { readdirSync, readFileSync } from 'node:fs';
import { dirname, relative, resolve } from 'node:path';
import { expect, it } from 'vitest';

const src = resolve(import.meta.dirname, '../src');

/** Which areas of `src` an area may import, besides itself. */
const MAY_IMPORT: Record<string, string[]> = {
  shared: [],
  i18n: ['shared'],
  bridges: ['shared'],
  phone: ['shared', 'i18n', 'bridges'],
  desktop: ['shared', 'i18n', 'bridges', 'desktop/shell'],
  'desktop/shell': ['shared', 'i18n', 'bridges'],
  'desktop/editor': ['shared', 'i18n', 'bridges'],
};

const areaOf = (file: string) =>
  Object.keys(MAY_IMPORT)
    .sort((a, b) => b.length - a.length)
    .find((area) => file.startsWith(`${area}/`));

it('keeps every area to the imports it may have', () => {
  const wrong: string[] = [];
  for (const name of readdirSync(src, { recursive: true, encoding: 'utf8' })) {
    const file = name.replaceAll('\\', '/');
    const area = areaOf(file);
    if (!file.endsWith('.ts') || !area) continue;
    const text = readFileSync(resolve(src, file), 'utf8');
    for (const [, target] of text.matchAll(/(?:from|import)\s*\(?\s*'(\.[^']+)'/g)) {
      const imported = relative(src, resolve(src, dirname(file), target!)).replaceAll('\\', '/');
      // A test may use the tools around the pages too.
      if (imported.startsWith('../') && file.endsWith('.test.ts')) continue;
      const importedArea = areaOf(imported) ?? imported;
      if (importedArea !== area && !MAY_IMPORT[area]!.includes(importedArea))
        wrong.push(`${file} → ${imported}`);
    }
  }
  expect(wrong).toEqual([]);
});
