import { readStored, writeStored } from '../../shared/platform/storage';
import { readUntilThere } from '../../shared/read_until_there';
import { errorText } from '../../shared/text';
import { delay } from '../../shared/time';
import { operations } from '../operations';
import { state } from '../state';
import { FIRST_PC, joinKnown, keptPairing, withIds } from './known_pcs';
import {
  type ConnectionSecrets,
  hasSavedPairing,
  holdsSecrets,
  type MobileConnection,
  withoutSecrets,
  withSecrets,
} from './record';
import { keepSecrets, openSecrets } from './secrets';

const KEY = 'qelt.mobile.connection.v1';
/** So long the page's start waits for the secrets, in milliseconds. */
const PATIENCE = 3000;

let kept = true;
let pairings: readonly MobileConnection[] = [];

/** The secrets of the pairing in use, with its id, and all pairings that have let the phone in. */
type KeptSecrets = ConnectionSecrets & { id?: string; pcs?: readonly MobileConnection[] };

/** Whether the pairing will still be there after the page is closed. */
export const pairingIsKept = () => kept;

/** The pairings that have let the phone in, the latest first. */
export const knownPcs = () => pairings;

let announce = () => {};

/** Resolves when the secrets have been read, or there are none to come. */
export const secretsRead = new Promise<void>((resolve) => {
  announce = resolve;
});

/** Reads the saved connection with its secrets. Those that a slow store brings later are put in place then. */
export async function readSavedConnection(): Promise<void> {
  const stored = readStored<MobileConnection>(KEY, {});
  state.connection = stored;
  firstTry = readUntilThere(() => readSecrets(stored));
  await Promise.race([firstTry, delay(PATIENCE)]);
}

let firstTry: Promise<unknown> | undefined;

/** Waits for a store that is slow to answer, and answers whether the connection in use still lacks its secrets. */
export async function lacksSecrets(): Promise<boolean> {
  await firstTry;
  return Boolean(state.connection.id) && !holdsSecrets(state.connection);
}

/** Answers false when the store has failed, and may answer later. */
async function readSecrets(stored: MobileConnection): Promise<boolean> {
  try {
    takeSecrets(stored, (await openSecrets<KeptSecrets>()) ?? {});
  } catch (error) {
    notKept(error);
    // Where the browser seals nothing for this page, there is nothing to wait for.
    if (crypto.subtle) return false;
  }
  announce();
  return true;
}

/**
 * Earlier versions stored the secrets in the clear, and pairings without ids: these are moved, and only removed from
 * their old place once they are safe in the new one.
 */
function takeSecrets(stored: MobileConnection, { id = FIRST_PC, pcs = [], ...sealed }: KeptSecrets): void {
  const { open, secrets: clear } = withoutSecrets(stored);
  const known = (wanted: string) => pcs.find((pc) => pc.id === wanted);
  // Another tab may have saved the secrets of another PC.
  const { id: own = FIRST_PC } = open;
  const secrets = id === own ? sealed : withoutSecrets(known(own) ?? {}).secrets;
  const named = withSecrets(open, { ...secrets, ...clear });
  // The page may have been closed before it had sealed a new pairing, or the browser has forgotten the open part. The
  // one that is known whole still lets the phone in.
  const whole = hasSavedPairing(named) ? named : (known(id) ?? named);
  const [connection, earlier] = withIds(whole, pcs);
  pairings = joinKnown(pairings, earlier);
  kept = true;
  // Meanwhile the user may have paired the phone anew.
  const isInUse = state.connection === stored;
  if (isInUse) state.connection = connection;
  if (!isInUse || connection !== whole || holdsSecrets(stored)) saveConnection(state.connection);
}

/** Whether this page's PC is the saved one. Another tab may have connected to another meanwhile, and saved that. */
export function isSavedPc(): boolean {
  const { id = FIRST_PC, address, remote } = readStored<MobileConnection>(KEY, {});
  return id === state.connection.id || (!address && !remote);
}

/** Takes a pairing into use that has let the phone in from the local network. */
export function keepPairing(found: MobileConnection): void {
  const connection = keptPairing(found, pairings);
  pairings = joinKnown([connection], pairings);
  saveConnection(connection);
}

/** Takes a pairing into use and saves it. What can't be saved stays in force until the page is closed. */
export function saveConnection(connection: MobileConnection): void {
  state.connection = connection;
  const { open, secrets } = withoutSecrets(connection);
  if (!wouldLoseSecrets(readStored<MobileConnection>(KEY, {}))) writeStored(KEY, open);
  keepSecrets<KeptSecrets>((stored) => {
    // Other tabs get to know PCs too.
    pairings = joinKnown(pairings, stored?.pcs ?? []);
    return { ...secrets, id: connection.id, pcs: pairings };
  })
    .then(() => {
      kept = writeStored(KEY, open);
    }, notKept)
    .finally(() => operations.updateConnectionChrome());
}

/**
 * Whether a stored record must stay until the secrets are sealed: it holds their only copy, or the room that a
 * sealed relay key belongs to, or comes from before PCs had ids, by which the sealed ones are found. A browser that
 * seals nothing for this page has no sealed ones.
 */
function wouldLoseSecrets(stored: MobileConnection): boolean {
  const namesSealed = Boolean(stored.remote || (stored.address && !stored.id));
  return (namesSealed && Boolean(crypto.subtle)) || holdsSecrets(stored);
}

function notKept(error: unknown): void {
  if (kept) console.warn('[QELT] the pairing is not saved:', errorText(error));
  kept = false;
}
