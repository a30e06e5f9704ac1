/**
 * Puts names on the window that a host or another document reaches.
 * Code of the same page imports what it needs instead.
 */
export function publish(names: Record<string, unknown>): void {
  Object.assign(window, names);
}
