import { expect, it } from 'vitest';
import { communityFolderContract } from './community_folder';

const { normalize, exportFolder, importFolder, MAX_BYTES } = communityFolderContract;

const item = { name: 'Brass Bell', folder: '', serial: '@Ugabc/{}' };
const document = { version: 1, title: 'Loot', creator: 'Ana', items: [item] };
const id = () => 'id';

it.each([
  ['another version', { version: '1' }, 'Choose a folder containing items.'],
  ['no items', { items: [] }, 'Choose a folder containing items.'],
  ['a title that is a number', { title: 7 }, 'Folder title must be text.'],
  ['a title of 81 signs', { title: 'x'.repeat(81) }, /^Folder title is empty, too long/],
  ['a control character', { description: 'a\u0007' }, /^Description is empty, too long/],
  ['a path upwards', { folders: ['A/../B'] }, 'Invalid subfolder path.'],
  ['an empty path segment', { items: [{ ...item, folder: 'A//B' }] }, 'Invalid subfolder path.'],
  [
    'two codes in one item',
    { items: [item, { ...item, serial: '@Ua\n@Ub' }] },
    'Item 2 is not one encoded @U code.',
  ],
  ['a code with a line break behind it', { items: [{ ...item, serial: '@Ua\n' }] }, /^Item 1 is not/],
  ['an item name of blanks', { items: [{ ...item, name: ' ' }] }, /^Item name is empty/],
])('refuses %s', (_, change, message) => {
  expect(() => normalize({ ...document, ...change })).toThrow(message);
});

it('accepts a document of exactly the largest size', () => {
  const size = (folder: unknown) => new TextEncoder().encode(JSON.stringify(folder)).length;
  const rest = MAX_BYTES - size(normalize(document)) + item.serial.length;
  const filled = (length: number) => ({
    ...document,
    items: [{ ...item, serial: `@U${'x'.repeat(length - 2)}` }],
  });
  expect(size(normalize(filled(rest)))).toBe(MAX_BYTES);
  expect(() => normalize(filled(rest + 1))).toThrow('exceeds the 16 MB sharing size');
});

it('shares a folder with everything below it, and nothing else', () => {
  const rows = ['Loot', 'Loot/ Guns', 'Loot Extra', ''].map((group) => ({ ...item, group }));
  const details = { title: ' Loot ', creator: 'Ana', description: '' };
  expect(exportFolder(rows, ['Loot / Empty', 'Other'], 'Loot', details)).toEqual({
    ...details,
    version: 1,
    title: 'Loot',
    folders: ['Empty'],
    items: [item, { ...item, folder: 'Guns' }],
  });
  expect(exportFolder(rows, [], 'Default', details).items).toHaveLength(1);
  expect(() => exportFolder(rows, [], 'Nothing', details)).toThrow('Choose a folder containing items.');
});

it.each([
  ['A/B', [], 'A-B'],
  ['', ['loot'], 'Loot'],
  ['', ['Loot / Guns'], 'Loot (2)'],
  ['', ['Loot', 'Loot (2)'], 'Loot (3)'],
  ['All', [], 'All (2)'],
])('imports as "%s" beside %j into "%s"', (name, folders, destination) => {
  expect(importFolder(document, { bookmarks: [], folders }, id, name).destination).toBe(destination);
});

it('keeps what was saved, and adds items and folders', () => {
  const mine = { name: 'Mine', serial: '@Ux', group: 'Old', notes: 'kept' };
  const shared = { ...document, folders: ['Guns / Rare'], items: [{ ...item, folder: 'Guns' }] };
  const result = importFolder(shared, { bookmarks: [mine], folders: [] }, id);
  expect(result.bookmarks).toEqual([mine, expect.objectContaining({ id: 'id', group: 'Loot / Guns' })]);
  expect(result.folders).toEqual(['Old', 'Loot', 'Loot / Guns / Rare', 'Loot / Guns']);
  const deep = { ...document, folders: ['x'.repeat(150)] };
  expect(() => importFolder(deep, { bookmarks: [] }, id, 'y'.repeat(40))).toThrow(
    /^A subfolder path is too long/,
  );
});
