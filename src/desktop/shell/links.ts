import { callHost, hostOffers } from '../../bridges/desktop_contract';
import { type AddressName, addressOf, fillAddressLinks } from '../../shared/addresses';
import { all, byId } from '../../shared/dom/elements';

/** Opens a page in the user's browser. False for anything but a web address: some come from outside. */
export function openLink(address: string): boolean {
  if (!/^https?:\/\//i.test(address)) return false;
  if (hostOffers('openExternal')) void callHost('openExternal', address);
  else window.open(address, '_blank', 'noopener');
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
      openLink(link.href);
    });
}
