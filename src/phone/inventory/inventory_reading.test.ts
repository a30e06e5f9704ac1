import { expect, it } from 'vitest';
import type { ActionData } from '../../bridges/game_contract';
import { bookmarkInventoryItem } from '../codes/bookmarks_model';
import { belongingsIn } from './inventory_model';
import { type ReadingMode, readInventory } from './inventory_reading';

/** Reads from a game that gives these replies, one after another. */
function read(mode: ReadingMode, ...replies: ActionData[]): Promise<string> {
  return readInventory(mode, async () => {
    const data = replies.shift()!;
    return { ok: data.ok !== false, data };
  }).then(
    ({ equipped, backpack, message }) => `${equipped.length}+${backpack.length} ${message}`,
    (error: Error) => `failed: ${error.message}`,
  );
}

const item = { serial: '@Ua' };
const some = { read_serials: { entries: [item] } };
const refused = (message?: string) => ({ ok: false, message });
const UNKNOWN = refused('UNKNOWN ACTION: read_inventory');

it.each<[ReadingMode, ActionData[], string]>([
  ['all', [{ inventory: { equipped: [item], backpack: [] } }], '1+0 Inventory: 1 equipped, 0 backpack.'],
  ['all', [{ ...refused('Half of it.'), inventory: { backpack: [item] } }], '0+1 Half of it.'],
  ['all', [refused()], 'failed: Inventory refresh failed.'],
  ['all', [{ ok: true }, some, some], '1+1 Inventory: 1 equipped, 1 backpack (legacy read).'],
  ['all', [UNKNOWN, some, refused('No.')], '1+0 Inventory: 1 equipped, 0 backpack (legacy read). No.'],
  ['all', [UNKNOWN, refused('Loading.'), refused()], 'failed: Loading.'],
  ['equipped', [some], '1+0 Equipped: 1'],
  ['backpack', [refused()], 'failed: Backpack read failed.'],
  ['backpack', [{ queued: true }], 'failed: Inventory still queued — unpause in-game, then retry.'],
])('reads %s from %j', async (mode, replies, outcome) => {
  expect(await read(mode, ...replies)).toBe(outcome);
});

it('splits one list of everything so that nothing is in both halves', () => {
  const worn = [{ serial: '@Ua', slot: 3 }, { origin: 'active_weapon' }];
  const carried = [{ serial: '@Ub', slot: 65 }, { name: 'Loose' }];
  const entries = [...worn, item, ...carried];
  expect(belongingsIn({ read_serials: { entries } })).toEqual({ equipped: worn, backpack: carried });
});

it('bookmarks serials that differ only in letter case apart, and each once, under the name that the user gave it', () => {
  const add = (list: ReturnType<typeof bookmarkInventoryItem>, serial: string) =>
    bookmarkInventoryItem(list, 'Item', serial, new Date());
  const list = ['@Uab', '@UAB'].reduce(add, []).map((item) => ({ ...item, name: `My ${item.serial}` }));
  const again = ['@Uab', '@UAB'].reduce(add, list);
  expect(again.map(({ id, name }) => `${id} ${name}`)).toEqual(['inv-uab My @Uab', 'inv-uab-2 My @UAB']);
});
