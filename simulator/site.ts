import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { controlRoutes } from './control';
import { hostOf } from './host/desktop_app';
import { hostRoutes } from './host/routes';
import { type Answer, type Call, contentType, type Route } from './http';
import type { Pc } from './pc';
import { relayRoutes } from './services/relay';
import { serviceRoutes } from './services/routes';

/** The simulator's own pages, and the scripts that bring hosts into the others, by their address. */
const FILES: Record<string, string> = {
  '/simulator/': 'links.html',
  '/simulator/links.js': 'links.js',
  '/simulator/links.css': 'links.css',
  '/simulator/links.theme.css': '../src/shared/theme.css',
  '/simulator/host.js': 'host/host.js',
  '/simulator/host/ask.js': 'host/ask.js',
  '/simulator/host/pc.js': 'host/pc.js',
  '/simulator/host/phone.js': 'host/phone.js',
  '/simulator/card.html': 'host/card.html',
  '/simulator/card.js': 'host/card.js',
};

/** What the simulator itself answers on the address of the pages. */
export function siteRoutes(pc: Pc): Route[] {
  return [
    siteFile,
    sampleSave(pc),
    ...controlRoutes(pc),
    ...hostRoutes(pc),
    ...serviceRoutes(pc),
    ...relayRoutes(pc),
  ];
}

const siteFile = async ({ path }: Call): Promise<Answer | undefined> => {
  // Browsers ask for it; the pages' hosts have icons of their own.
  if (path === '/favicon.ico') return { status: 204 };
  if (path === '/simulator') return { status: 302, headers: { Location: '/simulator/' } };
  const file = Object.hasOwn(FILES, path) ? FILES[path]! : undefined;
  if (!file) return undefined;
  const body = await readFile(resolve(import.meta.dirname, file));
  return { headers: { 'Content-Type': contentType(file) }, body };
};

/** A save to try the editor with in a plain browser; the PC's own files can't be reached from there. */
const sampleSave =
  (pc: Pc): Route =>
  ({ path }) => {
    if (path !== '/simulator/sample.sav') return undefined;
    const { files } = hostOf(pc);
    const file = files.find('1.sav')[0]!;
    return { headers: { 'Content-Type': contentType(file) }, body: files.read(file) };
  };
