import { afterEach, expect, test, vi } from 'vitest';
import { encodeLines } from './encode_lines';

afterEach(() => vi.unstubAllGlobals());

test('a list that lacks a serial moves no item into the place of another', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    const { deserialized } = JSON.parse(String(body));
    if (!deserialized) return Response.json(['@UgSecond']);
    return Response.json(deserialized === 'second' ? { serial_b85: '@UgSecond' } : { error: 'Unreadable' });
  });
  expect(await encodeLines(['first', 'second'], () => {})).toEqual({ serials: ['', '@UgSecond'] });
});

test.each([
  [200, /^No such service answers at /],
  [500, /does not work right now\.$/],
])('a web page with status %i in the place of the service is named as the cause', async (status, cause) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => new Response('<!doctype html>', { status }));
  expect(await encodeLines(['first'], () => {})).toEqual({
    serials: [],
    cause: expect.stringMatching(cause),
  });
});
