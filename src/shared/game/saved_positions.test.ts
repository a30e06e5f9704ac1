import { expect, it } from 'vitest';
import { readXyzBookmarks } from './saved_positions';

it('reads saved positions in every form that the game has', () => {
  const list = [
    'Bare',
    { name: 'Zero', x: 0, y: 0, z: 0 },
    { label: 'Flat', x: 1, y: 2, xyz: '1 2 3' },
    { x: 1 },
  ];
  expect(readXyzBookmarks(list)).toEqual([
    { name: 'Bare', xyz: '' },
    { name: 'Zero', xyz: '0, 0, 0' },
    { name: 'Flat', xyz: '1 2 3' },
  ]);
});
