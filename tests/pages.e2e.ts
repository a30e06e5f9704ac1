import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, test } from './fixtures';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

interface Finding {
  id: string;
  impact: string;
  nodes: { target: string[]; failureSummary: string }[];
}

for (const [name, address] of [
  ['phone controller', '/'],
  ['desktop tools', '/desktop/renderer.html?host=pc&nosplash=1'],
  ['editor', '/desktop/editor/index.html'],
  ['simulator', '/simulator/'],
] as const) {
  test(`the ${name} page opens without an error, for everybody`, async ({ page }) => {
    const errors: string[] = [];
    page.on('pageerror', (error) => errors.push(error.message));
    await page.goto(address);
    await expect(page).toHaveTitle(/Varnokit/);
    await page.waitForLoadState('networkidle');
    await page.evaluate(axe);
    const serious = await page.evaluate(async () => {
      const { violations } = await (
        window as unknown as { axe: { run(): Promise<{ violations: Finding[] }> } }
      ).axe.run();
      return violations
        .filter(({ impact }) => impact === 'serious' || impact === 'critical')
        .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.target} ${node.failureSummary}`));
    });
    expect(serious).toEqual([]);
    expect(errors).toEqual([]);
  });
}

test('the built editor works from a file, without any server', async ({ page }) => {
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.message));
  await page.goto(pathToFileURL(join(process.env.PAGES!, 'desktop/editor/index.html')).href);
  const file = { name: 'export.yaml', mimeType: 'text/yaml', buffer: Buffer.from('level: 50\n') };
  await page.getByLabel('Select .sav').setInputFiles(file);
  await expect(page.getByRole('textbox', { name: 'Decrypted YAML' })).toContainText('level: 50');
  expect(errors).toEqual([]);
});
