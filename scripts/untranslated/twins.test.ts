import { expect, it } from 'vitest';
import { twinsIn } from './twins';

it('finds the labels of one panel that a language does not tell apart', () => {
  const written = {
    Distance: ['phone/spawn/spawn.html', 'phone/hoard/hoard.html'],
    Spacing: ['phone/spawn/placement.ts'],
    Space: ['phone/more/more.html'],
    Spaces: ['phone/more/more.html'],
    'It is far.': ['phone/more/more.html'],
  };
  const dutch = Object.fromEntries(Object.keys(written).map((key) => [key, 'Afstand']));
  expect(twinsIn(new Map(Object.entries(written)), dutch)).toEqual([
    ['Distance | Spacing → Afstand', 'phone/spawn'],
  ]);
});
