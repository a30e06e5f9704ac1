import { reportUnwrittenEdits } from '../../shell/unwritten_edits';

/**
 * The changes of a file's text that still wait for a service. Whoever writes the text out or replaces it waits for
 * them. They lock nothing: leaving a field starts one, and the button that is being pressed has to work all the same.
 */
export class PendingChanges {
  private readonly changes = new Set<Promise<unknown>>();

  /** Until it has landed, a change counts as an unwritten edit. */
  async run<T>(work: () => Promise<T>): Promise<T> {
    const change = work();
    this.changes.add(change);
    reportUnwrittenEdits();
    try {
      return await change;
    } finally {
      if (this.changes.delete(change)) reportUnwrittenEdits();
    }
  }

  any(): boolean {
    return this.changes.size > 0;
  }

  /** Ends when all of them stand in the text, or have failed. */
  async landed(): Promise<void> {
    while (this.any()) await Promise.allSettled(this.changes);
  }

  /** Forgets those of a file that is closed. */
  clear(): void {
    this.changes.clear();
  }
}
