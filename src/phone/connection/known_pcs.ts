import { randomHex } from '../../shared/platform/bytes';
import { lowerText } from '../../shared/text';
import {
  addressesOf,
  distinct,
  GAME_PORT,
  GATEWAY_PORT,
  type MobileConnection,
  type RelayPairing,
  readPort,
} from './record';

/** The pairings that have let the phone in, the latest first. */
type Known = readonly MobileConnection[];

/** Names the PC of a phone that was paired before PCs had ids, and whatever the phone has from there. */
export const FIRST_PC = 'first';

const includes = (hosts: readonly string[] = [], host = '') =>
  hosts.some((each) => lowerText(each) === lowerText(host));
const isReachedAt = ({ reached }: MobileConnection, host?: string) => includes(reached, host);

export const isKnown = ({ id }: MobileConnection, known: Known) => known.some((pc) => pc.id === id);

/** A pairing with a PC that knows nothing of the phone yet. */
const newPairing = (): MobileConnection => ({ id: randomHex(8), deviceToken: randomHex(16) });

/** What the QR code of the desktop gateway (version 1) or of the game itself (version 2) tells. */
export interface ScannedPairing {
  v: 1 | 2;
  name: string;
  /** At least one, in the order they are tried. */
  hosts: string[];
  port: string;
  code: string;
  nonce: string;
}

/**
 * A scanned code makes a pairing of its own: whoever wrote it may name the address of a known PC beside his. Only the
 * game's code, which lets a phone in once, leads back to the pairing that has used it, and to no further address. The
 * relay's room tells which PC it is.
 */
export function scannedPairing(scanned: ScannedPairing | RelayPairing, earlier: Known): MobileConnection {
  if (scanned.v === 3) {
    const { name, room } = scanned;
    const used = earlier.find(({ remote }) => remote?.room === room);
    return { id: used?.id ?? room, name, address: 'Remote AFK', remote: scanned };
  }
  const { v, name, hosts, port, code, nonce } = scanned;
  const used = earlier.find(({ enrollNonce }) => nonce && enrollNonce === nonce);
  const address = used && hosts.find((host) => includes(addressesOf(used), host));
  if (address) return { ...used, name, address, port };
  const details = { name, computer: v === 1 ? name : undefined, address: hosts[0], hosts, port };
  return { ...newPairing(), ...details, pairingCode: code, enrollNonce: nonce };
}

/** What the user has typed into the setup fields. The others still show the PC so far. */
export type TypedSetup = Partial<Record<'name' | 'address' | 'port' | 'pairingCode', string>>;

/**
 * The pairing that the setup fields mean: what was typed, and all else as it belongs to the PC at this address. Nothing
 * when only the user knows whether an address that no PC has had is a new one of the PC that the fields show.
 */
export function meantPairing(
  typed: TypedSetup,
  shown: MobileConnection,
  known: Known,
): MobileConnection | undefined {
  const address = typed.address ?? shown.address ?? '';
  // What has never let the phone in is corrected until it does.
  let own = pcAt(address, shown, known) ?? (isKnown(shown, known) ? undefined : shown);
  // A typed code is for this address. It goes to another only if the PC there has proved to be the same.
  if (own && typed.pairingCode && !isReachedAt(own, address))
    own = isKnown(own, known) ? undefined : { ...own, hosts: [] };
  if (!own && address && !typed.name && !typed.pairingCode) return undefined;
  return withTyped({ ...typed, address }, own);
}

/**
 * The PC at an address. One that has let the phone in there comes first: what a pairing code says of further addresses
 * may be wrong, or true in another network.
 */
function pcAt(address: string, shown: MobileConnection, known: Known): MobileConnection | undefined {
  const reached = known.filter((pc) => isReachedAt(pc, address));
  const named = [shown, ...known].filter((pc) => includes(addressesOf(pc), address));
  const pcs = reached.length ? reached : named;
  // The fields may show a newer code than the one that has let the phone in.
  return isKnown(shown, pcs) ? shown : pcs[0];
}

/** A pairing with what was typed. */
export function withTyped(typed: TypedSetup, own: MobileConnection = {}): MobileConnection {
  // With a stand-in, requests would go to its port, whichever was typed.
  const { standInPort, ...pairing } = { ...newPairing(), ...own, ...typed };
  const port = readPort(pairing.port) || GAME_PORT;
  // A pairing code is for the desktop app alone: whoever types one and leaves the game's port there means the app's.
  const isNewCode = Boolean(typed.pairingCode) && typed.pairingCode !== own.pairingCode;
  return { ...pairing, port: isNewCode && port === GAME_PORT ? GATEWAY_PORT : port };
}

/** The addresses at which a PC is looked for. One where another PC has let the phone in belongs to that one. */
export function ownHosts(connection: MobileConnection, known: Known): string[] {
  const isForeign = (host: string) =>
    host !== connection.address &&
    !isReachedAt(connection, host) &&
    known.some((pc) => pc.id !== connection.id && isReachedAt(pc, host));
  return addressesOf(connection).filter((host) => !isKnown(connection, known) || !isForeign(host));
}

/**
 * A pairing as it is kept once its PC has let the phone in. A PC that is paired anew stays the same PC: it is known by
 * the address at which it did so before, or by its code. What has not let the phone in takes no other's place.
 */
export function keptPairing(found: MobileConnection, known: Known): MobileConnection {
  const { id, address = '', viaGateway, computer } = found;
  const isAnother = (pc: MobileConnection) => Boolean(computer && pc.computer && computer !== pc.computer);
  const earlier =
    known.find((pc) => pc.id === id) ??
    known.find((pc) => isReachedAt(pc, address) && !isAnother(pc)) ??
    known.find(({ pairingCode }) => viaGateway && pairingCode && pairingCode === found.pairingCode);
  const reached = distinct([address, ...(earlier?.reached ?? [])]);
  if (!earlier) return { ...found, reached };
  // The game's door asks for no code, so the one that is known stays, and goes to no address that it was not made for.
  const hosts = viaGateway || id === earlier.id || !earlier.pairingCode ? addressesOf(found) : [];
  const secrets = viaGateway
    ? { deviceToken: earlier.deviceToken, enrollNonce: earlier.enrollNonce }
    : { pairingCode: earlier.pairingCode || found.pairingCode };
  return {
    ...found,
    ...secrets,
    id: earlier.id,
    computer: computer ?? earlier.computer,
    hosts: distinct([...hosts, ...addressesOf(earlier)]),
    reached,
  };
}

const MOST_PCS = 20;

/** Lists of known PCs as one, with the latest record of each. */
export function joinKnown(...lists: Known[]): MobileConnection[] {
  const when = ({ updated_at: time = '' }: MobileConnection) => time;
  const latestFirst = lists.flat().sort((one, other) => when(other).localeCompare(when(one)));
  const isLatest = ({ id }: MobileConnection, at: number) =>
    id && latestFirst.findIndex((pc) => pc.id === id) === at;
  return latestFirst.filter(isLatest).slice(0, MOST_PCS);
}

/** Gives ids to the saved connection and to the PCs that were stored before these had any. */
export function withIds(
  connection: MobileConnection,
  pcs: Known,
): [connection: MobileConnection, known: MobileConnection[]] {
  const { address, id, deviceToken, remote } = connection;
  const known = pcs.map((pc, at) => {
    const [host = ''] = addressesOf(pc);
    return { id: `${FIRST_PC}-${at}`, address: host, reached: [host], ...pc };
  });
  if (id || !address) return [connection, known];
  const first = { ...connection, id: FIRST_PC, reached: remote ? [] : [address] };
  const others = known.filter((pc) => !addressesOf(pc).some((host) => includes(addressesOf(first), host)));
  return [first, remote || !deviceToken ? known : [first, ...others]];
}
