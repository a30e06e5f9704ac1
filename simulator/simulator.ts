import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { BadRequest, OPEN_TO_PAGES, type Route, readCall, send } from './http';
import { Pc } from './pc';
import { siteRoutes } from './site';

/** Serves the built pages or those of the development server. */
export type Pages = (request: IncomingMessage, response: ServerResponse, next: () => void) => void;

export interface SimulatorOptions {
  /** A loopback address; every door of this simulator lies on it. */
  host: string;
  /** The port of the pages. */
  port: number;
  pages: Pages;
  /** Where the PC keeps its documents. */
  folder: string;
}

/** A PC with a running game. All its doors lie on one address, so several can run side by side. */
export async function startSimulator({ host, port, pages, folder }: SimulatorOptions) {
  const url = `http://${host}:${port}/`;
  const pc = new Pc(folder, url);
  const doors: Server[] = [];
  const open = async (port: number, routes: readonly Route[], rest?: Pages): Promise<Server> => {
    const server = createServer((request, response) => {
      answer(request, response, routes, rest).catch((error) => {
        const status = error instanceof BadRequest ? 400 : 500;
        if (response.headersSent) response.destroy();
        else send(response, { status, headers: OPEN_TO_PAGES, body: { ok: false, message: error.message } });
      });
    });
    server.listen(port, host);
    await once(server, 'listening');
    doors.push(server);
    return server;
  };
  const server = await open(port, siteRoutes(pc), pages);
  return {
    url,
    pc,
    server,
    close() {
      for (const door of doors) {
        door.close();
        door.closeAllConnections();
      }
    },
  };
}

export type Simulator = Awaited<ReturnType<typeof startSimulator>>;

async function answer(
  request: IncomingMessage,
  response: ServerResponse,
  routes: readonly Route[],
  rest?: Pages,
): Promise<void> {
  // The pages read their requests themselves.
  if (rest && !isService(request.url ?? '/')) {
    rest(request, response, () => send(response, { status: 404, body: 'Not found' }));
    return;
  }
  if (request.method === 'OPTIONS') {
    send(response, { status: 204, headers: OPEN_TO_PAGES });
    return;
  }
  const call = await readCall(request);
  for (const route of routes) {
    const reply = await route(call);
    if (reply) {
      send(response, { ...reply, headers: { ...OPEN_TO_PAGES, ...reply.headers } });
      return;
    }
  }
  send(response, { status: 404, headers: OPEN_TO_PAGES, body: { ok: false, message: 'Not found' } });
}

/** Paths on the pages' own address that the simulator answers itself. */
function isService(url: string): boolean {
  return /^\/(simulator\/|api\.php|sealbox\/|brask\/|VuzedItems\/ravor_data_proxy\.php|qelt\/)/.test(url);
}
