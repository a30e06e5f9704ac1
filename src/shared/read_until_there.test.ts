import { afterEach, expect, it, vi } from 'vitest';
import { readMissing, readUntilThere } from './read_until_there';
import { delay } from './time';

afterEach(() => vi.useRealTimers());

it('reads anew at once when the line came back in the middle of a reading that fails', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  let isBack = false;
  const read = vi.fn(async () => {
    const began = isBack;
    await delay(20_000);
    return began;
  });
  void readUntilThere(read);
  // The fourth reading lasts from 67 s to 87 s.
  await vi.advanceTimersByTimeAsync(70_000);
  expect(read).toHaveBeenCalledTimes(4);
  isBack = true;
  readMissing();
  await vi.advanceTimersByTimeAsync(18_500);
  expect(read).toHaveBeenCalledTimes(5);
});
