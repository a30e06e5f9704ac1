import { describe, expect, it } from 'vitest';
import { fileNameOfKey } from './file_set';
import { textMightReferencePack4ClassMod } from './pack4';
import { rootDefNeedsPack4Ravor } from './pack4_roots';
import { addressOf, sourceCandidates } from './sources';

describe('the places where game data may lie', () => {
  const places = (page: string, host = '') =>
    sourceCandidates(new URL(page), host).map(({ address }) => address.replace('ravor_data_proxy.php', '?'));

  it('are the host, the site and the folders around the page; each is asked once', () => {
    expect(places('https://x.org/tools/editor/index.html', 'https://x.org')).toEqual([
      'https://x.org/VuzedItems/?',
      'https://x.org/tools/VuzedItems/?',
      'https://x.org/tools/vuzeditems/?',
      'https://x.org/vuzeditems/?',
      'https://x.org/tools/editor/VuzedItems/?',
      'https://x.org/tools/editor/vuzeditems/?',
      'https://x.org/tools/editor/?',
      'https://x.org/tools/editor/VuzedItems/',
      'https://x.org/tools/editor/vuzeditems/',
      'https://x.org/tools/VuzedItems/',
      'https://x.org/tools/vuzeditems/',
    ]);
  });

  it('are no plain folders for a page opened from a file', () => {
    expect(places('file:///app/index.html', 'http://127.0.0.1:9')).not.toContainEqual(
      expect.stringMatching(/\/$/),
    );
  });

  it('name a file by its key or by its name', () => {
    const file = { key: 'inv0', fileName: fileNameOfKey('inv0') };
    expect(addressOf({ address: 'a/proxy', isProxy: true }, file)).toBe('a/proxy?file=inv0');
    expect(addressOf({ address: 'a/', isProxy: false }, file)).toBe('a/Ravor-Data-inv0.json');
  });
});

it.each([
  ['{404:12}', true],
  ['404 : [1 2]', true],
  ['1404:1 x404:2 404', false],
  ['402, 0, 1, 50| 2, 7|| {1}|', true],
  ['18, 0, 1, 50| 404, 7|| {1}|', false],
  ['"ClassMod_CorpoHacker", 0, 1', true],
  ['robo_dealer', false],
  ['Robo_Dealer of some ClassMod', true],
])('%s may name a class mod of the add-on: %s', (text, needed) => {
  expect(textMightReferencePack4ClassMod(text)).toBe(needed);
});

it('knows the roots of the add-on by key or number', () => {
  const needed = [
    { key: 'classmod_CorpoHacker', serialIndex: null },
    { key: 'x', serialIndex: 402 },
    { key: 'x', serialIndex: 40 },
    null,
  ].map(rootDefNeedsPack4Ravor);
  expect(needed).toEqual([true, true, false, false]);
});
