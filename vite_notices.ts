import { readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import type { Plugin } from 'vite';

const ROOT = import.meta.dirname;
const MARK = '<!-- notices -->';
/** Only js-yaml's command line uses it, which no page holds. */
const NOT_BUNDLED = ['argparse'];

interface Package {
  dev?: boolean;
}

/** The packages that the pages are built from, by the names that npm's own list gives them. */
function bundledPackages(): string[] {
  const lock = JSON.parse(readFileSync(resolve(ROOT, 'package-lock.json'), 'utf8'));
  return Object.entries<Package>(lock.packages)
    .filter(([folder, { dev }]) => folder && !dev)
    .map(([folder]) => folder.replace('node_modules/', ''))
    .filter((name) => !NOT_BUNDLED.includes(name));
}

/** A package's licence with its copyright line. Of several to choose from, the MIT License is ours. */
function licenceOf(name: string): string {
  const folder = resolve(ROOT, 'node_modules', name);
  const files = readdirSync(folder).filter((file) => /^licen[cs]e/i.test(file));
  const file = files.find((each) => /mit/i.test(each)) ?? files[0];
  if (!file) throw new Error(`${name} has no licence file, and the pages may not hold it without one.`);
  return readFileSync(join(folder, file), 'utf8').trim();
}

/** The notices that must go with the pages. Packages of one author share theirs. */
function notices(): string {
  const owners = new Map<string, string[]>();
  for (const name of bundledPackages()) {
    const licence = licenceOf(name);
    owners.set(licence, [...(owners.get(licence) ?? []), name]);
  }
  return [...owners].map(([licence, names]) => `${names.join(', ')}\n\n${licence}`).join('\n\n\n');
}

/** Shows the licences of the bundled packages in the credits, and puts them into a file beside the pages. */
export function licenceNotices(): Plugin {
  return {
    name: 'licence-notices',
    transformIndexHtml: (html) =>
      html.replace(MARK, () => notices().replaceAll('&', '&amp;').replaceAll('<', '&lt;')),
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'licences.txt', source: `${notices()}\n` });
    },
  };
}
