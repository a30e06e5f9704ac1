import type { ActionId, Payload } from '../src/bridges/game_contract';
import type { Fault } from './faults';
import type { Player } from './game/players';
import { BadRequest, type Route } from './http';
import { BRIDGE_PORT, GATEWAY_PORT } from './pairing';
import type { Pc } from './pc';
import { qrImage } from './qr_code';
import { SAMPLE_STEAM_ID } from './sample_data/saves';

/** What a test or the simulator's own page orders. */
export interface Order {
  /** Switches faults on (`{}`, `{"value": …, "times": …}`) or off (`null`). `faults.ts` leads to all of them. */
  faults?: Record<string, Fault | null>;
  /** Switches all faults off and empties the log. */
  clear?: boolean;
  /** Ends the game and starts it anew. */
  restart?: boolean;
  /** How much faster than real time the game runs. */
  speed?: number;
  /** Jumps ahead so many milliseconds of game time. */
  skip?: number;
  /** Guests who leave (false) or come back (true), by their names. Those behind move up; who comes sits down last. */
  guests?: Record<string, boolean>;
  /** What somebody does in the game's own menu, such as selecting a player. */
  menu?: { action: ActionId; payload?: Payload };
}

/**
 * The control route of tests and of the simulator's own page.
 * POST /simulator/control  an order; GET tells how things are
 * GET  /simulator/log      the latest requests to all doors
 */
export function controlRoutes(pc: Pc): Route[] {
  return [
    async ({ method, path, json }) => {
      if (path !== '/simulator/control') return undefined;
      if (method === 'POST') await obey(pc, json<Order>());
      return { body: situation(pc) };
    },
    ({ path }) => (path === '/simulator/log' ? { body: pc.log.entries } : undefined),
  ];
}

async function obey(pc: Pc, order: Order): Promise<void> {
  const { faults = {}, clear, restart, speed, skip, guests = {}, menu } = order;
  if (clear) {
    pc.faults.clear();
    pc.log.clear();
  }
  if (restart) pc.restartGame();
  if (Number(speed) > 0) pc.game.clock.speed = Number(speed);
  if (Number(skip) > 0) pc.game.clock.skip(Number(skip));
  for (const [name, fault] of Object.entries(faults)) pc.faults.set(name, fault);
  for (const [name, comes] of Object.entries(guests)) pc.game.seat(guestNamed(pc, name), comes);
  if (!menu) return;
  const { ok, message } = await pc.game.act(menu.action, menu.payload ?? {});
  if (!ok) throw new BadRequest(message);
}

function guestNamed({ game }: Pc, name: string): Player {
  const [, ...guests] = game.players;
  const guest = guests.find((player) => player.name === name);
  if (!guest) throw new BadRequest(`No guest is called ${name}.`);
  return guest;
}

/** How things are on the PC. */
export type Situation = ReturnType<typeof situation>;

function situation({ faults, game, pairing, host, url, closedDoors }: Pc) {
  return {
    ok: true,
    faults: Object.fromEntries(faults.active),
    speed: game.clock.speed,
    closedDoors,
    // What the user of a real PC reads on its screen.
    host,
    gamePort: BRIDGE_PORT,
    gatewayPort: GATEWAY_PORT,
    pairingCode: pairing.code,
    enrollNonce: pairing.nonce,
    qrCodes: {
      'The game': qrImage(pairing.gameCode(host)),
      'Desktop gateway': qrImage(pairing.gatewayCode(host)),
      'Remote link': qrImage(pairing.relayCode(`${url}relay`)),
    },
    actionPassword: game.password,
    account: SAMPLE_STEAM_ID,
    selected: game.selected?.name ?? '',
    party: game.party.map(({ index, name, level, backpack }) => ({
      index,
      name,
      level,
      items: backpack.length,
    })),
  };
}
