// @vitest-environment happy-dom

import { beforeEach, describe, expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../tests/desktop_page';
import type { ActionReply } from '../../bridges/game_contract';
import { byId, make } from '../../shared/dom/elements';
import { bridgeAction, humanActionLabel, runAction } from './actions';
import { appendActivity } from './activity';
import { addCommands, checkCommands, runPlainly } from './commands';
import { actionSucceeded, resultMessage } from './replies';
import { shellState } from './state';
import { compareSemver } from './versions';

/**
 * One mock serves the whole file. The reset before each test drops its recorded calls as well as
 * its prepared answer, so a test that sends something has to set its own answer first.
 */
const bridgeRequest = vi.fn();
const output = () => document.getElementById('boostOutput')!.textContent;

beforeEach(() => {
  bridgeRequest.mockReset();
  window.qelt = { bridgeRequest };
  showDesktopPage();
  // Empties the array in place, so code that holds on to the same array sees it empty too.
  shellState.activity.length = 0;
});

/** What was sent to the game, in order. */
const sent = () => bridgeRequest.mock.calls.map(([{ payload, timeoutMs }]) => ({ ...payload, timeoutMs }));

describe('a command', () => {
  it('goes out with its time limit in whole seconds, and shows what the game says', async () => {
    bridgeRequest.mockResolvedValue({
      ok: true,
      status: 200,
      data: { ok: true, message: 'Done.', ok_count: 2 },
    });
    await runAction('max_all');
    // 400 ms is 0.4 of a second, which goes out as a timeout of 1 and not 0, while timeoutMs keeps
    // the exact 400.
    await bridgeAction('kick_player', {}, 400);
    expect(sent()).toEqual([
      { action: 'max_all', payload: {}, timeout: 30, timeoutMs: 30_000 },
      { action: 'kick_player', payload: {}, timeout: 1, timeoutMs: 400 },
    ]);
    expect(output()).toBe('Done.\n\n{\n  "ok_count": 2\n}');
    // Two commands were sent but only the first is in the log: runAction writes a line before and
    // after, bridgeAction writes none. The pattern cuts off the bracketed beginning of each line.
    expect(shellState.activity.map((line) => line.replace(/^\[.*?\] /, ''))).toEqual([
      'Sending Max All...',
      'max_all: Done.',
    ]);
  });

  it('that gets no answer may still arrive, and is not sent again', async () => {
    bridgeRequest.mockRejectedValue(new Error('The connection to the game broke off.'));
    const reply = await runAction('give_serial_all', { serial_text: '@Uabc' });
    expect(reply).toMatchObject({ ok: false, unanswered: true });
    expect(output()).toMatch(/broke off.*may still arrive: check the game/);
    // Once is the point: the first request may have reached the game, and a repeat could deliver
    // the items twice.
    expect(bridgeRequest).toHaveBeenCalledTimes(1);
  });

  // An HTTP status of 200 is not enough. A page of HTML or an object with foreign fields counts as
  // not confirmed, whereas an empty object or one with a field known from the game passes as
  // success. A queued command is a warning even though its ok is true.
  it.each([
    [{ ok: true, message: 'Ana is down.' }, 'ok', /^Kill: Ana is down\.$/],
    [{ ok: false, message: 'No.' }, 'bad', /^Kill: No\.$/],
    [{ ok: true, queued: true, message: 'Later.' }, 'warning', /^Kill: Later\.$/],
    ['<html>Welcome to the hotel</html>', 'warning', /^Kill: Not confirmed/],
    [{ service: 'printer' }, 'warning', /^Kill: Not confirmed/],
    [{}, 'ok', /^Kill: /],
    [{ selected_player: 'Ana' }, 'ok', /^Kill: /],
  ])('answered with %j stands in the status bar as %s', async (data, kind, text) => {
    bridgeRequest.mockResolvedValue({ ok: true, status: 200, data });
    await runAction('chaos_kill');
    expect(byId('latestActivity').textContent).toMatch(text);
    expect(byId('latestActivity').className).toBe(`link ${kind}`);
  });

  it('belongs to one feature, and no button goes without one', () => {
    addCommands({ open_bank: runPlainly });
    expect(() => addCommands({ open_bank: runPlainly })).toThrow('open_bank');
    // Only this test's own command has been added by hand and no feature is wired, so the check
    // stumbles over a button whose command nobody has claimed.
    expect(checkCommands).toThrow('chaos_launch');
  });

  const guarded = { ok: false, password_required: true, backpack_target: '1|Ana' };
  // The last column is what the second request adds. The backpack command also sends back the
  // target that the game named, the bulk delivery has a password field of its own, and kick_player
  // is not asked about at all.
  it.each([
    ['chaos_empty_backpack', {}, { backpack_password: 'pw', backpack_expected_target: '1|Ana' }],
    ['give_serial_all', { password_kind: 'bulk_loot' }, { bulk_loot_password: 'pw' }],
    ['kick_player', {}, undefined],
  ] as const)('%s asks for the password where one helps, once', async (action, kind, unlocked) => {
    // The mock demands a password every time, even after the right one. That is what proves
    // "once": the second refusal must open no further dialog and send no third request.
    bridgeRequest.mockResolvedValue({ ok: true, status: 200, data: { ...guarded, ...kind } });
    // Not awaited yet, because the action itself waits for the dialog that is filled in below.
    const running = runAction(action, { amount: 1 });
    await vi.waitFor(() => expect(bridgeRequest).toHaveBeenCalled());
    if (unlocked) {
      const dialog = await vi.waitUntil(() =>
        document.querySelector<HTMLDialogElement>('#backpackPasswordDialog'),
      );
      dialog.querySelector('input')!.value = 'pw';
      dialog.querySelector('form')!.dispatchEvent(new Event('submit'));
      // A submit event made by a script does not carry out the form's own closing, so the dialog
      // is closed by hand.
      dialog.close();
    }
    await running;
    expect(document.querySelector('#backpackPasswordDialog')).toBeNull();
    expect(sent().map(({ payload }) => payload)).toEqual([
      { amount: 1 },
      ...(unlocked ? [{ amount: 1, ...unlocked }] : []),
    ]);
  });

  it('is named as in the game, on its button or by its id', () => {
    const button = (data: Record<string, string>, text: string) => make('button', { data, text });
    document.body.append(
      button({ movementAction: 'fly' }, 'Fly [ON]'),
      button({ action: 'drops' }, 'Instant Drops: Off'),
      button({ names: 'gift_all gift_one' }, 'Deliver'),
    );
    shellState.quickMenuSnapshot = {
      catalog: { drops: { basic: '' }, max_all: { basic: 'Max Everything' } },
    };
    // In turn: the catalog's name, a button's text without its [ON], one without its ': Off', a
    // button that lists several ids, and the bare id turned into words, where a double underscore
    // gives a single space.
    expect(['max_all', 'fly', 'drops', 'gift_one', 'clear__external_log'].map(humanActionLabel)).toEqual([
      'Max Everything',
      'Fly',
      'Instant Drops',
      'Deliver',
      'Clear External Log',
    ]);
    // The setup before each test does not reset the snapshot, so it is put back here.
    shellState.quickMenuSnapshot = undefined;
  });
});

it('tells success from failure', () => {
  // A queued reply is a success although its inner ok is false; otherwise the inner ok outweighs
  // the outer one. A blank inner message gives way to the outer message, and with no message at
  // all the whole reply is shown as JSON.
  const replies: [ActionReply, boolean, string][] = [
    [{ ok: true, data: { ok: false, queued: true, message: 'Queued' } }, true, 'Queued'],
    [{ ok: true, data: { ok: false, message: 'No.' } }, false, 'No.'],
    [{ ok: false, message: 'Bridge offline.', data: { message: ' ' } }, false, 'Bridge offline.'],
    [{ ok: true, data: {} }, true, '{\n  "ok": true,\n  "data": {}\n}'],
  ];
  for (const [reply, ok, message] of replies)
    expect([actionSucceeded(reply), resultMessage(reply)]).toEqual([ok, message]);
});

it('keeps the last 250 lines of the log', () => {
  for (let line = 0; line <= 250; line++) appendActivity(`line ${line}`);
  expect(shellState.activity).toHaveLength(250);
  expect(shellState.activity[0]).toMatch(/line 1$/);
});

it('compares versions', () => {
  // Parts compare as numbers, not as text: 5 is below 10, and 10 is above 9 even though 1.10 has
  // no third part. A suffix such as -beta does not count, so that pair is equal.
  const versions = [
    ['1.1.5', '1.1.10'],
    ['1.2.3-beta', '1.2.3'],
    ['1.10', '1.9.9'],
    ['', '0.0.0'],
  ].map(([a, b]) => compareSemver(a, b));
  expect(versions).toEqual([-1, 0, 1, 0]);
});
