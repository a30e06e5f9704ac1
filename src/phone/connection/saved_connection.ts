import { randomHex } from '../../shared/platform/bytes';
import { readStored, writeStored } from '../../shared/platform/storage';
import { errorText, textOf } from '../../shared/text';
import { operations } from '../operations';
import { state } from '../state';
import {
  type ConnectionSecrets,
  isAddressOf,
  type MobileConnection,
  withoutSecrets,
  withSecrets,
} from './record';
import { keepSecrets, openSecrets } from './secrets';

const KEY = 'qelt.mobile.connection.v1';
let kept = true;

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
    secrets = { ...(await openSecrets<ConnectionSecrets>()), ...clear };
    if (Object.keys(clear).length) {
      await keepSecrets(secrets);
      writeStored(KEY, open);
    }
  } catch (error) {
    notKept(error);
  }
  state.connection = withSecrets(open, secrets);
}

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
  keepSecrets(secrets)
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

/** This phone's own token, made at the first need. */
export function ensureDeviceToken(): string {
  const saved = textOf(state.connection.deviceToken);
  if (saved) return saved;
  const token = randomHex(16);
  state.connection.deviceToken = token;
  saveConnection();
  return token;
}
