import { callHost, hostOffers } from '../../bridges/desktop_contract';
import { all, byId } from '../../shared/dom/elements';

/** Pages outside the app. Set these to the real addresses. */
export const LINKS = {
  community: 'https://varnokit.example/community',
  support: 'https://varnokit.example/support',
  website: 'https://pellwick.example/',
  otherTools: 'https://ryx.example/tools',
  twitch: 'https://pellwick.example/twitch',
  youtube: 'https://pellwick.example/youtube',
  source: 'https://varnokit.example/source',
  editorSupport: 'https://dorvane.example/support',
  download: 'https://varnokit.example/download',
  mobileInstall: 'https://varnokit.example/mobile',
  newIssue: 'https://varnokit.example/source/issues/new',
  modLoader: 'https://rez2.example/rez2-mod-manager',
  requiredSdk: 'https://rez2.example/mods',
};

/** Opens a page in the user's browser. False for anything but a web address: some come from outside. */
export function openLink(address: string): boolean {
  if (!/^https?:\/\//i.test(address)) return false;
  if (hostOffers('openExternal')) void callHost('openExternal', address);
  else window.open(address, '_blank', 'noopener');
  return true;
}

const BUTTONS: Record<string, string> = {
  developmentSupportBtn: LINKS.support,
  supportFeaturedBtn: LINKS.support,
  pellwickSiteBtn: LINKS.website,
  pellPoweredMark: LINKS.website,
  ryxToolsBtn: LINKS.otherTools,
  twitchBtn: LINKS.twitch,
  youtubeBtn: LINKS.youtube,
  repoBtn: LINKS.source,
  dorvaneKofiBtn: LINKS.editorSupport,
};

/** Binds what leads out of the app. */
export function wireLinks(): void {
  for (const [id, address] of Object.entries(BUTTONS))
    byId(id).addEventListener('click', () => openLink(address));
  for (const link of all<HTMLAnchorElement>('[data-credit-link]'))
    link.addEventListener('click', (event) => {
      event.preventDefault();
      openLink(link.href);
    });
}
