/**
 * The page's small persistent store. Reading never fails: a missing, unreadable or blocked value is the fallback.
 * Writing answers whether it worked; a full or blocked store must never change the outcome of a command.
 */
export function readStored<T>(key: string, fallback: T): T {
  try {
    const text = localStorage.getItem(key);
    return text === null ? fallback : ((JSON.parse(text) ?? fallback) as T);
  } catch {
    return fallback;
  }
}

export function writeStored(key: string, value: unknown): boolean {
  return writeStoredText(key, JSON.stringify(value));
}

/** The session's store forgets when the window closes. */
type Store = 'localStorage' | 'sessionStorage';

/** Some keys hold plain text instead of JSON. */
export function readStoredText(key: string, store: Store = 'localStorage'): string | null {
  try {
    return globalThis[store].getItem(key);
  } catch {
    return null;
  }
}

/** Writes a plain text; null removes the key. */
export function writeStoredText(key: string, text: string | null, store: Store = 'localStorage'): boolean {
  try {
    if (text === null) globalThis[store].removeItem(key);
    else globalThis[store].setItem(key, text);
    return true;
  } catch (error) {
    console.warn('[QELT] not stored:', key, error);
    return false;
  }
}

/**
 * Reads something that the user made and that will be written over. What cannot be read is first copied
 * to the key's name with ".damaged", where it can still be rescued.
 */
export function readStoredWork(key: string): unknown {
  const text = readStoredText(key);
  const value = readStored<unknown>(key, undefined);
  if (text && value === undefined) writeStoredText(`${key}.damaged`, text);
  return value;
}

/** Tells whenever another window or tab has written this key, or emptied the whole store. */
export function whenStoredElsewhere(key: string, act: () => void): void {
  addEventListener('storage', (event) => {
    if (event.key === key || event.key === null) act();
  });
}
