import type { Player } from '../../shared/players';
import { textOf } from '../../shared/text';
import { type GameParameters, state } from '../state';
import { GAME_PORT, gatewayBase, type MobileConnection, readPort } from './record';
import { ensureDeviceToken } from './saved_connection';

interface Switch {
  enabled?: unknown;
}

/** What the game reports of itself. Every field may be missing. */
export interface GameStatusSnapshot {
  ok?: boolean;
  message?: string;
  started?: unknown;
  name?: string;
  players?: Player[];
  selected_player?: string;
  selected_player_index?: number | string | null;
  host_player_index?: number | null;
  remote_commands_supported?: boolean;
  game_parameters?: GameParameters;
  last_command?: { action?: string; label?: string; payload?: Record<string, unknown> };
  cxp?: Switch & { multiplier?: number };
  instant_drops?: Switch;
  instant_holds?: Switch;
  third_person?: Switch;
  afk_lobby?: Record<string, unknown>;
  location_bookmarks?: unknown[];
  player_readback?: Record<string, unknown>;
}

export interface GatewayReply<Body = Record<string, unknown>> {
  /** The PC accepted the request: neither the HTTP status nor the body says otherwise. */
  ok: boolean;
  status: number;
  /** What the route answers; every route may add what went wrong. */
  data: Body & { message?: string; error?: string };
}

interface GatewayOptions {
  method?: 'GET' | 'POST';
  payload?: unknown;
  timeoutMs?: number;
  /** Send the desktop gateway's pairing code along. */
  requirePairing?: boolean;
  connection?: MobileConnection;
}

const PING = '/mobile/ping';
const UNREACHABLE =
  'Could not reach the game on this Wi‑Fi. Check LAN pairing and the port shown by the game or desktop gateway.';

/** The request never left the phone: there is no PC, or it did not answer when it was asked who is there. */
export class NotSent extends Error {}

/**
 * Sends a request to the PC. An error status is an answer like any other;
 * only a PC that can't be reached, or not in time, makes this fail.
 */
export async function gatewayFetch<Body = Record<string, unknown>>(
  route: string,
  options: GatewayOptions = {},
): Promise<GatewayReply<Body>> {
  const { method = 'GET', payload, timeoutMs = 15_000, requirePairing = true } = options;
  const connection = options.connection ?? state.connection;
  const base = gatewayBase(connection);
  if (!base) throw new NotSent('Enter a PC address first.');
  const signal = AbortSignal.timeout(timeoutMs);
  let sent = false;
  try {
    const headers: Record<string, string> = {
      'Content-Type': 'application/json',
      Accept: 'application/json',
    };
    if (route !== PING) headers['X-QELT-Device'] = textOf(connection.deviceToken) || ensureDeviceToken();
    const instance = method === 'POST' && (await gameInstance(connection, timeoutMs));
    if (instance) headers['X-QELT-Instance'] = instance;
    const code = textOf(connection.pairingCode);
    if (requirePairing && code) headers['X-QELT-Pairing-Code'] = code;
    const body = payload === undefined ? undefined : JSON.stringify(payload);
    sent = true;
    return await readReply(await fetch(base + route, { method, headers, body, signal, cache: 'no-store' }));
  } catch {
    const message = signal.aborted ? 'Connection timed out.' : UNREACHABLE;
    throw sent ? new Error(message) : new NotSent(message);
  }
}

async function readReply<Body>(response: Response): Promise<GatewayReply<Body>> {
  const text = await response.text();
  let data: GatewayReply['data'] = {};
  try {
    if (text) data = JSON.parse(text) ?? {};
  } catch {
    data = { ok: response.ok, message: text };
  }
  return {
    ok: response.ok && data.ok !== false,
    status: response.status,
    data: data as GatewayReply<Body>['data'],
  };
}

/**
 * Before anything is changed: who answers on this port now? The game's own door gives the id of this
 * run of the game, which the order must carry, so that no other run takes it.
 */
async function gameInstance(connection: MobileConnection, timeoutMs: number): Promise<string | undefined> {
  const ping = await pingPc(connection, Math.min(5000, timeoutMs));
  const instance = verifiedMobilePing(ping, connection.port) && ping.data.instance;
  return typeof instance === 'string' && /^[0-9a-f]{32}$/.test(instance) ? instance : undefined;
}

/** Asks who answers at the connection's address. Carries neither token nor code. */
export function pingPc(connection: MobileConnection, timeoutMs = 5000): Promise<GatewayReply> {
  return gatewayFetch(PING, { connection, requirePairing: false, timeoutMs });
}

/** True for the game's own door, false for the desktop gateway. Throws for anything else. */
export function verifiedMobilePing({ ok, data }: GatewayReply, port = state.connection.port): boolean {
  if (ok && data.ok === true && data.port === Number(readPort(port) || GAME_PORT)) {
    if (data.service === 'qelt-mobile-gateway') return false;
    if (data.direct === true && data.name === 'Qeltmod external bridge') return true;
  }
  throw new Error('This port is not a verified game bridge or desktop gateway.');
}

/** Sends a command to the game. */
export function gatewayAction(
  action: string,
  payload: Record<string, unknown> = {},
  timeoutMs = 30_000,
): Promise<GatewayReply> {
  const timeout = Math.max(5, Math.floor(timeoutMs / 1000));
  return gatewayFetch('/action', { method: 'POST', payload: { action, payload, timeout }, timeoutMs });
}
