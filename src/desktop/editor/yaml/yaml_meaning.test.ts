import { expect, test } from 'vitest';
import { readMeaning } from './yaml_meaning';

test.each([
  [
    'the order of keys, quotes and tags',
    "a: 'x'\nb: !tags {d: 1, c: 2}",
    '"b":\n  c: 2\n  d: 1.0\n"a": x',
    true,
  ],
  ['an anchor and what it stands for', 'a: &it [1]\nb: *it', 'a: [1]\nb: [1]', true],
  ['a key that has become a text', '5: a', "'5': a", true],
  ['the order of a list', '- 1\n- 2', '- 2\n- 1', false],
  ['a number that has become a text', 'a: 5', "a: '5'", false],
  ['the last digit of a long number', 'a: 98765432109876543210', 'a: 98765432109876543211', false],
  ['a lost entry', "5: a\n'5': b", '5: a', false],
])('%s', (_, one, other, same) => {
  const [first, second] = [readMeaning(one), readMeaning(other)];
  expect([first.ok, second.ok]).toEqual([true, true]);
  expect(JSON.stringify(first) === JSON.stringify(second)).toBe(same);
});

test.each(['a: 1\na: 2', 'a: *nowhere', 'a: [', 'a: 1\n---\nb: 2'])('%j is no save', (text) => {
  expect(readMeaning(text).ok).toBe(false);
});
