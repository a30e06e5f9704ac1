import type { GameStatus } from '../../bridges/game_contract';
import { errorText } from '../../shared/text';
import { timesOpened } from '../frame/screens';
import { after, operations } from '../operations';
import { state } from '../state';
import { reachedText } from './connection_texts';
import { fillFields, sayConnection } from './connection_view';
import { goOffline, startStatusPolling } from './polling';
import type { RelayPairing } from './record';
import { relayRequest } from './relay_request';
import { saveConnection } from './saved_connection';

const RECONNECT_MS = 5000;

/** The user has disconnected: nothing connects by itself until the user does. */
let paused = false;
/** Counts the pauses, so that an attempt from before one is recognised. */
let epoch = 0;
let attempt: Promise<boolean> | undefined;
let planned: ReturnType<typeof setTimeout> | undefined;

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
  const { remote } = state.connection;
  if (paused || !remote) return false;
  if (attempt) return attempt;
  clearTimeout(planned);
  if (!automatic) sayConnection('Connecting through the relay…');
  const mine = tryRelay(remote, automatic).finally(() => {
    if (attempt === mine) attempt = undefined;
  });
  attempt = mine;
  return mine;
}

async function tryRelay(pairing: RelayPairing, automatic: boolean): Promise<boolean> {
  const started = epoch;
  const place = timesOpened();
  const reading = await readStatus(pairing).catch(errorText);
  if (started !== epoch || state.connection.remote !== pairing) return false;
  if (typeof reading === 'string') {
    goOffline();
    sayConnection(`${reading} — reconnecting automatically.`, 'bad');
    scheduleReconnect();
    return false;
  }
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
  if (!paused && state.connection.remote)
    planned = setTimeout(connectRelay, RECONNECT_MS, { automatic: true });
}

/** Stops connecting by itself. What a running attempt brings is dropped. */
export function suspendRelay(): void {
  paused = true;
  epoch++;
  attempt = undefined;
  clearTimeout(planned);
}

/** Puts a relay pairing in place of the whole saved connection, and connects. */
export function pairRelay(remote: RelayPairing): Promise<boolean> {
  suspendRelay();
  const isSamePc = state.connection.remote?.room === remote.room;
  state.connection = { name: remote.name, address: 'Remote AFK', remote };
  saveConnection();
  fillFields(state.connection);
  if (!isSamePc) operations.otherPc();
  goOffline();
  return connectRelay();
}
