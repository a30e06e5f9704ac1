import type { GameStatus } from '../../bridges/game_contract';
import { errorText } from '../../shared/text';
import { timesOpened } from '../frame/screens';
import { after, operations } from '../operations';
import { state } from '../state';
import { reachedText } from './connection_texts';
import { fillFields, sayConnection } from './connection_view';
import { goOffline, startStatusPolling } from './polling';
import { hasSavedPairing, type MobileConnection, type RelayPairing } from './record';
import { relayRequest } from './relay_request';
import { leavePc } from './same_pc';
import { saveConnection } from './saved_connection';

const RECONNECT_MS = 5000;

/** The user has disconnected: nothing connects by itself until the user does. */
let paused = false;
/** Counts the pauses, so that an attempt from before one is recognised. */
let epoch = 0;
let attempt: Promise<boolean> | undefined;
let planned: ReturnType<typeof setTimeout> | undefined;
/** A pairing that was scanned. Until the PC answers through it, the one in use stays in its place. */
let scanned: MobileConnection | undefined;

const wanted = () => scanned ?? state.connection;

/** Whether the phone reaches its PC through the relay, or is about to. */
export const usesRelay = () => Boolean(wanted().remote);

/** Whether the phone connects through the relay by itself. */
export const relayIsKept = () => usesRelay() && !paused;

/** Keeps a relay pairing connected: after a lost poll, when the network is back, when the phone wakes. */
export function wireRelayLink(): void {
  const again = () => void connectRelay({ automatic: true });
  after('connectionLost', scheduleReconnect);
  window.addEventListener('online', again);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden && !state.online) again();
  });
}

/** Reads the game's status through the relay and answers whether that worked. One attempt runs at a time. */
export async function connectRelay({ automatic = false } = {}): Promise<boolean> {
  if (!automatic) paused = false;
  const pairing = wanted();
  if (paused || !pairing.remote) return false;
  if (attempt) return attempt;
  clearTimeout(planned);
  if (!automatic) sayConnection('Connecting through the relay…');
  const mine = tryRelay(pairing, pairing.remote, automatic).finally(() => {
    if (attempt === mine) attempt = undefined;
  });
  attempt = mine;
  return mine;
}

async function tryRelay(
  pairing: MobileConnection,
  remote: RelayPairing,
  automatic: boolean,
): Promise<boolean> {
  const started = epoch;
  const place = timesOpened();
  const reading = await readStatus(remote).catch(errorText);
  if (started !== epoch || wanted() !== pairing) return false;
  if (typeof reading === 'string') {
    goOffline();
    sayConnection(`${reading} — reconnecting automatically.`, 'bad');
    scheduleReconnect();
    return false;
  }
  if (scanned) usePairing(scanned);
  state.online = true;
  operations.applyStatus(reading);
  startStatusPolling();
  if (!automatic && place === timesOpened()) operations.showScreen('afk');
  sayConnection(reachedText(state), state.bridgeOnline ? 'ok' : 'warning');
  return true;
}

async function readStatus(pairing: RelayPairing): Promise<GameStatus> {
  const { ok, data } = await relayRequest<GameStatus>(pairing, '/status');
  if (!ok || data.ok === false) throw new Error(data.message || 'Game unavailable');
  return data;
}

function scheduleReconnect(): void {
  clearTimeout(planned);
  if (relayIsKept()) planned = setTimeout(connectRelay, RECONNECT_MS, { automatic: true });
}

/** Stops connecting by itself. What a running attempt brings is dropped. */
export function suspendRelay(): void {
  paused = true;
  epoch++;
  attempt = undefined;
  scanned = undefined;
  clearTimeout(planned);
}

/** Goes back to the relay after another pairing has failed. */
export function comeBackByRelay(): void {
  paused = false;
  void connectRelay({ automatic: true });
}

/** Connects through a relay pairing that was scanned. It takes the place of a pairing that works once it works itself. */
export function pairRelay(remote: RelayPairing): Promise<boolean> {
  suspendRelay();
  const { connection } = state;
  const isSamePc = connection.remote?.room === remote.room;
  scanned = { id: isSamePc ? connection.id : remote.room, name: remote.name, address: 'Remote AFK', remote };
  if (!hasSavedPairing(connection)) usePairing(scanned);
  leavePc();
  goOffline();
  return connectRelay();
}

function usePairing(pairing: MobileConnection): void {
  const isSamePc = pairing.id === state.connection.id;
  state.connection = pairing;
  scanned = undefined;
  saveConnection();
  fillFields(pairing);
  if (!isSamePc) operations.otherPc();
}
