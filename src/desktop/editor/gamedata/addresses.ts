/**
 * Where the editor finds game data and pictures online. Set these to the real services' addresses;
 * as they stand, pictures come from the page's own address and no remote proxy is asked.
 */
export const GAME_DATA_ADDRESSES = {
  /** The proxy to ask when neither the host nor the page's own server has the files. */
  remoteProxy: '',
  /** The mission sets of a finished game, kept newer than the editor's own copy. */
  missionTemplates: '/templates/missions.yaml',
  skillImages: '/skill_imagesT/',
  icons: '/uiresources/',
};

/** Settings that whoever hosts the page may have put on its window. */
interface HostSettings {
  /** The base address of the host's own server. */
  ELECTRON_API_URL?: unknown;
  /** Whether the page runs inside a host. */
  IS_ELECTRON_APP?: unknown;
  ALLOW_REMOTE_RAVOR_FALLBACK?: unknown;
  /** Where the host keeps the icons. */
  ELECTRON_UIRESOURCES_BASE?: unknown;
  electronAPI?: { getUiresourcesBase?: unknown; isElectron?: unknown };
}

const host = () => globalThis as HostSettings;
const call = (operation: unknown): unknown => (typeof operation === 'function' ? operation() : undefined);
const textOrNone = (value: unknown) => (typeof value === 'string' ? value : '');

export const hostServer = () => textOrNone(host().ELECTRON_API_URL);

export const runsInHost = () => Boolean(host().IS_ELECTRON_APP);

export const remoteProxy = () =>
  host().ALLOW_REMOTE_RAVOR_FALLBACK === false ? '' : GAME_DATA_ADDRESSES.remoteProxy;

/** The folder of the icons, with a slash at its end. */
export function getPassiveUiresourcesBase(): string {
  const { ELECTRON_UIRESOURCES_BASE, electronAPI } = host();
  const given = textOrNone(ELECTRON_UIRESOURCES_BASE) || textOrNone(call(electronAPI?.getUiresourcesBase));
  if (given) return given.endsWith('/') ? given : `${given}/`;
  const inHost = runsInHost() || call(electronAPI?.isElectron) === true;
  return inHost ? new URL('uiresources/', document.baseURI).href : GAME_DATA_ADDRESSES.icons;
}
