// @vitest-environment happy-dom

import { beforeAll, expect, it } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { byId } from '../../../shared/dom/elements';
import { state } from '../../state';
import { loadBl4Catalog, refreshBl4RyxCatalog, reloadBl4Catalog } from './catalogue_load';
import { CODE_ACTIONS } from './code_actions';

const entries = ['a', 'b'].map((id) => ({ id, name: id, serial: `@U${id}` }));
const catalogue = async () => ({ ok: true, entries });

// The page and the state are shared: what the first test loads is still there when the second
// starts.
beforeAll(showDesktopPage);

it('loads a catalogue that was missing once its files have been fetched', async () => {
  // The failing host call comes first, so that the reload is what has to fill the list.
  window.qelt = { loadBl4Catalog: async () => ({ ok: false, message: 'No files.' }) };
  await loadBl4Catalog();
  window.qelt = { loadBl4Catalog: catalogue };
  await reloadBl4Catalog();
  expect(state.bl4Entries).toHaveLength(2);
});

it('confirms nothing beside the next code when a verdict takes its own out of the list', async () => {
  window.qelt = {
    refreshRyxCatalog: catalogue,
    validatorBasic: async () => ({ ok: true, total: 1, status: 'VUZED', summary: 'Fine.' }),
  };
  await refreshBl4RyxCatalog();
  // With this filter, the verdict on the active code a takes it out of the list, and b becomes the
  // active one.
  byId<HTMLSelectElement>('bl4DorvaneFilter').value = 'Unchecked';
  await CODE_ACTIONS.bl4ValidateBtn();
  expect(state.bl4ActiveId).toBe('b');
  // The verdict is reported in the general status line, while the delivery line speaks of b.
  expect(byId('bl4Status').textContent).toBe('Confirmed: Fine.');
  expect(byId('bl4DeliveryStatus').textContent).toContain('Active code ready.');
});
