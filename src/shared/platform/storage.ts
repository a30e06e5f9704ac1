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

/** Some keys hold plain text instead of JSON. */
export function readStoredText(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Writes a plain text; null removes the key. */
export function writeStoredText(key: string, text: string | null): boolean {
  try {
    if (text === null) localStorage.removeItem(key);
    else localStorage.setItem(key, text);
    return true;
  } catch (error) {
    console.warn('[QELT] not stored:', key, error);
    return false;
  }
}
