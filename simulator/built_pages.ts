import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import type { Pages } from './simulator';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
};

export const HOST_SCRIPT = '<script src="/simulator/host.js"></script>';

/** Serves built pages from a folder, each with the simulator's host script first. */
export function builtPages(folder: string): Pages {
  return async (request, response, next) => {
    try {
      const path = decodeURIComponent(new URL(request.url ?? '/', 'http://x').pathname);
      const file = join(folder, path.endsWith('/') ? `${path}index.html` : path);
      let body: Buffer | string = await readFile(file);
      if (extname(file) === '.html') body = body.toString('utf8').replace('<head>', `<head>${HOST_SCRIPT}`);
      response
        .writeHead(200, { 'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream' })
        .end(body);
    } catch {
      next();
    }
  };
}
