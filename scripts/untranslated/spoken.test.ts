import { expect, it } from 'vitest';
import { spokenTexts } from './spoken';

it('knows what the game and the PC say, and no text that nobody writes', () => {
  const isSpoken = spokenTexts();
  const texts = ['AFK lobby is off.', 'God Mode off', 'withdrawn', 'An unheard-of {0} of {1}.', 'Unheard-of'];
  expect(texts.filter(isSpoken)).toEqual(texts.slice(0, 3));
});
