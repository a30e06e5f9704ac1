// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../tests/desktop_page';
import type { BridgeRequest } from '../../bridges/desktop_contract';
import type { ActionId } from '../../bridges/game_contract';
import { choosePlayer, NOBODY_NAMED } from '../../shared/chosen_player';
import { all, byId } from '../../shared/dom/elements';
import { type Player, playerValue } from '../../shared/players';
import { renderPlayers } from '../players/players_panel';
import { setTarget } from '../players/targets';
import { outcomeOf } from '../shell/replies';
import { state } from '../state';
import { runEmptyBackpackWithCapture } from './empty_backpack';
import { runMaxAllScoped } from './max_all';
import { runForNamedOrHost, runScopedPlayerAction } from './scoped_run';

type Data = Record<string, unknown>;

const AMY = { index: 0, name: 'Amy' };
const BOB = { index: 1, name: 'Bob' };
const CAT = { index: 2, name: 'Cat' };

/** What reached the game, with when it did in milliseconds from the start. */
let sent: { action: string; payload: Data; at: number }[];
/** What the user does while the game works on a command. */
let meanwhile: (action: string, payload: Data) => unknown;
/** Players whom the game does not select. */
let unreachable: string[];
/** Who plays, as the game knows it. */
let party: Player[];
let selected: Player;
let truncated: boolean;
let start: number;

function answer({ path, payload: body }: BridgeRequest): Data {
  const selection = () => ({ selected_player: selected.name, selected_player_index: selected.index });
  if (path !== '/action' || !body) return { ok: true, players: party, host_player_index: 0, ...selection() };
  const { action, payload } = body;
  sent.push({ action, payload, at: Date.now() - start });
  meanwhile(action, payload);
  if (action === 'read_inventory')
    return { ok: true, inventory: { backpack: [{ serial: '@Ua' }], truncated } };
  const target = String(payload.target_player ?? playerValue(selected));
  if (!party.some((player) => playerValue(player) === target))
    return { ok: false, message: `${target} is not in the party.` };
  if (action !== 'set_target_player') return { ok: true, message: 'Done.' };
  const [index, name = ''] = target.split('|');
  if (unreachable.includes(name)) return { ok: false, message: `${name} is loading.` };
  selected = { index: Number(index), name };
  return { ok: true, ...selection() };
}

beforeEach(() => {
  vi.useFakeTimers();
  [sent, unreachable, start] = [[], [], Date.now()];
  [party, selected] = [[AMY, BOB, CAT], AMY];
  truncated = false;
  meanwhile = () => {};
  showDesktopPage();
  window.qelt = { bridgeRequest: async (request) => ({ ok: true, status: 200, data: answer(request) }) };
  Object.assign(state, { bridgeOnline: true, hostPlayerIndex: 0, players: party });
  Object.assign(state, { publicBoostScope: 'all', boostTargetScope: 'selected' });
  name(AMY);
  return () => {
    vi.useRealTimers();
    window.qelt = undefined;
  };
});

/** Has the game select the player, and the page name him. */
function name(player: Player): void {
  const chosen = choosePlayer(playerValue(player), party);
  state.named = { ...NOBODY_NAMED, chosen, expected: [chosen] };
}

const shown = () => document.getElementById('boostOutput')!.textContent;

async function finish<T>(run: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync();
  return run;
}

it.each([
  [
    'the answers are lost',
    { ok: false, message: 'socket hang up' },
    'Max Cash finished for All players: 0 ok, 0 failed. Not confirmed for: 0 | Amy, 1 | Bob, 2 | Cat.',
  ],
  [
    'the commands wait in the game',
    { ok: true, status: 202, data: { ok: true, queued: true, message: 'Later.' } },
    'Max Cash is not finished for All players: 0 ok, 0 failed. Still queued for: 0 | Amy, 1 | Bob, 2 | Cat.',
  ],
])('calls a run neither done nor failed when %s', async (_, outcome, result) => {
  const { bridgeRequest } = window.qelt!;
  window.qelt!.bridgeRequest = async (request) => {
    const reply = await bridgeRequest!(request);
    return request.payload?.action === 'max_currency' ? outcome : reply;
  };
  const reply = await finish(runScopedPlayerAction('max_currency'));
  expect(outcomeOf(reply)).toBe('warning');
  expect(byId('latestActivity').textContent).toBe(result);
  expect(shown()).not.toContain('FAILED');
});

/** The commands that reached the game, with whom they name. */
const commands = () =>
  sent
    .filter(({ action }) => !['set_target_player', 'read_inventory'].includes(action))
    .map(({ action, payload }) => [action, payload.target_player]);

it('leaves out a player whom the game does not select, pauses only after a command, and returns to the named player', async () => {
  unreachable = ['Bob'];
  const reply = await finish(runScopedPlayerAction('fog_of_war_clear'));
  expect(reply).toMatchObject({ ok: false, okCount: 2, failCount: 1 });
  expect(shown()).toContain('1 | Bob: could not set target — Bob is loading.');
  expect(sent.map(({ action, payload, at }) => [action, payload.target_player, at])).toEqual([
    ['set_target_player', '0|Amy', 0],
    ['fog_of_war_clear', undefined, 0],
    ['set_target_player', '1|Bob', 350],
    ['set_target_player', '2|Cat', 350],
    ['fog_of_war_clear', undefined, 350],
    ['set_target_player', '0|Amy', 350],
  ]);
});

it('serves whoever moves up a seat before his turn', async () => {
  meanwhile = (action) => {
    if (action === 'max_currency') party = [AMY, { index: 1, name: 'Cat' }];
  };
  const reply = await finish(runScopedPlayerAction('max_currency'));
  expect(commands().map(([, player]) => player)).toEqual(['0|Amy', '1|Cat']);
  expect(reply).toMatchObject({ okCount: 2 });
});

it('leaves the game’s selection to whoever moves it during a run, and serves everybody by name', async () => {
  const dan = { index: 3, name: 'Dan' };
  party.push(dan);
  meanwhile = (action) => {
    if (action === 'max_currency') selected = dan;
  };
  await finish(runScopedPlayerAction('max_currency'));
  expect(commands().map(([, player]) => player)).toEqual(['0|Amy', '1|Bob', '2|Cat', '3|Dan']);
  expect(selected).toBe(dan);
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

/** Whom the game selects for each command that goes by that. */
function watchHits(): string[] {
  const hit: string[] = [];
  meanwhile = (action) => action !== 'set_target_player' && hit.push(`${action} ${playerValue(selected)}`);
  return hit;
}

it('reaches the host when a guest is picked right after the press, and leaves him selected', async () => {
  state.publicBoostScope = 'local';
  selected = BOB;
  const hit = watchHits();
  await finish(Promise.all([runScopedPlayerAction('fog_of_war_clear'), setTarget('2|Cat')]));
  expect([hit, playerValue(selected)]).toEqual([['fog_of_war_clear 0|Amy'], '2|Cat']);
});

it.each<[when: string, during: string, selected: string]>([
  ['just before', '', '1|Bob'],
  ['during', 'fog_of_war_clear', '2|Cat'],
])('gives the selection back to whom a phone has picked %s a command', async (_, during, last) => {
  state.publicBoostScope = 'nonhost';
  selected = BOB;
  let served = 0;
  // The last one served is Cat, whom this page has the game select by itself.
  meanwhile = (action) => {
    if (action === during && ++served === 1) selected = CAT;
  };
  await finish(runScopedPlayerAction('fog_of_war_clear'));
  expect([state.selectedTarget, playerValue(selected)]).toEqual(['0|Amy', last]);
});

it('gives the selection back to the same player after a command that follows at once', async () => {
  [selected, state.publicBoostScope] = [BOB, 'local'];
  name(BOB);
  const { bridgeRequest } = window.qelt!;
  const presses: Promise<unknown>[] = [];
  const press = () => presses.push(runScopedPlayerAction('fog_of_war_clear'));
  window.qelt!.bridgeRequest = async (request) => {
    const before = selected;
    const reply = await bridgeRequest!(request);
    if (request.payload?.action !== 'set_target_player') return reply;
    // The game selects somebody with its next tick.
    const next = selected;
    selected = before;
    setTimeout(() => (selected = next), 50);
    if (next.name === 'Bob' && presses.length < 2) press();
    return { ok: true, status: 202, data: { ok: true, queued: true } };
  };
  press();
  await vi.runAllTimersAsync();
  expect([commands().length, playerValue(selected)]).toEqual([2, '1|Bob']);
});

it.each<[command: string, press: () => Promise<unknown>, reached: string[]]>([
  ['the host’s own money', () => runForNamedOrHost('devperk_1'), ['devperk_1 0|Amy']],
  ['a boost for the named player', () => runScopedPlayerAction('max_currency'), []],
  ['a prank', () => runScopedPlayerAction('chaos_kill', { kind: 'dev' }), []],
  ['everything', () => runMaxAllScoped(), []],
])('sends %s to nobody in the place of a player who has left', async (_, press, reached) => {
  name(CAT);
  [party, selected, state.publicBoostScope] = [[AMY, BOB], BOB, 'selected'];
  renderPlayers(answer({ method: 'GET', path: '/status' }), { quiet: true });
  const hit = watchHits();
  await finish(press());
  expect([hit, playerValue(selected)]).toEqual([reached, '1|Bob']);
});

it('refuses a game shortcut while a pick is pending, and after it was refused', async () => {
  unreachable = ['Bob'];
  const pick = setTarget('1|Bob');
  await finish(Promise.all([runForNamedOrHost('devperk_1'), pick]));
  await finish(runForNamedOrHost('devperk_1'));
  expect(commands()).toEqual([]);
});

it('keeps in sight whom each run has missed that another one ended', async () => {
  const presses: ActionId[] = ['max_eridium', 'max_sdu'];
  meanwhile = (action) => {
    const next = action !== 'set_target_player' && presses.shift();
    if (next) setTimeout(() => runScopedPlayerAction(next), 100);
  };
  await finish(runScopedPlayerAction('max_currency'));
  const notices = () => all('#keptNotices span').map(({ textContent }) => textContent);
  const missed = 'cancelled for All players after 1 ok, 0 failed. Skipped: 1 | Bob, 2 | Cat.';
  expect(notices()).toEqual([`Max Cash ${missed}`, `Max Eridium ${missed}`]);
  byId('keptNotices').querySelector('button')!.click();
  expect(notices()).toEqual([`Max Eridium ${missed}`]);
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
  party = players;
  await finish(runMaxAllScoped());
  expect(sent.map(({ payload }) => payload.party_indices)).toEqual(indices ? [indices] : []);
  if (!indices) expect(shown()).toBe('Could not resolve party indices for scoped Max All.');
});

it.each([
  ['has moved up', [AMY, { index: 1, name: 'Cat' }], [[1]]],
  ['has left', [AMY, BOB, { index: 2, name: 'Dan' }], []],
])('boosts everything of the named player, and of nobody else, when he %s', async (_, now, indices) => {
  state.publicBoostScope = 'selected';
  name(CAT);
  party = now;
  await finish(runMaxAllScoped());
  expect(sent.map(({ payload }) => payload.party_indices)).toEqual(indices);
});

it('has the game select the next player only after a queued command has hit the one before', async () => {
  const hit: string[] = [];
  let queue = 0;
  window.qelt!.bridgeRequest = async (request) => {
    if (request.payload?.action !== 'chaos_kill')
      return { ok: true, status: 200, data: { ...answer(request), queue } };
    queue++;
    setTimeout(() => {
      queue--;
      hit.push(playerValue(selected));
    }, 3000);
    return { ok: true, status: 202, data: { ok: true, queued: true, message: 'Later.' } };
  };
  state.boostTargetScope = 'nonhost';
  await finish(runScopedPlayerAction('chaos_kill', { kind: 'dev' }));
  await vi.advanceTimersByTimeAsync(3000);
  expect(hit).toEqual(['1|Bob', '2|Cat']);
});

/** Two readings in a row: who is selected in both was picked by somebody, unless this page asked for him. */
async function readTwice(): Promise<void> {
  await vi.advanceTimersByTimeAsync(1000);
  for (let reading = 0; reading < 2; reading++)
    renderPlayers(answer({ method: 'GET', path: '/status' }), { quiet: true });
}

it.each<[during: string, press: () => Promise<unknown>, named: string]>([
  ['a boost for all', () => runScopedPlayerAction('fog_of_war_clear'), '0|Amy'],
  [
    'a pick after a boost',
    () => runScopedPlayerAction('fog_of_war_clear').then(() => setTarget('2|Cat')),
    '2|Cat',
  ],
])(
  'knows after a pause of the game who was named before or during it, with %s',
  async (during, press, named) => {
    if (during !== 'a boost for all') state.publicBoostScope = 'local';
    const later: (() => unknown)[] = [];
    const hit: string[] = [];
    meanwhile = (action) => action === 'fog_of_war_clear' && hit.push(playerValue(selected));
    window.qelt!.bridgeRequest = async (request) => {
      if (!request.payload)
        return { ok: true, status: 200, data: { ...answer(request), queue: later.length } };
      later.push(() => answer(request));
      return { ok: true, status: 202, data: { ok: true, queued: true, message: 'Later.' } };
    };
    await finish(press());
    for (const carryOut of later.splice(0)) carryOut();
    await readTwice();
    expect([hit, state.selectedTarget, playerValue(selected)]).toEqual([['0|Amy'], named, named]);
  },
);

it('keeps a guest named who is loading, so that the game can’t select him again after a boost for the host', async () => {
  [selected, unreachable, state.publicBoostScope] = [BOB, ['Bob'], 'local'];
  name(BOB);
  await finish(runScopedPlayerAction('fog_of_war_clear'));
  await readTwice();
  expect([state.selectedTarget, playerValue(selected)]).toEqual(['1|Bob', '0|Amy']);
});

it('moves no selection that it could not give back, because the reading before is lost', async () => {
  [selected, state.publicBoostScope] = [BOB, 'local'];
  name(BOB);
  const { bridgeRequest } = window.qelt!;
  window.qelt!.bridgeRequest = async (request) =>
    request.payload ? bridgeRequest!(request) : { ok: false, message: 'socket hang up' };
  await finish(runScopedPlayerAction('fog_of_war_clear'));
  expect([sent, playerValue(selected)]).toEqual([[], '1|Bob']);
});

it('returns to whom a phone has named, while the player named here is away', async () => {
  const chosen = choosePlayer('2|Cat', party);
  state.players = party = [AMY, BOB];
  state.named = { ...state.named, chosen: { ...chosen, away: true } };
  state.publicBoostScope = 'nonhost';
  await finish(runScopedPlayerAction('fog_of_war_clear'));
  expect([state.named.chosen.value, playerValue(selected)]).toEqual(['2|Cat', '0|Amy']);
});

it('keeps a player named for whom the game had no time, because a command for another one came after the pick', async () => {
  state.publicBoostScope = 'local';
  await finish(Promise.all([setTarget('1|Bob'), runScopedPlayerAction('fog_of_war_clear')]));
  expect([state.selectedTarget, playerValue(selected)]).toEqual(['1|Bob', '1|Bob']);
});

it('reaches both with a command for the host and one for the player just picked that follows at once', async () => {
  const hit = watchHits();
  state.publicBoostScope = 'local';
  const presses = [setTarget('1|Bob'), runScopedPlayerAction('fog_of_war_clear')];
  await finish(Promise.all([...presses, runScopedPlayerAction('chaos_kill', { kind: 'dev' })]));
  expect(hit).toEqual(['fog_of_war_clear 0|Amy', 'chaos_kill 1|Bob']);
});
