import type { GameStatus } from '../../bridges/game_contract';
import { showMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { errorText, textOf } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { operations } from '../operations';
import { state } from '../state';
import { placeOf, reachedText } from './connection_texts';
import { fillFields, readFields, sayConnection } from './connection_view';
import { gatewayFetch, pingPc, verifiedMobilePing } from './gateway';
import { goOffline, startStatusPolling } from './polling';
import {
  connectionCandidates,
  GAME_PORT,
  hasSavedPairing,
  isLostRelay,
  type MobileConnection,
  readHost,
  readPort,
  setupProblem,
} from './record';
import { connectRelay, suspendRelay } from './relay_link';
import { ensureDeviceToken, saveConnection } from './saved_connection';
import { storedTarget } from './targets';

/** Binds the connection panel and the home screen's Connect. */
export function wireConnection(): void {
  byId('saveConnection').addEventListener('click', saveSetup);
  byId('testConnection').addEventListener('click', () =>
    connectGateway({ hostCandidates: state.connection.hosts }),
  );
  byId('disconnectConnection').addEventListener('click', disconnectGateway);
  byId('homeConnectBtn').addEventListener('click', () => connectGateway());
}

/** Shows the saved connection and target. */
export function loadConnection(): void {
  if (!state.connection.remote) ensureDeviceToken();
  state.selectedTarget = storedTarget();
  const { connection } = state;
  fillFields(connection);
  if (connection.address)
    sayConnection(`Saved: ${connection.name || connection.address} · ${placeOf(connection)}`);
  operations.updateConnectionChrome();
}

/** Goes back to the PC of the last visit. */
export function reconnect(): void {
  if (hasSavedPairing(state.connection)) void connectGateway({ quiet: true });
}

/** Puts a new record in place. A connect that started from the old one notices and gives up. */
export function replaceConnection(changes: MobileConnection): void {
  const deviceToken = ensureDeviceToken();
  const { enrollNonce, hosts, viaGateway } = state.connection;
  state.connection = {
    enrollNonce,
    hosts: hosts ?? [],
    viaGateway: viaGateway ?? false,
    ...changes,
    deviceToken,
    updated_at: new Date().toISOString(),
  };
  // What could not be taken over, such as a port out of range, is seen at once.
  fillFields(state.connection);
  saveConnection();
}

function saveSetup(): void {
  if (state.connection.remote) {
    sayConnection(
      'Remote pairing kept. Tap Connect / Test to reconnect. To use a local connection, scan its pairing QR.',
    );
    return;
  }
  // A slip of the pen must not cost the setup that works.
  const fields = readFields();
  const problem = setupProblem(fields);
  if (problem) {
    sayConnection(problem, 'bad');
    return;
  }
  replaceConnection({
    ...fields,
    address: readHost(fields.address),
    port: readPort(fields.port) || GAME_PORT,
  });
  operations.updateConnectionChrome();
  const { connection } = state;
  if (connection.address) sayConnection(`Setup saved for ${placeOf(connection)}. Tap Connect / Test.`, 'ok');
  else sayConnection('Enter a PC address to complete setup.', 'warning');
  logActivity('Saved PC connection setup.');
}

const NO_ADDRESS = 'Save a PC address first, then scan the Pair QR.';
const NOT_PAIRED = 'Phone not paired. Open in-game Phone Pairing and scan the Pair QR.';

interface ConnectOptions {
  /** Neither alert nor log; the status line tells all the same. */
  quiet?: boolean;
  /** Addresses to try first. */
  hostCandidates?: readonly string[];
}

/** Looks for the PC on all its addresses and ports; the first that answers and lets the phone in wins. */
export async function connectGateway({
  quiet = false,
  hostCandidates,
}: ConnectOptions = {}): Promise<boolean> {
  const saved = state.connection;
  if (saved.remote) return connectRelay();
  const fields = readFields();
  const address = fields.address || saved.address;
  if (isLostRelay({ address }))
    return refuse('Remote pairing is missing. Scan the Remote AFK QR in the Windows app again.', quiet);
  const problem = setupProblem({ address });
  if (problem) return refuse(problem, quiet);
  replaceConnection({
    name: fields.name || saved.name,
    address: readHost(address),
    port: readPort(fields.port) || readPort(saved.port) || GAME_PORT,
    pairingCode: fields.pairingCode || saved.pairingCode,
  });
  const record = state.connection;
  if (!record.address) return refuse(NO_ADDRESS, quiet);

  const found = await findPc(record, hostCandidates);
  // A later connect, a save or another pairing has taken over.
  if (state.connection !== record) return false;
  if ('connection' in found) {
    succeed(found, quiet);
    return true;
  }
  const message = errorText(found.failure);
  if (!quiet) logActivity(`Connect failed: ${message}`);
  return refuse(message, quiet);
}

interface Found {
  connection: MobileConnection;
  status: GameStatus;
}

/** The PC answered and did not let the phone in. */
class Refused extends Error {}

/** Tries one place after another, until the PC lets the phone in or another connection is wanted. */
async function findPc(
  record: MobileConnection,
  hosts?: readonly string[],
): Promise<Found | { failure: unknown }> {
  let failure: unknown;
  for (const place of connectionCandidates(record, hosts)) {
    if (state.connection !== record) break;
    if (!failure) sayConnection(`Trying ${placeOf(place)}…`);
    try {
      return await tryCandidate({ ...record, ...place });
    } catch (error) {
      // What the PC itself said tells more than the silence of its other ports.
      if (!(failure instanceof Refused)) failure = error;
      if (state.connection === record) sayConnection(`Trying ${placeOf(place)}…`);
    }
  }
  return { failure };
}

async function tryCandidate(candidate: MobileConnection): Promise<Found> {
  const ping = await pingPc(candidate);
  if (!ping.ok && ping.status) throw new Error(ping.data.message || 'Ping failed.');
  const direct = verifiedMobilePing(ping, candidate.port);
  const connection = { ...candidate, viaGateway: !direct };
  if (direct && connection.enrollNonce) connection.deviceToken = await enroll(connection);
  const { ok, status, data } = await gatewayFetch<GameStatus>('/status', {
    connection,
    requirePairing: !direct,
    timeoutMs: 8000,
  });
  if (status === 401) throw direct ? notPaired(connection) : wrongCode(connection);
  // The desktop gateway answers 502 for a game that does not run.
  if (!ok && status !== 502) throw new Refused(data.message || `HTTP ${status}.`);
  return { connection, status: status === 502 ? { ok: false } : data };
}

function notPaired({ pairingCode }: MobileConnection): Error {
  // A phone with a code means the desktop gateway. That the game does not know it is not what went wrong.
  return pairingCode ? new Error(NOT_PAIRED) : new Refused(NOT_PAIRED);
}

function wrongCode({ enrollNonce, pairingCode }: MobileConnection): Error {
  const message =
    'Invalid pairing code. Scan the QR again or copy the current code from the desktop app → Mobile Gateway tab.';
  // A phone paired with the game itself never had a code. What it misses is the game.
  return enrollNonce && !pairingCode ? new Error(message) : new Refused(message);
}

/** Introduces this phone to the game and answers the token to use from now on. */
async function enroll(connection: MobileConnection): Promise<string | undefined> {
  const { ok, status, data } = await gatewayFetch<{ device?: string }>('/mobile/enroll', {
    method: 'POST',
    connection,
    requirePairing: false,
    timeoutMs: 8000,
    payload: {
      nonce: connection.enrollNonce,
      device: connection.deviceToken,
      name: connection.name || 'Phone',
    },
  });
  // A used nonce is no failure: the game may know this phone already.
  if (!ok && status !== 401) throw new Refused(data.message || `Enroll returned HTTP ${status}.`);
  return (ok && textOf(data.device)) || connection.deviceToken;
}

function succeed({ connection, status }: Found, quiet: boolean): void {
  state.connection = connection;
  state.online = true;
  state.bridgeOnline = false;
  fillFields(connection);
  saveConnection();
  operations.applyStatus(status);
  const message = reachedText(state);
  sayConnection(message, state.bridgeOnline ? 'ok' : 'warning');
  if (!quiet) logActivity(message);
  startStatusPolling();
  operations.connected();
}

function refuse(message: string, quiet: boolean): false {
  goOffline();
  sayConnection(message, 'bad');
  if (!quiet) void showMessage(message);
  return false;
}

/** Ends the connection; its setup stays. */
function disconnectGateway(): void {
  suspendRelay();
  // A connect that is still looking for the PC sees another record and gives up.
  state.connection = { ...state.connection };
  goOffline();
  sayConnection('Disconnected. Saved setup kept on this phone.');
  logActivity('Disconnected from game.');
}
