import { expect, it, vi } from 'vitest';
import { playerValue } from '../shared/players';
import { lend, ownerNow, untilSelected } from './selection_wait';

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

it.each<[when: string, players: string[], selected: string, owner: string]>([
  ['after the command', ['Amy', 'Sam', 'Zoe'], '2|Zoe', '1|Sam'],
  ['while a paused game has yet to make the choice', ['Amy', 'Sam', 'Zoe'], '1|Sam', '1|Sam'],
  ['to another seat', ['Sam', 'Amy', 'Zoe'], '2|Zoe', '0|Sam'],
  ['when the player of the command has left', ['Amy', 'Sam'], '', '1|Sam'],
  ['though the reading is lost', [], '', '1|Sam'],
  ['to nobody when somebody has picked a third one', ['Amy', 'Sam', 'Zoe'], '0|Amy', ''],
  ['to nobody when he has left', ['Amy', 'Zoe'], '1|Zoe', ''],
])('gives the selection back %s', (_, names, selected, owner) => {
  const [players, before] = [party(...names), party('Amy', 'Sam', 'Zoe')];
  const first = lend(undefined, { players: before, selected: '1|Sam' }, '0|Amy');
  // The next command of the same page takes it over.
  const loan = lend(first, { players: before, selected: '0|Amy' }, '2|Zoe');
  expect(ownerNow(loan, { players, selected })).toBe(owner);
});
