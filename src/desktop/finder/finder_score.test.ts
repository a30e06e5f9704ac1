/*
 * Checks the order that findEntries gives and the inputs for which it finds nothing.
 */
import { expect, it } from 'vitest';
import { findEntries } from './finder_score';

const entry = (title: string, hint = '', ...aliases: string[]) => ({ title, hint, aliases, tab: 'boosting' });

const ENTRIES = [
  entry('Show F7 panel'),
  entry('Survival', 'combat', 'god mode'),
  entry('Quick Menu', 'Tab', 'f7'),
  entry('God Mode & Skills'),
  entry('Itempool'),
  entry('Español'),
];

it('finds the best place first', () => {
  const find = (text: string) => findEntries(ENTRIES, text).map(({ title }) => title);
  expect(find('F7')).toEqual(['Quick Menu', 'Show F7 panel']);
  // The hyphen becomes a space, so the alias equals the query and scores 90, ahead of 80 for a
  // title that starts with it.
  expect(find('god-mode')).toEqual(['Survival', 'God Mode & Skills']);
  expect(find('item pool')).toEqual(['Itempool']);
  expect(find('combat survival')).toEqual(['Survival']);
  expect([find('español'), find(' !? '), find('boosting zebra')]).toEqual([['Español'], [], []]);
});
