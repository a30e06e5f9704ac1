import { describe, expect, it } from 'vitest';
import {
  followGame,
  mapBridgeQuickMenu,
  mergeQuickLayouts,
  type QuickLayout,
  readQuickLayout,
} from './quick_layout';

const slot = (action: string, custom_label = '', payload = {}) => ({ action, custom_label, payload });
const onPc = (...pages: unknown[][]) => mapBridgeQuickMenu({ layout: { pages } });
const onPhone = (...pages: unknown[][]) => ({ ...onPc(...pages), dirty: true });
const fullPage = (name: string) => Array.from({ length: 21 }, (_, at) => slot(`${name}${at}`));

/** The slots that hold something, as "page.slot label". */
const taken = (layout: QuickLayout | undefined) =>
  layout?.pages.flatMap(({ slots }, page) =>
    slots
      .filter(({ commandId, renamed }) => commandId || renamed)
      .map(({ slot, label }) => `${page + 1}.${slot} ${label}`),
  );

describe('merging', () => {
  it('keeps the places of the PC, the labels of the phone, and the same command with other values', () => {
    const pc = onPc([
      slot('max_all'),
      slot('travel_to_map', 'Tuba', { travel_map: 'Tuba_P' }),
      slot('max_all'),
    ]);
    const phone = onPhone([
      slot('travel_to_map', 'Home', { travel_map: 'Home_P' }),
      slot('max_all', 'Boost'),
      slot('open_bank'),
    ]);
    const merged = mergeQuickLayouts(pc, phone)!;
    expect(taken(merged)).toEqual(['1.1 max_all', '1.2 Tuba', '1.3 Boost', '5.1 Home', '5.2 open_bank']);
    expect(merged.pages[4]!.slots[0]!.payload).toEqual({ travel_map: 'Home_P' });
    // The next pull takes nothing away, and merging with it again adds nothing.
    expect(taken(followGame(merged, pc, []))).toEqual(taken(merged));
    expect(taken(mergeQuickLayouts(pc, merged))).toEqual(taken(merged));
  });

  it('gives a bare label a place of its own', () => {
    const slots = [
      { label: 'Later', renamed: true },
      { commandId: 'open_bank', label: 'Bank' },
    ];
    const phone = readQuickLayout({ dirty: true, pages: [{ slots }] });
    expect(taken(mergeQuickLayouts(onPc(), phone))).toEqual(['5.1 Later', '5.2 Bank']);
  });

  it('goes on to other pages when the last is full, and refuses rather than lose a slot', () => {
    const phone = onPhone([slot('open_bank')]);
    expect(taken(mergeQuickLayouts(onPc([], [], [], [], fullPage('e')), phone))).toContain('4.1 open_bank');
    expect(mergeQuickLayouts(onPc(...[...'abcde'].map(fullPage)), phone)).toBeUndefined();
  });
});

it('takes only the written slot from the game until both sides agree', () => {
  const phone = onPhone([slot('open_bank'), slot('max_sdu')]);
  const half = followGame(phone, onPc([slot('max_all')]), [{ page: 0, slot: 0 }]);
  expect([half.dirty, taken(half)]).toEqual([true, ['1.1 max_all', '1.2 max_sdu']]);
  expect(followGame(half, onPc([slot('max_all'), slot('max_sdu')]), []).dirty).toBe(false);
});

it('sees no difference in the order in which a slot’s values are told', () => {
  const menu = (values: object) => [slot('spawn', '', { at: values })];
  expect(followGame(onPhone(menu({ x: 1, y: 2 })), onPc(menu({ y: 2, x: 1 })), []).dirty).toBe(false);
});
