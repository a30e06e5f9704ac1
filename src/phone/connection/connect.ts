import type { MobileGatewayInfo } from '../../bridges/host_records';
import { askEither, showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { errorText, textOf } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { after, operations } from '../operations';
import { state } from '../state';
import { placeOf, reachedText } from './connection_texts';
import { fillFields, followFields, readTyped, sayConnection } from './connection_view';
import { type Found, findPc, Refused } from './find_pc';
import { pingPc, verifiedMobilePing } from './gateway';
import {
  isKnown,
  meantPairing,
  ownHosts,
  type ScannedPairing,
  scannedPairing,
  type TypedSetup,
  withTyped,
} from './known_pcs';
import { goOffline, startStatusPolling } from './polling';
import {
  GAME_PORT,
  hasSavedPairing,
  holdsSecrets,
  isLostRelay,
  type MobileConnection,
  portOf,
  type RelayPairing,
  setupProblem,
} from './record';
import { comeBackByRelay, connectRelay, pairRelay, relayIsKept, suspendRelay, usesRelay } from './relay_link';
import { leavePc } from './same_pc';
import { keepPairing, knownPcs, lacksSecrets, saveConnection, secretsRead } from './saved_connection';
import { recallTarget } from './targets';

/** Binds the connection panel and the home screen's Connect. */
export function wireConnection(): void {
  followFields();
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
  recallTarget();
  const { connection } = state;
  fillFields(connection);
  if (connection.address)
    sayConnection(`Saved: ${connection.name || connection.address} · ${placeOf(connection)}`);
  operations.updateConnectionChrome();
}

/** Goes back to the PC of the last visit. */
export async function reconnect(): Promise<void> {
  if (!holdsSecrets(state.connection)) {
    await secretsRead;
    operations.updateConnectionChrome();
  }
  // Meanwhile the user may have named another.
  if (tries || !hasSavedPairing(state.connection)) return;
  if (usesRelay()) await connectRelay();
  else await connectTo(withTyped({}, state.connection));
}

/** The buttons that connect, in their own words. Their messages are about them. */
const CONNECT = 'Connect';
export const SCAN = 'Scan QR to pair';

/**
 * What the setup fields show while no PC has let the phone in with it. The pairing in use stays in its place until then:
 * one that fails must not cost the one that works.
 */
let named: MobileConnection | undefined;
/** Counts the tries, so that an outdated one changes nothing and tells nothing. */
let tries = 0;

const shown = () => named ?? state.connection;

/** Puts a pairing that was typed or scanned in place of the one in use. */
function usePairing(pairing: MobileConnection): void {
  const isSamePc = pairing.id === state.connection.id;
  state.connection = { ...pairing, updated_at: new Date().toISOString() };
  named = undefined;
  saveConnection();
  if (isSamePc) return;
  operations.otherPc();
  leavePc();
  goOffline();
}

/** Takes over the desktop gateway’s new code, which was made from this phone: the old one no longer lets it in. */
export function takePairingCode(gateway: unknown): void {
  const { connection } = state;
  const pairingCode = textOf((gateway as Partial<MobileGatewayInfo> | null)?.pairingCode);
  if (!connection.viaGateway || !pairingCode || pairingCode === connection.pairingCode) return;
  fillFields(keepPairing({ ...connection, pairingCode }), { keepEdits: true });
}

/** The pairing that the user means; nothing when he would rather not say. */
async function askMeant(typed: TypedSetup, base = shown()): Promise<MobileConnection | undefined> {
  const pairing = meantPairing(typed, base, knownPcs());
  if (pairing) return pairing;
  const isSamePc = await askEither({
    message: 'Is this the paired PC at a new address? What lets the phone in is sent to that PC alone.',
    action: 'Same PC',
    otherwise: 'Another PC',
  });
  return isSamePc === null ? undefined : withTyped(typed, isSamePc ? base : undefined);
}

async function saveSetup(): Promise<void> {
  if (state.connection.remote) {
    sayConnection(
      'Remote pairing kept. Tap Connect / Test to reconnect. To use a local connection, scan its pairing QR.',
    );
    return;
  }
  // A slip of the pen must not cost the setup that works.
  const typed = readTyped();
  const problem = setupProblem(typed);
  if (problem) {
    sayConnection(problem, 'bad');
    return;
  }
  const pairing = await askMeant(typed);
  if (!pairing) return;
  tries++;
  usePairing(pairing);
  const { connection } = state;
  fillFields(connection);
  operations.updateConnectionChrome();
  if (connection.address) sayConnection(`Setup saved for ${placeOf(connection)}. Tap Connect / Test.`, 'ok');
  else sayConnection('Enter a PC address to complete setup.', 'warning');
  logActivity('Saved PC connection setup.');
}

const NOT_HANDED_OUT =
  'The saved pairing can’t be read from this browser. Reload the page, or pair the phone again.';
const NO_ADDRESS = 'Save a PC address first, then scan the Pair QR.';

/** The latest search for a PC in the local network, and whether it has found one. */
let search = Promise.resolve(false);

/** Connects to the PC in the setup fields. */
async function connectGateway(): Promise<boolean> {
  withdrawMessage(CONNECT);
  const typed = readTyped();
  if (!typed.pairingCode && (await lacksSecrets())) return refuse(NOT_HANDED_OUT);
  if (usesRelay()) {
    endSearch();
    return connectRelay();
  }
  const address = typed.address || shown().address;
  if (isLostRelay({ address }))
    return refuse('Remote pairing is missing. Scan the Remote AFK QR in the Windows app again.');
  const problem = setupProblem({ address });
  if (problem) return refuse(problem);
  if (!address) return refuse(NO_ADDRESS);
  // An empty field stands for what is known of the PC.
  const filled = Object.fromEntries(Object.entries(typed).filter(([, text]) => text));
  const known = knownPcs().find(({ id }) => id === shown().id);
  const isCleared = known && typed.pairingCode === '';
  const pairing = await askMeant(
    filled,
    isCleared ? { ...shown(), pairingCode: known.pairingCode } : shown(),
  );
  return pairing ? connectTo(pairing, CONNECT) : false;
}

/** The pairings that were scanned. The game may have taken the code of one although its answer was lost. */
const scans: MobileConnection[] = [];

/** Pairs with a PC whose code was scanned. When that fails, the phone goes back to the one that it was connected with. */
export async function pairWith(scanned: ScannedPairing | RelayPairing): Promise<boolean> {
  for (const about of [CONNECT, SCAN]) withdrawMessage(about);
  // Without its secrets, the pairing in use would pass for one that has never worked.
  await lacksSecrets();
  const wasIn = state.online || comesBack || relayIsKept();
  endSearch();
  const goBack = () => {
    named = undefined;
    fillFields(state.connection);
    comesBack = wasIn;
    if (wasIn && usesRelay()) comeBackByRelay();
    else void comeBack();
  };
  if (scanned.v === 3)
    return pairRelay(scanned, (message) => {
      refuse(message, SCAN);
      goBack();
    });
  suspendRelay();
  const pairing = scannedPairing(scanned, [...scans, ...knownPcs()]);
  scans.unshift(pairing);
  sayConnection(`QR paired setup for ${placeOf(pairing)}. Connecting…`);
  logActivity(`QR pairing loaded for ${scanned.name}.`);
  const connecting = connectTo(pairing, SCAN);
  const mine = tries;
  const isIn = await connecting;
  if (!isIn && mine === tries && named) goBack();
  return isIn;
}

/** Gives up the PC that is looked for, and the one that was named in vain. */
function endSearch(): void {
  tries++;
  named = undefined;
  comesBack = false;
}

/** Connects for the button that it is `about`. Without one, it neither alerts nor logs; the status line tells all the same. */
function connectTo(pairing: MobileConnection, about = ''): Promise<boolean> {
  named = pairing;
  comesBack = true;
  // What could not be taken over, such as a port out of range, is seen at once.
  fillFields(pairing, { keepEdits: !about });
  const { connection } = state;
  if (!connection.remote && !isKnown(connection, knownPcs())) usePairing(pairing);
  else if (pairing.id !== connection.id) {
    leavePc();
    goOffline();
  }
  search = seek(pairing, about);
  return search;
}

/** Waits until no PC is looked for in the local network: it may be found at another address than it was saved with. */
export async function searchEnds(): Promise<void> {
  const current = search;
  await current;
  if (current !== search) await searchEnds();
}

async function seek(pairing: MobileConnection, about = ''): Promise<boolean> {
  const mine = ++tries;
  const isWanted = () => mine === tries;
  const hosts = ownHosts(pairing, knownPcs());
  const found = await findPc({ ...pairing, hosts }, isWanted);
  if (!isWanted()) return false;
  comesBack = !('failure' in found && found.failure instanceof Refused && found.failure.isForGood);
  if ('connection' in found) {
    succeed(found, about);
    return true;
  }
  comeBackSoon();
  const message = errorText(found.failure);
  if (about) logActivity(`Connect failed: ${message}`);
  return refuse(message, about);
}

function succeed({ connection, status, refusal }: Found, about: string): void {
  withdrawMessage(CONNECT);
  const earlier = state.connection.id;
  const { id } = keepPairing(connection);
  named = undefined;
  if (id !== earlier) operations.otherPc();
  state.online = true;
  state.bridgeOnline = false;
  // The search took a while, in which another PC may have been typed.
  fillFields(state.connection, { keepEdits: true });
  operations.applyStatus(status);
  const message = [refusal, reachedText(state)].filter(Boolean).join(' ');
  sayConnection(message, state.bridgeOnline && !refusal ? 'ok' : 'warning');
  if (about) logActivity(message);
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
  if (!comesBack || state.online || shown().remote || document.hidden) return;
  if (!(await seekIfThere(shown()))) comeBackSoon();
}

/**
 * Goes back to the desktop app if it answers again, where the game alone has stood in for it. Answers false while it
 * still does.
 */
export async function returnToApp(): Promise<boolean> {
  const { standInPort, ...pairing } = state.connection;
  if (standInPort && !state.busy) await seekIfThere(pairing, (isGame) => !isGame);
  return !state.connection.standInPort;
}

/** Connects to a PC only if it answers. Until then nothing on the page tells of the attempt. */
async function seekIfThere(
  pairing: MobileConnection,
  isWanted = (_isGame: boolean) => true,
): Promise<boolean> {
  const before = tries;
  // The game may run on without the desktop app.
  const ports = pairing.enrollNonce ? [portOf(pairing), GAME_PORT] : [portOf(pairing)];
  const places = ownHosts(pairing, knownPcs()).flatMap((address) =>
    ports.map((port) => ({ ...pairing, address, port, standInPort: undefined })),
  );
  const answers = places.map(async (place) => {
    if (!isWanted(verifiedMobilePing(await pingPc(place, PING_LIMIT), place.port))) throw new Error();
  });
  const isThere = await Promise.any(answers).then(
    () => true,
    () => false,
  );
  // Somebody may have asked at the same time, as when the phone wakes.
  if (!isThere || before !== tries || state.busy) return false;
  search = seek(pairing);
  return search;
}

function refuse(message: string, about = CONNECT): false {
  goOffline();
  sayConnection(message, 'bad');
  if (about) showMessage(message, about);
  return false;
}

/** Ends the connection; its setup stays. */
function disconnectGateway(): void {
  suspendRelay();
  comesBack = false;
  // A connect that is still looking for the PC gives up.
  tries++;
  leavePc();
  goOffline();
  sayConnection('Disconnected. Saved setup kept on this phone.');
  logActivity('Disconnected from game.');
}
