import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';

const PARTIAL = /<!-- include (\S+) -->/g;

/** A page or partial together with everything it includes; file names count from `src`. */
export function assemble(file: string, src = resolve(import.meta.dirname, 'src')): string {
  return joinPartials(readFileSync(resolve(src, file), 'utf8'), src);
}

function joinPartials(html: string, src: string): string {
  return html.replace(PARTIAL, (_, file: string) => assemble(file, src));
}

export function partials(src: string): Plugin {
  return {
    name: 'partials',
    transformIndexHtml: { order: 'pre', handler: (html) => joinPartials(html, src) },
    // Vite itself reloads a page only when the page's own file changes.
    hotUpdate({ file, server }) {
      if (file.endsWith('.html')) server.ws.send({ type: 'full-reload', path: '*' });
    },
  };
}
