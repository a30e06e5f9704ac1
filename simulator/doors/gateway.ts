import { hostOf } from '../host/desktop_app';
import type { Answer, Route } from '../http';
import { GATEWAY_PORT } from '../pairing';
import type { Pc } from '../pc';
import { CodeGuard } from './code_guard';
import { answerDesktop } from './desktop_jobs';
import { answerGame, refuse } from './game_bridge';
import { answerSubmission } from './submissions';

/** The door of the desktop app for phones in its network. */
export function gatewayRoutes(pc: Pc): Route[] {
  const guard = new CodeGuard();
  return [
    ifOn(pc),
    ({ method, path }) =>
      method === 'GET' && path === '/mobile/ping'
        ? { body: { ok: true, port: GATEWAY_PORT, service: 'qelt-mobile-gateway' } }
        : undefined,
    ({ header }) => {
      const shown = header('X-QELT-Pairing-Code');
      const verdict = guard.check(shown, pc.pairing.codeFor(shown), header('X-QELT-Device'));
      if (verdict === 'wrong') return refuse(401, 'The pairing code is missing or wrong.');
      return verdict === 'too soon'
        ? refuse(429, 'Too many wrong pairing codes. Wait half a minute, then try again.')
        : undefined;
    },
    ...phoneRoutes(pc),
  ];
}

/** What comes by way of the relay has shown the key. */
export const relayedRoutes = (pc: Pc): Route[] => [ifOn(pc), ...phoneRoutes(pc)];

const ifOn =
  (pc: Pc): Route =>
  () =>
    pc.faults.active.has('gateway.off') ? { lost: true } : undefined;

/** Passes the game on to phones and serves what lies on the PC. */
function phoneRoutes(pc: Pc): Route[] {
  return [
    ({ method, path }) => (method === 'GET' && path === '/mobile/bookmarks' ? savedItems(pc) : undefined),
    ({ method, path, json }) =>
      method === 'POST' && path === '/desktop' ? answerDesktop(pc, json()) : undefined,
    ({ method, path, json }) =>
      method === 'POST' && path.startsWith('/mobile/ryx/') ? answerSubmission(pc, path, json()) : undefined,
    ({ method, path, body, json }) =>
      answerGame(pc, { method, path, body: body.length ? json() : undefined }),
  ];
}

async function savedItems(pc: Pc): Promise<Answer> {
  const outcome = await hostOf(pc).call('loadSerialBookmarks', []);
  if (!('answer' in outcome)) return refuse(500, 'error' in outcome ? outcome.error : 'The PC is busy.');
  const { ok, message, data } = outcome.answer as { ok?: boolean; message?: string; data?: object };
  return ok ? { body: { ok, ...data } } : refuse(500, message ?? 'Saved Items can’t be read.');
}
