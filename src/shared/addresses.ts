/**
 * Everything outside this product that the pages ask or lead to. As they stand, the services are the simulator's,
 * on the pages' own address. Whoever hosts the pages sets others, by these names, in `settings.js` beside them.
 */
const ADDRESSES = {
  /** Decodes serials; the routes `/deserialize_bulk` and `/deserialize` are appended. */
  deserializer: '/brask/api/v1',
  /** Converts serials both ways on one route. */
  converter: '/brask/api.php',
  /** Decrypts and encrypts save files. */
  saves: '/sealbox/api.php',
  /** Asked for game data when neither the host nor the pages' own server has the files; none when empty. */
  gameDataProxy: '',
  /** The mission sets of a finished game, kept newer than the editor's own copy. */
  missionTemplates: '/templates/missions.yaml',
  skillImages: '/skill_imagesT/',
  icons: '/uiresources/',
  /** The editor's visitor counter; nobody is asked when it is empty. */
  visitorCounter: '/visitors',
  /** The relay between phones and PCs in different networks. */
  relay: '/relay',

  /** The host names whose screenshots item cards may show: the catalogue of codes, and the community library. */
  catalogueHost: 'ryx.example',
  libraryHost: 'library.varnokit.example',
  /** The host name of the pictures that the Lootlemon codes of the catalogue name. */
  lootlemonHost: 'lootlemon.example',

  // Pages that links open.
  community: 'https://varnokit.example/community',
  support: 'https://varnokit.example/support',
  source: 'https://varnokit.example/source',
  newIssue: 'https://varnokit.example/source/issues/new',
  download: 'https://varnokit.example/download',
  mobileInstall: 'https://varnokit.example/mobile',
  phoneSupport: '/simulator/',
  phoneDownloads: '/simulator/',
  website: 'https://pellwick.example/',
  twitch: 'https://pellwick.example/twitch',
  youtube: 'https://pellwick.example/youtube',
  editorWebsite: 'https://dorvane.example/',
  editorPage: 'https://dorvane.example/editor',
  editorCommunity: 'https://dorvane.example/community',
  editorSupport: 'https://dorvane.example/support',
  catalogueWebsite: 'https://ryx.example/',
  catalogueCommunity: 'https://ryx.example/community',
  otherTools: 'https://ryx.example/tools',
  modLoaderWebsite: 'https://rez2.example/',
  modLoader: 'https://rez2.example/rez2-mod-manager',
  requiredSdk: 'https://rez2.example/mods',
};

export type AddressName = keyof typeof ADDRESSES;

export const isAddressName = (name: string): name is AddressName => Object.hasOwn(ADDRESSES, name);

/** An outside address: the one that the pages' host has set, else the table's. */
export function addressOf(name: AddressName): string {
  const set = (globalThis as { VARNOKIT_ADDRESSES?: Record<string, unknown> }).VARNOKIT_ADDRESSES?.[name];
  return typeof set === 'string' ? set : ADDRESSES[name];
}

/** Leads each link of the page that names an address in `data-address` there. */
export function fillAddressLinks(): void {
  for (const link of document.querySelectorAll<HTMLAnchorElement>('a[data-address]'))
    link.href = addressOf(link.dataset.address as AddressName);
}

/** Said instead of the browser's or a web server's own words when nobody, or just a web server, is at an address. */
export const noSuchService = (address: string) => `No such service answers at ${address}.`;

/** Said instead of a server's error page. */
export const serviceIsDown = (address: string) => `The service at ${address} does not work right now.`;
