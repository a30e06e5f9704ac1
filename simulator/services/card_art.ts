import { existsSync } from 'node:fs';
import { assetPath } from '../assets';
import { cardLayout } from '../cards/card_layout';
import { cardPng } from '../cards/card_png';
import { describeSerial } from '../game/items';
import type { Route } from '../http';

const CARD_ICON = /^\/external_app\/[\w/]+\/uiresources\/[\w/]+_(\w+)\.png$/;
const SCREENSHOT = /^\/images\/([\da-f]+)$/;

const GUN = 'M1 9h20l2 2v3h-9l-1 2h-3l-1 5H4l2-7H1z';
const GEAR = 'M12 2l9 3v7c0 5-4 8-9 10c-5-2-9-5-9-10V5z';
const DROP = 'M12 2c4 5 7 9 7 13a7 7 0 0 1-14 0c0-4 3-8 7-13z';
const BOLT = 'M14 2L5 14h6l-1 8l9-12h-6z';

/** Shape and colour of an icon, by the first pattern that its name fits. */
const ICONS: readonly [name: RegExp, shape: string, color: string][] = [
  [/_fire\./, DROP, '#ff8a4c'],
  [/_shock\./, BOLT, '#58b4f8'],
  [/_cryo\./, DROP, '#a5e8f5'],
  [/_corrosive\./, DROP, '#62d196'],
  [/_radiation\./, DROP, '#f2c14e'],
  [/_kinetic\.|_rateoffire\./, BOLT, '#a3abbd'],
  [/_weap/, GUN, '#a3abbd'],
  [/./, GEAR, '#a3abbd'],
];

/** The game's own art, where a user has dropped it in, goes before the stand-ins. */
const isMissingIcon = (path: string) => CARD_ICON.test(path) && !existsSync(assetPath(path));

/** Whether the simulator draws the picture at this path. */
export const isCardArt = (path: string) => SCREENSHOT.test(path) || isMissingIcon(path);

/** Where the library keeps the screenshot that came with an item. */
export const screenshotAddress = (site: string, serial: string) =>
  `${site}images/${Buffer.from(serial).toString('hex')}`;

/** Stand-ins for the game's icons on item cards, and the screenshots of the community library. */
export const cardArt: Route = ({ path }) => {
  const [, serial] = SCREENSHOT.exec(path) ?? [];
  const item = serial && describeSerial(Buffer.from(serial, 'hex').toString());
  if (item) return { headers: { 'Content-Type': 'image/png' }, body: cardPng(cardLayout(item)) };
  if (!isMissingIcon(path)) return undefined;
  const [, shape, color] = ICONS.find(([name]) => name.test(path))!;
  return {
    headers: { 'Content-Type': 'image/svg+xml' },
    body: `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" viewBox="0 0 24 24"><path d="${shape}" fill="${color}"/></svg>`,
  };
};
