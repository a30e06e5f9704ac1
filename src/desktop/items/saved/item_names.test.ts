// @vitest-environment happy-dom

import { expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { findItemNames } from './item_names';

it('reads the long catalogue once for codes that are pasted one by one', async () => {
  showDesktopPage();
  const entries = [
    { id: '1', serial: '@Ua', name: 'Bell' },
    { id: '2', serial: '@Ub', name: 'Horn' },
  ];
  const loadBl4Catalog = vi.fn(async () => ({ ok: true, entries }));
  window.qelt = { loadBl4Catalog };
  expect(await findItemNames(['@Ua'])).toEqual(new Map([['@Ua', 'Bell']]));
  expect(await findItemNames(['@Ub'])).toEqual(new Map([['@Ub', 'Horn']]));
  // The second code is looked up in a call of its own, so the count spans both: Horn has to come
  // from the entries that were loaded while Bell was being looked up.
  expect(loadBl4Catalog).toHaveBeenCalledOnce();
});
