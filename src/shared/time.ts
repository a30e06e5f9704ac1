export function delay(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Waits for the next display frame, or 50 ms: frames stop while the page is hidden. */
export function nextFrame(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, 50);
    requestAnimationFrame(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}

/** The work's result, or a rejection with this message when it takes longer than the limit. */
export function withTimeLimit<T>(work: Promise<T>, milliseconds: number, message: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), milliseconds);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

/** Work that waits for a pause, as in typing: `schedule` begins the wait anew, `cancel` drops it. */
export function afterPause(milliseconds: number, work: () => unknown) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => clearTimeout(timer);
  const schedule = () => {
    cancel();
    timer = setTimeout(work, milliseconds);
  };
  return { schedule, cancel };
}

const SLICE = 12;

/**
 * Lets long work breathe: `await breathe()` between its pieces gives the page a turn
 * once `slice` ms have passed since the last one, and costs next to nothing otherwise.
 */
export function breather(slice = SLICE): () => Promise<void> | undefined {
  let start = performance.now();
  return () => {
    if (performance.now() - start < slice) return undefined;
    return nextTurn().then(() => {
      start = performance.now();
    });
  };
}

/**
 * Ends the current turn of the page's thread, so that input and drawing come first. A timer of 0 ms would soon take
 * 4 ms, and in a hidden page a second.
 */
export function nextTurn(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}
