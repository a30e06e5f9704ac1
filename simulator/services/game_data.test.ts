/*
 * Checks which file, sample table or error `answerGameData` gives for a key, calling it directly
 * rather than through its route. The first group of cases reads real files from a temporary folder
 * tree, the second a folder that does not exist.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { LOAD_LIST } from '../../src/desktop/editor/gamedata/load/file_set';
import { Faults } from '../faults';
import type { Pc } from '../pc';
import { answerGameData } from './game_data';

const pc = { faults: new Faults() } as Pc;
const top = mkdtempSync(join(tmpdir(), 'varnokit-data-'));
/**
 * Sits one level below `top` because the search also looks in the parent folder, which must belong
 * to this test.
 */
const folder = join(top, 'VuzedItems');
const put = (path: string, text: string) => writeFileSync(join(top, path), text);

// `inv0` lies in two folders with different text, so its case also proves which is searched first.
// Its presence in `folder` also turns the sample game off, without which a key with no file might
// not give 404.
beforeAll(() => {
  mkdirSync(join(folder, 'json'), { recursive: true });
  put('VuzedItems/Ravor-Data-inv0.json', '{ "inv": 1.0 }\n');
  put('VuzedItems/json/Ravor-Data-inv0.json', '{}');
  put('VuzedItems/json/Ravor-Data-inv4.json', '[4]');
  put('Ravor-Data-ItemPoolList4.json', '[]');
  put('VuzedItems/Ravor-Data-inv6.json', '{ "inv": ');
});
afterAll(() => rmSync(top, { recursive: true }));

it.each([
  ['a file, byte for byte', ' inv0 ', 200, '{ "inv": 1.0 }\n'],
  ['one from the folder below', 'inv4', 200, '[4]'],
  ['one from the folder above', 'itempoollist4', 200, '[]'],
  [
    'a broken file',
    'inv6',
    500,
    { error: 'Invalid JSON', file: 'Ravor-Data-inv6.json', resolved_directory: folder },
  ],
  ['a file that is nowhere', 'inv', 404, { error: 'File not found', expected_file: 'Ravor-Data-inv.json' }],
  ['no key', ' ', 400, { error: 'Missing file parameter' }],
  [
    'a path',
    '../inv0',
    400,
    { error: 'Invalid file parameter', received: '../inv0', message: expect.any(String) },
  ],
  ['an unknown key', 'rarity0', 400, { error: 'Invalid file parameter', received: 'rarity0' }],
])('answers %s', async (_, key, status, body) => {
  // Files found carry no status, which counts as 200 here.
  const answer = await answerGameData(pc, key, folder);
  expect(answer.status ?? 200).toBe(status);
  if (typeof body === 'string') expect(String(answer.body)).toBe(body);
  else expect(answer.body).toMatchObject(body);
});

it('serves the sample game where no real one is: all that the editor loads but what the game lacks', async () => {
  // Needs its own parent, `nothing`: directly under `top`, the search would find the item pool
  // list put there.
  const empty = join(top, 'nothing', 'VuzedItems');
  const answers = await Promise.all(LOAD_LIST.map(({ key }) => answerGameData(pc, key, empty)));
  const refused = LOAD_LIST.filter((_, at) => answers[at]!.status !== undefined);
  expect(refused.map(({ key }) => key)).toEqual(['skilltrees_data6']);
});
