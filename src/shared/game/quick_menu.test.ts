/*
 * Feeds hand-made snapshots of the game's menu to the functions that read it, and checks the label
 * of a slot, the lookup of slots and the limits, above all for odd or broken values.
 */
import { expect, it } from 'vitest';
import { quickMenuLimits, quickMenuSlotLabel, slotAt } from './quick_menu';

const catalog = { max_all: { basic: 'Max All', aliases: ['First', 'Second', 'Third'] } };

// The number after "alias" is an index from 0, and none means 0: "alias2" gives "Third", while
// "alias3" runs past the list and falls back to the basic label.
it.each([
  [{ label_mode: 'custom', custom_label: ' Mine ' }, 'Mine'],
  [{ label_mode: 'custom', custom_label: '  ' }, 'Max All'],
  [{ custom_label: 'Unused' }, 'Max All'],
  [{ label_mode: 'alias' }, 'First'],
  [{ label_mode: 'alias2' }, 'Third'],
  [{ label_mode: 'alias3' }, 'Max All'],
  [{ action: 'unheard_of' }, 'unheard_of'],
])('labels the slot %j as "%s"', (entry, label) => {
  const snapshot = { catalog, layout: { pages: [[{ action: 'max_all', ...entry }]] } };
  expect(quickMenuSlotLabel(snapshot, slotAt(snapshot, { page: 0, slot: 0 })!)).toBe(label);
});

it('finds slots in both forms of a page, and none in anything else', () => {
  const entry = { action: 'max_all' };
  const snapshot = { layout: { pages: [[entry], { slots: [entry] }, 'broken', [{ action: ' ' }]] } };
  // Page 3 has a blank action, which counts as empty, and page 4 lies past the end.
  const actions = [0, 1, 2, 3, 4].map((page) => slotAt(snapshot, { page, slot: 0 })?.action);
  expect(actions).toEqual(['max_all', 'max_all', undefined, undefined, undefined]);
});

it('keeps the size of the menu usable whatever the game says', () => {
  // Zero and text fall back to the usual 5 and 3, but -4 is a number and is raised to 1.
  const limits = { max_pages: 0, slots_per_page: -4, grid_cols: 'wide' };
  expect(quickMenuLimits({ limits })).toEqual({ maxPages: 5, slotsPerPage: 1, gridCols: 3 });
});
