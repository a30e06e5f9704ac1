import { expect, it, vi } from 'vitest';
import { playerValue } from '../shared/players';
import { untilSelected } from './selection_wait';

const party = (...names: string[]) => names.map((name, index) => ({ index, name }));

it.each([
  ['the game has made it', party('Amy', 'Sam'), '1|Sam', { ok: true, selected: '1|Sam' }],
  ['the player has moved up', party('Sam'), '0|Sam', { ok: true, selected: '0|Sam' }],
  ['the game tells no slot', party('Amy', 'Sam'), 'Sam', { ok: true, selected: '1|Sam' }],
  ['the player has left', party('Amy'), '0|Amy', { ok: false, message: '1|Sam is no longer in the party.' }],
  ['the game does nothing', party('Amy', 'Sam'), '0|Amy', { ok: false, message: /is queued/ }],
])('waits for a queued choice of player until %s', async (_, players, selected, outcome) => {
  vi.useFakeTimers();
  const looks = [undefined, { players: party('Amy', 'Sam'), selected: '0|Amy' }];
  const look = async () => (looks.length ? looks.shift() : { players, selected });
  const waiting = untilSelected({ target: '1|Sam', party: party('Amy', 'Sam'), look, wanted: () => true });
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  const { message, ...others } = outcome as { message?: string | RegExp };
  expect(await waiting).toEqual({ ...others, ...(message && { message: expect.stringMatching(message) }) });
});

it.each([
  ['somebody else has overridden it', party('Amy', 'Sam'), '1|Sam'],
  ['the player has moved up', party('Sam', 'Amy'), '0|Sam'],
])('asks the game again at once when %s', async (_, players, present) => {
  vi.useFakeTimers();
  let selected = playerValue(players.find(({ name }) => name === 'Amy')!);
  const again = vi.fn(async (target: string) => {
    selected = target;
  });
  const look = async () => ({ players, selected });
  const before = Date.now();
  const order = { target: '1|Sam', party: party('Amy', 'Sam'), look, wanted: () => true, again };
  const waiting = untilSelected(order).then((outcome) => ({ outcome, after: Date.now() - before }));
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  expect(await waiting).toEqual({ outcome: { ok: true, selected: present }, after: 300 });
  expect(again.mock.calls).toEqual([[present]]);
});

it('says that nothing was sent once the user has named somebody else', async () => {
  const look = async () => ({ players: party('Amy', 'Sam'), selected: '0|Amy' });
  const outcome = await untilSelected({ target: '1|Sam', party: [], look, wanted: () => false });
  expect(outcome).toEqual({ ok: false, message: expect.stringMatching(/changed.*Nothing was sent/) });
});
