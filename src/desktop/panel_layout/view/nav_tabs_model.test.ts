import { expect, it } from 'vitest';
import { moveNavTab, readNavTabs } from './nav_tabs_model';

const TABS = ['boosting', 'combat-vehicle', 'report', 'credits'];

it.each<[why: string, stored: object, order: string[], hidden: string[]]>([
  ['nothing', {}, TABS, ['report', 'combat-vehicle']],
  ['an older record', { older: { hidden: ['credits'] } }, TABS, ['credits', 'report', 'combat-vehicle']],
  [
    'a record that does not fit the page',
    { current: { order: ['credits', 'gone', 'credits'], hidden: ['boosting', 'gone'] } },
    ['credits', 'boosting', 'combat-vehicle', 'report'],
    ['combat-vehicle'],
  ],
  ['an unlocked tab', { current: { hidden: ['combat-vehicle'] }, unlocked: ['combat-vehicle'] }, TABS, []],
])('reads the tab bar from %s', (_why, stored, order, hidden) => {
  expect(readNavTabs(TABS, stored)).toEqual({ order, hidden });
});

it.each([
  ['a', 'c', 'bca'],
  ['c', 'a', 'cab'],
  ['some dragged text', 'a', 'abc'],
])('drops %s on %s', (dragged, onto, order) => {
  expect(moveNavTab({ order: [...'abc'], hidden: [] }, dragged, onto).order.join('')).toBe(order);
});
