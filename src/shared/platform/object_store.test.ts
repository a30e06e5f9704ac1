import { afterEach, expect, it, vi } from 'vitest';
import { openObjectStore } from './object_store';

afterEach(() => vi.useRealTimers());

it('opens the database anew when the browser has never answered', async () => {
  vi.useFakeTimers();
  const request = (result: unknown) => ({ result, onsuccess() {} });
  const transaction = { oncomplete() {}, objectStore: () => ({ get: () => request('kept') }) };
  const database = {
    transaction() {
      setTimeout(() => transaction.oncomplete());
      return transaction;
    },
  };
  const open = vi.fn(() => {
    const opening = request(database);
    if (open.mock.calls.length > 1) setTimeout(() => opening.onsuccess());
    return opening;
  });
  vi.stubGlobal('indexedDB', { open });
  const store = openObjectStore('records');
  const first = expect(store.get('a')).rejects.toThrow('does not answer');
  await vi.advanceTimersByTimeAsync(10_000);
  await first;
  const second = store.get('a');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await second).toBe('kept');
});
