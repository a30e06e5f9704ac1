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
/** A pairing that was scanned. Until the PC has answered through it, the one in use stays in its place. */
let scanned: { pairing: MobileConnection; giveUp(message: string): void } | undefined;

const wanted = () => scanned?.pairing ?? state.connection;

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
  const reply = await relayRequest<GameStatus>(remote, '/status').catch(errorText);
  if (started !== epoch || wanted() !== pairing) return false;
  if (scanned && typeof reply === 'string') {
    const { giveUp } = scanned;
    suspendRelay();
    giveUp(reply);
    return false;
  }
  // Only the PC can answer, and it may do so without its game.
  if (scanned) usePairing(pairing);
  if (typeof reply === 'string' || !reply.ok || reply.data.ok === false) {
    const problem = typeof reply === 'string' ? reply : reply.data.message || 'Game unavailable';
    goOffline();
    sayConnection(`${problem} — reconnecting automatically.`, 'bad');
    scheduleReconnect();
    return false;
  }
  state.online = true;
  operations.applyStatus(reply.data);
  startStatusPolling();
  if (!automatic && place === timesOpened()) operations.showScreen('afk');
  sayConnection(reachedText(state), state.bridgeOnline ? 'ok' : 'warning');
  return true;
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

/**
 * Connects through a relay pairing that was scanned. Where there is another to go back to, `giveUp` is told why the PC
 * has not answered.
 */
export function pairRelay(remote: RelayPairing, giveUp: (message: string) => void): Promise<boolean> {
  suspendRelay();
  const { connection } = state;
  const id = connection.remote?.room === remote.room ? connection.id : remote.room;
  const pairing = { id, name: remote.name, address: 'Remote AFK', remote };
  if (hasSavedPairing(connection)) scanned = { pairing, giveUp };
  else usePairing(pairing);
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
