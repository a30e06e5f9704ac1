import type { AfkLobbyConfig } from '../../shared/game/afk_lobby';
import { openObjectStore } from '../../shared/platform/object_store';
import { readStored, readStoredText, whenStoredElsewhere, writeStored } from '../../shared/platform/storage';
import { withChanges } from '../../shared/records';

const KEY = 'qelt.afk-lobby.v1';
const RECORD = 'selection';

/** `saved_at` tells which of two copies is the newer one. */
type StoredConfig = AfkLobbyConfig & { saved_at?: number };

const recordIn = (value: unknown) =>
  typeof value === 'object' && value !== null ? (value as StoredConfig) : undefined;
const stampOf = (config: StoredConfig | undefined) => Number(config?.saved_at) || 0;

/**
 * The user's own settings of the lobby, kept twice: in the small store, which answers at once,
 * and in an object store, because long loot lists outgrow the small one. Other windows write both copies too.
 */
export class AfkConfigStore {
  private kept: StoredConfig | undefined;
  /** The small store's copy as it was last read or written here, and its text. */
  private quick: StoredConfig = {};
  private quickText: string | null = null;
  /** The settings as they were when the object store was last read or written here. */
  private agreed: StoredConfig | undefined;
  /** The object store could not be read, and may hold the only copy of long lists. */
  private unread = false;
  /** The object store's last write, and the one that waits for it. */
  private writing: Promise<unknown> = Promise.resolve();
  private waiting: Promise<boolean> | undefined;

  constructor(
    private readonly large: Pick<ReturnType<typeof openObjectStore>, 'get' | 'set'> = openObjectStore(
      'qelt-afk-settings',
      'settings',
    ),
  ) {
    this.agreed = this.config;
  }

  /** The newest settings known; undefined for a user who has none yet. */
  get config(): AfkLobbyConfig | undefined {
    const text = readStoredText(KEY);
    if (text === this.quickText) return this.kept;
    this.quickText = text;
    const quick = recordIn(readStored<unknown>(KEY, undefined));
    if (!quick) return this.kept;
    // The small copy may lack lists that found no room there: only what others have changed in it counts.
    this.kept = this.kept ? withChanges(this.kept, this.quick, quick) : quick;
    this.quick = quick;
    return this.kept;
  }

  /** Has something done whenever another window has saved. */
  whenSavedElsewhere(act: () => void): void {
    whenStoredElsewhere(KEY, act);
  }

  /** Takes the object store's copy unless it is older; answers whether it did. What the user has changed stays. */
  async load(): Promise<boolean> {
    const stored = await this.large.get(RECORD).catch(() => {
      this.unread = true;
    });
    return this.join(recordIn(stored));
  }

  /**
   * Keeps what the user changed in the settings that were `shown`, and answers whether changes of another window
   * came to light. Rejects when neither store took them.
   */
  async save(config: AfkLobbyConfig, shown: AfkLobbyConfig = {}): Promise<boolean> {
    const standing = this.config;
    const changed = standing ? withChanges(standing, shown, config) : config;
    if (changed === standing) return false;
    const next = stampOf(standing) + 1;
    // A copy that nobody has seen must still be the newer one at the next start, if it is so now.
    this.kept = { ...changed, saved_at: this.unread ? next : Math.max(Date.now(), next) };
    const written = writeStored(KEY, this.kept);
    if (written) [this.quick, this.quickText] = [this.kept, readStoredText(KEY)];
    return this.writeLarge().catch((error) => {
      if (!written) throw error ?? new Error('Settings could not be saved');
      return false;
    });
  }

  private join(stored: StoredConfig | undefined): boolean {
    if (!stored || stampOf(stored) < stampOf(this.agreed)) return false;
    this.kept = withChanges(stored, this.agreed ?? {}, this.kept ?? {});
    this.agreed = stored;
    return true;
  }

  /** Keystrokes come faster than the object store writes: those that wait share one write of the newest. */
  private writeLarge(): Promise<boolean> {
    this.waiting ??= this.writing.then(async () => {
      this.waiting = undefined;
      const stored = recordIn(await this.large.get(RECORD));
      const known = this.kept ?? {};
      this.join(stored);
      const joined = this.kept ?? {};
      await this.large.set(RECORD, joined);
      this.agreed = joined;
      return withChanges(known, known, joined) !== known;
    });
    this.writing = this.waiting.catch(() => undefined);
    return this.waiting;
  }
}
