import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';

const SRC = resolve(import.meta.dirname, 'src');
const PARTIAL = /<!-- include (\S+)(?: with (\S+))? -->/g;
/** Lets a partial stand on a page twice: `<!-- include file with mi_ -->` fills this in, otherwise it is empty. */
const PREFIX = '{prefix}';

/** Controls that show what the page knows or has chosen, and say nothing yet of what a reload leaves in them. */
const SHOWING =
  /<(select|textarea(?=[^>]* readonly)|input(?=[^>]* type="(?:checkbox|radio|range|hidden)"))(?![^>]* autocomplete=)/g;

/** A page or partial together with everything it includes; file names count from `src`. */
export function assemble(file: string, prefix = ''): string {
  return joinPartials(readFileSync(resolve(SRC, file), 'utf8'), prefix);
}

function joinPartials(html: string, prefix = ''): string {
  return html
    .replaceAll(PREFIX, prefix)
    .replace(PARTIAL, (_, file: string, own?: string) => assemble(file, own ?? prefix));
}

/**
 * After a reload some browsers put back what stood in a control, and don't tell the page, which has begun anew.
 * Only what the user typed may come back.
 */
const startAfresh = (html: string) => html.replace(SHOWING, '<$1 autocomplete="off"');

export function partials(): Plugin {
  return {
    name: 'partials',
    transformIndexHtml: { order: 'pre', handler: (html) => startAfresh(joinPartials(html)) },
    // Vite itself reloads a page only when the page's own file changes.
    hotUpdate({ file, server }) {
      if (file.endsWith('.html')) server.ws.send({ type: 'full-reload', path: '*' });
    },
  };
}
