import { type AddressName, addressOf } from '../addresses';

/**
 * Whether a picture of an item lies on one of the two known sites, or in a library on the pages' own server. An address
 * that came with an item could otherwise show anything, or tell a stranger who looks.
 */
export function isKnownPicture(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, host, origin, pathname } = new URL(address);
  const isAt = (site: AddressName) => protocol === 'https:' && host === addressOf(site);
  if (pathname.startsWith('/RYX/')) return isAt('catalogueHost');
  const isOwnServer = /^https?:$/.test(protocol) && origin === globalThis.location?.origin;
  return /^\/images\/[\da-fA-F-]+$/.test(pathname) && (isAt('libraryHost') || isOwnServer);
}

/** Whether a picture comes with the catalogue itself, so that nobody is asked for it. */
export const isEnclosedPicture = (address: string) => /^data:image\//i.test(address);
