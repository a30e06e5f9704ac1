import { existsSync, mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** What the desktop app keeps for its user: one JSON file a document. They survive a restart. */
export class Documents {
  constructor(readonly folder: string) {}

  /** The document as it is stored; `empty` while there is none. Throws for a damaged file. */
  read<T>(name: string, empty: T): T {
    const file = this.file(name);
    if (!existsSync(file)) return empty;
    try {
      return JSON.parse(readFileSync(file, 'utf8')) as T;
    } catch {
      throw new Error(`${name}.json on the PC is damaged. Nothing was changed.`);
    }
  }

  /** Replaces the document in one step, so that a crash leaves the old one or the new one. */
  write(name: string, document: unknown): void {
    mkdirSync(this.folder, { recursive: true });
    const draft = `${this.file(name)}.new`;
    writeFileSync(draft, JSON.stringify(document, null, 2));
    renameSync(draft, this.file(name));
  }

  /** Size and time of the document's file, if there is one. */
  info(name: string): { size: number; modifiedAt: string } | undefined {
    const stats = statSync(this.file(name), { throwIfNoEntry: false });
    return stats && { size: stats.size, modifiedAt: stats.mtime.toISOString() };
  }

  private file(name: string): string {
    return join(this.folder, `${name}.json`);
  }
}
