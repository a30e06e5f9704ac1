import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { transformWithOxc } from 'vite';
import { controlRoutes } from './control';
import { hostOf } from './host/desktop_app';
import { hostRoutes } from './host/routes';
import { type Answer, type Call, contentType, type Route } from './http';
import type { Pc } from './pc';
import { relayRoutes } from './services/relay';
import { serviceRoutes } from './services/routes';

/** The simulator's own pages, and the scripts that bring hosts into the others, by their address. */
const FILES: Record<string, string> = {
  '/simulator/': 'browser/links.html',
  '/simulator/links.js': 'browser/links.ts',
  '/simulator/links.css': 'browser/links.css',
  '/simulator/links.theme.css': '../src/shared/theme.css',
  '/simulator/host.js': 'browser/host.ts',
  '/simulator/host/ask.js': 'browser/ask.ts',
  '/simulator/host/pc.js': 'browser/pc.ts',
  '/simulator/host/phone.js': 'browser/phone.ts',
  '/simulator/card.html': 'browser/card.html',
  '/simulator/card.js': 'browser/card.ts',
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
  const text = await readFile(resolve(import.meta.dirname, file), 'utf8');
  const body = file.endsWith('.ts') ? (await transformWithOxc(text, file)).code : text;
  return { headers: { 'Content-Type': contentType(file.replace(/\.ts$/, '.js')) }, body };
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
