export interface Fault {
  /** What the fault needs to know: milliseconds, a status, a message. */
  value?: unknown;
  /** How often it strikes; without a number until it is switched off. */
  times?: number;
}

/**
 * Faults that are switched on for tests and for trying things out, each by name.
 * The code that plays a fault asks for it: `if (pc.faults.strike('save.wrong-id')) …`.
 */
export class Faults {
  readonly active = new Map<string, Fault>();

  set(name: string, fault: Fault | null): void {
    if (fault) this.active.set(name, { ...fault });
    else this.active.delete(name);
  }

  clear(): void {
    this.active.clear();
  }

  /** The fault if it strikes now, which uses up one of its times. */
  strike(name: string): Fault | undefined {
    const fault = this.active.get(name);
    if (fault?.times !== undefined && --fault.times <= 0) this.active.delete(name);
    return fault;
  }
}
