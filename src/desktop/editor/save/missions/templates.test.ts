import { afterEach, expect, test, vi } from 'vitest';
// Compiled here, so that the tests' own imports of it take no time.
import './templates';

const sets = (count: number) =>
  Array.from({ length: count }, (_, at) => `missionset_side_${at}: {}`).join('\n');

/** A page that has loaded nothing yet, beside a server with these files. */
async function page(files: Record<string, string>) {
  vi.resetModules();
  vi.stubGlobal('location', { protocol: 'http:' });
  vi.stubGlobal('fetch', async (address: string) => {
    const text = files[address.split('?')[0]!];
    return new Response(text, { status: text === undefined ? 404 : 200 });
  });
  const { loadMissionSources } = await import('./templates');
  return async () => Object.keys((await loadMissionSources()).templates ?? {}).length;
}

afterEach(() => vi.unstubAllGlobals());

test('a hosted copy that has shrunk below thirty sets does not replace the last sound one', async () => {
  const files = { '/templates/missions.yaml': sets(31) };
  const countSets = await page(files);
  expect(await countSets()).toBe(31);
  files['/templates/missions.yaml'] = sets(29);
  expect(await countSets()).toBe(31);
  files['/templates/missions.yaml'] = sets(30);
  expect(await countSets()).toBe(30);
});

test('an error page is passed over for the site’s copy, and the host’s file comes before both', async () => {
  const countSets = await page({
    '/templates/missions.yaml': '<p>Welcome</p>',
    '../VuzedItems/data/missions.yaml': sets(2),
  });
  expect(await countSets()).toBe(2);
  vi.stubGlobal('IS_ELECTRON_APP', true);
  vi.stubGlobal('electronAPI', {
    getAppPath: async () => 'C:\\App',
    getResourcesPath: async () => '',
    fileExists: async (path: string) => path === 'C:\\App\\..\\VuzedItems\\data\\missions.yaml',
    readFile: async () => sets(3),
  });
  expect(await countSets()).toBe(3);
});
