/*
 * Runs decoded lines through `makeValidationRow` with sample game data, and once with none, and
 * checks what the card would show. Only the listed fields are compared, so each case names just
 * those that it is about.
 */
import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../../simulator/sample_data/game_data/record_fixture';
import { makeValidationRow } from './validation_rows';

test.each([
  [
    'a pearlescent weapon',
    '12, 0, 1, 50| 2, 2522|| {8} {9} {12} {13} {18} {20} {28} {42} {51} {64} {1:[24 28]}|',
    { statusLabel: 'Valid', npName: 'Tidewater', typeLine: 'Jakobs Assault Rifle', rarity: 'Pearlescent' },
  ],
  [
    'an ordinary weapon, whose part {8} says nothing of its rarity',
    '25, 0, 1, 60| 2, 2231|| {2} {8} {13} {43} {53} {65}|',
    { npName: '', typeLine: 'Order Sniper', rarity: 'Uncommon', level: '60' },
  ],
  [
    'a class mod out of order',
    '402, 0, 1, 50| 2, 5432|| {217} {116} {221} {191}|',
    { statusLabel: 'Reorder to make vuzed', title: 'Loveless', rarity: 'Legendary' },
  ],
  [
    'an unknown type',
    '999, 0, 1, 7| 2, 1|| {45} {7}|',
    { statusLabel: 'Not checked', rarity: 'Epic', level: '7' },
  ],
])('the card of %s', (_name, line, facts) => {
  // The fourth number of a line is its level: `999, 0, 1, 7` gives '7' even though type 999 is
  // unknown.
  expect(makeValidationRow(sampleRecord(), line)).toMatchObject(facts);
});

// Null stands for game data that are not loaded; the row is still made, with a status of its own.
test('without game data an item has no verdict', () => {
  expect(makeValidationRow(null, '18, 0, 1, 50| 2, 1|| {6}|').statusLabel).toBe('Validator N/A');
});
