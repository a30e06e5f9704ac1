/*
 * Starts the simulator where one of its ports is held by another server and a second is refused by
 * the system, and checks that both doors count as closed while the pages still open.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { Server } from 'node:http';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { HAS_OWN_ADDRESSES, ownAddress } from './own_address';
import { BRIDGE_PORT, GATEWAY_PORT } from './pairing';
import { startSimulator } from './simulator';

// With a single address, it would take the ports away from another file's simulator.
it.skipIf(!HAS_OWN_ADDRESSES)(
  'opens the pages beside a running game, and where the system has set a port aside',
  async () => {
    const host = ownAddress();
    const folder = mkdtempSync(join(tmpdir(), 'varnokit-ports-'));
    const game = createServer().listen(BRIDGE_PORT, host);
    await once(game, 'listening');
    const tried: unknown[] = [];
    const { listen } = Server.prototype;
    vi.spyOn(Server.prototype, 'listen').mockImplementation(function (this: Server, ...args: unknown[]) {
      tried.push(args[0]);
      // Other ports go to the real `listen`, kept before the spy took its place, so the pages'
      // door truly opens.
      if (args[0] !== GATEWAY_PORT) return listen.apply(this, args as Parameters<typeof listen>);
      const refusal = Object.assign(new Error('listen EACCES: permission denied'), { code: 'EACCES' });
      // The error must come after `listen` has returned: only then does the simulator wait with
      // `once`, and an 'error' that nobody hears would be thrown.
      setImmediate(() => this.emit('error', refusal));
      return this;
    });
    try {
      const pages = (_request: unknown, _response: unknown, next: () => void) => next();
      // Each closed door is tried five times, 400 ms apart, so this takes at least 2 × 4 × 400 ms
      // = 3.2 seconds.
      const simulator = await startSimulator({ host, port: 5173, pages, folder, besideRealGame: true });
      simulator.close();
      expect(simulator.pc.closedDoors.map(({ port }) => port)).toEqual([BRIDGE_PORT, GATEWAY_PORT]);
      // Windows would allow it, and the game would hear no more.
      expect(tried).not.toContain(BRIDGE_PORT);
    } finally {
      vi.restoreAllMocks();
      game.close();
      rmSync(folder, { recursive: true, force: true });
    }
  },
);
