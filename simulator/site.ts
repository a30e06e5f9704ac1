import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { controlRoutes } from './control';
import { hostRoutes } from './host/routes';
import type { Route } from './http';
import type { Pc } from './pc';
import { serviceRoutes } from './services/routes';

const FILES: Record<string, [file: string, type: string]> = {
  '/simulator/': ['links.html', 'text/html; charset=utf-8'],
  '/simulator/links.js': ['links.js', 'text/javascript; charset=utf-8'],
  '/simulator/links.css': ['links.css', 'text/css; charset=utf-8'],
  '/simulator/links.theme.css': ['../src/shared/theme.css', 'text/css; charset=utf-8'],
  '/simulator/host.js': ['host/host.js', 'text/javascript; charset=utf-8'],
};

/** What the simulator itself answers on the address of the pages. */
export function siteRoutes(pc: Pc): Route[] {
  return [siteFile, ...controlRoutes(pc), ...hostRoutes(pc), ...serviceRoutes(pc)];
}

const siteFile: Route = async ({ path }) => {
  const known = FILES[path];
  if (!known) return undefined;
  const [file, type] = known;
  return { headers: { 'Content-Type': type }, body: await readFile(resolve(import.meta.dirname, file)) };
};
