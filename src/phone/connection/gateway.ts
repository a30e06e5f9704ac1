import {
  type ActionData,
  type ActionId,
  type ActionRequest,
  type GameStatus,
  isGameReply,
  type Payload,
  TIME_LIMITS,
} from '../../bridges/game_contract';
import { TOO_LATE } from '../../bridges/rpc/transport';
import { NotSent } from '../../shared/outcome';
import { textOf } from '../../shared/text';
import { state } from '../state';
import { GAME_PORT, gatewayBase, type MobileConnection, portOf, readPort } from './record';
import { relayRequest, SHORTEST_WAIT_MS } from './relay_request';
import type { GatewayReply } from './replies';

interface GatewayOptions {
  method?: 'GET' | 'POST';
  payload?: unknown;
  timeoutMs?: number;
  /** After so long the request must not reach the PC any more, on whichever way. */
  longestMs?: number;
  /** Send the desktop gateway's pairing code along. */
  requirePairing?: boolean;
  connection?: MobileConnection;
}

const PING = '/mobile/ping';
const UNREACHABLE =
  'Could not reach the game on this Wi‑Fi. Check LAN pairing and the port shown by the game or desktop gateway.';
const ASKS_FOR_ACCESS = 'If the browser asks for access to your local network, allow it.';

/** A hotel's portal or another program on the port also answers with status 200. */
const NOT_CONFIRMED = 'Not confirmed: the answer did not come from the game or the desktop app.';

/**
 * Sends a request to the PC. An error status is an answer like any other;
 * only a PC that can't be reached, or not in time, makes this fail.
 */
export async function gatewayFetch<Body = Record<string, unknown>>(
  route: string,
  options: GatewayOptions = {},
): Promise<GatewayReply<Body>> {
  const { method = 'GET', payload, requirePairing = true, longestMs = Number.POSITIVE_INFINITY } = options;
  const timeoutMs = Math.min(options.timeoutMs ?? 15_000, longestMs);
  const connection = options.connection ?? state.connection;
  if (connection.remote) return relayRequest(connection.remote, route, { payload, timeoutMs, longestMs });
  const base = gatewayBase(connection);
  if (!base) throw new NotSent('Enter a PC address first.');
  const signal = AbortSignal.timeout(timeoutMs);
  // While a phone sleeps, its timers sleep too.
  const end = Date.now() + timeoutMs;
  const isLate = () => signal.aborted || Date.now() > end;
  let sent = false;
  try {
    const headers: Record<string, string> = {
      'Content-Type': 'application/json',
      Accept: 'application/json',
    };
    const token = textOf(connection.deviceToken);
    if (route !== PING && token) headers['X-QELT-Device'] = token;
    const instance = method === 'POST' && (await gameInstance(connection, timeoutMs));
    if (instance) headers['X-QELT-Instance'] = instance;
    const code = textOf(connection.pairingCode);
    if (requirePairing && code) headers['X-QELT-Pairing-Code'] = code;
    const body = payload === undefined ? undefined : JSON.stringify(payload);
    if (isLate()) throw new NotSent();
    sent = true;
    const request = { method, headers, body, signal, cache: 'no-store', ...addressSpace(base) } as const;
    return await readReply(await fetch(base + route, request));
  } catch {
    gatewayHeard.delete(connection);
    const unreachable = isFromHttps() ? `${UNREACHABLE} ${ASKS_FOR_ACCESS}` : UNREACHABLE;
    const message = isLate() ? 'Connection timed out.' : unreachable;
    throw sent ? new Error(message) : new NotSent(message);
  }
}

const isFromHttps = () => globalThis.location?.protocol === 'https:';

/**
 * From a page that came over HTTPS, Chromium reaches a PC by its name only when it is told that the name belongs to the
 * user's own network. An IP address says so itself.
 */
function addressSpace(base: string): { targetAddressSpace?: 'local' } {
  const isName = !/^http:\/\/(\[|[\d.]+:)/.test(base);
  return isFromHttps() && isName ? { targetAddressSpace: 'local' } : {};
}

async function readReply<Body>(response: Response): Promise<GatewayReply<Body>> {
  const text = await response.text();
  let data: GatewayReply['data'] = {};
  let understood = true;
  try {
    if (text) data = JSON.parse(text) ?? {};
  } catch {
    understood = false;
    data = { message: response.ok ? NOT_CONFIRMED : text };
  }
  return {
    ok: understood && response.ok && data.ok !== false,
    status: response.status,
    data: data as GatewayReply<Body>['data'],
  };
}

/** So long the desktop gateway need not say again that it is the one who answers, in milliseconds. */
const GATEWAY_KNOWN = 10_000;

/** When the desktop gateway has last said so. */
const gatewayHeard = new WeakMap<MobileConnection, number>();

/**
 * Before anything is changed: who answers on this port now? The game's own door gives the id of this
 * run of the game, which the order must carry, so that no other run takes it.
 */
async function gameInstance(connection: MobileConnection, timeoutMs: number): Promise<string | undefined> {
  // On a slow line each question costs seconds.
  if (Date.now() - (gatewayHeard.get(connection) ?? 0) < GATEWAY_KNOWN) return undefined;
  const ping = await pingPc(connection, Math.min(TIME_LIMITS.phoneQuestion, timeoutMs));
  if (!verifiedMobilePing(ping, portOf(connection))) {
    gatewayHeard.set(connection, Date.now());
    return undefined;
  }
  const { instance } = ping.data;
  return typeof instance === 'string' && /^[0-9a-f]{32}$/.test(instance) ? instance : undefined;
}

/** Asks what the game reports now. An answer from before the phone slept does not tell that, and orders build on it. */
export async function fetchStatus(options: GatewayOptions = {}): Promise<GatewayReply<GameStatus>> {
  const start = Date.now();
  const timeoutMs = TIME_LIMITS.phoneQuestion;
  const reply = await gatewayFetch<GameStatus>('/status', { timeoutMs, ...options });
  // A question waits no longer than this on any way, unless the phone has slept.
  if (Date.now() - start > SHORTEST_WAIT_MS) throw new NotSent(TOO_LATE);
  return reply;
}

/** Asks who answers at the connection's address. Carries neither token nor code. */
export function pingPc(connection: MobileConnection, timeoutMs = 5000): Promise<GatewayReply> {
  return gatewayFetch(PING, { connection, requirePairing: false, timeoutMs });
}

/** True for the game's own door, false for the desktop gateway. Throws for anything else. */
export function verifiedMobilePing({ ok, data }: GatewayReply, port = portOf(state.connection)): boolean {
  if (ok && data.ok === true && data.port === Number(readPort(port) || GAME_PORT)) {
    if (data.service === 'qelt-mobile-gateway') return false;
    if (data.direct === true && data.name === 'Qeltmod external bridge') return true;
  }
  throw new Error('This port is not a verified game bridge or desktop gateway.');
}

/** Sends a command to the game. Rejects when what answers is not the game's word on it. */
export async function gatewayAction(
  action: ActionId,
  payload: Payload = {},
  timeoutMs: number = TIME_LIMITS.usual,
): Promise<GatewayReply<ActionData>> {
  const order: ActionRequest = { action, payload, timeout: Math.max(5, Math.floor(timeoutMs / 1000)) };
  const reply = await gatewayFetch<ActionData>('/action', { method: 'POST', payload: order, timeoutMs });
  const { ok, status, data } = reply;
  if (status >= 300) return reply;
  // What could not be read is not ok, without having said so.
  if (!isGameReply(data, action) || (!ok && data.ok !== false)) throw new Error(NOT_CONFIRMED);
  // A command that waits for its turn has been taken, even if the game calls it not done.
  return data.queued === true ? { ...reply, ok: true } : reply;
}
