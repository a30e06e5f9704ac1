/*
 * Checks how `profileDataApplyBlackMarketItems` rewrites a market row and when it refuses to. The
 * `pick` helper puts the given data under the local domain and asks for the shield in slot 0, at
 * stage 60 unless told otherwise.
 */
import { expect, test } from 'vitest';
import { profileDataApplyBlackMarketItems } from './black_market';

const [pistol, shield] = ['dad_ps.comp_slugger', 'dad_shield.comp_swarm'].map((value) => {
  const [itemtype = '', compKey = ''] = value.split('.');
  return { value, itemtype, compKey };
});

function pick(local: object, stage = 60) {
  return profileDataApplyBlackMarketItems({ domains: { local } }, 0, [pistol!, shield!], {
    item: shield!,
    stage,
  }).ok;
}

test('every text of a row keeps its form, and the rest stays', () => {
  const row = {
    type: 'DAD_PS',
    comp: "inv'Dad_PS.comp_slugger'",
    key: 'comp_slugger',
    game_stage: 5,
    sold: true,
  };
  expect(pick({ shared: { Black_Market: [row] } })).toBe(true);
  expect(row).toEqual({
    type: 'dad_shield',
    comp: "inv'dad_shield.comp_swarm'",
    key: 'comp_swarm',
    game_stage: 60,
    sold: true,
  });
});

const row = { item: 'dad_ps.comp_slugger', stage: 5 };

test.each([
  ['a text that is not understood', { blackmarket: [{ ...row, serial: '@Ug' }] }, 60],
  ['something nested', { blackmarket: [{ ...row, parts: ['a'] }] }, 60],
  ['two lists that may be the market', { blackmarket: [row], old_blackmarket: [row] }, 60],
  ['a stage beyond the game’s', { blackmarket: [row] }, 71],
])('nothing is written with %s', (_, local, stage) => {
  const copy = structuredClone(local);
  // `pick` is evaluated first, so `copy` is compared as the call left it. With stage 71 this also
  // shows that a refused stage keeps the item from being written.
  expect([pick(copy, stage), copy]).toEqual([false, local]);
});
