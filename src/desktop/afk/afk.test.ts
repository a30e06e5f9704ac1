import { createHash } from 'node:crypto';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ActionData, ActionId, Payload } from '../../bridges/game_contract';
import { AFK_AMOUNTS, type AfkLobbyConfig, firstRefusal } from '../../shared/game/afk_lobby';
import { AfkConfigStore } from './config_store';
import { qeltAfkConfigSend } from './config_upload';
import { START_CHECKS } from './start_checks';

describe('the upload of long settings', () => {
  /** Settings whose JSON has just so many bytes; the first sign takes two. */
  const settingsOf = (bytes: number) => ({ codes: `é${'x'.repeat(bytes - '{"codes":""}'.length - 2)}` });

  /** A game that takes uploads, but for the request that `fault` answers. */
  function game(fault: (payload: Payload) => ActionData | false = () => false) {
    const sent: Payload[] = [];
    const request = async (action: ActionId, payload: Payload) => {
      sent.push({ action, ...payload });
      return { ok: true, data: fault(payload) || { ok: true, token: 't', count: Number(payload.index) + 1 } };
    };
    return { sent, request, steps: () => sent.map(({ mode, action }) => mode ?? action) };
  }

  it('begins at 512 KiB, and the parts give the very bytes back', async () => {
    const { sent, request, steps } = game();
    const settings = settingsOf(524_288);
    await qeltAfkConfigSend('afk_lobby_start', settingsOf(524_287), request, true);
    await qeltAfkConfigSend('afk_lobby_start', settings, request, true);
    expect(steps()).toEqual([
      'afk_lobby_start',
      'begin',
      'append',
      'append',
      'append',
      'afk_lobby_start_uploaded',
    ]);
    const parts = sent.slice(2, 5).map(({ data }) => Buffer.from(String(data), 'base64'));
    expect(parts.map(({ length }) => length)).toEqual([196_608, 196_608, 131_072]);
    expect(Buffer.concat(parts).toString() === JSON.stringify(settings)).toBe(true);
    const sha256 = createHash('sha256').update(JSON.stringify(settings)).digest('hex');
    expect(sent[5]).toMatchObject({ token: 't', count: 3, size: 524_288, sha256 });
  });

  it.each<[string, Parameters<typeof game>[0], string, string[]]>([
    [
      'a refused begin',
      ({ mode }) => mode === 'begin' && { ok: false, message: 'Full.' },
      'Full.',
      ['begin'],
    ],
    [
      'a wrong count',
      ({ index }) => index === 1 && { ok: true, count: 1 },
      'did not match',
      ['begin', 'append', 'append', 'cancel'],
    ],
    [
      'a queued part',
      ({ index }) => index === 0 && { ok: true, queued: true, count: 1 },
      'not confirmed',
      ['begin', 'append', 'cancel'],
    ],
  ])('starts nothing after %s', async (_, fault, message, expected) => {
    const { request, steps } = game(fault);
    await expect(qeltAfkConfigSend('afk_lobby_start', settingsOf(600_000), request, true)).rejects.toThrow(
      message,
    );
    expect(steps()).toEqual(expected);
  });
});

describe('a start with an old game-side mod', () => {
  const usual = Object.fromEntries(AFK_AMOUNTS.map(({ boost, max }) => [`${boost}_amount`, max]));
  it.each<[AfkLobbyConfig, RegExp]>([
    [{ level: true, cash_amount: 5, auto_kick: true, kick_exempt_names: ' ' }, /^$/],
    [{ cash: true, cash_amount: 5 }, /custom AFK boost amounts/],
    [{ level_amount: 1.5 }, /^Target character level must be a whole number from 1 to 70\.$/],
    [{ mayhem_amount: 0, cleanup_rewards: true }, /^Target Mayhem rank/],
    [{ loot: true, codes: '\n ', level_amount: 71 }, /both loot lists are empty/],
    [{ loot: true, codes: '@Ua', loot_mode: 'random70' }, /random 70 loot/],
    [{ auto_kick: true, kick_exempt_names: 'Ana' }, /Auto-kick has not started/],
  ])('%j', (config, refusal) =>
    expect(firstRefusal(START_CHECKS, { ...usual, ...config }, {})).toMatch(refusal),
  );
});

describe('the two copies of the settings', () => {
  let quick: string | null;
  let full: boolean;
  beforeEach(() => {
    [quick, full] = [JSON.stringify({ codes: 'quick', saved_at: 100 }), false];
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.stubGlobal('localStorage', {
      getItem: () => quick,
      setItem(_: string, text: string) {
        if (full) throw new Error('Full.');
        quick = text;
      },
    });
  });
  const storeWith = (record: unknown, set = async (_key: string, _value: unknown) => {}) =>
    new AfkConfigStore({ get: async <T>() => record as T, set });

  it.each([
    [99, false, 'quick'],
    [100, false, 'large'],
    [101, true, 'typed'],
  ])('large copy stamped %i, typed first: %s', async (saved_at, typed, winner) => {
    const store = storeWith({ codes: 'large', saved_at });
    await Promise.all([store.load(), typed && store.save({ codes: 'typed' })]);
    expect(store.config?.codes).toBe(winner);
  });

  it('leaves a large copy that could not be read for the next start', async () => {
    const large = { codes: 'large', saved_at: 5000 };
    const set = vi.fn(async () => {});
    const blind = new AfkConfigStore({ get: () => Promise.reject(new Error('Busy.')), set });
    await blind.load();
    await blind.save({ codes: 'typed' });
    expect(set).not.toHaveBeenCalled();
    const next = storeWith(large);
    expect(next.config?.codes).toBe('typed');
    await next.load();
    expect(next.config).toBe(large);
  });

  it('keeps long lists that another window stored where there was room', async () => {
    let record: unknown;
    const set = async (_key: string, value: unknown) => {
      record = value;
    };
    const [one, two] = [1, 2].map(() => new AfkConfigStore({ get: async <T>() => record as T, set }));
    const shown = { codes: 'quick', level_amount: 70 };
    full = true;
    await one!.save({ ...shown, codes: 'long' }, shown);
    full = false;
    expect(await two!.save({ ...shown, level_amount: 60 }, shown)).toBe(true);
    for (const config of [one!.config, two!.config, record])
      expect(config).toMatchObject({ codes: 'long', level_amount: 60 });
  });

  it('writes a burst of edits once, and complains only when neither store takes them', async () => {
    const set = vi.fn(async (_key: string, _value: unknown) => {});
    const store = storeWith(undefined, set);
    full = true;
    await Promise.all(['a', 'ab', 'abc'].map((codes) => store.save({ codes })));
    expect(set.mock.calls).toMatchObject([['selection', { codes: 'abc' }]]);
    set.mockRejectedValue(new Error('No room.'));
    await expect(store.save({ codes: 'abcd' })).rejects.toThrow('No room.');
    full = false;
    await store.save({ codes: 'abcde' });
    expect(quick).toContain('abcde');
  });
});
