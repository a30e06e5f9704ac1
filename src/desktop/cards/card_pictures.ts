import { callHost } from '../../bridges/desktop_contract';
import { type AddressName, addressOf } from '../../shared/addresses';
import { make } from '../../shared/dom/elements';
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
 * The address of the screenshot that came with an item; empty unless it lies on one of the two known sites (or
 * in a library on the pages' own server) and was published for this very serial. Shared items could otherwise show
 * anything, or tell a stranger who looks.
 */
export async function acceptedScreenshot(entry: ItemCardEntry): Promise<string> {
  if (!entry.image_url || !entry.image_serial_hash) return '';
  try {
    const address = new URL(entry.image_url);
    const bound = isKnownPlace(address) && (await sha256(entry.serial ?? '')) === entry.image_serial_hash;
    return bound ? address.href : '';
  } catch {
    return '';
  }
}

function isKnownPlace({ protocol, host, origin, pathname }: URL): boolean {
  const isAt = (site: AddressName) => protocol === 'https:' && host === addressOf(site);
  if (pathname.startsWith('/RYX/')) return isAt('catalogueHost');
  const isOwnServer = /^https?:$/.test(protocol) && origin === globalThis.location?.origin;
  return /^\/images\/[\da-fA-F-]+$/.test(pathname) && (isAt('libraryHost') || isOwnServer);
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
