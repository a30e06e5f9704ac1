/**
 * Puts names on the window that a host or another document reaches.
 * Code of the same page imports what it needs instead.
 */
export function publish(names: Record<string, unknown>): void {
  Object.assign(window, names);
}

/** Puts the fields of a record on the window, so that reading and writing them there reaches the record. */
export function publishLive(record: Record<string, unknown>): void {
  for (const name of Object.keys(record)) {
    const set = (value: unknown) => Object.assign(record, { [name]: value });
    Object.defineProperty(window, name, { get: () => record[name], set, configurable: true });
  }
}
