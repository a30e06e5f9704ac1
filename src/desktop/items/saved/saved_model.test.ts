/*
 * Checks the rules by which saved items are completed, counted by folder, deleted, merged and
 * named. Plain rows are turned into a collection by the same normalizer that the program uses,
 * then go through one edit, and the new collection is compared. No page or host is involved. The
 * edits leave their input as it is, which lets the folder tests share one collection.
 */
import { describe, expect, it } from 'vitest';
import { freeTitles, withCatalogueItems, withFormItems, withNames, without } from './saved_edits';
import {
  bookmarkGroupCounts,
  type Collection,
  canonicalFolderPath,
  normalizeBookmarkForRenderer as item,
} from './saved_model';

/**
 * Rows need to give only the fields that a test is about, as the normalizer fills in the rest.
 * Folders are taken as given.
 */
const collectionOf = (rows: object[], folders: string[] = []): Collection => ({
  bookmarks: rows.map(item),
  folders,
});

it('completes a stored item, and leaves a complete one as it is', () => {
  const made = item({
    tags: 'a; b|c,,d',
    dorvane_result: 'PASS',
    url: ' u ',
    image_url: ' i ',
    decoded_identity: [1],
  });
  expect(made).toMatchObject({ name: 'Untitled Serial', group: 'Default', tags: ['a', 'b', 'c', 'd'] });
  expect(made).toMatchObject({
    dorvane_validator: 'PASS',
    url: 'u',
    image_url: ' i ',
    updated_at: made.created_at,
  });
  expect(made.decoded_identity).toEqual({});
  // Completing twice must change nothing more, because items that are already complete may pass
  // through the normalizer again.
  expect(item(made)).toEqual(made);
});

describe('folders', () => {
  const collection = collectionOf(
    ['Weapons / Shotguns / Pump', 'Weapons/Snipers', 'Weapons2', 'weapons / Shotguns'].map((group) => ({
      group,
    })),
    ['Weapons / Empty', 'Weapons2'],
  );

  it('count what lies below them, however a path is spaced', () => {
    // `Weapons` counts 2, from Pump and from the unspaced Snipers path. `Weapons2` merely begins
    // alike, and the lower-case `weapons` is a folder of its own. Parents without items of their
    // own are listed too.
    expect(Object.fromEntries(bookmarkGroupCounts(collection))).toEqual({
      All: 4,
      Weapons: 2,
      'Weapons / Empty': 0,
      'Weapons / Shotguns': 1,
      'Weapons / Shotguns / Pump': 1,
      'Weapons/Snipers': 1,
      Weapons2: 1,
      weapons: 1,
      'weapons / Shotguns': 1,
    });
  });

  it('go with their subfolders, and leave their namesakes and what was moved out meanwhile', () => {
    // The third id is that of the item in `Weapons2`: it was chosen for deletion but lies outside
    // `Weapons`, so it stays.
    const ids = new Set(collection.bookmarks.slice(0, 3).map(({ id }) => id));
    const left = without(collection, ids, 'Weapons');
    expect(left.folders).toEqual(['Weapons2']);
    expect(left.bookmarks.map(({ group }) => group)).toEqual(['Weapons2', 'weapons / Shotguns']);
  });

  it.each([
    [' Weapons /Pump   Shotguns ', 'Weapons / Pump Shotguns'],
    ['all', 'all'],
    ['All', ''],
    ['a//b', ''],
    ['x'.repeat(181), ''],
  ])('typed as "%s" are "%s"', (typed, path) => expect(canonicalFolderPath(typed)).toBe(path));
});

describe('an item that is saved again', () => {
  const old = {
    id: 'a',
    name: 'Mine',
    group: 'Gifts',
    serial: '@Uab',
    notes: 'rare',
    image_url: 'shot',
    created_at: 'then',
  };

  it.each([
    ['@Uab', 'rare'],
    ['@Uother', ''],
  ])('from the form with the serial %s has the notes "%s"', (serial, notes) => {
    // With the same serial the old item is the base, and its notes stay. With another one the
    // form's item is, whose notes are empty. `created_at` comes from the old item both times.
    const { bookmarks } = withFormItems(collectionOf([old]), [item({ id: 'a', name: 'New', serial })]);
    expect(bookmarks).toMatchObject([{ id: 'a', name: 'New', created_at: 'then', notes }]);
  });

  it('from the catalogue keeps its name, folder and screenshot; another letter case is another item', () => {
    const codes = ['@Uab', '@UAB', '@UAB'].map((serial) => ({ serial, name: 'Theirs', notes: 'listed' }));
    expect(withCatalogueItems(collectionOf([old]), codes)).toMatchObject({
      added: 1,
      bookmarks: [
        { ...old, notes: 'listed' },
        { serial: '@UAB', name: 'Theirs' },
      ],
    });
  });
});

it('hands out titles that nobody has, and names only the items that lack a name', () => {
  const collection = collectionOf([
    { name: 'Saved item 1', serial: '@Ua' },
    { name: 'Saved item 3', serial: '@Ub' },
    { name: 'Gun', serial: '@Ua' },
  ]);
  // Without a name, 1 is taken, so 2 is given; the next search starts at 2, finds 2 and 3 taken,
  // and gives 4. `Gun` is taken from the start, hence (2) and (3).
  expect(freeTitles([undefined, 'Gun', undefined, 'Gun'], collection.bookmarks)).toEqual([
    'Saved item 2',
    'Gun (2)',
    'Saved item 4',
    'Gun (3)',
  ]);
  const { bookmarks } = withNames(collection, new Map([['@Ua', 'Gun']]));
  expect(bookmarks.map(({ name }) => name)).toEqual(['Gun (2)', 'Saved item 3', 'Gun']);
});
