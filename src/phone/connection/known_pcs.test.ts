import { expect, it } from 'vitest';
import {
  joinKnown,
  keptPairing,
  meantPairing,
  ownHosts,
  scannedPairing,
  type TypedSetup,
  withIds,
} from './known_pcs';
import type { MobileConnection } from './record';

const den: MobileConnection = {
  id: 'den',
  name: 'Den',
  computer: 'DEN',
  address: '10.0.0.1',
  port: '49775',
  hosts: ['10.0.0.1', 'den', '10.9.9.9'],
  reached: ['10.0.0.1'],
  pairingCode: '111111',
  deviceToken: 'den-token',
  enrollNonce: 'den-nonce',
};
const attic: MobileConnection = {
  id: 'attic',
  name: 'Attic',
  computer: 'ATTIC',
  address: '10.0.0.2',
  port: '49775',
  hosts: ['10.0.0.2', '10.9.9.9'],
  reached: ['10.0.0.2'],
  pairingCode: '222222',
  deviceToken: 'attic-token',
};
const known = [attic, den];

const scan = (hosts: string[], { code = '', nonce = '', name = 'DEN' }) =>
  scannedPairing({ v: code ? 1 : 2, name, hosts, port: '49775', code, nonce }, known);

it.each<[string, TypedSetup, Partial<MobileConnection> | undefined]>([
  ['what is known of a PC by its address', { address: '10.0.0.1' }, { ...den }],
  ['… by another of its addresses', { address: 'DEN' }, { ...den, address: 'DEN' }],
  [
    '… with a new code, which means the desktop app',
    { address: '10.0.0.1', port: '49774', pairingCode: '333333' },
    { id: 'den', pairingCode: '333333', deviceToken: 'den-token', port: '49775' },
  ],
  ['the PC that is shown, under a new name', { name: 'Loft' }, { ...attic, name: 'Loft' }],
  ['nothing certain by an address alone', { address: 'b' }, undefined],
])('takes from the setup fields %s', (_, typed, meant) => {
  const pairing = meantPairing(typed, attic, known);
  if (meant) expect(pairing).toMatchObject(meant);
  else expect(pairing).toBeUndefined();
});

it.each<TypedSetup>([
  { address: 'b', pairingCode: '4' },
  { address: 'b', name: 'B' },
  // A pairing code has named this address, but no PC has let the phone in there.
  { address: 'den', pairingCode: '4' },
])('gives a PC that the phone has never met nothing but what was typed: %j', (typed) => {
  const own = expect.not.stringMatching(/den|attic/);
  const port = typed.pairingCode ? '49775' : '49774';
  expect(meantPairing(typed, attic, known)).toEqual({ ...typed, port, id: own, deviceToken: own });
});

it('lets a setup be corrected for as long as it has never worked', () => {
  const typed = { address: '10.0.0.7', name: 'New', pairingCode: '555555' };
  const first = meantPairing(typed, {}, [])!;
  expect(meantPairing({ address: '10.0.0.8' }, first, [])).toEqual({ ...first, address: '10.0.0.8' });
});

it('gives a stranger whose code names a known PC too nothing that belongs to that one', () => {
  const secrets = /den|attic|111111|222222/;
  for (const by of [{ code: '999999' }, { nonce: 'new' }]) {
    const pairing = scan(['evil', '10.0.0.1'], { ...by, name: 'Evil' });
    expect(pairing.hosts).toEqual(['evil', '10.0.0.1']);
    expect(JSON.stringify(pairing)).not.toMatch(secrets);
    const kept = keptPairing({ ...pairing, viaGateway: Boolean(by.code) }, known);
    expect(JSON.stringify(kept)).not.toMatch(secrets);
  }
  // The game's code may have been read by others, once the phone has used it.
  const again = scan(['evil', '10.0.0.1'], { nonce: 'den-nonce' });
  expect(again).toMatchObject({ deviceToken: 'den-token', address: '10.0.0.1', hosts: den.hosts });
  const byGame = keptPairing({ ...scan(['10.0.0.1', 'evil'], { nonce: 'new' }), viaGateway: false }, known);
  expect(byGame).toMatchObject({ id: 'den', pairingCode: '111111' });
  expect(byGame.hosts).not.toContain('evil');
});

it('knows a PC again that was paired anew, and takes no other for it', () => {
  const pairedAt = (address: string, code: string, name?: string) =>
    keptPairing({ ...scan([address], { code, name }), viaGateway: true }, known);
  const renewed = pairedAt('10.0.0.1', '333333');
  expect(renewed).toMatchObject({ id: 'den', pairingCode: '333333', deviceToken: 'den-token' });
  expect(pairedAt('10.0.0.5', '111111')).toMatchObject({ id: 'den', reached: ['10.0.0.5', '10.0.0.1'] });
  // In a friend's network his PC may have the same address.
  const friend = pairedAt('10.0.0.1', '444444', 'FRIEND');
  expect(['den', 'attic']).not.toContain(friend.id);
  expect(friend.deviceToken).not.toBe('den-token');
  // What the desktop app has not seen does not replace the code that works.
  const byGame = keptPairing({ ...den, pairingCode: '999999', viaGateway: false }, known);
  expect(byGame.pairingCode).toBe('111111');
});

it('looks for a PC at no address where another one has let the phone in', () => {
  expect(ownHosts(den, known)).toEqual(['10.0.0.1', 'den', '10.9.9.9']);
  const reached = { ...attic, reached: ['10.0.0.2', '10.9.9.9'] };
  expect(ownHosts(den, [reached, den])).toEqual(['10.0.0.1', 'den']);
});

it('takes over what was stored before PCs had ids', () => {
  const { id, computer, reached, ...stored } = den;
  const pcs = [
    { hosts: ['10.0.0.1'], deviceToken: 'den-token' },
    { hosts: ['10.0.0.2'], deviceToken: 'attic-token', pairingCode: '222222' },
  ];
  const [connection, earlier] = withIds(stored, pcs);
  expect(connection).toEqual({ ...stored, id: 'first', reached: ['10.0.0.1'] });
  expect(meantPairing({ address: '10.0.0.2' }, connection, earlier)).toMatchObject({ pairingCode: '222222' });
  expect(joinKnown(earlier, earlier)).toHaveLength(2);
});
