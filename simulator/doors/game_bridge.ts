import { setTimeout as wait } from 'node:timers/promises';
import type { Fault } from '../faults';
import type { Game } from '../game/game';
import type { Answer } from '../http';
import type { Pc } from '../pc';
import { inForm } from './answer_forms';

interface BridgeRequest {
  method: string;
  path: string;
  body?: unknown;
}

interface Order {
  action: string;
  payload: Record<string, unknown>;
}

const METHODS: Record<string, string> = { '/status': 'GET', '/quick_menu': 'GET', '/action': 'POST' };

/**
 * What the game answers, whichever way a request reaches it: through its own door, the desktop gateway or
 * the PC's host object. An answer can be `lost`: the game did the work, and the connection broke.
 */
export async function answerGame(pc: Pc, { method, path, body }: BridgeRequest): Promise<Answer> {
  const { faults, game } = pc;
  if (faults.active.has('game.off')) return refuse(502, 'The game is not running.');
  const expected = Object.hasOwn(METHODS, path) ? METHODS[path] : undefined;
  if (!expected) return refuse(404, `The game has no ${path}.`);
  if (method !== expected) return refuse(405, `${path} takes ${expected} only.`);
  const order = path === '/action' ? readOrder(body) : undefined;
  if (path === '/action' && !order) return refuse(400, 'The body needs an action and its payload.');

  const strike = (kind: string) =>
    (order && faults.strike(`game.${order.action}.${kind}`)) ??
    faults.strike(`game${path.replace('/', '.')}.${kind}`) ??
    faults.strike(`game.${kind}`);
  const delay = strike('delay');
  if (delay) await wait(Number(delay.value ?? 3000));
  const error = strike('error');
  if (error) return refuse(Number(error.value ?? 500), 'The game answered with an error.');
  const refusal = strike('refuse');
  const answer = refusal
    ? { body: { ok: false, message: String(refusal.value ?? 'The game refused this.') } }
    : await gameAnswer(game, path, order, queueTime(pc, order, strike('queued')));
  if (order) pc.log.add({ door: 'game', method, path, status: answer.status ?? 200, body: order });
  if (answer.body) answer.body = inForm(faults, path, order?.action, answer.body as object);
  if (strike('lost-reply')) return { lost: true };
  return strike('not-json') ? { ...answer, body: 'The bridge stumbled.' } : answer;
}

/** The game selects another player with its next tick, in milliseconds. */
const TICK = 50;

/** How long a command waits in the game before it is carried out; nothing when that happens at once. */
function queueTime({ faults }: Pc, order: Order | undefined, fault: Fault | undefined): number | undefined {
  if (fault) return Number(fault.value ?? 2000);
  const selects = order?.action === 'set_target_player';
  return selects && !faults.active.has('game.no-queue') ? TICK : undefined;
}

async function gameAnswer(
  game: Game,
  path: string,
  order: Order | undefined,
  queued: number | undefined,
): Promise<Answer> {
  if (!order) return { body: path === '/status' ? game.status() : game.quickMenu() };
  if (queued === undefined) return { body: await game.act(order.action, order.payload) };
  void game.actLater(queued, order.action, order.payload);
  return { status: 202, body: { ok: true, queued: true, message: 'Queued until the game has time.' } };
}

function readOrder(body: unknown): Order | undefined {
  if (!isRecord(body) || typeof body.action !== 'string') return undefined;
  const { action, payload = {} } = body;
  return isRecord(payload) ? { action, payload } : undefined;
}

export function refuse(status: number, message: string): Answer {
  return { status, body: { ok: false, message } };
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
