import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';

const SRC = resolve(import.meta.dirname, 'src');
const PARTIAL = /<!-- include (\S+) -->/g;

/** A page or partial together with everything it includes; file names count from `src`. */
export function assemble(file: string): string {
  return joinPartials(readFileSync(resolve(SRC, file), 'utf8'));
}

function joinPartials(html: string): string {
  return html.replace(PARTIAL, (_, file: string) => assemble(file));
}

export function partials(): Plugin {
  return {
    name: 'partials',
    transformIndexHtml: { order: 'pre', handler: joinPartials },
    // Vite itself reloads a page only when the page's own file changes.
    hotUpdate({ file, server }) {
      if (file.endsWith('.html')) server.ws.send({ type: 'full-reload', path: '*' });
    },
  };
}
