/*
 * Checks `readBundledAssetText` against a stubbed `fetch` and a stubbed `QELTAssets` bridge: which
 * of the two supplies the text, and what message a failed read carries.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { readBundledAssetText } from './bundled_files';

afterEach(() => vi.unstubAllGlobals());

const read = (response: Response, asset?: unknown) => {
  vi.stubGlobal('fetch', async () => response);
  // Without an asset no bridge is stubbed, so the error of the fetch itself comes through; an
  // empty string still stubs one.
  if (asset !== undefined) vi.stubGlobal('QELTAssets', { readText: () => asset });
  return readBundledAssetText('codes.json');
};

it('reads a file directly, and through the app only where that fails', async () => {
  expect(await read(new Response('[1]'), '[2]')).toBe('[1]');
  expect(await read(new Response('', { status: 404 }), '[2]')).toBe('[2]');
});

it.each([
  [new Response('', { status: 404 }), undefined, 'HTTP 404'],
  [new Response(''), undefined, 'empty response'],
  [new Response(''), '', 'empty native asset read for codes.json (fetch: empty response)'],
  [new Response(''), '<html>', 'native asset for codes.json is not valid JSON'],
  [new Response(''), '{"__qeltAssetError":true,"message":"No such file."}', 'No such file.'],
])('tells why a file can’t be read: %#', async (response, asset, message) => {
  // Given an Error, `toThrow` compares the whole message; a string would also pass on a part of
  // it.
  await expect(read(response, asset)).rejects.toThrow(new Error(message));
});
