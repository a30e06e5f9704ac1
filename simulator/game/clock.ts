/**
 * Game time in milliseconds. Whatever takes time in the game is worked out from it when somebody looks,
 * so nothing runs in between, and tests make the game faster or skip ahead instead of waiting.
 */
export class Clock {
  private since = Date.now();
  private elapsed = 0;
  private factor = 1;

  now(): number {
    return this.elapsed + (Date.now() - this.since) * this.factor;
  }

  get speed(): number {
    return this.factor;
  }

  set speed(factor: number) {
    this.elapsed = this.now();
    this.since = Date.now();
    this.factor = factor;
  }

  skip(milliseconds: number): void {
    this.elapsed += milliseconds;
  }

  /** Waits so many milliseconds of game time. A clock that a test has stopped keeps nobody waiting. */
  wait(milliseconds: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, this.factor ? milliseconds / this.factor : 0));
  }
}
