import { callHost, hostOffers } from '../../bridges/desktop_contract';
import { type AddressName, addressOf, fillAddressLinks } from '../../shared/addresses';
import { all, byId } from '../../shared/dom/elements';
import { report } from './activity';

/** What a line says when `openLink` has failed. */
export const LINK_NOT_OPENED = 'The link could not be opened in your browser.';

/** Opens a page in the user's browser, or tells in the status bar that it didn't. */
export async function openLink(address: string): Promise<boolean> {
  // Some addresses come from outside, and the host would open anything.
  const opened = /^https?:\/\//i.test(address) && (await openOutside(address));
  if (!opened) report(LINK_NOT_OPENED, 'bad');
  return opened;
}

async function openOutside(address: string): Promise<boolean> {
  if (hostOffers('openExternal')) return (await callHost('openExternal', address)).ok;
  window.open(address, '_blank', 'noopener');
  return true;
}

const BUTTONS: Record<string, AddressName> = {
  developmentSupportBtn: 'support',
  supportFeaturedBtn: 'support',
  pellwickSiteBtn: 'website',
  pellPoweredMark: 'website',
  ryxToolsBtn: 'otherTools',
  twitchBtn: 'twitch',
  youtubeBtn: 'youtube',
  repoBtn: 'source',
  dorvaneKofiBtn: 'editorSupport',
};

/** Binds what leads out of the app. */
export function wireLinks(): void {
  fillAddressLinks();
  for (const [id, name] of Object.entries(BUTTONS))
    byId(id).addEventListener('click', () => openLink(addressOf(name)));
  for (const link of all<HTMLAnchorElement>('[data-credit-link]'))
    link.addEventListener('click', (event) => {
      event.preventDefault();
      void openLink(link.href);
    });
}
