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
      if (reply === 'late') throw new Error('The game did not answer in time.');
      if (reply.lost) throw new Error('The connection to the game broke off.');
      const { status = 200 } = reply;
      const data = reply.body as { ok?: boolean; message?: string; [field: string]: unknown };
      const ok = status < 400 && data.ok !== false;
      const answer = { ok, status, data, ...(status >= 400 && { message: data.message }) };
      return ok && mobileStatusHashes ? { ...answer, ...shortenStatus(data, mobileStatusHashes) } : answer;
    },
  };
}
