import { breather } from './time';

/** Long work that can pause at every `yield`. */
export type Steps<T = void> = Generator<void, T>;

/** Does all of it in one turn. */
export function atOnce<T>(steps: Steps<T>): T {
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
  }
}

/** Does it in short turns, so that the page stays responsive. */
export async function inTurns<T>(steps: Steps<T>): Promise<T> {
  const breathe = breather();
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
    await breathe();
  }
}
