import { callHost } from '../../bridges/desktop_contract';
import { make } from '../../shared/dom/elements';
import { isKnownPicture } from '../../shared/game/item_pictures';
import { sha256 } from '../../shared/platform/bytes';
import { withTimeLimit } from '../../shared/time';
import type { ItemCardEntry } from './card_entry';
import { createSerialLookup } from './serial_lookup';

/** How long a picture may take, in milliseconds. */
const PATIENCE = 10_000;

/** The catalogue's picture and title of an item by its serial, and a way to forget them all. */
export const { find: catalogImage, clear: clearCatalog } = createSerialLookup(async (serials) => {
  const { items } = await callHost('itemCardImages', serials);
  return Array.isArray(items) ? new Map(items.map((item) => [item?.serial, item])) : undefined;
});

/**
 * The address of the screenshot that came with an item; empty unless it lies in a known place and was published for
 * this very serial.
 */
export async function acceptedScreenshot(entry: ItemCardEntry): Promise<string> {
  const { image_url: address = '', image_serial_hash: hash } = entry;
  if (!hash || !isKnownPicture(address)) return '';
  const found = await sha256(entry.serial ?? '').catch(() => '');
  return found === hash ? new URL(address).href : '';
}

/** A picture that has loaded. Rejects with the words for the card's caption. */
export async function loadPicture(address: string, alt: string): Promise<HTMLImageElement> {
  const picture = make('img', { alt, referrerpolicy: 'no-referrer' });
  const loaded = new Promise((resolve, reject) => {
    picture.addEventListener('load', resolve);
    picture.addEventListener('error', () => reject(new Error('Image unavailable')));
  });
  picture.src = address;
  try {
    await withTimeLimit(loaded, PATIENCE, 'Image timed out');
    return picture;
  } catch (error) {
    picture.removeAttribute('src');
    throw error;
  }
}
