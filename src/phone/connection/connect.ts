import type { GameStatus } from '../../bridges/game_contract';
import type { MobileGatewayInfo } from '../../bridges/host_records';
import { askEither, showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId } from '../../shared/dom/elements';
import { sameData } from '../../shared/records';
import { errorText, textOf } from '../../shared/text';
import { logActivity } from '../frame/activity';
import { timesOpened } from '../frame/screens';
import { after, operations } from '../operations';
import { state } from '../state';
import { placeOf } from './connection_texts';
import { fillFields, followFields, readTyped, sayConnection, sayReached } from './connection_view';
import { askByRelay, findPc, Refused } from './find_pc';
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
  type RelayPairing,
  setupProblem,
} from './record';
import { leavePc } from './same_pc';
import { keepPairing, knownPcs, lacksSecrets, saveConnection, secretsRead } from './saved_connection';
import { recallTarget } from './targets';

/**
 * How the phone stands with its PCs. `state.connection` is its own. Only a PC that lets the phone in, or "Save Setup",
 * takes the place of one that has let it in. Until then the phone stays with its own, or goes back to it.
 */
const link = {
  /** What the setup fields show in place of the own pairing: what was typed, and has not let the phone in yet. */
  typed: undefined as MobileConnection | undefined,
  /** What was typed and then given up, though the fields still show it: "Connect" on Home then means the own PC. */
  givenUp: undefined as MobileConnection | undefined,
  /** The latest that was scanned. A game takes its code once, and may have done so though its answer was lost. */
  scanned: {} as MobileConnection,
  /** The latest attempt to connect. Whatever an earlier one brings changes nothing. */
  attempt: Promise.resolve(false),
  /** Whether the phone comes back by itself: not when the user has disconnected, or its PC has refused it for good. */
  comesBack: false,
  /** When it tries to. */
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
};

/** Binds the connection panel and the home screen's Connect. */
export function wireConnection(): void {
  followFields();
  byId('saveConnection').addEventListener('click', saveSetup);
  byId('testConnection').addEventListener('click', connectAsTyped);
  byId('disconnectConnection').addEventListener('click', disconnectGateway);
  byId('homeConnectBtn').addEventListener('click', connectToOwn);
  after('connectionLost', comeBackSoon);
  window.addEventListener('online', comeBack);
  document.addEventListener('visibilitychange', comeBack);
}

/** Shows the saved connection and target. */
export function loadConnection(): void {
  recallTarget();
  showSetup();
  const { connection } = state;
  if (connection.address)
    sayConnection(`Saved: ${connection.name || connection.address} · ${placeOf(connection)}`);
  operations.updateConnectionChrome();
}

/** Goes back to the PC of the last visit. */
export async function reconnect(): Promise<void> {
  const { attempt: latest } = link;
  if (!holdsSecrets(state.connection)) {
    await secretsRead;
    operations.updateConnectionChrome();
  }
  // Meanwhile the user may have named another.
  if (latest === link.attempt && hasSavedPairing(state.connection)) await connectGateway(state.connection);
}

/** The buttons that connect, in their own words. Their messages are about them. */
const CONNECT = 'Connect';
const TEST = 'Connect / Test';
export const SCAN = 'Scan QR to pair';

const withdrawMessages = () => [CONNECT, TEST, SCAN].forEach(withdrawMessage);

/** Has the setup fields show what was typed, or else the own pairing. */
function showSetup(typed?: MobileConnection, keepEdits = true): void {
  link.typed = typed;
  fillFields(typed ?? state.connection, keepEdits);
}

/** Puts a pairing in the place of the own one. Nothing of one PC goes on at another. */
function makeOwn(pairing: MobileConnection, keep = saveConnection): void {
  const { id } = state.connection;
  keep({ ...pairing, updated_at: new Date().toISOString() });
  if (id === state.connection.id) return;
  operations.otherPc();
  leavePc();
  goOffline();
}

/** Takes over the desktop gateway’s new code, which was made from this phone: the old one no longer lets it in. */
export function takePairingCode(gateway: unknown): void {
  const { connection } = state;
  const pairingCode = textOf((gateway as Partial<MobileGatewayInfo> | null)?.pairingCode);
  if (!connection.viaGateway || !pairingCode || pairingCode === connection.pairingCode) return;
  makeOwn({ ...connection, pairingCode }, keepPairing);
  showSetup(link.typed);
}

/** The pairing that the user means; nothing when he would rather not say. */
async function askMeant(
  typed: TypedSetup,
  shown = link.typed ?? state.connection,
): Promise<MobileConnection | undefined> {
  const pairing = meantPairing(typed, shown, knownPcs());
  if (pairing) return pairing;
  const isSamePc = await askEither({
    message: 'Is this the paired PC at a new address? What lets the phone in is sent to that PC alone.',
    action: 'Same PC',
    otherwise: 'Another PC',
  });
  return isSamePc === null ? undefined : withTyped(typed, isSamePc ? shown : undefined);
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
  cancelAttempt();
  makeOwn(pairing);
  comeBackSoon();
  showSetup(undefined, false);
  const { connection } = state;
  operations.updateConnectionChrome();
  if (connection.address) sayConnection(`Setup saved for ${placeOf(connection)}. Tap Connect / Test.`, 'ok');
  else sayConnection('Enter a PC address to complete setup.', 'warning');
  logActivity('Saved PC connection setup.');
}

const NOT_HANDED_OUT =
  'The saved pairing can’t be read from this browser. Reload the page, or pair the phone again.';
const NO_ADDRESS = 'Save a PC address first, then scan the Pair QR.';

/** Whether the phone has a PC to go back to: one that has let it in, or that only the relay can name. */
const isProven = () => Boolean(state.connection.remote) || isKnown(state.connection, knownPcs());

/**
 * Connects to the own PC, whatever was typed in vain. Until one has let the phone in, and whenever something was typed
 * that has yet to be tried or answered, the setup fields name the PC.
 */
async function connectToOwn(): Promise<void> {
  withdrawMessages();
  await lacksSecrets();
  const isTypedMeant = Object.keys(readTyped()).length > 0 || (link.typed && link.typed !== link.givenUp);
  if (!isProven() || isTypedMeant) return connectAsTyped();
  showSetup();
  await connectGateway(state.connection, CONNECT);
}

/** Connects to the PC in the setup fields. */
async function connectAsTyped(): Promise<void> {
  withdrawMessages();
  const typed = readTyped();
  if (!typed.pairingCode && (await lacksSecrets())) return refuse(NOT_HANDED_OUT);
  const { connection: own } = state;
  if (own.remote) return connectGateway(own, TEST);
  const shown = link.typed ?? own;
  const address = typed.address || shown.address;
  if (isLostRelay({ address }))
    return refuse('Remote pairing is missing. Scan the Remote AFK QR in the Windows app again.');
  const problem = setupProblem({ address });
  if (problem) return refuse(problem);
  if (!address) return refuse(NO_ADDRESS);
  // An empty field stands for what is known of the PC.
  const filled = Object.fromEntries(Object.entries(typed).filter(([, text]) => text));
  const known = knownPcs().find(({ id }) => id === shown.id);
  const isCleared = known && typed.pairingCode === '';
  const meant = await askMeant(filled, isCleared ? { ...shown, pairingCode: known.pairingCode } : shown);
  if (!meant) return;
  const isOwn = sameData(meant, withTyped({}, own));
  // What could not be taken over, such as a port out of range, is seen at once.
  showSetup(isOwn ? undefined : meant, false);
  await connectGateway(isOwn ? own : meant, TEST);
}

/** Pairs with a PC whose code was scanned. */
export async function pairWith(scanned: ScannedPairing | RelayPairing): Promise<void> {
  withdrawMessages();
  // Without its secrets, the own pairing would pass for one that has never worked.
  await lacksSecrets();
  const pairing = scannedPairing(scanned, [state.connection, ...knownPcs(), link.scanned]);
  link.scanned = pairing;
  showSetup(undefined, false);
  void connectGateway(pairing, SCAN);
  if (!pairing.remote) sayConnection(`QR paired setup for ${placeOf(pairing)}. Connecting…`);
  logActivity(`QR pairing loaded for ${pairing.name}.`);
}

/** Connects for the button that it is `about`. Without one, it neither alerts nor logs; the status line tells all the same. */
async function connectGateway(named: MobileConnection, about = ''): Promise<void> {
  let pairing = named;
  // Until a PC has let the phone in, the latest that was named is its own.
  if (!isProven()) {
    // One that was stored before PCs had ids gets its own here.
    makeOwn(named.remote ? named : withTyped({}, named));
    showSetup();
    pairing = state.connection;
  }
  if (pairing === state.connection) link.comesBack = true;
  sayConnection(pairing.remote ? 'Connecting through the relay…' : `Trying ${placeOf(pairing)}…`);
  const place = timesOpened();
  const isIn = await attempt(pairing, about);
  if (isIn && pairing.remote && place === timesOpened()) operations.showScreen('afk');
}

/** Asks a PC to let the phone in, and answers whether the phone is connected. */
function attempt(pairing: MobileConnection, about = ''): Promise<boolean> {
  const mine: Promise<boolean> = Promise.resolve().then(async () => {
    const isWanted = () => mine === link.attempt;
    const answer = await (pairing.remote
      ? askByRelay(pairing, pairing.remote)
      : findPc({ ...pairing, hosts: ownHosts(pairing, knownPcs()) }, isWanted));
    if (!isWanted()) return false;
    const { connection, status, failure } = answer;
    const wasOwn = pairing === state.connection;
    if (connection && connection !== state.connection) {
      makeOwn(connection, connection.remote ? saveConnection : keepPairing);
      showSetup(wasOwn ? link.typed : undefined);
    }
    if (status) succeed(status, failure, about);
    else fail(failure, about, wasOwn || Boolean(connection));
    return Boolean(status);
  });
  link.attempt = mine;
  return mine;
}

/** Whatever the latest attempt still brings changes nothing. */
function cancelAttempt(): void {
  link.attempt = Promise.resolve(false);
  giveUpTyped();
}

/** Drops another PC that was tried. A new code for the own one counts until that has turned it down. */
function giveUpTyped(isRefused = false): void {
  if (isRefused || link.typed?.id !== state.connection.id) link.givenUp = link.typed;
}

function succeed(status: GameStatus, refusal: unknown, about: string): void {
  withdrawMessage(CONNECT);
  link.comesBack = true;
  state.online = true;
  // After a break, the game has come back too.
  state.bridgeOnline = false;
  operations.applyStatus(status);
  const message = sayReached(refusal ? errorText(refusal) : '');
  if (about) logActivity(message);
  startStatusPolling();
  operations.connected();
}

function fail(failure: unknown, about: string, isOwn: boolean): void {
  const message = errorText(failure);
  if (about) logActivity(`Connect failed: ${message}`);
  const isRefused = failure instanceof Refused && failure.isForGood;
  if (!isOwn) {
    giveUpTyped(isRefused);
    comeBackSoon(0);
    refuse(message, about);
    // The lines tell of the own PC, and the message of the other.
    if (state.online) sayReached();
    return;
  }
  goOffline();
  link.comesBack = !isRefused;
  comeBackSoon();
  if (state.connection.remote) sayConnection(`${message} — reconnecting automatically.`, 'bad');
  // Whichever button it was: under this name the message goes when the phone is back at its own PC.
  else refuse(message, about && CONNECT);
}

const COME_BACK_MS = 5000;

function comeBackSoon(wait = COME_BACK_MS): void {
  clearTimeout(link.timer);
  link.timer = setTimeout(comeBack, wait);
}

/** Connects to the own PC again after a break: in the local network as soon as it answers, and no sooner tells of it. */
async function comeBack(): Promise<void> {
  const { attempt: latest } = link;
  await latest;
  const isWanted = () => latest === link.attempt && link.comesBack && !state.online && !document.hidden;
  if (!isWanted()) return;
  const { connection: own } = state;
  // The game may run on without the desktop app.
  const ports = own.enrollNonce || own.standInPort ? [own.port, GAME_PORT] : [own.port];
  const isThere = own.remote || (await answers(own, ports));
  if (!isWanted()) return;
  if (isThere) void attempt(own);
  else comeBackSoon();
}

/**
 * Goes back to the desktop app if it answers again, where the game alone has stood in for it. Answers false while it
 * still does. A PC that is looked for may be found at another address than it was saved with, so that is waited for.
 */
export async function returnToApp(): Promise<boolean> {
  if (state.connection.remote) return true;
  const { attempt: latest } = link;
  await latest;
  const { connection: own } = state;
  const isWanted = () => latest === link.attempt && !state.busy;
  if (own.standInPort && isWanted() && (await answers(own, [own.port])) && isWanted()) await attempt(own);
  return !state.connection.standInPort;
}

/** So long a PC that was silent has to answer before anything else is tried there, in milliseconds. */
const PING_LIMIT = 2000;

/** Whether a PC answers on one of these ports. Asking gives nothing away. */
function answers(pairing: MobileConnection, ports: MobileConnection['port'][]): Promise<boolean> {
  const places = ownHosts(pairing, knownPcs()).flatMap((address) =>
    ports.map((port) => ({ ...pairing, address, port, standInPort: undefined })),
  );
  const pings = places.map(async (place) => verifiedMobilePing(await pingPc(place, PING_LIMIT), place.port));
  return Promise.any(pings).then(
    () => true,
    () => false,
  );
}

function refuse(message: string, about = TEST): void {
  sayConnection(message, 'bad');
  if (about) showMessage(message, about);
}

/** Ends the connection; its setup stays. */
function disconnectGateway(): void {
  link.comesBack = false;
  cancelAttempt();
  leavePc();
  goOffline();
  sayConnection('Disconnected. Saved setup kept on this phone.');
  logActivity('Disconnected from game.');
}
