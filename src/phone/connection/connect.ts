import type { MobileGatewayInfo } from '../../bridges/host_records';
import { showMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { errorText, textOf } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { after, operations } from '../operations';
import { state } from '../state';
import { placeOf, reachedText } from './connection_texts';
import { fillFields, readFields, sayConnection } from './connection_view';
import { type Found, findPc, Refused } from './find_pc';
import { pingPc, verifiedMobilePing } from './gateway';
import { goOffline, startStatusPolling } from './polling';
import {
  hasSavedPairing,
  isAddressOf,
  isLostRelay,
  type MobileConnection,
  portOf,
  readHost,
  setupProblem,
  typedDetails,
  typedPort,
} from './record';
import { connectRelay, suspendRelay } from './relay_link';
import { ensureDeviceToken, keysFor, saveConnection } from './saved_connection';
import { storedTarget } from './targets';

/** Binds the connection panel and the home screen's Connect. */
export function wireConnection(): void {
  byId('saveConnection').addEventListener('click', saveSetup);
  byId('testConnection').addEventListener('click', () => connectGateway());
  byId('disconnectConnection').addEventListener('click', disconnectGateway);
  byId('homeConnectBtn').addEventListener('click', () => connectGateway());
  after('connectionLost', comeBackSoon);
  window.addEventListener('online', comeBack);
  document.addEventListener('visibilitychange', comeBack);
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

/**
 * Puts a new record in place. A connect that started from the old one notices and gives up. What the old one knows
 * beyond the setup fields stays only with its own PC.
 */
export function replaceConnection(changes: MobileConnection): void {
  const isSamePc = isAddressOf(state.connection, changes.address);
  const { enrollNonce, hosts = [], viaGateway = false } = isSamePc ? state.connection : {};
  const connection = { enrollNonce, hosts, viaGateway, ...changes, updated_at: new Date().toISOString() };
  const { deviceToken, pairingCode } = keysFor(connection);
  state.connection = { ...connection, deviceToken };
  if (!isSamePc) state.connection.pairingCode ||= pairingCode;
  // What could not be taken over, such as a port out of range, is seen at once.
  fillFields(state.connection);
  saveConnection();
  if (isSamePc) return;
  operations.otherPc();
  goOffline();
}

/** Takes over the desktop gateway’s new code, which was made from this phone: the old one no longer lets it in. */
export function takePairingCode(gateway: unknown): void {
  const { connection } = state;
  const pairingCode = textOf((gateway as Partial<MobileGatewayInfo> | null)?.pairingCode);
  if (!connection.viaGateway || !pairingCode) return;
  // In place: work that has begun on this PC goes on.
  connection.pairingCode = pairingCode;
  fillFields(connection, { keepEdits: true });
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
    ...typedDetails(fields, state.connection),
    address: readHost(fields.address),
    port: typedPort(fields, state.connection),
  });
  operations.updateConnectionChrome();
  const { connection } = state;
  if (connection.address) sayConnection(`Setup saved for ${placeOf(connection)}. Tap Connect / Test.`, 'ok');
  else sayConnection('Enter a PC address to complete setup.', 'warning');
  logActivity('Saved PC connection setup.');
}

const NO_ADDRESS = 'Save a PC address first, then scan the Pair QR.';

/** The latest search for a PC in the local network, and whether it has found one. */
let search = Promise.resolve(false);

/** Connects to the PC in the setup fields. A quiet connect neither alerts nor logs; the status line tells all the same. */
export async function connectGateway({ quiet = false } = {}): Promise<boolean> {
  const saved = state.connection;
  if (saved.remote) return connectRelay();
  const fields = readFields();
  const address = fields.address || saved.address;
  if (isLostRelay({ address }))
    return refuse('Remote pairing is missing. Scan the Remote AFK QR in the Windows app again.', quiet);
  const problem = setupProblem({ address });
  if (problem) return refuse(problem, quiet);
  // An empty field stands for what was saved, unless it was saved for another PC.
  const known = isAddressOf(saved, address) ? saved : {};
  const { name, pairingCode } = typedDetails({ ...fields, address }, saved);
  replaceConnection({
    name: name || known.name,
    address: readHost(address),
    port: typedPort({ ...fields, port: fields.port || saved.port }, saved),
    pairingCode: pairingCode || known.pairingCode,
  });
  const record = state.connection;
  if (!record.address) return refuse(NO_ADDRESS, quiet);

  search = seek(record, quiet);
  return search;
}

/** Waits until no PC is looked for in the local network: it may be found at another address than it was saved with. */
export async function searchEnds(): Promise<void> {
  const current = search;
  await current;
  if (current !== search) await searchEnds();
}

async function seek(record: MobileConnection, quiet: boolean): Promise<boolean> {
  const found = await findPc(record);
  // A later connect, a save or another pairing has taken over.
  if (state.connection !== record) return false;
  comesBack = !('failure' in found && found.failure instanceof Refused);
  if ('connection' in found) {
    succeed(found, quiet);
    return true;
  }
  comeBackSoon();
  const message = errorText(found.failure);
  if (!quiet) logActivity(`Connect failed: ${message}`);
  return refuse(message, quiet);
}

function succeed({ connection, status, refusal }: Found, quiet: boolean): void {
  state.connection = connection;
  state.online = true;
  state.bridgeOnline = false;
  // The search took a while, in which another PC may have been typed.
  fillFields(connection, { keepEdits: true });
  saveConnection();
  operations.applyStatus(status);
  const message = [refusal, reachedText(state)].filter(Boolean).join(' ');
  sayConnection(message, state.bridgeOnline && !refusal ? 'ok' : 'warning');
  if (!quiet) logActivity(message);
  startStatusPolling();
  operations.connected();
}

/** So long a PC that was silent has to answer before anything else is tried there, in milliseconds. */
const PING_LIMIT = 2000;
const COME_BACK_MS = 5000;

/** Whether the phone connects by itself after a break: not when the user has ended the connection, or the PC refused it. */
let comesBack = false;
let planned: ReturnType<typeof setTimeout> | undefined;

function comeBackSoon(): void {
  clearTimeout(planned);
  planned = setTimeout(comeBack, COME_BACK_MS);
}

/** Connects again to a PC in the local network that has been silent for a while, as soon as it answers. */
async function comeBack(): Promise<void> {
  await search;
  const { connection } = state;
  if (!comesBack || state.online || connection.remote || document.hidden) return;
  if (!(await seekIfThere(connection))) comeBackSoon();
}

/**
 * Goes back to the desktop app if it answers again, where the game alone has stood in for it. Answers false while it
 * still does.
 */
export async function returnToApp(): Promise<boolean> {
  const { standInPort, ...record } = state.connection;
  if (standInPort && !state.busy) await seekIfThere(record, (isGame) => !isGame);
  return !state.connection.standInPort;
}

/** Connects to a PC only if it answers. Until then nothing on the page tells of the attempt. */
async function seekIfThere(
  record: MobileConnection,
  isWanted = (_isGame: boolean) => true,
): Promise<boolean> {
  const { connection } = state;
  const isThere = await pingPc(record, PING_LIMIT).then(
    (ping) => isWanted(verifiedMobilePing(ping, portOf(record))),
    () => false,
  );
  if (!isThere || state.connection !== connection || state.busy) return false;
  // A new record, so that whoever has asked at the same time, as when the phone wakes, gives up.
  state.connection = { ...record };
  search = seek(state.connection, true);
  return search;
}

function refuse(message: string, quiet: boolean): false {
  goOffline();
  sayConnection(message, 'bad');
  if (!quiet) showMessage(message);
  return false;
}

/** Ends the connection; its setup stays. */
function disconnectGateway(): void {
  suspendRelay();
  comesBack = false;
  // A connect that is still looking for the PC sees another record and gives up.
  state.connection = { ...state.connection };
  goOffline();
  sayConnection('Disconnected. Saved setup kept on this phone.');
  logActivity('Disconnected from game.');
}
