import { expect, it } from 'vitest';
import { findBookmarks, mergeDesktopBookmarks, readDesktopBookmarks, saveBookmark } from './bookmarks_model';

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

it('changes a bookmark in place of saving it twice, and takes another serial for another bookmark', () => {
  const form = { id: '', name: '', group: '', serial: '@Ugx' };
  const first = saveBookmark([], form, at(0));
  const two = saveBookmark(first, { ...form, name: 'Two' }, at(1));
  const changed = saveBookmark(two, { ...form, id: first[0]!.id, name: 'One' }, at(2));
  expect(names(changed)).toEqual(['Two', 'One']);
  expect(changed[1]).toMatchObject({
    id: `mobile-${at(0).getTime()}`,
    created_at: at(0).toISOString(),
    updated_at: at(2).toISOString(),
  });
  const next = { id: changed[1]!.id, name: 'Three', group: '', serial: '@Ugy' };
  expect(names(saveBookmark(changed, next, at(3)))).toEqual(['Two', 'One', 'Three']);
});

it('follows the list of the PC and loses nothing that was saved on the phone', () => {
  const item = (id: string, name: string) => ({ id, name, group: '', serial: '@Ugx' });
  const pulled = readDesktopBookmarks([item('a', 'A'), item('b', 'B'), item('c', 'C')], at(0));
  const own = saveBookmark(pulled, item('', 'Mine'), at(1));
  const edited = saveBookmark(own, item('b', 'B, mine'), at(2));
  const next = readDesktopBookmarks([item('a', 'A, newer'), item('b', 'B, newer')], at(3));
  expect(names(mergeDesktopBookmarks(edited, next))).toEqual(['A, newer', 'Mine', 'B, mine']);
});
