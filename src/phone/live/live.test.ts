// @vitest-environment happy-dom

import { beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { ACTIONS } from '../../../simulator/game/actions/all';
import { assemble } from '../../../vite_partials';
import type { ActionId, BoostScope } from '../../bridges/game_contract';
import { cardTexts, valuesOf } from '../../bridges/player_readback';
import { numberText } from '../../i18n/number_text';
import { choosePlayer, NOBODY_NAMED } from '../../shared/chosen_player';
import { all } from '../../shared/dom/elements';
import { resolveTargetValue } from '../../shared/players';
import { state } from '../state';
import { wireBoost } from './boost';
import { addCommands, buildActionPayload } from './commands';
import { wireMovement } from './movement';
import { readbackOf } from './readback_model';
import { scopeTargets } from './scope_model';
import { wireSerialSender } from './serial_sender';

const page = /<body>(.*)<\/body>/s.exec(assemble('index.html'))![1]!;
const button = (action: string) => document.querySelector<HTMLElement>(`[data-action="${action}"]`)!;
const type = (field: string, value: string) => {
  const input = document.querySelector<HTMLInputElement>(`#${field}, [data-movement="${field}"]`)!;
  input.value = value;
  input.dispatchEvent(new Event('input'));
};

describe('what is sent with a command', () => {
  beforeAll(() => {
    document.body.innerHTML = page;
    wireBoost();
    wireSerialSender();
    wireMovement();
  });

  beforeEach(() => {
    for (const field of all<HTMLInputElement>('input, textarea')) field.value = field.defaultValue;
    for (const select of all<HTMLSelectElement>('select')) select.selectedIndex = 0;
    state.named = { ...NOBODY_NAMED, chosen: choosePlayer('2|Ana', []) };
    state.gameParameters = { player_level_cap: 0, specialization_level_cap: 650 };
  });

  it.each<[action: ActionId, typed: Record<string, string>, payload: object]>([
    ['max_all', {}, {}],
    ['give_currency', {}, { currency_kind: 'cash', amount: 1_000_000 }],
    [
      'give_currency',
      { boostCurrency: 'vaultcard2', boostAmount: '1.200.000' },
      { currency_kind: 'vaultcard2', amount: 1_200_000 },
    ],
    ['set_level', { boostLevel: '99' }, { xp_track: 'player', level: 70 }],
    [
      'set_level',
      { boostXpTrack: 'specialization', boostLevel: '700' },
      { xp_track: 'specialization', level: 650 },
    ],
    [
      'set_level',
      { boostXpTrack: 'vaultcard_xp_3', boostLevel: '-4' },
      { xp_track: 'vaultcard_xp_3', level: 0 },
    ],
    ['set_backpack_bank_all', {}, { backpack_size: 999, bank_size: 1500 }],
    ['cxp_toggle', { cxpMultiplier: '2,000' }, { multiplier: 2000 }],
    ['movement_set_time', { timeDilation: '0,5' }, { movement_time_dilation: 0.5 }],
    // Whatever stands in the other fields.
    ['movement_set_time', { timeDilation: '', walkSpeed: '9oo' }, { movement_time_dilation: 1 }],
    ['movement_infinite_jump_selected_on', {}, { target_player: '2|Ana', infinite_jump_target: '2|Ana' }],
    ['movement_teleport_to_slot', {}, { slot: 0, target_player: '2|Ana' }],
  ])('%s %o', (action, typed, payload) => {
    for (const [field, value] of Object.entries(typed)) type(field, value);
    expect(buildActionPayload(action, button(action))).toEqual(payload);
  });

  it.each([
    ['walkSpeed', '1,200', 'movement_walk_speed', 1200],
    ['walkSpeed', '1.200', 'movement_walk_speed', 1200],
    ['speedScale', '1,200', 'movement_speed_scale', 1.2],
  ])('reads %s "%s"', (field, typed, name, sent) => {
    type(field, typed);
    expect(buildActionPayload('movement_apply_all', button('movement_apply_all'))[name]).toBe(sent);
  });

  it.each(['', 'abc', '12abc', '1.5'])('is nothing when the amount is "%s"', (typed) => {
    type('boostAmount', typed);
    expect(() => buildActionPayload('give_currency', button('give_currency'))).toThrow(
      'Amount must be a whole number from 0 to 2,147,483,647.',
    );
  });

  it('is nothing when a movement setting is no number', () => {
    type('walkSpeed', '9oo');
    expect(() => buildActionPayload('movement_apply_all', button('movement_apply_all'))).toThrow(
      'Walk Speed must be a whole number.',
    );
  });

  it('tells a limit as the chosen language writes it: a German reads "2,147" as two and a bit', () => {
    document.documentElement.lang = 'de';
    type('boostAmount', '5oo');
    expect(() => buildActionPayload('give_currency', button('give_currency'))).toThrow('2.147.483.647');
    document.documentElement.lang = '';
  });

  it('is the business of one screen', () => {
    expect(() => addCommands(['set_level'], {})).toThrow('set_level');
  });

  it('holds all movement settings, where an empty goal follows the height that is set for all', () => {
    for (const [field, value] of Object.entries({
      walkSpeed: '',
      jumpHeight: '250',
      sprintJumpGoal: '',
      floorZ: '0',
    }))
      type(field, value);
    expect(buildActionPayload('movement_apply_all', button('movement_apply_all'))).toEqual({
      movement_speed_scale: 1,
      movement_walk_speed: 600,
      movement_jump_height: 250,
      movement_jump_velocity: 250,
      movement_gravity_scale: 1,
      movement_step_height: 45,
      movement_floor_angle: 44.8,
      movement_floor_z: 0,
      movement_glide_speed: 1200,
      movement_glide_boost: 0,
      movement_glide_air_control: 0.6,
      movement_dash_speed: 2500,
      movement_time_dilation: 1,
      movement_sprint_jump_goal: 250,
      movement_double_jump_goal: 198,
      movement_slide_jump_goal: 198,
      movement_individual_jump_goals: false,
      movement_zero_vault_on_apply: false,
      movement_jump_count: 2,
      movement_jump_off_z_factor: 0.5,
      target_player: '2|Ana',
      infinite_jump_target: '2|Ana',
    });
  });

  it.each([
    ['2', '@Ua! @Ub~ @Ua! @Ub~'],
    ['-3', '@Ua! @Ub~'],
    ['75', Array(50).fill('@Ua! @Ub~').join(' ')],
  ])('is the confirmed serials, with %s for the copies', (copies, serial_text) => {
    type('boostSerial', ' @Ua!\n@Ub~ ');
    type('boostCopies', copies);
    document.getElementById('boostConfirm')!.click();
    expect(buildActionPayload('give_serial_selected', button('give_serial_selected'))).toEqual({
      serial_text,
      serial_override_level: false,
      serial_level: 70,
      target_player: '2|Ana',
    });
  });

  it('is no serial that was changed after it was confirmed', () => {
    const send = () => buildActionPayload('give_serial_all', button('give_serial_all'));
    type('boostSerial', '@Uabc');
    document.getElementById('boostConfirm')!.click();
    expect(send).not.toThrow();
    type('boostSerial', '@Uabd');
    type('boostSerial', '@Uabc');
    expect(send).toThrow('Validate and Confirm the @U serials before sending.');
  });

  it('is what a quick-menu slot has stored, or the fields of the page when that is nothing', () => {
    const slot = (payload: Record<string, unknown>) =>
      buildActionPayload('cxp_toggle', { action: 'cxp_toggle', label: '', payload });
    expect([slot({ multiplier: 5 }), slot({})]).toEqual([{ multiplier: 5 }, { multiplier: 1000 }]);
  });
});

it('has buttons only for what the game can do', () => {
  document.body.innerHTML = page;
  const actions = all('[data-live][data-action]').map(({ dataset }) => dataset.action!);
  expect(actions.filter((action) => !Object.hasOwn(ACTIONS, action))).toEqual([]);
});

describe('a scope', () => {
  const players = [
    { index: 0, name: 'Sam' },
    { index: 1, name: 'Ana' },
    { index: 2, name: 'Ana' },
    { name: 'Guest' },
  ];

  it.each<[Exclude<BoostScope, 'selected'>, string[]]>([
    ['local', ['0|Sam']],
    ['all', ['0|Sam', '1|Ana', '2|Ana', 'Guest']],
    ['nonhost', ['1|Ana', '2|Ana', 'Guest']],
  ])('%s reaches %j', (scope, reached) => {
    expect(scopeTargets(scope, players, null)).toEqual(reached);
  });

  it.each([
    ['who moved', '0|Sam', [{ index: 3, name: 'Sam' }], '3|Sam'],
    ['who left', '0|Sam', [{ index: 0, name: 'Zed' }], ''],
    ['whose namesake stayed', '1|Ana', [{ index: 2, name: 'Ana' }], ''],
    ['whose slot a namesake may have taken', '1|Ana', [{ index: 1, name: 'Ana' }], ''],
    ['who stayed, as the namesake did', '2|Ana', players, '2|Ana'],
  ])('finds a player %s', (_what, target, now, found) => {
    expect(resolveTargetValue(target, now, players)).toBe(found);
  });
});

describe('the reading of a player', () => {
  const status = {
    selected_player: 'Ana',
    selected_player_index: 2,
    player_readback: {
      available: true,
      name: 'Ana',
      sampled_at: 1_700_000_000,
      level: 34,
      currencies: { Cash: Number.NaN, eridium: 1200 },
      vault_cards: [{ card: 2, rank: 7, active: true }],
    },
  };

  it('shows what it holds, and what is missing', () => {
    const reading = readbackOf('2|Ana', status);
    expect(Object.fromEntries(valuesOf(reading, numberText))).toMatchObject({
      Level: '34',
      Specialization: 'Unavailable',
      Cash: 'Unavailable',
      Eridium: (1200).toLocaleString(),
    });
    expect(cardTexts(reading, numberText).slice(0, 2)).toEqual(['Card 1: Unavailable', 'Card 2: 7 · Active']);
  });

  it('counts only when it is of the chosen player', () => {
    expect([readbackOf('1|Ana', status), readbackOf('', {})]).toEqual([undefined, undefined]);
  });
});
