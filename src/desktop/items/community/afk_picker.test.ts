// @vitest-environment happy-dom

import { beforeAll, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { byId } from '../../../shared/dom/elements';
import { wireAfkCommunityPicker } from './afk_picker';

const appendLoot = vi.hoisted(() => vi.fn(() => ({ ok: true, message: '' })));
vi.mock('../../afk/settings', () => ({ appendLoot }));

let folder: object;

async function press(id: string): Promise<string | null> {
  byId(id).click();
  await vi.waitUntil(() => !byId(id).hasAttribute('aria-busy'), { interval: 1 });
  return byId('afkCommunityNote').textContent;
}

beforeAll(async () => {
  showDesktopPage();
  window.qelt = {
    communityFolders: async (action) => ({
      ok: true,
      ...(action === 'list' ? { folders: [{ id: 'f', title: 'Gifts' }] } : folder),
    }),
  };
  wireAfkCommunityPicker();
  await press('afkCommunitySearchBtn');
  byId<HTMLSelectElement>('afkCommunityFolder').value = 'f';
  byId('afkCommunityFolder').dispatchEvent(new Event('change'));
});

it.each([
  ['pending', ['@Ua'], 'Only approved community folders can be added.', []],
  ['approved', ['@Ua', ' '], 'This folder has missing item codes. Nothing added.', []],
  [
    'approved',
    ['@Ua', '@Ua'],
    'Added 2 item code(s) from “Gifts” to guaranteed items.',
    [[['@Ua', '@Ua'], true]],
  ],
])('a folder that is %s with %j: %s', async (status, serials, note, calls) => {
  appendLoot.mockClear();
  folder = { status, folder: { title: 'Gifts', items: serials.map((serial) => ({ serial })) } };
  expect(await press('afkCommunityGuaranteed')).toBe(note);
  expect(appendLoot.mock.calls).toEqual(calls);
});
