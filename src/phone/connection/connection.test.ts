import { describe, expect, it } from 'vitest';
import {
  connectionCandidates,
  gatewayBase,
  hasSavedPairing,
  type MobileConnection,
  readHost,
  readPort,
  typedDetails,
  withoutSecrets,
  withSecrets,
} from './record';
import { nextTarget, targetDisplay, targetOfGame } from './targets_model';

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

it.each([
  ['the same PC at a new address', 'moved', 'Den', '111111', ['Den', '111111']],
  ['the same PC under a new name', 'den', 'Attic', '111111', ['Attic', '111111']],
  ['another PC, whose code was not typed yet', 'b', 'Attic', '111111', ['Attic', '']],
  ['another PC, whose name was not typed', 'b', 'Den', '222222', ['', '222222']],
  ['another PC', 'b', 'Attic', '222222', ['Attic', '222222']],
])('takes from the setup fields what belongs to %s', (_, address, name, pairingCode, own) => {
  const saved = { name: 'Den', address: '10.0.0.1', hosts: ['DEN'], pairingCode: '111111' };
  expect(Object.values(typedDetails({ address, name, pairingCode }, saved))).toEqual(own);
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
  const none = { selectedTarget: '', pendingTarget: '', targetInvalidated: false };
  const chosen = (selectedTarget: string, pendingTarget = '', targetInvalidated = false) => ({
    selectedTarget,
    pendingTarget,
    targetInvalidated,
  });

  it.each([
    ['nobody was chosen: the one of the game', none, '0|Nova', chosen('0|Nova')],
    ['nobody was chosen here or in the game: the stored one', none, '', chosen('2|Ana')],
    ['a pick the game has not confirmed stays', chosen('2|Ana', '2|Ana'), '0|Nova', chosen('2|Ana', '2|Ana')],
    ['another of the game', chosen('2|Ana'), '0|Nova', chosen('0|Nova')],
    ['a confirmed pick no longer waits', chosen('2|Ana', '2|Ana'), '2|Ana', chosen('2|Ana')],
    ['who changed seats is followed', chosen('1|Ana'), '', chosen('2|Ana')],
    ['who left is replaced by nobody', chosen('1|Rook'), '0|Nova', chosen('', '', true)],
    ['nobody stays nobody until the user picks', chosen('', '', true), '0|Nova', chosen('', '', true)],
  ])('%s', (_, before, ofGame, after) => {
    const report = { players, earlier: [], ofGame, ofGameBefore: ofGame, stored: '2|Ana' };
    expect(nextTarget(before, report)).toEqual(after);
  });

  it('stays while the game addresses another for a moment', () => {
    const report = { players, earlier: players, ofGame: '0|Nova', ofGameBefore: '2|Ana', stored: '' };
    expect(nextTarget(chosen('2|Ana'), report)).toEqual(chosen('2|Ana'));
  });

  it('does not slip to a namesake when the chosen player leaves', () => {
    const earlier = [...players, { index: 1, name: 'Ana' }];
    const report = { players, earlier, ofGame: '', ofGameBefore: '', stored: '1|Ana' };
    expect(nextTarget(chosen('1|Ana'), report)).toEqual(chosen('', '', true));
    expect(nextTarget(chosen('1|Ana'), { ...report, players: earlier })).toEqual(chosen('1|Ana'));
  });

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
