// @vitest-environment happy-dom

import { beforeEach, expect, it } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { byId } from '../../../shared/dom/elements';
import { preflightBl4LevelOverride } from './level_check';

/**
 * Twelve rows are more than the eight failures that get listed, so the shortened list can be
 * tested too.
 */
const rows = Array.from({ length: 12 }, (_, at) => ({
  id: `${at}`,
  name: 'Gun',
  source: 'RYX',
  serial: `@U${at}`,
}));

beforeEach(showDesktopPage);

// In the last case rows 1 and 2 pass and ten fail. Eight are listed, numbered 3 to 10, which
// leaves "2 more". The middle case has no results, which fails every row; the first leaves the
// output box as the page had it.
it.each([
  { answer: { ok: false }, left: 12, said: 'No BL4 Codes delivery sent yet.', unchecked: true },
  {
    answer: { ok: true },
    left: 0,
    said: 'Nothing will be delivered.\n\n1. Gun (RYX) - No decode result returned.',
  },
  {
    answer: { ok: true, results: rows.map((_, at) => ({ ok: at < 2 })) },
    left: 2,
    said: '10. Gun (RYX) - could not decode\n...and 2 more.\n\nDelivering 2 remaining code(s).',
  },
])('lets $left of 12 codes go on', async ({ answer, left, said, unchecked = false }) => {
  window.qelt = { serialDecodeCheck: async () => answer };
  const check = await preflightBl4LevelOverride(rows, 50);
  expect(check.rows).toEqual(rows.slice(0, left));
  expect(Boolean(check.unchecked)).toBe(unchecked);
  expect(byId('bl4Output').textContent).toContain(said);
});
