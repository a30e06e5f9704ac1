import { relative, resolve } from 'node:path';
import { createServer } from 'vite';
import { BRIDGE_PORT, GATEWAY_PORT } from './pairing';
import { type Pages, startSimulator } from './simulator';

const root = resolve(import.meta.dirname, '..');

/** `npm start`: the simulated PC with the pages as they are in the source. Options: --host ADDRESS, --port PORT. */
export async function main(args: string[]): Promise<void> {
  // An absent option gives -1 + 1 = 0, so the index becomes `args.length`, which holds nothing,
  // and the default applies. With `--port 5174`, it is 0 + 1 = 1, the value.
  const option = (name: string) => args[args.indexOf(`--${name}`) + 1 || args.length];
  const host = option('host') ?? '127.0.0.1';
  const port = Number(option('port') ?? 5173);
  let pages: Pages = (_request, _response, next) => next();
  const simulator = await startSimulator({
    host,
    port,
    pages: (request, response, next) => pages(request, response, next),
    folder: resolve(root, '.scratch', host),
    besideRealGame: true,
  }).catch((error: Error) => console.error(`\n  ${error.message}\n`));
  if (!simulator) {
    process.exitCode = 1;
    return;
  }
  const vite = await createServer({
    configFile: resolve(root, 'vite.config.ts'),
    cacheDir: resolve(root, 'node_modules/.vite', host),
    plugins: [
      {
        name: 'simulated-host',
        transformIndexHtml: () => [
          { tag: 'script', attrs: { src: '/simulator/host.js' }, injectTo: 'head-prepend' },
        ],
      },
    ],
    server: {
      middlewareMode: true,
      hmr: { server: simulator.server },
      // Not the whole project: pages can write into the scratch folder.
      fs: { strict: true, allow: [resolve(root, 'src'), resolve(root, 'node_modules')] },
    },
  });
  pages = vite.middlewares;
  const ownPages = resolve(import.meta.dirname, 'browser');
  vite.watcher.add(import.meta.dirname).on('change', (file) => {
    // The scripts in `browser` are read anew at each request, so reloading the page is enough for
    // them.
    if (file.startsWith(import.meta.dirname) && !file.startsWith(ownPages))
      console.log(
        `  ${relative(root, file)} has changed. The simulator takes that up when you start it again.`,
      );
  });
  const { pairing } = simulator.pc;
  console.log(`
  Varnokit       ${simulator.url}simulator/
  Game           ${host}:${BRIDGE_PORT}, enrolment nonce ${pairing.nonce}
  Gateway        ${host}:${GATEWAY_PORT}, pairing code ${pairing.code}
  Password       ${pairing.actionPassword}, when a risky command asks for it
`);
  for (const door of simulator.pc.closedDoors)
    console.log(
      `  The simulator's ${door.name} (port ${door.port}) stays closed: another program, such as the real one, or the system holds it.`,
    );
}
