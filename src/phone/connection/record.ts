import { lowerText, textOf } from '../../shared/text';

/** How the phone reaches the PC through the relay. */
export interface RelayPairing {
  v: 3;
  relay: string;
  room: string;
  token: string;
  key: string;
  name: string;
}

/** A pairing with a PC, as it is saved. Its token and codes are for this PC alone: another one could drive its game. */
export interface MobileConnection {
  /** Tells this PC from any other. What the phone has from it, such as its Saved Items, is kept under this id. */
  id?: string;
  name?: string;
  /** What the desktop app calls its PC. */
  computer?: string;
  address?: string;
  port?: string;
  /** The game's own port, while the desktop app does not let the phone in at `port`. */
  standInPort?: string;
  /** What the desktop gateway asks for. */
  pairingCode?: string;
  /** Names this phone to the PC: 32 hexadecimal digits. */
  deviceToken?: string;
  /** Lets the phone in at the game's own door. */
  enrollNonce?: string;
  /** Further addresses of the PC. */
  hosts?: string[];
  /** The addresses at which it has let the phone in. */
  reached?: string[];
  /** The last connect reached the desktop gateway, not the game itself. */
  viaGateway?: boolean;
  updated_at?: string;
  remote?: RelayPairing;
}

/** The port of the game's own door. */
export const GAME_PORT = '49774';

/** The port of the desktop app's gateway. */
export const GATEWAY_PORT = '49775';

/** The ports a PC may answer on, besides the saved one. */
const KNOWN_PORTS = [GAME_PORT, GATEWAY_PORT, '27874', '27875', '27876', '27877', '27878'];

/**
 * A PC's address in the form that web addresses take, or the empty text when it is no host.
 * Tokens and codes are sent to this host, so nothing else of a web address may slip in.
 */
export function readHost(value: unknown): string {
  const text = textOf(value);
  const name = /^[\p{L}\p{N}_-]+(\.[\p{L}\p{N}_-]+)*$/u;
  const host = name.test(text) ? text : /^\[?([0-9a-f:.]*:[0-9a-f:.]*)\]?$/i.exec(text)?.[1];
  if (!host) return '';
  const shown = host.includes(':') ? `[${host}]` : host;
  try {
    const { hostname } = new URL(`http://${shown}`);
    // "192.168.1" would be completed to the address of another machine.
    return /^[\d.]+$/.test(hostname) && hostname !== shown ? '' : shown;
  } catch {
    return '';
  }
}

/** A port from 1 to 65535 as text, else the empty text. */
export function readPort(value: unknown): string {
  const text = textOf(value);
  const port = /^\d{1,5}$/.test(text) ? Number(text) : 0;
  return port >= 1 && port <= 65535 ? String(port) : '';
}

/** What is wrong with a typed address or port, for the user; empty when nothing is. An empty field is no slip. */
export function setupProblem({ address, port }: MobileConnection): string {
  if (address && !readHost(address)) {
    return readHost(address.replace(/:\d+$/, ''))
      ? 'Enter the PC address without its port. The port goes into Live port.'
      : 'That is no PC address. Enter a name or an IP address such as 192.168.1.100.';
  }
  return port && !readPort(port) ? 'Live port must be a number from 1 to 65535.' : '';
}

/** The port that requests of a connection go to. */
export const portOf = ({ port, standInPort }: MobileConnection) =>
  readPort(standInPort) || readPort(port) || GAME_PORT;

/** The address that requests of a connection go to; empty without a host. */
export function gatewayBase(connection: MobileConnection): string {
  const host = readHost(connection.address);
  return host && `http://${host}:${portOf(connection)}`;
}

/** Whether the phone is paired with the desktop app, for which the game alone is no full substitute. */
export const meansDesktopApp = ({ pairingCode, port }: MobileConnection) =>
  Boolean(pairingCode) && port !== GAME_PORT;

/** All places where the PC may answer, the preferred first: what the user named comes before everything else. */
export function connectionCandidates(connection: MobileConnection): { address: string; port: string }[] {
  const ports = distinct([readPort(connection.port), ...KNOWN_PORTS]);
  return addressesOf(connection).flatMap((address) => ports.map((port) => ({ address, port })));
}

/** The hosts by which a connection's PC is known, without repetition. */
export const addressesOf = ({ address, hosts = [] }: MobileConnection) =>
  distinct([address, ...hosts].map(readHost));

export const distinct = (texts: string[]) => [...new Set(texts)].filter(Boolean);

/** Whether a connection can be tried again as it is saved, also one with a PC that has yet to let the phone in. */
export function hasSavedPairing(connection: MobileConnection): boolean {
  if (connection.remote) return true;
  const address = textOf(connection.address);
  if (!address || isLostRelay(connection)) return false;
  return holdsSecrets(connection);
}

/** Whether a connection is whole. The secrets of a saved one come from another store, which may be slow. */
export const holdsSecrets = (connection: MobileConnection) =>
  Object.keys(withoutSecrets(connection).secrets).length > 0;

/** A relay pairing whose relay part is gone: it must be scanned again. */
export function isLostRelay({ address, remote }: MobileConnection): boolean {
  return !remote && lowerText(address) === 'remote afk';
}

type RelaySecrets = Pick<RelayPairing, 'token' | 'key'>;

/** What of a connection must not be stored in the clear. */
export interface ConnectionSecrets {
  deviceToken?: string;
  pairingCode?: string;
  enrollNonce?: string;
  remote?: RelaySecrets;
}

/** Parts a connection into what is stored in the clear and its secrets. */
export function withoutSecrets(connection: MobileConnection): {
  open: Omit<MobileConnection, 'remote'> & { remote?: Omit<RelayPairing, keyof RelaySecrets> };
  secrets: ConnectionSecrets;
} {
  const { deviceToken, pairingCode, enrollNonce, remote, ...open } = connection;
  const secrets: ConnectionSecrets = {};
  if (deviceToken) secrets.deviceToken = deviceToken;
  if (pairingCode) secrets.pairingCode = pairingCode;
  if (enrollNonce) secrets.enrollNonce = enrollNonce;
  if (!remote) return { open, secrets };
  const { token, key, ...pairing } = remote;
  if (token && key) secrets.remote = { token, key };
  return { open: { ...open, remote: pairing }, secrets };
}

/** The whole connection again. */
export function withSecrets(
  { remote, ...open }: ReturnType<typeof withoutSecrets>['open'],
  { remote: relaySecrets, ...secrets }: ConnectionSecrets,
): MobileConnection {
  const connection: MobileConnection = { ...open, ...secrets };
  // A relay pairing without its key is of no use; the address then says what is missing.
  if (remote && relaySecrets) connection.remote = { ...remote, ...relaySecrets };
  return connection;
}
