/**
 * Runs in a page: notes the longest time (ms) for which it could not answer its user. Answers how to stop and learn it.
 * Like the user's input, the look comes before all other work that waits; a timer would count two turns as one.
 */
export function watchPauses(): () => number {
  let last = performance.now();
  let longest = 0;
  let isOver = false;
  const look = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    if (!isOver) void scheduler.postTask(look, { priority: 'user-blocking', delay: 1 });
  };
  look();
  return () => {
    isOver = true;
    look();
    return longest;
  };
}
