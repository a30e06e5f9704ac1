/** The relay is asked no more often than this, in milliseconds. */
const RELAY_GAP_MS = 1250;

/** How often an exchange lets urgent ones go first, so that a steady flow of them does not keep it back for good. */
const MOST_PASSES = 2;

interface Waiting {
  urgent(): boolean;
  passed: number;
  leave(): void;
}

/** Lets exchanges leave for the PC: at once, or over the relay with a pause between them and the urgent ones first. */
export class Departures {
  private readonly waiting: Waiting[] = [];
  private last = Number.NEGATIVE_INFINITY;
  private planned = false;

  constructor(private readonly isRelay: () => boolean) {}

  /** Resolves when the exchange may leave. What it takes along is best made up then. */
  turn(urgent = () => true): Promise<void> {
    if (!this.isRelay()) return Promise.resolve();
    return new Promise((leave) => {
      this.waiting.push({ urgent, passed: 0, leave });
      this.next();
    });
  }

  private next(): void {
    if (this.planned || !this.waiting.length) return;
    const wait = this.last + RELAY_GAP_MS - performance.now();
    if (wait > 0) {
      this.planned = true;
      setTimeout(() => {
        this.planned = false;
        this.next();
      }, wait);
      return;
    }
    const chosen =
      this.waiting.find(({ urgent, passed }) => urgent() || passed >= MOST_PASSES) ?? this.waiting[0]!;
    this.waiting.splice(this.waiting.indexOf(chosen), 1);
    for (const other of this.waiting) other.passed++;
    this.last = performance.now();
    chosen.leave();
    this.next();
  }
}
