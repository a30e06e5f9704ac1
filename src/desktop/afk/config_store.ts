import type { AfkLobbyConfig } from '../../shared/game/afk_lobby';
import { openObjectStore } from '../../shared/platform/object_store';
import { readStored, writeStored } from '../../shared/platform/storage';

const KEY = 'qelt.afk-lobby.v1';
const RECORD = 'selection';

/** `saved_at` tells which of two copies is the newer one. */
type StoredConfig = AfkLobbyConfig & { saved_at?: number };

const isRecord = (value: unknown): value is StoredConfig => typeof value === 'object' && value !== null;
const stampOf = (config: StoredConfig | undefined) => Number(config?.saved_at) || 0;

/**
 * The user's own settings of the lobby, kept twice: in the small store, which answers at once,
 * and in an object store, because long loot lists outgrow the small one.
 */
export class AfkConfigStore {
  private kept: StoredConfig | undefined;
  private edited = false;
  /** The object store could not be read, and may hold the only copy of long lists. */
  private unread = false;
  /** The object store's last write, and the one that waits for it. */
  private writing: Promise<unknown> = Promise.resolve();
  private waiting: Promise<void> | undefined;

  constructor(
    private readonly large: Pick<ReturnType<typeof openObjectStore>, 'get' | 'set'> = openObjectStore(
      'qelt-afk-settings',
      'settings',
    ),
  ) {
    const quick = readStored<unknown>(KEY, undefined);
    if (isRecord(quick)) this.kept = quick;
  }

  /** The newest settings known; undefined for a user who has none yet. */
  get config(): AfkLobbyConfig | undefined {
    return this.kept;
  }

  /** Takes the object store's copy unless it is older or the user was quicker; answers whether it did. */
  async load(): Promise<boolean> {
    const stored = await this.large.get(RECORD).catch(() => {
      this.unread = true;
    });
    if (!isRecord(stored) || this.edited || stampOf(stored) < stampOf(this.kept)) return false;
    this.kept = stored;
    return true;
  }

  /** Keeps these settings. Rejects when neither store took them. */
  async save(config: AfkLobbyConfig): Promise<void> {
    this.edited = true;
    const next = stampOf(this.kept) + 1;
    // A copy that nobody has seen must still be the newer one at the next start, if it is so now.
    this.kept = { ...config, saved_at: this.unread ? next : Math.max(Date.now(), next) };
    const written = writeStored(KEY, this.kept);
    await this.writeLarge().catch((error) => {
      if (!written) throw error ?? new Error('Settings could not be saved');
    });
  }

  /** Keystrokes come faster than the object store writes: those that wait share one write of the newest. */
  private writeLarge(): Promise<void> {
    this.waiting ??= this.writing.then(() => {
      this.waiting = undefined;
      if (this.unread) throw new Error('The stored lists could not be read');
      return this.large.set(RECORD, this.kept);
    });
    this.writing = this.waiting.catch(() => undefined);
    return this.waiting;
  }
}
