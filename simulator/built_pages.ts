import { readFile } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import { contentType } from './http';
import type { Pages } from './simulator';

const HOST_SCRIPT = '<script src="/simulator/host.js"></script>';

/** Serves built pages from a folder, each with the simulator's host script first. */
export function builtPages(folder: string): Pages {
  return async (request, response, next) => {
    try {
      const path = decodeURIComponent(new URL(request.url ?? '/', 'http://x').pathname);
      const file = join(folder, path.endsWith('/') ? `${path}index.html` : path);
      if (!file.startsWith(join(folder, sep))) return next();
      let body: Buffer | string = await readFile(file);
      if (extname(file) === '.html') body = body.toString('utf8').replace('<head>', `<head>${HOST_SCRIPT}`);
      response.writeHead(200, { 'Content-Type': contentType(file) }).end(body);
    } catch {
      next();
    }
  };
}
