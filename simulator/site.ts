import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { controlRoutes } from './control';
import { hostOf } from './host/desktop_app';
import { hostRoutes } from './host/routes';
import type { Answer, Call, Route } from './http';
import type { Pc } from './pc';
import { relayRoutes } from './services/relay';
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
  const known = FILES[path];
  if (!known) return undefined;
  const [file, type] = known;
  return { headers: { 'Content-Type': type }, body: await readFile(resolve(import.meta.dirname, file)) };
};

/** A save to try the editor with in a plain browser; the PC's own files can't be reached from there. */
const sampleSave =
  (pc: Pc): Route =>
  ({ path }) => {
    if (path !== '/simulator/sample.sav') return undefined;
    const { files } = hostOf(pc);
    const headers = { 'Content-Type': 'application/octet-stream' };
    return { headers, body: files.read(files.find('1.sav')[0]!) };
  };
