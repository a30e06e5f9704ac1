const FREE_TRIES = 5;
const PAUSE = 30_000;

/**
 * Checks the pairing codes that phones show. A short code is soon found by trying, so after a few wrong ones a stranger
 * has one try in half a minute. Phones that have shown the right one before are known by their device token and let in.
 */
export class CodeGuard {
  private readonly wrong = new Set<string>();
  private readonly phones = new Set<string>();
  private closedUntil = 0;

  /** A code that came too soon is not looked at, not even whether it is right. */
  check(shown: string, code: string, device: string): 'right' | 'wrong' | 'too soon' {
    // With a new code everybody is a stranger again.
    const phone = device && `${device} ${code}`;
    if (shown === code && this.phones.has(phone)) return 'right';
    // What is missing, or repeated by a phone that has an old code, tries out nothing.
    if (!shown || (shown !== code && this.wrong.has(shown))) return 'wrong';
    if (Date.now() < this.closedUntil) return 'too soon';
    if (shown === code) {
      if (phone) this.phones.add(phone);
      this.wrong.clear();
      return 'right';
    }
    this.wrong.add(shown);
    if (this.wrong.size >= FREE_TRIES) this.closedUntil = Date.now() + PAUSE;
    return 'wrong';
  }
}
