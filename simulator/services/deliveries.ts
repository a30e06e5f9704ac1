/*
 * Answers three requests under `/qelt/`: one reads the game's status, one sets the target player,
 * one delivers a serial. All end in `reply`, which tries the fault first, then whether the game is
 * off, and only then acts on the game or, without an action, reports its players.
 */
import type { Answer, Route } from '../http';
import type { Pc } from '../pc';

const ACTIONS: Record<string, string> = {
  selected: 'give_serial_selected',
  all: 'give_serial_all',
  nonhost: 'give_serial_nonhost',
};

/**
 * What the editor's own delivery panel asks of the PC that serves the editor's page.
 *
 * Faults: `deliveries.answer` (value: the whole reply; nothing is done).
 */
export function deliveryRoutes(pc: Pc): Route[] {
  const reply = async (action?: string, payload: Record<string, unknown> = {}): Promise<Answer> => {
    const answer = pc.faults.strike('deliveries.answer');
    if (answer) return { body: answer.value };
    if (pc.faults.active.has('game.off')) return { body: { ok: false, message: 'The game is not running.' } };
    if (action) {
      const { ok, message, queued } = await pc.game.act(action, payload);
      return { body: { ok, message, queued } };
    }
    const { players, selected_player, selected_player_index } = pc.game.status();
    return { body: { ok: true, status: { players, selected_player, selected_player_index } } };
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
      // An unknown or absent mode falls back to the selected player. The serial is repeated one
      // per line: 3 copies give three lines, 80 are cut to 50, and 0, absent or non-numeric copies
      // count as 1.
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
