import { expect, it } from 'vitest';
import {
  bookmarkInventoryItem,
  findBookmarks,
  mergeDesktopBookmarks,
  NEW_BOOKMARK,
  readDesktopBookmarks,
  saveBookmark,
} from './bookmarks_model';

const at = (minute: number) => new Date(Date.UTC(2026, 0, 1, 0, minute));
const names = (list: { name: string }[]) => list.map(({ name }) => name);

it('reads the Saved Items of the PC, each with an id of its own', () => {
  const received = [
    { id: 'a', name: ' Bell ', group: 'Shields', serial: ' @Ugx ', metadata: { stars: 3 } },
    { serial: '@UgAb' },
    { serial: '@UgaB', name: 'Differs in letter case only' },
    { id: 'b', serial: '@Ugx @Ugy' },
    null,
  ];
  const list = readDesktopBookmarks(received, at(0));
  expect(list[0]).toMatchObject({ id: 'a', name: 'Bell', serial: '@Ugx', metadata: { stars: 3 } });
  expect(list[1]).toMatchObject({ id: 'pc-ugab', name: 'Unnamed', group: 'Default' });
  expect(list.map(({ id }) => id)).toEqual(['a', 'pc-ugab', 'pc-ugab-2']);
  expect(names(findBookmarks(list, ' default '))).toEqual(['Unnamed', 'Differs in letter case only']);
  expect(readDesktopBookmarks('nothing', at(0))).toEqual([]);
});

it('saves over the bookmark that the form was filled with, else a new one', () => {
  const wall = saveBookmark([], { name: 'Wall', group: '', serial: '@Ugx' }, at(0));
  const both = saveBookmark(wall, { name: 'Tent', group: '', serial: '@Ugt' }, at(1));
  const saved = saveBookmark(both, { name: 'Arch', group: '', serial: '@Ugy' }, at(2), wall[0]);
  expect(names(saved)).toEqual(['Tent', 'Arch']);
  expect(saved.at(-1)).toMatchObject({
    id: `mobile-${at(0).getTime()}`,
    serial: '@Ugy',
    created_at: at(0).toISOString(),
    updated_at: at(2).toISOString(),
  });
});

it('follows the list of the PC and loses nothing that was saved on the phone', () => {
  const item = (id: string, name: string) => ({ id, name, group: '', serial: '@Ugx' });
  const pulled = readDesktopBookmarks([item('a', 'A'), item('b', 'B'), item('c', 'C')], at(0));
  const own = saveBookmark(pulled, { ...NEW_BOOKMARK, name: 'Mine', serial: '@Ugx' }, at(1));
  const [, second] = pulled;
  const edited = saveBookmark(own, { ...second!, name: 'B, mine' }, at(2), second);
  const looted = bookmarkInventoryItem(edited, 'Looted', '@Ugz', at(2));
  const next = readDesktopBookmarks([item('a', 'A, newer'), item('b', 'B, newer')], at(3));
  const merged = mergeDesktopBookmarks(looted, next, ['first']);
  expect(names(merged)).toEqual(['A, newer', 'Mine', 'B, mine', 'Looted']);
  const joined = mergeDesktopBookmarks(merged, readDesktopBookmarks([item('c', 'C')], at(4)), ['friend']);
  expect(names(joined)).toEqual(['C', 'A, newer', 'Mine', 'B, mine', 'Looted']);
  expect(names(mergeDesktopBookmarks(joined, [], ['first']))).toEqual(['C', 'Mine', 'B, mine', 'Looted']);
});

it('keeps what came from another PC, though both have an item from the same backup', () => {
  const list = (...ids: string[]) =>
    readDesktopBookmarks(
      ids.map((id) => ({ id, name: id, serial: '@Ugx', created_at: 'once' })),
      at(0),
    );
  const both = mergeDesktopBookmarks(list('shared', 'mine'), list('shared', 'friend'), ['friend']);
  expect(names(both)).toEqual(['shared', 'friend', 'mine']);
});
