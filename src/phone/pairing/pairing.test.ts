import { beforeAll, expect, it, vi } from 'vitest';
import { qrScanSourceRect } from './frame_reader';
import { parsePairingPayload } from './pairing_text';

beforeAll(() => void vi.stubGlobal('location', { href: 'https://app.test/index.html' }));

const remote = {
  v: 3,
  relay: 'https://app.test/relay',
  room: 'a'.repeat(64),
  token: 'b'.repeat(64),
  key: 'c'.repeat(64),
};
const read = (scanned: unknown) =>
  parsePairingPayload(typeof scanned === 'string' ? scanned : JSON.stringify(scanned));

it.each([
  [
    { v: 1, host: 'pc', code: 123456 },
    { v: 1, name: 'QELT PC', hosts: ['pc'], port: '49775', code: '123456', nonce: '' },
  ],
  [
    'https://pair.test {"v":"2","hosts":["","a/b","10.0.0.2"],"nonce":"n1"} scan me',
    { v: 2, name: 'QELT', hosts: ['10.0.0.2'], port: '49774', code: '', nonce: 'n1' },
  ],
  [
    { ...remote, name: 'Another', hosts: ['pc'] },
    { ...remote, name: 'Varnokit Remote AFK' },
  ],
])('reads %j', (scanned, pairing) => {
  expect(read(scanned)).toEqual(pairing);
});

it.each([
  [' ', 'Empty QR code.'],
  ['HTTPS://app.test/install', 'That is the Install QR.'],
  ['Table 12', 'QR is not an QELT pairing code.'],
  ['null', 'QR is not an QELT pairing code.'],
  [{ v: 4 }, 'missing a PC address'],
  [{ v: 4, host: 'pc' }, 'Unsupported pairing QR version.'],
  [{ v: 1, host: 'pc' }, 'missing the pairing code'],
  [{ v: 1, host: 'pc@elsewhere.test/', code: '1' }, 'invalid PC address'],
  [{ v: 2, host: 'pc', port: '80@elsewhere.test' }, 'invalid port'],
  [{ v: 2, host: 'pc', port: 0 }, 'invalid port'],
  [{ ...remote, v: '3' }, 'Invalid remote pairing QR.'],
  [{ ...remote, relay: `${remote.relay}/` }, 'Invalid remote pairing QR.'],
  [{ ...remote, room: 'A'.repeat(64) }, 'Invalid remote pairing QR.'],
  [{ ...remote, key: 'c'.repeat(63) }, 'Invalid remote pairing QR.'],
])('refuses %j', (scanned, message) => {
  expect(() => read(scanned)).toThrow(message);
});

it('reads the centred square of a frame, in a copy of limited size', () => {
  expect(qrScanSourceRect(1920, 1080)).toEqual({ left: 420, top: 0, side: 1080, copy: 720 });
  expect(qrScanSourceRect(480, 641)).toEqual({ left: 0, top: 80, side: 480, copy: 480 });
});
