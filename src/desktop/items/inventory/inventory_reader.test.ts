// @vitest-environment happy-dom

import { expect, it, vi } from 'vitest';
import { showDesktopPage } from '../../../../tests/desktop_page';
import { choosePlayer, NOBODY_NAMED } from '../../../shared/chosen_player';
import { byId } from '../../../shared/dom/elements';
import { state } from '../../state';
import { refreshInventory, restoreInventorySnapshot } from './inventory_reader';

// The restore starts first but is answered last, after the refresh has finished.
it('shows a fresh reading with its facts, stores it as it came, and lets no slow restore replace it', async () => {
  showDesktopPage();
  // The game's answer names no player, so the stored reading falls back to the target, "Player
  // 1|Bob".
  state.named = { ...NOBODY_NAMED, chosen: choosePlayer('1|Bob', []) };
  const backpack = [{ serial: '@Ua' }];
  // Holds the resolver of the stored snapshot, so the test decides when that answer comes.
  let restore = (_answer: unknown) => {};
  const bridgeRequest = vi.fn(async () => ({ ok: true, data: { ok: true, inventory: { backpack } } }));
  const saveInventorySnapshot = vi.fn(async () => ({ ok: false, message: 'Disk full.' }));
  window.qelt = {
    bridgeRequest,
    saveInventorySnapshot,
    loadInventorySnapshot: () =>
      new Promise((resolve) => {
        restore = resolve;
      }),
    serialCardResolve: async () => ({
      ok: true,
      cards: [{ ok: true, card: { meta_ok: true, rarity: 'Epic' } }],
    }),
  };
  const restoring = restoreInventorySnapshot();
  // The second call finds the same player already being read and returns at once, hence the single
  // bridge request below.
  await Promise.all([refreshInventory(), refreshInventory()]);
  restore({ ok: true, snapshot: { backpack: [{ serial: '@Uold' }] } });
  await restoring;

  expect(bridgeRequest).toHaveBeenCalledOnce();
  expect(state.invBackpack).toMatchObject([{ serial: '@Ua', rarity: 'Epic' }]);
  // The rarity from the card is shown but not stored: the saved row must equal the bare one from
  // the game.
  expect(saveInventorySnapshot).toHaveBeenCalledWith(
    expect.objectContaining({ reading: 'Player 1|Bob', backpack: [{ serial: '@Ua' }] }),
  );
  expect(byId('invStatus').textContent).toBe(
    'Inventory refreshed. Could not save inventory for offline use: Disk full.',
  );
});

// The page and the chosen player carry over from the test above. An unanswered request is not
// retried the older way, and its message is replaced by the plain sentence.
it('says nothing of commands that may still arrive when a reading gets lost', async () => {
  window.qelt = { bridgeRequest: () => Promise.reject(new Error('The line is gone.')) };
  await refreshInventory();
  expect(byId('invStatus').textContent).toBe('The game did not answer.');
});
