import type { Answer, Route } from '../http';
import type { Pc } from '../pc';

const ACTIONS: Record<string, string> = {
  selected: 'give_serial_selected',
  all: 'give_serial_all',
  nonhost: 'give_serial_nonhost',
};

/** What the editor's own delivery panel asks of the PC that serves the editor's page. */
export function deliveryRoutes(pc: Pc): Route[] {
  const reply = async (action?: string, payload: Record<string, unknown> = {}): Promise<Answer> => {
    if (pc.faults.active.has('game.off')) return { body: { ok: false, message: 'The game is not running.' } };
    const done = action ? await pc.game.act(action, payload) : { ok: true, message: '' };
    return { body: { ...done, data: { message: done.message }, status: pc.game.status() } };
  };
  return [
    ({ method, path }) => (method === 'GET' && path === '/qelt/status' ? reply() : undefined),
    ({ method, path, json }) => {
      if (method !== 'POST' || path !== '/qelt/target') return undefined;
      return reply('set_target_player', json<Record<string, unknown>>());
    },
    ({ method, path, json }) => {
      if (method !== 'POST' || path !== '/qelt/deliver') return undefined;
      const { mode, serial, copies, level, target_player } = json<Record<string, unknown>>();
      return reply(ACTIONS[String(mode)] ?? 'give_serial_selected', {
        serial_text: Array(Math.min(50, Number(copies) || 1))
          .fill(serial)
          .join('\n'),
        serial_override_level: true,
        serial_level: level,
        target_player,
      });
    },
  ];
}
