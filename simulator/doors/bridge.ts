import type { Route } from '../http';
import { BRIDGE_PORT } from '../pairing';
import type { Pc } from '../pc';
import { answerGame, refuse } from './game_bridge';

/** The game's own door for phones on the same network. */
export function bridgeRoutes(pc: Pc): Route[] {
  const { pairing } = pc;
  return [
    // A game that is off has no door.
    () => (pc.faults.active.has('game.off') ? { lost: true } : undefined),
    ({ method, path }) =>
      method === 'GET' && path === '/mobile/ping'
        ? {
            body: {
              ok: true,
              port: BRIDGE_PORT,
              direct: true,
              name: 'Qeltmod external bridge',
              instance: pairing.instance,
            },
          }
        : undefined,
    ({ method, header }) =>
      method === 'POST' && header('X-QELT-Instance') !== pairing.instance
        ? refuse(409, 'This request was meant for another run of the game. Connect again.')
        : undefined,
    ({ method, path, json }) => {
      if (method !== 'POST' || path !== '/mobile/enroll') return undefined;
      const { nonce, device } = json<{ nonce?: unknown; device?: unknown }>();
      if (typeof device !== 'string' || !/^[0-9a-f]{32}$/.test(device))
        return refuse(400, 'The device token is not valid.');
      // Phones introduce themselves at every start, and a browser logs each refusal as an error.
      const isWelcomeBack = pairing.knows(device) && !pc.faults.active.has('game.strict-nonce');
      return pairing.enroll(String(nonce), device) || isWelcomeBack
        ? { body: { ok: true, device, message: 'Phone paired.' } }
        : refuse(401, 'This pairing code was used or has expired.');
    },
    ({ header }) =>
      pairing.knows(header('X-QELT-Device'))
        ? undefined
        : refuse(401, 'This phone is not paired with the game.'),
    ({ method, path, body, json }) =>
      answerGame(pc, { method, path, body: body.length ? json() : undefined }),
  ];
}
