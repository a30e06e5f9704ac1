import { open, replyContext, requestContext, seal } from '../../src/bridges/relay_envelope';
import { refuse } from '../doors/game_bridge';
import { relayedRoutes } from '../doors/gateway';
import { hostOf } from '../host/desktop_app';
import { firstAnswer, innerCall, type Route } from '../http';
import type { Pc } from '../pc';

const PATH = /^\/relay\/room\/([0-9a-f]{64})\/request$/;

interface Request {
  id: string;
  time: number;
  route: string;
  payload: unknown;
}

/**
 * The relay between a phone and a PC that are in different networks, with the PC behind it.
 *
 * Faults: `relay.status` (value: HTTP status), `relay.silent`, `relay.other-reply` (answers another request),
 * `relay.answer` (value: the PC's reply: `ok`, `status` and `data`).
 */
export function relayRoutes(pc: Pc): Route[] {
  const once = answersOnce();
  const started = Date.now();
  return [
    async ({ method, path, header, json }) => {
      const [, room] = PATH.exec(path) ?? [];
      if (!room || method !== 'POST') return undefined;
      const { relay } = pc.pairing;
      if (room !== relay.room || header('Authorization') !== `Bearer ${relay.token}`)
        return refuse(401, 'The relay does not know this phone.');
      if (pc.faults.strike('relay.silent')) await new Promise(() => {});
      const status = pc.faults.strike('relay.status');
      if (status) return refuse(Number(status.value ?? 503), 'The relay is busy.');
      const link = await hostOf(pc).call('remoteAfkInfo', []);
      if (!('answer' in link) || !(link.answer as { connected: boolean }).connected)
        return refuse(503, 'The PC is not connected to the relay.');
      const { id, time, route, payload } = (await open(relay.key, json(), requestContext(room))) as Request;
      // What it can't know to be new was perhaps carried out before. Somebody may have kept the packet.
      if (!(time >= Math.max(started, Date.now() - REMEMBERED)))
        return refuse(
          400,
          'This request is too old. Check the clocks of the phone and the PC, then try again.',
        );
      const reply = await once(id, async () => {
        const answer = pc.faults.strike('relay.answer');
        return {
          id: pc.faults.strike('relay.other-reply') ? 'another' : id,
          result: answer ? answer.value : await ask(pc, route, payload),
        };
      });
      return { body: await seal(relay.key, reply, replyContext(room)) };
    },
  ];
}

/** Longer than any browser or relay keeps a packet, in milliseconds. */
const REMEMBERED = 10 * 60_000;

/**
 * Has the PC carry out each packet once. When a connection that is kept open breaks before the answer, browsers send
 * the packet again by themselves: it gets the first answer, also while that is still being worked on.
 */
function answersOnce() {
  const answers = new Map<string, Promise<object>>();
  return (id: string, answer: () => Promise<object>) => {
    const known = answers.get(id);
    if (known) return known;
    const first = answer();
    answers.set(id, first);
    setTimeout(() => answers.delete(id), REMEMBERED).unref();
    return first;
  };
}

/** The PC answers by route: what carries a payload is a command. */
async function ask(pc: Pc, route: string, payload: unknown): Promise<object> {
  const isCommand = payload !== null && payload !== undefined;
  const call = innerCall({
    method: isCommand ? 'POST' : 'GET',
    address: route,
    body: isCommand ? JSON.stringify(payload) : '',
  });
  const answer = await firstAnswer(relayedRoutes(pc), call);
  const { status = 200, body } = answer.lost ? refuse(502, 'The PC’s answer did not arrive.') : answer;
  const data = body as { ok?: boolean };
  return { ok: status < 400 && data?.ok !== false, status, data };
}
