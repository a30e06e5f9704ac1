import type { Clock } from './clock';

/** How long a job still tells how it went, in milliseconds: a few readings of the status. */
const AFTERMATH = 6000;

/**
 * Work that goes on in the game after its command was answered, one step after another.
 * Steps are taken when somebody looks, by the time that has passed.
 */
export class Job {
  done = 0;
  private readonly start: number;
  private ended: number | undefined;

  constructor(
    private readonly clock: Clock,
    readonly total: number,
    private readonly stepTime: number,
    private readonly step: (index: number) => void = () => {},
    /** A job that has to wait for this one starts when it ends. */
    previous?: Job,
  ) {
    this.start = Math.max(clock.now(), previous?.active ? previous.due : 0);
    this.settle();
  }

  get active(): boolean {
    return this.ended === undefined;
  }

  /** Whether it runs, or ended so recently that the game still reports it. */
  get reported(): boolean {
    return this.active || this.clock.now() - this.ended! < AFTERMATH;
  }

  /** Takes the steps that are due by now. */
  settle(): void {
    const due = Math.floor((this.clock.now() - this.start) / this.stepTime);
    while (this.active && this.done < Math.min(due, this.total)) this.step(this.done++);
    if (this.done >= this.total) this.end();
  }

  /** Takes all steps at once. */
  finish(): void {
    while (this.active && this.done < this.total) this.step(this.done++);
    this.end();
  }

  /** Ends it with the steps that are due by now. */
  stop(): void {
    this.settle();
    this.end();
  }

  private end(): void {
    this.ended ??= this.clock.now();
  }

  /** When the last step is due. */
  private get due(): number {
    return this.start + this.total * this.stepTime;
  }
}
