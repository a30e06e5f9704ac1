import { expect, it } from 'vitest';
import { describeItem } from './item_description';

it.each([
  ['18, 0, 1, 50| 2, 1067|| {6} {8} {11}|', { name: 'Paper Tiger', rarity: 'Legendary', type: 'Shotgun' }],
  ['18, 0, 1, 7| 9, 1| 2, 4|| {8} {6}|', { name: 'Paper Tiger', rarity: 'Legendary', level: 7 }],
  ['18, 0, 1, 50|| "comp_03_rare" {1:8}|', { rarity: 'Rare', element: 'Cryo' }],
  ['12, 0, 1, 50| 2, 1|| {8} {1:[24 28]}|', { name: 'Tidewater', rarity: 'Pearlescent', element: '' }],
  ['255, 0, 1, 50| 2, 1|| {217} {221}|', { name: 'Paladin Harmonica', characterClass: 'Paladin' }],
  ['291, 0, 1, 50| 2, 5|| {999}|', { name: expect.stringMatching(/^\w+ Grenade$/), rarity: 'Common' }],
])('the parts of %s say what it is', (line, told) => {
  expect(describeItem(line)).toMatchObject(told);
});
