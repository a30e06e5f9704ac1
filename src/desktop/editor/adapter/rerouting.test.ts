/*
 * Checks what the rerouted `fetch` hands to the phone's bridge and what it leaves to the page. A
 * fake bridge echoes its order as the body of the answer, so the tests read route, method, body
 * and content type straight from the response.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { delay } from '../../../shared/time';
import { askService } from '../serial/service';
import { reroutedFetch } from './rerouting';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function editorOnPhone() {
  const call = vi.fn(async (_: string, args: readonly unknown[] = []) => ({
    body: JSON.stringify(args[0]),
    status: 201,
    contentType: 'application/json',
  }));
  const ownFetch = async () => Response.json({ route: 'local' });
  const request = reroutedFetch({ call }, 'https://phone.test/desktop/editor/index.html', ownFetch);
  /** What arrives at the PC. */
  return async (...given: Parameters<typeof fetch>) => (await request(...given)).json();
}

// Relative addresses are resolved against the editor's page. The routes for game data, status and
// saves keep their query, while the one for serials drops it.
it.each([
  ['../vuzeditems/ravor_data_proxy.php?file=inv0', '/VuzedItems/ravor_data_proxy.php?file=inv0'],
  ['/qelt/status?a=1', '/qelt/status?a=1'],
  ['https://maker.test/tools/sealbox/api.php?a=1', '/sealbox/api.php?a=1'],
  ['/brask/api.php?a=1', '/api.php'],
  ['/brask/api/v1/deserialize_bulk', '/api.php'],
  ['VuzedItems/inv0.json', 'local'],
])('sends a request for %s to %s', async (address, route) => {
  expect(await editorOnPhone()(address)).toMatchObject({ route });
});

it('carries every kind of body but a file', async () => {
  const send = editorOnPhone();
  const request = new Request('https://a.test/api.php', { method: 'PUT', body: 'a' });
  expect(await send(request)).toMatchObject({
    method: 'PUT',
    body: 'a',
    contentType: 'text/plain;charset=UTF-8',
  });
  // A plain string without headers falls back to JSON, whereas the `Request` above brought a type
  // of its own.
  expect(await send('/api.php', { method: 'POST', body: '{}' })).toMatchObject({
    contentType: 'application/json',
  });
  const body = new FormData();
  body.append('serial', '@U&');
  expect(await send('/api.php', { method: 'POST', body })).toMatchObject({
    body: 'serial=%40U%26',
    contentType: 'application/x-www-form-urlencoded',
  });
  // These are 600,000 UTF-16 units, so the answer is encoded in several pieces. A cut may fall
  // between the two halves of a 💥, which must come out whole.
  const long = 'ß💥'.repeat(200_000);
  expect(await send('/api.php', { method: 'POST', body: long })).toMatchObject({ body: long });
  // The same form now also holds a file, which is refused before the bridge is called.
  body.append('save', new Blob(['x']));
  await expect(send('/api.php', { method: 'POST', body })).rejects.toThrow('Use the editor file picker');
});

it('leaves the waiting for a service to the PC', async () => {
  vi.useFakeTimers();
  const call = async () => {
    await delay(60_000);
    return { body: '{}', status: 200, contentType: 'application/json' };
  };
  vi.stubGlobal('fetch', reroutedFetch({ call }, 'https://phone.test/', fetch));
  // Not awaited yet: the fake clock stands still until the next line moves it. The bridge takes
  // 60,000 ms, longer than the 10,000 given here, and the answer must still arrive.
  const reply = askService('/api.php', {}, 10_000);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await reply).toEqual({ ok: true, body: {} });
});
