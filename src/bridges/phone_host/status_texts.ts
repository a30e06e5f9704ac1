import { sha256 } from '../../shared/platform/bytes';
import type { ObjectStore } from '../../shared/platform/object_store';

const MOST_TEXTS = 64;
const MOST_BYTES = 16 * 1024 * 1024;
const BYTES_PER_SIGN = 2;

/** What a record with this one field stands for, given the text of its hash. */
const PLACEHOLDERS = new Map<string, (text: string) => unknown>([
  ['__qelt_status_text__', (text) => text],
  ['__qelt_status_json__', JSON.parse],
]);

export interface StatusAnswer {
  data?: unknown;
  /** The large texts that the phone lacks, by hash. */
  mobileStatus?: { version?: number; texts?: Record<string, string> };
}

const ignore = () => {};

/**
 * The large texts of the game's status, which rarely change. The PC sends each of them once, and afterwards
 * only its hash. Where the lasting store fails, the texts are kept in memory alone.
 */
export class StatusTexts {
  private readonly texts = new Map<string, string>();
  private readonly loaded: Promise<void>;

  constructor(private readonly store: Pick<ObjectStore, 'all' | 'set' | 'remove'>) {
    this.loaded = store.all<{ hash: string; text: string }>().then((records) => {
      for (const { hash, text } of records) if (typeof text === 'string') this.texts.set(hash, text);
      this.trim();
    }, ignore);
  }

  /** What the PC need not send again. */
  async hashes(): Promise<string[]> {
    await this.loaded;
    return [...this.texts.keys()];
  }

  /** The answer with every placeholder replaced by what it stands for. */
  async hydrateStatus(answer: StatusAnswer): Promise<StatusAnswer> {
    if (answer?.mobileStatus?.version !== 1) return answer;
    const { mobileStatus, ...rest } = answer;
    for (const [hash, text] of Object.entries(mobileStatus.texts ?? {})) await this.add(hash, text);
    const data = this.restore(answer.data);
    this.trim();
    return { ...rest, data };
  }

  private async add(hash: string, text: string): Promise<void> {
    if ((await sha256(text)) !== hash) throw new Error('Status data checksum mismatch.');
    if (this.texts.has(hash)) return;
    this.texts.set(hash, text);
    this.store.set(hash, { hash, text }).catch(ignore);
  }

  private restore(value: unknown): unknown {
    if (Array.isArray(value)) return value.map((item) => this.restore(item));
    if (value === null || typeof value !== 'object') return value;
    const fields = Object.entries(value);
    const read = fields.length === 1 && PLACEHOLDERS.get(fields[0]![0]);
    if (!read) return Object.fromEntries(fields.map(([name, field]) => [name, this.restore(field)]));
    const text = this.texts.get(String(fields[0]![1]));
    if (text === undefined) throw new Error('Status cache incomplete. Refresh the connection.');
    return read(text);
  }

  private trim(): void {
    let bytes = [...this.texts.values()].reduce((sum, text) => sum + text.length * BYTES_PER_SIGN, 0);
    for (const [hash, text] of this.texts) {
      if (this.texts.size <= MOST_TEXTS && bytes <= MOST_BYTES) return;
      this.texts.delete(hash);
      bytes -= text.length * BYTES_PER_SIGN;
      this.store.remove(hash).catch(ignore);
    }
  }
}
