import { withTimeLimit } from '../time';

/** A persistent store of larger records by key. Every operation rejects when the platform refuses it. */
export interface ObjectStore {
  get<T>(key: string): Promise<T | undefined>;
  set(key: string, value: unknown): Promise<void>;
  remove(key: string): Promise<void>;
  /** In the order of their keys. */
  all<T>(): Promise<T[]>;
}

/** So long an operation may take, in milliseconds. A slow phone may have a whole save to write. */
const LIMIT = 10_000;

/**
 * Opens a store by name; the database itself is opened at the first use and kept open. Browsers close it by themselves,
 * as phones do with pages in the background: what fails is tried once more with the database opened anew.
 * With a `keyPath`, records carry their key in that field.
 */
export function openObjectStore(name: string, storeName = 'records', keyPath?: string): ObjectStore {
  let opening: Promise<IDBDatabase> | undefined;
  const forget = (database: typeof opening) => {
    if (opening === database) opening = undefined;
  };
  const open = () => {
    if (opening) return opening;
    const database = new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(name, 1);
      request.onupgradeneeded = () => request.result.createObjectStore(storeName, { keyPath });
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
      request.onblocked = () => reject(new Error(`The store "${name}" is in use by another page.`));
    });
    database.catch(() => forget(database));
    opening = database;
    return database;
  };
  const run = async <T>(
    mode: IDBTransactionMode,
    request: (store: IDBObjectStore) => IDBRequest<T>,
  ): Promise<T> => {
    const limit = AbortSignal.timeout(LIMIT);
    const attempt = async () => {
      const opened = open();
      const database = await opened;
      // Whoever was told that it failed must not find it done later.
      limit.throwIfAborted();
      try {
        const transaction = database.transaction(storeName, mode);
        const result = resultOf(transaction, request(transaction.objectStore(storeName)));
        const cancel = () => transaction.abort();
        limit.addEventListener('abort', cancel);
        return await result.finally(() => limit.removeEventListener('abort', cancel));
      } catch (error) {
        forget(opened);
        database.close();
        throw error;
      }
    };
    const again = () => {
      limit.throwIfAborted();
      return attempt();
    };
    const work = attempt().catch(again);
    return withTimeLimit(work, LIMIT, `The store "${name}" does not answer.`).catch((error) => {
      // An opening that the browser has lost would hold up everything after it.
      opening = undefined;
      throw error;
    });
  };
  return {
    get: (key) => run('readonly', (store) => store.get(key)),
    set: async (key, value) => {
      await run('readwrite', (store) => store.put(value, keyPath ? undefined : key));
    },
    remove: (key) => run('readwrite', (store) => store.delete(key)),
    all: () => run('readonly', (store) => store.getAll()),
  };
}

function resultOf<T>(transaction: IDBTransaction, request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result);
    transaction.onerror = () => reject(transaction.error);
    transaction.onabort = () => reject(transaction.error);
  });
}
