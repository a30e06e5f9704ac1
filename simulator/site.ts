import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import type { Route } from './http';

/** What the simulator itself answers on the address of the pages. */
export function siteRoutes(): Route[] {
  return [
    async ({ path }) =>
      path === '/simulator/host.js'
        ? {
            headers: { 'Content-Type': 'text/javascript' },
            body: await readFile(resolve(import.meta.dirname, 'host.js')),
          }
        : undefined,
    async ({ path }) =>
      path === '/simulator/'
        ? {
            headers: { 'Content-Type': 'text/html' },
            body: await readFile(resolve(import.meta.dirname, 'links.html')),
          }
        : undefined,
  ];
}
