import { type AddressName, addressOf } from '../addresses';

const isAt = (site: AddressName, { protocol, host }: URL) =>
  protocol === 'https:' && host === addressOf(site);

/**
 * Whether a picture of an item lies on one of the two known sites, or in a library on the pages' own server. An address
 * that came with an item could otherwise show anything, or tell a stranger who looks.
 */
export function isKnownPicture(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const url = new URL(address);
  const { protocol, origin, pathname } = url;
  if (pathname.startsWith('/RYX/')) return isAt('catalogueHost', url);
  const isOwnServer = /^https?:$/.test(protocol) && origin === globalThis.location?.origin;
  return /^\/images\/[\da-fA-F-]+$/.test(pathname) && (isAt('libraryHost', url) || isOwnServer);
}

/** Whether a code of the catalogue may show this picture: also one that is part of the catalogue, or Lootlemon's. */
export const isCodePicture = (address: string) =>
  /^data:image\//i.test(address) ||
  isKnownPicture(address) ||
  (URL.canParse(address) && isAt('lootlemonHost', new URL(address)));
