/** A persistent store of larger records by key. Every operation rejects when the platform refuses it. */
export interface ObjectStore {
  get<T>(key: string): Promise<T | undefined>;
  set(key: string, value: unknown): Promise<void>;
  remove(key: string): Promise<void>;
  /** In the order of their keys. */
  all<T>(): Promise<T[]>;
}

/**
 * Opens a store by name; the database itself is opened at the first use and kept open.
 * With a `keyPath`, records carry their key in that field.
 */
export function openObjectStore(name: string, storeName = 'records', keyPath?: string): ObjectStore {
  let database: Promise<IDBDatabase> | undefined;
  const open = () => {
    database ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(name, 1);
      request.onupgradeneeded = () => request.result.createObjectStore(storeName, { keyPath });
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
      request.onblocked = () => reject(new Error(`The store "${name}" is in use by another page.`));
    });
    database.catch(() => {
      database = undefined;
    });
    return database;
  };
  const run = async <T>(
    mode: IDBTransactionMode,
    work: (store: IDBObjectStore) => IDBRequest<T>,
  ): Promise<T> => {
    const transaction = (await open()).transaction(storeName, mode);
    const request = work(transaction.objectStore(storeName));
    return new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve(request.result);
      transaction.onerror = () => reject(transaction.error);
      transaction.onabort = () => reject(transaction.error);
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
