import { addressOf } from '../../../shared/addresses';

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
  host().ALLOW_REMOTE_RAVOR_FALLBACK === false ? '' : addressOf('gameDataProxy');

/** The folder of the icons, with a slash at its end. */
export function getPassiveUiresourcesBase(): string {
  const { ELECTRON_UIRESOURCES_BASE, electronAPI } = host();
  const given = textOrNone(ELECTRON_UIRESOURCES_BASE) || textOrNone(call(electronAPI?.getUiresourcesBase));
  if (given) return given.endsWith('/') ? given : `${given}/`;
  const inHost = runsInHost() || call(electronAPI?.isElectron) === true;
  return inHost ? new URL('uiresources/', document.baseURI).href : addressOf('icons');
}
