import { describe, expect, it } from 'vitest';
import {
  connectionCandidates,
  gatewayBase,
  hasSavedPairing,
  type MobileConnection,
  readHost,
  readPort,
  withoutSecrets,
  withSecrets,
} from './record';
import { targetDisplay, targetOfGame } from './targets_model';

describe('the address of a PC', () => {
  it.each([
    [' gaming-pc ', 'gaming-pc'],
    ['192.168.1.100', '192.168.1.100'],
    ['fe80::1', '[fe80::1]'],
    ['192.168.1', ''],
    ['192.168.1.300', ''],
    ['my pc', ''],
    ['http://pc', ''],
    ['pc/status', ''],
    ['pc:80', ''],
    ['me@pc', ''],
    ['', ''],
  ])('%j is the host %j', (typed, host) => {
    expect(readHost(typed)).toBe(host);
  });

  it('has a port from 1 to 65535, else the one of the game', () => {
    expect(['1', ' 65535 ', '0', '65536', '-1', '49774x', ''].map(readPort)).toEqual([
      '1',
      '65535',
      ...['', '', '', '', ''],
    ]);
    expect(gatewayBase({ address: 'pc', port: '99999' })).toBe('http://pc:49774');
    expect(gatewayBase({ port: '49775' })).toBe('');
  });

  it('is looked for as the user named it first, on each address at the saved port first', () => {
    const places = connectionCandidates({ address: 'a', port: '27876', hosts: ['b', 'a', 'c', 'no host'] });
    expect([...new Set(places.map(({ address }) => address))]).toEqual(['a', 'b', 'c']);
    expect(places.slice(0, 7).map(({ port }) => port)).toEqual(
      '27876 49774 49775 27874 27875 27877 27878'.split(' '),
    );
    expect(connectionCandidates({ address: 'a', port: '70000' })).toHaveLength(7);
  });
});

it('knows whether there is a PC to go back to', () => {
  const remote = { v: 3, relay: 'https://relay', room: 'r', token: 't', key: 'k', name: 'PC' } as const;
  const pairings: [MobileConnection, boolean][] = [
    [{}, false],
    [{ deviceToken: 'd' }, false],
    [{ address: 'pc' }, false],
    [{ address: 'pc', deviceToken: 'd' }, true],
    [{ address: 'Remote AFK', deviceToken: 'd' }, false],
    [{ address: 'Remote AFK', remote }, true],
  ];
  for (const [connection, saved] of pairings) expect(hasSavedPairing(connection)).toBe(saved);
});

it('parts a connection from all its secrets and joins them again', () => {
  const connection: MobileConnection = {
    name: 'PC',
    address: 'pc',
    port: '49775',
    pairingCode: 'secret-code',
    deviceToken: 'secret-device',
    enrollNonce: 'secret-nonce',
    remote: { v: 3, relay: 'https://relay', room: 'r', token: 'secret-token', key: 'secret-key', name: 'PC' },
  };
  const { open, secrets } = withoutSecrets(connection);
  expect(JSON.stringify(open)).not.toContain('secret');
  expect(withSecrets(open, secrets)).toEqual(connection);
  expect(withSecrets(open, {}).remote).toBeUndefined();
});

describe('the target player', () => {
  const players = [
    { index: 0, name: 'Nova' },
    { index: 2, name: 'Ana' },
  ];
  it('is read from the status and shown as people read it', () => {
    expect(targetOfGame({ selected_player: 'Ana', selected_player_index: 2 }, players)).toBe('2|Ana');
    expect(targetOfGame({ selected_player_index: 2 }, players)).toBe('');
    expect(['1|Ana', '5|Zed', ''].map((value) => targetDisplay(value, players))).toEqual([
      '2 | Ana',
      '5|Zed',
      'None',
    ]);
  });
});
