import { expect, test } from 'vitest';
import { fileNameOfKey, getRavorMergeOrderPriority, LOAD_LIST, PROXY_FILES } from './file_set';

test('every file that is loaded is also handed out', () => {
  const handedOut = new Set(PROXY_FILES.map(({ key }) => key));
  expect(LOAD_LIST).toHaveLength(58);
  expect(handedOut.size).toBe(62);
  expect(LOAD_LIST.filter(({ key }) => !handedOut.has(key))).toEqual([]);
});

test.each([
  ['inv', 'Ravor-Data-inv.json', 40],
  ['inv4', 'Ravor-Data-inv4.json', 20],
  ['itempoollist4', 'Ravor-Data-ItemPoolList4.json', 25],
  ['mission0', 'Ravor-Data-Mission0.json', 53],
  ['challenge_list0', 'Ravor-Data-challenge_list0.json', 100],
])('%s is %s and merges at %i', (key, fileName, priority) => {
  expect(fileNameOfKey(key)).toBe(fileName);
  expect(getRavorMergeOrderPriority(`VuzedItems/${fileName}`)).toBe(priority);
});
