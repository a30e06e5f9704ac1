import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { sampleSaves } from './sample_saves';

/** The user's own folder on the PC; nothing outside it can be read or written. */
export const HOME = 'C:\\Users\\Player\\';

interface PcEntry {
  name: string;
  path: string;
  directory: boolean;
}

/** Names that lead elsewhere, that Windows changes or refuses, or that it keeps for devices. */
const FORBIDDEN = [
  /^$|[. ]$/,
  /[/:*?"<>|\p{Cc}]/u,
  /^(con|prn|aux|nul|conin\$|conout\$|(com|lpt)[\d¹²³]) *(\.|$)/i,
];

let samples: ReturnType<typeof sampleSaves> | undefined;

/** Files of the PC's user by their Windows paths. They lie in the scratch folder and survive a restart. */
export class PcFiles {
  constructor(readonly folder: string) {
    if (existsSync(folder)) return;
    // Every PC begins with the same files, and making them takes longer than a test should wait.
    samples ??= sampleSaves(HOME);
    for (const [path, bytes] of samples) this.write(path, bytes);
  }

  /** All files below the user's folder whose names have one of these endings. */
  find(...endings: string[]): string[] {
    return readdirSync(this.folder, { recursive: true, encoding: 'utf8' })
      .map((name) => HOME + name.replaceAll('/', '\\'))
      .filter((path) => endings.some((ending) => path.toLowerCase().endsWith(ending)))
      .sort();
  }

  /** The folders that hold saves. */
  saveFolders(): PcEntry[] {
    const folders = new Set(this.find('.sav').map((path) => path.slice(0, path.lastIndexOf('\\'))));
    return [...folders].map((path) => ({ name: nameOf(path), path, directory: true }));
  }

  list(path: string): PcEntry[] {
    return readdirSync(this.place(path), { withFileTypes: true }).map((entry) => ({
      name: entry.name,
      path: `${path}\\${entry.name}`,
      directory: entry.isDirectory(),
    }));
  }

  read(path: string): Buffer {
    const place = this.place(path);
    if (!existsSync(place) || !statSync(place).isFile()) throw new Error(`${path} is not there any more.`);
    return readFileSync(place);
  }

  /** A file as pages get it, with the account id that its folder tells. */
  open(path: string): { name: string; path: string; base64: string; steamId: string } {
    const steamId = /\\SaveGames\\(\w+)\\/i.exec(path)?.[1] ?? '';
    return { name: nameOf(path), path, base64: this.read(path).toString('base64'), steamId };
  }

  write(path: string, bytes: Uint8Array): void {
    const place = this.place(path);
    mkdirSync(dirname(place), { recursive: true });
    writeFileSync(place, bytes);
  }

  private place(path: string): string {
    const parts = path.slice(HOME.length).split('\\');
    if (!path.startsWith(HOME) || parts.some((part) => FORBIDDEN.some((pattern) => pattern.test(part))))
      throw new Error(`The app may not use ${path}.`);
    return join(this.folder, ...parts);
  }
}

export const nameOf = (path: string) => path.slice(path.lastIndexOf('\\') + 1);
