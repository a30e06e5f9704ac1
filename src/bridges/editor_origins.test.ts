import { expect, it } from 'vitest';
import { trustedParentOrigin } from './editor_origins';

const SERVED = 'http://127.0.0.1:5173/desktop/editor/index.html';

it.each([
  [SERVED, 'http://127.0.0.1:5173', 'http://127.0.0.1:5173'],
  [SERVED, undefined, 'http://127.0.0.1:5173'],
  [SERVED, 'file://', 'file://'],
  [SERVED, 'app://tools', 'app://tools'],
  ['file:///C:/tools/editor/index.html', 'null', 'file://'],
  [SERVED, 'http://127.0.0.1:8080', undefined],
  [SERVED, 'https://example.org', undefined],
  // Any site can make itself a page without an origin.
  [SERVED, 'null', undefined],
])('the editor at %s inside %s talks to %s', (address, parent, trusted) => {
  expect(trustedParentOrigin(address, parent)).toBe(trusted);
});
