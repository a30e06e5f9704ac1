// @vitest-environment happy-dom

import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../tests/desktop_page';
import type { GameStatus } from '../../bridges/game_contract';
import { NOBODY_NAMED } from '../../shared/chosen_player';
import { byId } from '../../shared/dom/elements';
import { resolveTargetValue } from '../../shared/players';
import { runScopedPlayerAction } from '../boosts/scoped_run';
import { state } from '../state';
import { bridgeStatus, followStatus } from '../status/status_loop';
import { forgetPlayers, renderPlayers, wirePlayersPanel } from './players_panel';
import { isReadingOf } from './players_panel_readback';
import { setPublicBoostScope } from './scopes';
import { playersOfScope } from './scopes_model';
import { namedBoostTargetProblem, setTarget } from './targets';

const party = (...values: string[]) =>
  values.map((value) => {
    const [index, name] = value.split('|');
    return { index: Number(index), name };
  });

describe('a stored player', () => {
  it.each([
    ['follows to another slot', '2|Amy', ['0|Ben', '3|Amy'], '3|Amy'],
    ['is not whoever took the slot', '2|Amy', ['0|Ben', '2|Zed'], ''],
    ['is told from a namesake by the slot', '2|Sam', ['1|Sam', '2|Sam'], '2|Sam'],
    ['is nobody when a namesake may be meant', '3|Sam', ['1|Sam', '2|Sam'], ''],
    ['may be a slot alone', '2', ['0|Ben', '2|Zed'], '2|Zed'],
    ['may be missing', '', ['0|Ben'], ''],
  ])('%s', (_, value, players, found) => {
    expect(resolveTargetValue(value, party(...players))).toBe(found);
  });

  it('is not the namesake who stayed', () => {
    expect(resolveTargetValue('2|Sam', party('1|Sam'), party('1|Sam', '2|Sam'))).toBe('');
  });
});

it('reaches the players of a scope', () => {
  const players = [...party('0|Amy', '1|Ben'), { name: 'No slot' }];
  const names = (scope: Parameters<typeof playersOfScope>[0], host: number | null) =>
    playersOfScope(scope, { players, host, named: '1|Ben' }).map(({ name }) => name);
  expect([names('local', 1), names('local', null)]).toEqual([['Ben'], ['Amy']]);
  expect([names('nonhost', 0), names('nonhost', null)]).toEqual([['Ben'], ['Ben', 'No slot']]);
  expect([names('selected', 0), names('all', 0)]).toEqual([['Ben'], ['Amy', 'Ben', 'No slot']]);
});

it('shows a reading only when it is of the named player', () => {
  const reading = (name: string): GameStatus => ({
    players: party('0|Amy', '1|Ben'),
    selected_player: 'Amy',
    selected_player_index: 0,
    player_readback: { available: true, name },
  });
  const shown = (named: string, name = 'Amy') => isReadingOf(named, reading(name));
  expect([shown(''), shown('0|Amy'), shown('1|Ben'), shown('', 'Ben')]).toEqual([true, true, false, false]);
});

describe('the named player', () => {
  type Answer = Record<string, unknown>;
  /** Commands that the game has received, each with the way to answer it. */
  let commands: { action: string; target?: string; answer: (data: Answer) => Promise<void> }[];
  let status: GameStatus;

  const list = (id = 'targetSelect') => byId<HTMLSelectElement>(id);
  const named = (index: number, name: string): Answer => ({
    ok: true,
    selected_player: name,
    selected_player_index: index,
  });
  /** Somebody picks a player on a phone: two readings find them selected. */
  const pickedElsewhere = (index: number, name: string) => {
    for (let reading = 0; reading < 2; reading++) renderPlayers({ ...status, ...named(index, name) });
  };
  const settle = () => new Promise((resolve) => setTimeout(resolve));

  beforeEach(() => {
    showDesktopPage();
    commands = [];
    status = { ...named(0, 'Amy'), players: party('0|Amy', '1|Sam', '2|Sam'), host_player_index: 0 };
    window.qelt = {
      bridgeRequest({ payload }) {
        if (!payload) return Promise.resolve({ ok: true, status: 200, data: status });
        const order = payload as { action: string; payload: { target_player?: string } };
        return new Promise((resolve) => {
          const answer = (data: Answer) => {
            resolve({ ok: data.ok, status: 200, data });
            return settle() as Promise<void>;
          };
          commands.push({ action: order.action, target: order.payload.target_player, answer });
        });
      },
    };
    Object.assign(state, { players: [], named: NOBODY_NAMED, bridgeOnline: true });
    renderPlayers(status);
    wirePlayersPanel();
  });

  afterEach(async () => {
    for (const { answer } of commands) await answer({ ok: false });
  });

  it('is the last one picked, whatever the order of the answers', async () => {
    void setTarget('1|Sam');
    void setTarget('2|Sam');
    renderPlayers(status);
    expect([state.selectedTarget, list().value]).toEqual(['2|Sam', '2|Sam']);
    await commands[1]!.answer(named(2, 'Sam'));
    await commands[0]!.answer(named(1, 'Sam'));
    expect(state.selectedTarget).toBe('2|Sam');
    expect(byId('devTargetSummary').textContent).toBe('Party action target: Named player | 2 | Sam');
  });

  it('is whom the game has selected, though its answer was lost', async () => {
    const { bridgeRequest } = window.qelt!;
    window.qelt!.bridgeRequest = async (request) =>
      request.payload ? { ok: false, message: 'socket hang up' } : bridgeRequest!(request);
    status = { ...status, ...named(1, 'Sam') };
    await setTarget('1|Sam');
    expect(state.selectedTarget).toBe('1|Sam');
  });

  it('is nobody until the game has confirmed that very player', async () => {
    void setTarget('2|Sam');
    await commands[0]!.answer(named(1, 'Sam'));
    expect(state.selectedTarget).toBe('');
    expect(await namedBoostTargetProblem()).toMatch(/has not confirmed/);
    // Whom the game still selects is not meant, also when somebody refreshes the players.
    for (const quiet of [true, false]) renderPlayers(status, { quiet });
    expect([state.selectedTarget, list().value]).toEqual(['', '']);
  });

  it('is confirmed by the status when the game leaves the choice to its next tick', async () => {
    // While the choice waits, the page does not ask for it again.
    status = { ...status, queue: 1 };
    void setTarget('2|Sam');
    await commands[0]!.answer({ ok: true, queued: true });
    renderPlayers(status, { quiet: true, predatesNaming: true });
    expect(state.selectedTarget).toBe('2|Sam');
    // A button that is pressed at once waits for it too.
    byId('kickTargetBtn').click();
    await settle();
    expect(commands).toHaveLength(1);
    status = { ...status, ...named(2, 'Sam'), queue: 0 };
    await vi.waitFor(() => expect(commands).toHaveLength(2));
    await commands[1]!.answer({ ok: true, queued: true });
    await vi.waitFor(() => expect(commands.map(({ action }) => action)).toContain('kick_player'));
  });

  it('is nobody when the game has not made a queued choice in time, until it has', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    void setTarget('2|Sam');
    await commands[0]!.answer({ ok: true, queued: true });
    vi.advanceTimersByTime(10_000);
    expect(await namedBoostTargetProblem()).toMatch(/has not confirmed/);
    vi.useRealTimers();
    renderPlayers(status);
    expect(state.selectedTarget).toBe('');
    renderPlayers({ ...status, ...named(2, 'Sam') });
    expect([state.selectedTarget, list().value]).toEqual(['2|Sam', '2|Sam']);
    expect(await namedBoostTargetProblem()).toBe('');
  });

  it.each(['before', 'during'])('is not taken back by a slow reading asked for %s the pick', async (when) => {
    followStatus([{ name: 'players', apply: renderPlayers }]);
    const host = window.qelt!;
    const askSlowly = () => {
      const reply = { ok: true, status: 200, data: status };
      let release = () => {};
      const held = new Promise<void>((resolve) => {
        release = resolve;
      });
      window.qelt = { bridgeRequest: () => held.then(() => reply) };
      const read = bridgeStatus({ quiet: true });
      window.qelt = host;
      return () => {
        release();
        return read;
      };
    };
    const early = when === 'before' && askSlowly();
    void setTarget('2|Sam');
    const arrive = early || askSlowly();
    status = { ...status, ...named(2, 'Sam') };
    await commands[0]!.answer(named(2, 'Sam'));
    await arrive();
    expect([state.selectedTarget, list().value]).toEqual(['2|Sam', '2|Sam']);

    // What the game names afterwards counts again.
    status = { ...status, ...named(0, 'Amy') };
    for (let reading = 0; reading < 2; reading++) await bridgeStatus({ quiet: true });
    followStatus([]);
    expect(state.selectedTarget).toBe('0|Amy');
  });

  it('is kicked only when the game means the same one', async () => {
    pickedElsewhere(2, 'Sam');
    byId('kickTargetBtn').click();
    await settle();
    expect(commands.map(({ action, target }) => [action, target])).toEqual([['set_target_player', '2|Sam']]);
    await commands[0]!.answer(named(1, 'Sam'));
    expect(commands.map(({ action }) => action)).not.toContain('kick_player');
  });

  it('stays chosen in a list that is in use, and is brought in line with the next reading', () => {
    list().focus();
    list().value = '1|Sam';
    renderPlayers(status);
    expect([list().value, list('devTargetSelect').value, state.playerSelectSyncPending]).toEqual([
      '1|Sam',
      '0|Amy',
      true,
    ]);
    list().blur();
    renderPlayers(status);
    expect([list().value, state.playerSelectSyncPending]).toEqual(['0|Amy', false]);
  });

  it('is followed by a list that merely has the focus, and is still news after a choice', () => {
    list().focus();
    pickedElsewhere(2, 'Sam');
    expect(list().value).toBe('2|Sam');
    renderPlayers(status, { quiet: true, predatesNaming: true });
    expect([list().value, state.playerSelectSyncPending]).toEqual(['2|Sam', true]);
  });

  it('stays, whomever the game selects for a boost here or in another window, until somebody picks another', async () => {
    pickedElsewhere(2, 'Sam');
    status = { ...status, ...named(2, 'Sam') };
    setPublicBoostScope('local');
    const boost = runScopedPlayerAction('fog_of_war_clear');
    // The page may still be giving back the selection of the test before.
    await vi.waitFor(() => expect(commands).toHaveLength(1));
    await commands[0]!.answer(named(0, 'Amy'));
    status = { ...status, ...named(0, 'Amy') };
    renderPlayers(status);
    expect([state.selectedTarget, list().value]).toEqual(['2|Sam', '2|Sam']);
    await commands[1]!.answer({ ok: true });
    await boost;
    await vi.waitFor(() =>
      expect(commands[2]).toMatchObject({ action: 'set_target_player', target: '2|Sam' }),
    );
    await commands[2]!.answer(named(2, 'Sam'));

    // In another window, the command for this player has to wait.
    for (const queue of [1, 1]) renderPlayers({ ...status, queue });
    expect([state.selectedTarget, state.playerSelectSyncPending]).toEqual(['2|Sam', true]);
    for (const [index, name] of [
      [0, 'Amy'],
      [1, 'Sam'],
      [2, 'Sam'],
      [0, 'Amy'],
    ] as const)
      renderPlayers({ ...status, ...named(index, name) });
    expect(state.selectedTarget).toBe('2|Sam');
    renderPlayers(status);
    expect(state.selectedTarget).toBe('0|Amy');
  });

  it.each([
    ['1|Sam', '1|Sam'],
    ['2|Sam', '1|Sam'],
    ['1|Sam', ''],
  ])('is nobody when %s or a namesake has left, and the game selects %j', (picked, selected) => {
    const [index, name] = picked.split('|');
    pickedElsewhere(Number(index), name!);
    expect(state.selectedTarget).toBe(picked);
    const selection = selected ? named(1, 'Sam') : { selected_player: '', selected_player_index: null };
    const later = { ...status, players: party('0|Amy', '1|Sam'), ...selection };
    for (const quiet of [true, true, false]) renderPlayers(later, { quiet });
    expect([state.selectedTarget, list().value]).toEqual(['', '']);
  });

  it.each([
    ['the same one', ['0|Amy', '1|Cat', '2|Ben'], '2|Ben'],
    ['nobody without him', ['0|Amy'], ''],
  ])('is %s when the game was off and selects another', (_, players, found) => {
    status = { ...status, players: party('0|Amy', '1|Ben') };
    pickedElsewhere(1, 'Ben');
    forgetPlayers();
    expect(state.selectedTarget).toBe('');
    status = { ...status, players: party(...players) };
    pickedElsewhere(0, 'Amy');
    expect(state.selectedTarget).toBe(found);
  });

  it('is shown with whom the controls reach', () => {
    setPublicBoostScope('NONHOST');
    const summary = () => byId('targetSummary').textContent;
    expect(summary()).toBe('Boost scope: Other players (2 players) | spawn near: me');
    renderPlayers({ ...status, host_player_index: null });
    expect(summary()).toMatch(/host index unknown/);
    setPublicBoostScope('party');
    renderPlayers({});
    expect(summary()).toBe('Boost scope: Local | local host pawn | spawn near: me');
    expect([...list().options].map(({ text }) => text)).toEqual(['No players loaded']);
  });
});
