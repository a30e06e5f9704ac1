import type { BridgeRequest } from '../../src/bridges/desktop_contract';
import { answerGame } from '../doors/game_bridge';
import type { Host } from './desktop_app';
import { shortenStatus } from './status_texts';
import type { HostTable } from './table';

/** The running game, as the PC's host passes it on. */
export function gameMethods({ pc }: Host): Pick<HostTable, 'bridgeRequest'> {
  return {
    async bridgeRequest({
      method = 'GET',
      path,
      payload,
      timeoutMs = 30_000,
      mobileStatusHashes,
    }: BridgeRequest) {
      const late = new Promise<'late'>((resolve) => setTimeout(resolve, timeoutMs, 'late').unref());
      const reply = await Promise.race([answerGame(pc, { method, path, body: payload }), late]);
      // Without the game's answer there is neither `status` nor `data`.
      if (reply === 'late') return { ok: false, message: 'The game did not answer in time.' };
      if (reply.lost) return { ok: false, message: 'The connection to the game broke off.' };
      const { status = 200 } = reply;
      const data = reply.body as { ok?: boolean; message?: string; [field: string]: unknown };
      if (pc.faults.active.has('game.off')) return { ok: false, message: data.message };
      // A command that the game refused was carried to it all the same.
      const ok = status < 400 && !(data.ok === false && pc.faults.active.has('host.game-ok'));
      const answer = { ok, status, data };
      return ok && mobileStatusHashes ? { ...answer, ...shortenStatus(data, mobileStatusHashes) } : answer;
    },
  };
}
