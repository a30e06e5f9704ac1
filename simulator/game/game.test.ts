import { beforeEach, describe, expect, it } from 'vitest';
import { actionsFor, GAME_ACTIONS, REACHES_TARGET } from '../../src/bridges/game_actions';
import { Faults } from '../faults';
import { decodeSerial, encodeSerial } from '../services/serial_format';
import { FAMILIES } from './actions/all';
import type { Payload } from './actions/table';
import { Game } from './game';
import type { Player } from './players';

let faults: Faults;
let game: Game;

beforeEach(() => {
  faults = new Faults();
  game = new Game(faults);
  game.clock.speed = 1000;
});

const backpackOf = async (target_player: string) => {
  const { inventory } = await game.act('read_inventory', { target_player });
  return (inventory as { backpack: { serial: string; level: number }[] }).backpack;
};

it('answers every action that the pages can send, each by one family, and no other', () => {
  const ids = FAMILIES.flatMap(({ actions }) => Object.keys(actions));
  expect(ids.toSorted()).toEqual(Object.keys(GAME_ACTIONS).toSorted());
  const menu = FAMILIES.flatMap((family) => Object.keys(family.menu ?? {}));
  expect(menu.filter((id) => !ids.includes(id))).toEqual([]);
});

describe('items by serial', () => {
  const serials = ['8, 0, 1, 20| 2, 7|| {5}|', '14, 0, 1, 30|| {2}|'].map(encodeSerial);

  it.each([
    ['give_serial_local', [2, 0, 0, 0]],
    ['give_serial_selected', [0, 0, 2, 0]],
    ['give_serial_nonhost', [0, 2, 2, 2]],
    ['give_serial_all', [2, 2, 2, 2]],
  ])('lie in the backpacks that %s reaches', async (action, expected) => {
    const before = game.players.map(({ backpack }) => backpack.length);
    const payload = { serial_text: serials.join('\n'), target_player: '2|Zoë K' };
    expect(await game.act(action, payload)).toMatchObject({ ok: true });
    const added = [];
    for (const { index, name } of game.players)
      added.push((await backpackOf(`${index}|${name}`)).length - before[index]!);
    expect(added).toEqual(expected);
  });

  it('take the level of the delivery, also as readable lines and in quotes', async () => {
    const serial_text = ['`8, 0, 1, 20| 2, 7|| {5}|`', serials[1]].join('\n');
    await game.act('give_serial_local', { serial_text, serial_override_level: true, serial_level: 65 });
    const items = (await backpackOf('Nova')).slice(-2);
    expect(items.map(({ level }) => level)).toEqual([65, 65]);
    expect(decodeSerial(items[0]!.serial)).toBe('8, 0, 1, 65| 2, 7|| {5}|');
  });

  it.each([
    ['two on one line, each in backticks', '`@Ugab` `@Ugcd`', ['@Ugab', '@Ugcd']],
    ['one that ends in a backtick itself', '@Ugab`', ['@Ugab`']],
  ])('are read from %s', async (_, serial_text, expected) => {
    await game.act('give_serial_local', { serial_text });
    expect((await backpackOf('Nova')).slice(-expected.length).map(({ serial }) => serial)).toEqual(expected);
  });

  it('arrive batch by batch, which the status tells until a while after', async () => {
    game.clock.speed = 1e-9;
    const give = (payload: Payload) =>
      game.act('give_serial_local', { serial_text: Array(80).fill(serials[0]).join(' '), ...payload });
    expect(await give({})).toMatchObject({ ok: false, password_required: true, password_kind: 'bulk_loot' });
    expect(await give({ bulk_loot_password: 'no' })).toMatchObject({ ok: false });
    await give({ bulk_loot_password: game.password });
    const delivery = () => game.status().serial_delivery;
    expect(delivery()).toMatchObject({ active: true, current: 0, total: 80, total_chunks: 5 });
    game.clock.skip(1900);
    expect(delivery()).toMatchObject({
      active: true,
      percent: 40,
      players: [{ name: 'Nova', submitted: 32 }],
    });
    game.clock.skip(3000);
    expect(delivery()).toMatchObject({ active: false, percent: 100 });
    game.clock.skip(7000);
    expect(delivery()).toEqual({});
  });

  it('are refused when a row is neither a serial nor a line', async () => {
    expect(await game.act('give_serial_all', { serial_text: `${serials[0]}\nhello` })).toMatchObject({
      ok: false,
      message: expect.stringContaining('Serial resolve failed'),
    });
  });
});

it('deletes a guest’s backpack only with the password, and gives it back', async () => {
  const before = await backpackOf('1|Ana');
  await game.act('set_target_player', { target_player: '1|Ana' });
  const payload = { serials: before.map(({ serial }) => serial) };
  const question = await game.act('chaos_empty_backpack', payload);
  expect(question).toMatchObject({ ok: false, password_required: true, backpack_target: '1|Ana' });
  const answer = { backpack_password: game.password, backpack_expected_target: question.backpack_target };
  expect(await game.act('chaos_empty_backpack', { ...payload, ...answer })).toMatchObject({ ok: true });
  expect(await backpackOf('1|Ana')).toEqual([]);
  expect(game.status().deleted_backpack).toMatchObject({ player_count: 1, item_count: before.length });
  await game.act('chaos_undo_empty_backpack', {});
  expect(await backpackOf('1|Ana')).toEqual(before);
});

it('gives a lobby’s guests what is chosen, sends the unprotected away, and guards the host meanwhile', async () => {
  game.clock.speed = 0;
  const godMode = () => game.status().farming_lab?.features?.god_mode?.enabled;
  await game.act('afk_lobby_start', {
    ...{ sdu: true, challenges: true, uvhm: true, mayhem: true, mayhem_amount: 5, cosmetics: true },
    ...{
      loot: true,
      codes: encodeSerial('8, 0, 1, 20| 2, 7|| {5}|'),
      serial_override_level: true,
      serial_level: 44,
    },
    ...{ god_mode: true, auto_kick: true, kick_exempt_names: ' ana \nRook' },
  });
  expect(godMode()).toBe(true);
  game.clock.skip(60_000);
  await game.act('afk_lobby_stop', {});
  expect(godMode()).toBe(false);
  const [host, ana] = game.players;
  expect(game.party.map(({ name }) => name)).toEqual(['Nova', 'Ana', 'Rook']);
  expect(ana).toMatchObject({ bankSize: 500, unlocks: { mayhem: 5, uvhm: 7, customs: true } });
  expect([host!.unlocks.challenges.size, ana!.unlocks.challenges.size]).toEqual([0, 72]);
  expect((await backpackOf('Ana')).at(-1)!.level).toBe(44);
});

it('completes missions step by step, and can be stopped between them', async () => {
  const act = (action: string, payload: Payload) => game.act(`mission_${action}`, payload);
  const order = {
    scope: 'dlc',
    missions: ['mission_main_cowbell0', 'Mission_Main_Harmonica0', 'mission_main_cowbell1'],
  };
  expect(await act('start', order)).toMatchObject({
    ok: false,
    message: expect.stringContaining('Allow changes'),
  });
  const { id: job_id } = await act('start', { ...order, acknowledge_shared_progress: true });
  expect(await act('step', { job_id })).toMatchObject({ state: 'running', index: 1 });
  // Stopping brings the players back to their places first.
  expect(await act('cancel', { job_id })).toMatchObject({ state: 'running' });
  await act('step', { job_id });
  expect(await act('step', { job_id })).toMatchObject({ state: 'stopped', index: 1 });
  expect(await act('step', { job_id: 'another' })).toMatchObject({ ok: false });
  await act('resume', { job_id });
  await act('step', { job_id });
  expect(await act('step', { job_id })).toMatchObject({ state: 'finished', index: 3 });
  const { missions } = await act('preview', { ...order, scope: 'named' });
  expect((missions as { state: string }[]).map(({ state }) => state)).toEqual(Array(3).fill('completed'));
});

it.each(['2|Zoë K', '2 | Zoë K', 'Zoë K', 2])(
  'reaches the player named as %j, not the selected one',
  async (zoe) => {
    await game.act('set_target_player', { target_player: 'Ana' });
    for (const action of ['devperk_4', 'max_currency', 'kick_player'])
      expect(await game.act(action, { target_player: zoe })).toMatchObject({ ok: true });
    const served = ({ unlocks, currencies }: Player) => unlocks.customs && currencies.Cash === 2_147_483_647;
    expect(game.players.filter(served).map(({ name }) => name)).toEqual(['Zoë K']);
    expect(game.party.map(({ name }) => name)).toEqual(['Nova', 'Ana', 'Rook']);
  },
);

it('goes by whom it selects only with commands that are said to be for one player', async () => {
  game.selected = undefined;
  const wrong = [];
  for (const action of actionsFor('lobby')) {
    const { message } = await game.act(action, {});
    if (message === 'Select a player first.') wrong.push(action);
  }
  expect(wrong).toEqual([]);
});

it('gives nobody what is meant for a player who has left, also when his seat is taken', async () => {
  const [, ana] = game.players;
  game.seat(ana!, false);
  const serial_text = encodeSerial('8, 0, 1, 20| 2, 7|| {5}|');
  const payload = { travel_map: 'World_P', travel_station: 'A.B', itempool_name: 'Loot', serial_text };
  // There must be a drop to repeat.
  await game.act('give_serial_selected', payload);
  for (const action of [...REACHES_TARGET, 'kick_player'])
    expect(await game.act(action, { ...payload, target_player: '1|Ana' }), action).toMatchObject({
      message: '1|Ana is not in the party.',
    });
  game.seat(ana!, true);
  expect(game.party.map(({ name }) => name)).toEqual(['Nova', 'Zoë K', 'Rook', 'Ana']);
});

it('follows the party as it leaves, moves and shares names', async () => {
  const players = () => (game.status().players as object[]).map((player) => Object.values(player).join('|'));
  await game.act('set_target_player', { target_player: '1 | Ana' });
  faults.set('party.left', { value: 1 });
  expect(players()).toEqual(['0|Nova', '1|Zoë K', '2|Rook']);
  expect(game.status().selected_player).toBe('');
  expect(await game.act('max_all', { target_player: '1|Ana' })).toMatchObject({ ok: false });
  faults.clear();
  faults.set('party.swapped', {});
  expect(players()).toEqual(['0|Nova', '1|Ana', '2|Rook', '3|Zoë K']);
  faults.set('party.namesakes', {});
  expect(players()).toContain('3|Ana');
});
