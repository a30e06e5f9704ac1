import { readdirSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';

const FOLDER = resolve(import.meta.dirname, 'src/i18n/languages');

const codes = () => readdirSync(FOLDER).map((file) => file.replace(/\.json$/, ''));
const scriptName = (code: string) => `languages/${code}.js`;

/** A page opened from a file may load a script, but may not fetch data. The script hands over on its own tag. */
function script(code: string): string {
  const texts = JSON.stringify(JSON.parse(readFileSync(resolve(FOLDER, `${code}.json`), 'utf8')));
  return `document.currentScript.texts = JSON.parse(${JSON.stringify(texts)});\n`;
}

/** Makes each language file a script of its own at the site root, which `src/i18n/catalogue.ts` loads on demand. */
export function languageScripts(): Plugin {
  return {
    name: 'language-scripts',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const code = codes().find((each) => request.url === `/${scriptName(each)}`);
        if (!code) return next();
        response.writeHead(200, { 'Content-Type': 'text/javascript; charset=utf-8' }).end(script(code));
      });
    },
    generateBundle() {
      for (const code of codes())
        this.emitFile({ type: 'asset', fileName: scriptName(code), source: script(code) });
    },
  };
}
