import { randomHex } from '../../shared/platform/bytes';
import { readStored, writeStored } from '../../shared/platform/storage';
import { errorText, textOf } from '../../shared/text';
import { operations } from '../operations';
import { state } from '../state';
import {
  addressesOf,
  type ConnectionSecrets,
  isAddressOf,
  type KnownPc,
  type MobileConnection,
  withoutSecrets,
  withSecrets,
} from './record';
import { keepSecrets, openSecrets } from './secrets';

const KEY = 'qelt.mobile.connection.v1';
const MOST_PCS = 20;
let kept = true;
/** The PCs so far, the latest first. */
let knownPcs: readonly KnownPc[] = [];

type KeptSecrets = ConnectionSecrets & { pcs?: readonly KnownPc[] };

/** Whether the pairing will still be there after the page is closed. */
export const pairingIsKept = () => kept;

/**
 * Reads the saved connection with its secrets. Earlier versions stored the secrets in the clear:
 * these are moved, and only removed from their old place once they are safe in the new one.
 */
export async function readSavedConnection(): Promise<void> {
  const { open, secrets: clear } = withoutSecrets(readStored<MobileConnection>(KEY, {}));
  let secrets = clear;
  try {
    const { pcs = [], ...sealed } = (await openSecrets<KeptSecrets>()) ?? {};
    knownPcs = pcs;
    secrets = { ...sealed, ...clear };
    if (Object.keys(clear).length) {
      await keepSecrets({ ...secrets, pcs });
      writeStored(KEY, open);
    }
  } catch (error) {
    notKept(error);
  }
  state.connection = withSecrets(open, secrets);
  rememberPc(state.connection);
}

function rememberPc(connection: MobileConnection): void {
  const { deviceToken, enrollNonce, pairingCode, remote } = connection;
  const hosts = addressesOf(connection);
  if (remote || !hosts.length || !deviceToken) return;
  const others = knownPcs.filter((pc) => !pc.hosts.some((host) => isAddressOf(connection, host)));
  knownPcs = [{ hosts, deviceToken, enrollNonce, pairingCode }, ...others].slice(0, MOST_PCS);
}

/**
 * What names the phone to the PC and lets it in. One that it comes back to gets what it knows. Whoever shows a new code
 * is to know the phone by a new token: in another network the same address belongs to another PC.
 */
export function keysFor(connection: MobileConnection): { deviceToken: string; pairingCode?: string } {
  const { enrollNonce } = connection;
  const known = knownPcs.find(({ hosts }) => hosts.some((host) => isAddressOf(connection, host)));
  const isNewCode = Boolean(enrollNonce) && enrollNonce !== known?.enrollNonce;
  return known && !isNewCode ? known : { deviceToken: newToken() };
}

const newToken = () => randomHex(16);

/** Whether this page's PC is the saved one. Another tab may have connected to another meanwhile, and saved that. */
export function isSavedPc(): boolean {
  const { address, remote } = readStored<MobileConnection>(KEY, {});
  const own = state.connection;
  if (remote || own.remote) return remote?.room === own.remote?.room;
  return !address || isAddressOf(own, address);
}

/** Saves the connection in use. What can't be saved stays in force until the page is closed. */
export function saveConnection(): void {
  const { open, secrets } = withoutSecrets(state.connection);
  if (!wouldLoseSecrets(readStored<MobileConnection>(KEY, {}))) writeStored(KEY, open);
  rememberPc(state.connection);
  keepSecrets({ ...secrets, pcs: knownPcs } satisfies KeptSecrets)
    .then(() => {
      kept = writeStored(KEY, open);
    }, notKept)
    .finally(() => operations.updateConnectionChrome());
}

/**
 * Whether a stored record must stay until the secrets are sealed: it holds their only copy, or the room that a
 * sealed relay key belongs to.
 */
function wouldLoseSecrets(stored: MobileConnection): boolean {
  return Boolean(stored.remote) || Object.keys(withoutSecrets(stored).secrets).length > 0;
}

function notKept(error: unknown): void {
  if (kept) console.warn('[QELT] the pairing is not saved:', errorText(error));
  kept = false;
}

/** What names this phone to the PC, made at the first need. */
export function ensureDeviceToken(): string {
  const saved = textOf(state.connection.deviceToken);
  if (saved) return saved;
  const token = newToken();
  state.connection.deviceToken = token;
  saveConnection();
  return token;
}
