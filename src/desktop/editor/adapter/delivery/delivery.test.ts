/*
 * Pins down the four decisions behind a delivery: which serial goes out, at which level, what is
 * said of the game's reply, and which player it is aimed at. The functions get plain objects and a
 * field reader instead of a page or a running game, so each row is simply an input with the
 * outcome it must lead to.
 */
import { expect, it } from 'vitest';
import { encodeSerial } from '../../../../../simulator/services/serial_format';
import { deliveryNotice, partyOf } from './game_routes';
import { currentLevel, detectSerials } from './serial_choice';

/**
 * An id that the row doesn't name reads as empty text.
 */
const page = (fields: Record<string, string>) => (id: string) => fields[id] ?? '';
const both = { finalOutputBase85: '@Ua', mi_finalOutputBase85: '@Ub' };

it.each([
  ['the one that both builders hold', { finalOutputBase85: '@Uc', mi_finalOutputBase85: '@Uc' }, '@Uc'],
  ['the chosen one of several', both, '@Ub'],
  ['none when the chosen one has gone', { ...both, mi_finalOutputBase85: '@Uc' }, ''],
  ['not the other one while the chosen one’s builder has none', { ...both, mi_finalOutputBase85: '…' }, ''],
])('sends %s', (_, fields, sent) => {
  const before = { ...detectSerials(page(both)), pendingSerial: '@Ub' };
  expect(detectSerials(page(fields), before).confirmedSerial).toBe(sent);
});

/**
 * The fourth number is the item's own level, 20, which the last two rows expect back.
 */
const LEVEL_20 = encodeSerial('18, 0, 1, 20| 2, 77|| {6} {8}|');

it.each([
  ['that its builder shows', { finalOutputBase85: LEVEL_20, outputLevel: '33', mi_outputLevel: '50' }, 33],
  ['that its builder shows, if the game has it', { finalOutputBase85: LEVEL_20, outputLevel: '99' }, 70],
  ['that it holds itself', { 'bulk-serial-output': LEVEL_20, outputLevel: '70' }, 20],
  ['of its own', { finalOutputBase85: `${LEVEL_20}\n@Uother`, outputLevel: '70' }, 20],
])('sends an item at the level %s', (_, fields, level) => {
  // A level field counts only beside its own builder's serial: 33 wins over the other builder's
  // 50, and 99 is cut to 70.
  expect(currentLevel(page(fields), LEVEL_20)).toBe(level);
});

it.each([
  [{ ok: true }, 'Delivery requested.', true],
  [{ ok: false, data: { message: 'Full.' } }, 'Full.', false],
  [{ ok: true, queued: true }, 'Delivery was queued', false],
  [{ ok: true, status: { serial_delivery: { last_error: 'Stuck.', message: 'Going.' } } }, 'Stuck.', false],
])('tells of the reply %j', (reply, text, ok) => {
  // A queued delivery is no success yet, and `last_error` goes before `message`.
  expect(deliveryNotice(reply)).toEqual({ text: expect.stringContaining(text), ok });
});

it.each([
  ['the only one there is', { players: [{ index: 0, name: 'Ana' }] }, undefined, '0 | Ana'],
  ['nobody of several', {}, undefined, ''],
  [
    'the one whom the game has selected',
    { selected_player: 'Bo', selected_player_index: 1 },
    undefined,
    '1 | Bo',
  ],
  [
    'the one whom the user has chosen',
    { selected_player: 'Bo', selected_player_index: 1 },
    '0 | Ana',
    '0 | Ana',
  ],
  ['the same one in another seat', {}, '2 | Bo', '1 | Bo'],
  ['nobody when that one has left', { selected_player: 'Bo', selected_player_index: 1 }, '2 | Cy', ''],
])('aims at %s', (_, status, picked, target) => {
  const players = [
    { index: 0, name: 'Ana' },
    { index: 1, name: 'Bo' },
  ];
  // The party is kept with the pick so that a player can be followed by name: '2 | Bo' becomes '1
  // | Bo'.
  const choice = picked === undefined ? undefined : { target: picked, party: players };
  expect(partyOf({ players, ...status }, choice).selectedTarget).toBe(target);
});
