import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { connect } from 'node:net';
import { bridgeRoutes } from './doors/bridge';
import { gatewayRoutes } from './doors/gateway';
import { resetHost } from './host/desktop_app';
import {
  type Answer,
  BadRequest,
  type Call,
  firstAnswer,
  OPEN_TO_PAGES,
  type Route,
  readCall,
  send,
} from './http';
import { BRIDGE_PORT, GATEWAY_PORT } from './pairing';
import { Pc } from './pc';
import { isCardArt } from './services/card_art';
import { isGameDataProxy } from './services/game_data';
import { isSampleIcon } from './services/skill_icons';
import { siteRoutes } from './site';

/** Serves the built pages or those of the development server. */
export type Pages = (request: IncomingMessage, response: ServerResponse, next: () => void) => void;

interface SimulatorOptions {
  /** A loopback address; every door of this simulator lies on it. */
  host: string;
  /** The port of the pages. */
  port: number;
  pages: Pages;
  /** Where the PC keeps its documents. */
  folder: string;
  /** Leaves the bridge's and the gateway's port to whoever holds it, instead of failing. */
  besideRealGame?: boolean;
}

interface Door {
  name: string;
  port: number;
  routes: readonly Route[];
  /** The most that a request may bring along, in bytes. */
  bodyLimit: number;
  /** Sent with every answer. */
  headers?: Record<string, string>;
  /** Answers what no route is for. */
  pages?: Pages;
  /** Whether a request may come in; without it, all may. */
  admits?(request: IncomingMessage): boolean;
}

const MEGABYTE = 1024 * 1024;
const PAGE = /^\/(simulator\/?|(desktop\/(editor\/)?)?(\w+\.html)?)(\?|$)/;

/** A PC with a running game. All its doors lie on one address, so several can run side by side. */
export async function startSimulator({ host, port, pages, folder, besideRealGame }: SimulatorOptions) {
  const url = `http://${host}:${port}/`;
  const pc = new Pc(folder, url);
  const servers: Server[] = [];
  const close = () => {
    for (const server of servers) {
      server.close();
      server.closeAllConnections();
    }
  };
  const doors: Door[] = [
    // Saves and files travel through the pages' own door, which is closed to other sites: it reads and writes files.
    {
      name: 'site',
      port,
      routes: siteRoutes(pc),
      bodyLimit: 256 * MEGABYTE,
      pages,
      admits: (request) => isFromOwnPages(request, host, port),
    },
    ...[
      { name: 'bridge', port: BRIDGE_PORT, routes: bridgeRoutes(pc) },
      { name: 'gateway', port: GATEWAY_PORT, routes: gatewayRoutes(pc) },
    ].map((door) => ({ ...door, bodyLimit: 8 * MEGABYTE, headers: OPEN_TO_PAGES })),
  ];
  try {
    for (const door of doors) {
      const server = createServer((request, response) => {
        // Whatever goes wrong with one request, the PC goes on.
        answer(pc, door, request, response).catch((error) => {
          console.error(error);
          response.destroy();
        });
      });
      if (await listen(server, door.port, host)) servers.push(server);
      else if (door.pages || !besideRealGame) throw new Error(portTaken(door.port, host));
      else pc.closedDoors.push({ name: door.name, port: door.port });
    }
  } catch (error) {
    close();
    throw error;
  }
  /** Makes the PC as it was in the beginning; phones stay paired. */
  const reset = () => {
    pc.faults.clear();
    pc.log.clear();
    resetHost(pc);
    pc.restartGame();
  };
  return { url, pc, server: servers[0]!, close, reset };
}

export type Simulator = Awaited<ReturnType<typeof startSimulator>>;

const portTaken = (port: number, host: string) =>
  `Port ${port} of ${host} is taken, by another program (another npm start, perhaps) or by the system. ` +
  'Take another address, npm start "--" --host 127.0.0.2, or another port for the pages, npm start "--" --port 5174.';

const noAddress = (host: string) =>
  `This computer has no address ${host}. macOS has 127.0.0.1 alone, until you add one: sudo ifconfig lo0 alias ${host}`;

/** What a taken port gives. Windows refuses access to those that it sets aside for Docker and the like. */
const TAKEN = ['EADDRINUSE', 'EACCES'];

/** False when the port stays taken. The system lends these ports to outgoing connections, so one may soon be free. */
async function listen(server: Server, port: number, host: string): Promise<boolean> {
  for (let tries = 1; ; tries++) {
    try {
      if (!(await isAnswered(port, host))) {
        server.listen(port, host);
        await once(server, 'listening');
        return true;
      }
    } catch (error) {
      const { code = '' } = error as NodeJS.ErrnoException;
      if (code === 'EADDRNOTAVAIL') throw new Error(noAddress(host));
      if (!TAKEN.includes(code)) throw error;
    }
    if (tries === 5) return false;
    await new Promise((resolve) => setTimeout(resolve, 400));
  }
}

/**
 * Whether a program already answers at a port. Windows would let this one listen beside a program that listens on all
 * addresses, as the real game may, and take its calls away.
 */
function isAnswered(port: number, host: string): Promise<boolean> {
  return new Promise((resolve) => {
    // Windows tries for seconds to reach a port where nobody is; a program on this machine answers at once.
    const socket = connect({ port, host, timeout: 500 });
    const settle = (answered: boolean) => {
      socket.destroy();
      resolve(answered);
    };
    socket.once('connect', () => settle(true));
    socket.once('timeout', () => settle(false));
    socket.once('error', () => settle(false));
  });
}

async function answer(pc: Pc, door: Door, request: IncomingMessage, response: ServerResponse): Promise<void> {
  if (door.admits) {
    response.setHeader('Content-Security-Policy', "frame-ancestors 'self'");
    if (!door.admits(request)) {
      send(response, { status: 403, body: 'This address answers only its own pages.' });
      return;
    }
    if (opensByOtherName(request, pc.host)) {
      send(response, { status: 302, headers: { Location: new URL(pc.url).origin + request.url } });
      return;
    }
  }
  // The pages read their requests themselves.
  if (door.pages && !isService(request.url ?? '/')) {
    door.pages(request, response, () => send(response, { status: 404, body: 'Not found' }));
    return;
  }
  if (request.method === 'OPTIONS') {
    send(response, { status: 204, headers: door.headers });
    return;
  }
  let call: Call | undefined;
  let reply: Answer;
  try {
    call = await readCall(request, door.bodyLimit);
    reply = await firstAnswer(door.routes, call);
  } catch (error) {
    const status = error instanceof BadRequest ? error.status : 500;
    reply = { status, body: { ok: false, message: (error as Error).message } };
  }
  pc.log.record(door.name, request, call?.body, reply);
  send(response, { ...reply, headers: { ...door.headers, ...reply.headers } });
}

/**
 * Any site in the user's browser can send requests to a loopback address, or point a name of its own at it.
 * The first shows in `Origin`, the second in `Host`. Only the game data are public, as the real ones are.
 */
function isFromOwnPages({ headers, url = '' }: IncomingMessage, host: string, port: number): boolean {
  const own = [host, 'localhost'].map((name) => new URL(`http://${name}:${port}`).host);
  if (!own.includes(headers.host ?? '')) return false;
  if (isGameDataProxy(pathOf(url)) || isSampleIcon(pathOf(url))) return true;
  // The card page is sandboxed, which makes it a stranger to its own script.
  if (url === '/simulator/card.js') return true;
  // Pictures and scripts are asked for without an origin. A link from elsewhere may lead to a page, but to nothing
  // else: the development server has addresses that act when they are merely opened.
  const isLinkToPage = headers['sec-fetch-mode'] === 'navigate' && PAGE.test(url);
  if (/-site$/.test(String(headers['sec-fetch-site'])) && !isLinkToPage) return false;
  return headers.origin === undefined || headers.origin === `http://${headers.host}`;
}

/** A phone takes a remote pairing only when it names the relay letter for letter, so pages open under one name. */
function opensByOtherName({ headers }: IncomingMessage, host: string): boolean {
  const byName = headers.host?.split(':')[0] === 'localhost';
  return byName && host.startsWith('127.') && headers['sec-fetch-mode'] === 'navigate';
}

const pathOf = (url: string) => url.split('?')[0]!;

const SERVICES =
  /^\/(favicon\.ico|simulator$|simulator\/|api\.php|sealbox\/|brask\/|qelt\/|relay\/|templates\/|visitors$)/;

/** Paths on the pages' own address that the simulator answers itself. */
const isService = (url: string) =>
  SERVICES.test(url) || [isGameDataProxy, isSampleIcon, isCardArt].some((fits) => fits(pathOf(url)));
