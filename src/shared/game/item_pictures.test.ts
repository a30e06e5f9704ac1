/*
 * Runs sample addresses through the check for a code's picture: inline images, the catalogue's
 * folder and Lootlemon's exact host over https pass, while plain http, a longer host name, other
 * inline data and a bare file name fail.
 */
import { expect, it } from 'vitest';
import { addressOf } from '../addresses';
import { isCodePicture } from './item_pictures';

it.each<[address: string, shown: boolean]>([
  ['data:image/png;base64,AA==', true],
  [`https://${addressOf('catalogueHost')}/RYX/a.png`, true],
  [`https://${addressOf('lootlemonHost')}/items/bell.webp`, true],
  [`http://${addressOf('lootlemonHost')}/items/bell.webp`, false],
  [`https://${addressOf('lootlemonHost')}.evil.example/bell.webp`, false],
  ['data:text/html,hello', false],
  ['bell.webp', false],
])('shows the picture of a code at %s: %s', (address, shown) => {
  expect(isCodePicture(address)).toBe(shown);
});
