// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../tests/desktop_page';
import type { BridgeRequest } from '../../bridges/desktop_contract';
import type { Player } from '../../shared/players';
import { setTarget } from '../players/targets';
import { state } from '../state';
import { runEmptyBackpackWithCapture } from './empty_backpack';
import { runMaxAllScoped } from './max_all';
import { runForNamedOrHost, runForNamedPlayer, runScopedPlayerAction } from './scoped_run';

type Data = Record<string, unknown>;

const AMY = { index: 0, name: 'Amy' };
const BOB = { index: 1, name: 'Bob' };
const CAT = { index: 2, name: 'Cat' };

/** What reached the game, with when it did in milliseconds from the start. */
let sent: { action: string; payload: Data; at: number }[];
/** What the user does while the game works on a command. */
let meanwhile: (action: string) => unknown;
/** Players whom the game does not name. */
let unreachable: string[];
let truncated: boolean;
let start: number;

function answer({ path, payload: body }: BridgeRequest): Data {
  if (path !== '/action' || !body) return { ok: true, players: state.players };
  const { action, payload } = body;
  sent.push({ action, payload, at: Date.now() - start });
  meanwhile(action);
  if (action === 'read_inventory')
    return { ok: true, inventory: { backpack: [{ serial: '@Ua' }], truncated } };
  if (action !== 'set_target_player') return { ok: true, message: 'Done.' };
  const [index, name = ''] = String(payload.target_player).split('|');
  if (unreachable.includes(name)) return { ok: false, message: `${name} is loading.` };
  return { ok: true, selected_player: name, selected_player_index: Number(index) };
}

beforeEach(() => {
  vi.useFakeTimers();
  [sent, unreachable, start] = [[], [], Date.now()];
  truncated = false;
  meanwhile = () => {};
  showDesktopPage();
  window.qelt = { bridgeRequest: async (request) => ({ ok: true, status: 200, data: answer(request) }) };
  Object.assign(state, { bridgeOnline: true, hostPlayerIndex: 0, players: [AMY, BOB, CAT] });
  Object.assign(state, { publicBoostScope: 'all', boostTargetScope: 'selected', selectedTarget: '0|Amy' });
  state.unconfirmedTargetValue = '';
  return () => {
    vi.useRealTimers();
    window.qelt = undefined;
  };
});

const shown = () => document.getElementById('boostOutput')!.textContent;

async function finish<T>(run: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync();
  return run;
}

it('does not call a command failed whose answer was lost', async () => {
  const { bridgeRequest } = window.qelt!;
  window.qelt!.bridgeRequest = async (request) => {
    const reply = await bridgeRequest!(request);
    return sent.at(-1)?.action === 'max_currency' ? { ok: false, message: 'socket hang up' } : reply;
  };
  expect(await finish(runScopedPlayerAction('max_currency'))).toMatchObject({ ok: false, failCount: 0 });
  expect(shown()).toContain('Not confirmed for: 0 | Amy, 1 | Bob, 2 | Cat.');
  expect(shown()).not.toContain('FAILED');
});

it('leaves out a player whom the game does not name, pauses only after a command, and returns to the named player', async () => {
  unreachable = ['Bob'];
  const reply = await finish(runScopedPlayerAction('max_currency'));
  expect(reply).toMatchObject({ ok: false, okCount: 2, failCount: 1 });
  expect(shown()).toContain('1 | Bob: could not set target — Bob is loading.');
  expect(sent.map(({ action, at }) => [action, at])).toEqual([
    ['set_target_player', 0],
    ['max_currency', 0],
    ['set_target_player', 350],
    ['set_target_player', 350],
    ['max_currency', 350],
    ['set_target_player', 350],
  ]);
  expect(sent.at(-1)?.payload).toEqual({ target_player: '0|Amy' });
});

it.each(['all', 'selected'] as const)(
  'deletes nothing when the user names somebody else while an inventory is read (%s)',
  async (scope) => {
    state.boostTargetScope = scope;
    meanwhile = (action) => action === 'read_inventory' && setTarget('2|Cat');
    await finish(runEmptyBackpackWithCapture());
    expect(sent.map(({ action }) => action)).not.toContain('chaos_empty_backpack');
    expect(sent.at(-1)?.payload).toEqual({ target_player: '2|Cat' });
    expect(state.selectedTarget).toBe('2|Cat');
  },
);

it('deletes nothing of a backpack that the game read only in part', async () => {
  truncated = true;
  await finish(runEmptyBackpackWithCapture());
  expect(sent.map(({ action }) => action)).not.toContain('chaos_empty_backpack');
  expect(shown()).toMatch(/^Nothing was deleted/);
});

it('sends nothing for the own character when a guest is picked before the game has confirmed the host', async () => {
  state.publicBoostScope = 'local';
  const boost = runScopedPlayerAction('max_currency');
  void setTarget('2|Cat');
  expect(await finish(boost)).toMatchObject({ ok: false });
  expect(sent.map(({ action }) => action)).not.toContain('max_currency');
});

it('lets two quick commands for one player share the confirmation', async () => {
  await finish(Promise.all([runForNamedPlayer('max_currency'), runForNamedPlayer('max_eridium')]));
  expect(sent.map(({ action }) => action)).toEqual(['set_target_player', 'max_currency', 'max_eridium']);
});

it('refuses a game shortcut while a pick is pending, and after it was refused', async () => {
  unreachable = ['Bob'];
  const pick = setTarget('1|Bob');
  await finish(Promise.all([runForNamedOrHost('devperk_1'), pick]));
  await finish(runForNamedOrHost('devperk_1'));
  expect(sent.map(({ action }) => action)).toEqual(['set_target_player']);
});

it('keeps in sight who was skipped when another boost cancels a run', async () => {
  meanwhile = (action) => action === 'max_currency' && setTimeout(() => runForNamedPlayer('max_sdu'), 100);
  await finish(runScopedPlayerAction('max_currency'));
  expect(document.querySelector('#keptNotice:not([hidden]) span')?.textContent).toBe(
    'Max Cash cancelled for All players after 1 ok, 0 failed. Skipped: 1 | Bob, 2 | Cat.',
  );
});

it.each<[players: Player[], indices: number[] | undefined]>([
  [
    [AMY, AMY, CAT],
    [0, 2],
  ],
  // A missing slot is not the first one.
  [[BOB, { index: null, name: 'Dan' }, { index: '', name: 'Eve' }], [1]],
  [[{ name: 'Dan' }], undefined],
])('boosts everything of the players with a slot: %j', async (players, indices) => {
  state.players = players;
  await finish(runMaxAllScoped());
  expect(sent.map(({ payload }) => payload.party_indices)).toEqual(indices ? [indices] : []);
  if (!indices) expect(shown()).toBe('Could not resolve party indices for scoped Max All.');
});
