import { expect, it } from 'vitest';
import { atOnce } from '../turns';
import { mergeCatalogues, normalizeCode, readCatalogue } from './catalogue_rows';

it('finds every code of a file, however deep it lies, and each serial once', () => {
  const file = {
    version: 6,
    entries: [
      { serial: '@Ugfirst', name: 'First', tags: ['ryx'], extras: [{ code: '@Ugnested' }] },
      { serial: '', code: ' @Ugsecond ', title: 'Second' },
      { serial: '@Ugfirst', name: 'Again' },
      { serial: '@Ug with blank', name: 'Broken' },
      { serial: 'Ugnoat', name: 'Broken too' },
    ],
  };
  expect(atOnce(readCatalogue(JSON.stringify(file), 'RYX')).map(({ id, name }) => [id, name])).toEqual([
    ['ryx:@Ugfirst', 'First'],
    ['ryx:@Ugnested', 'RYX Serial'],
    ['ryx:@Ugsecond', 'Second'],
  ]);
  expect(() => atOnce(readCatalogue('<html>', 'RYX'))).toThrow();
});

it('reads a file past what is malformed in it', () => {
  const deep = `${'['.repeat(20_000)}${']'.repeat(20_000)}`;
  const file = `[{"serial":{"toString":1}},{"serial":"@Ugdeep","dlc":${deep}},{"serial":"@Uggood"}]`;
  expect(atOnce(readCatalogue(file, 'RYX')).map(({ serial }) => serial)).toEqual(['@Uggood']);
});

it.each([
  ['RYX', { listing: 'Vuzed' }, 'Vuzed'],
  ['RYX', { listing: 'Custom Static', classification: 'Modded' }, 'Modded'],
  ['RYX', { listing: 'custom', tags: 'rare; Vuzed | modded' }, 'Modded'],
  ['RYX', { listing: 'Custom Static' }, ''],
  ['RYX', { listing: 'constructor', classification: 'Modded' }, ''],
  ['Lootlemon', { listing: 'Modded' }, 'Lootlemon'],
])('lists a code of %s with %j under "%s"', (source, entry, listing) => {
  expect(normalizeCode({ serial: '@Ugx', ...entry }, source)?.listing).toBe(listing);
});

it('reads the fields by all the names that catalogues give them', () => {
  expect(
    normalizeCode(
      {
        value: '@Ugx',
        itemType: 'Shield',
        mfr: 'Order',
        quality: 'Epic',
        author: 'Ann',
        human: '1, 0, 1, 50|| {1}|',
        item_level: 0,
        level: null,
        thumbnail: 'x.png',
        link: 'http://x',
        catalog_parameters: { dlc: ['Harmonica'] },
      },
      'QELT Custom',
    ),
  ).toMatchObject({
    name: 'QELT Custom Serial',
    type: 'Shield',
    category: 'Shield',
    manufacturer: 'Order',
    rarity: 'Epic',
    creator: 'Ann',
    deserialized: '1, 0, 1, 50|| {1}|',
    level: 0,
    image: 'x.png',
    url: 'http://x',
    dlc: ['Harmonica'],
    tags: [],
  });
});

it('merges files in their order, whichever was read first', () => {
  const row = (serial: string, source: string) => ({ serial, source });
  expect(mergeCatalogues([[row('a', 'RYX')], [row('b', 'Lootlemon'), row('a', 'Lootlemon')]])).toEqual([
    row('a', 'RYX'),
    row('b', 'Lootlemon'),
  ]);
});
