/*
 * Drives the desktop page in a browser against a simulated PC game, covering quick-menu pins, pool
 * spawning, travel favourites and pins of saved items. Each test loads the page through `open` and
 * then works from two sides: it clicks in the page, and it calls `game.act` to play a change that
 * the page didn't make. Outcomes are read from the page's status texts, from the action log
 * through `sent`, or from the game's own menu through `slotAt`. Slots count from 0 in code and
 * locators but from 1 in the page's texts, so index 4 reads as "slot 5".
 */
import type { Page } from '@playwright/test';
import type { Simulator } from '../simulator/simulator';
import { slotAt } from '../src/shared/game/quick_menu';
import { barriers } from './barriers';
import { click } from './buttons';
import { storeItems } from './desktop_saved_items';
import { expect, test } from './fixtures';

/**
 * The `+` combinator matches the next sibling alone, so the pin button has to stand directly after
 * the button with this id.
 */
const pinOf = (page: Page, id: string) => page.locator(`#${id} + .qm-add-button`);
const slots = (page: Page) => page.locator('.quick-menu-slot');
/**
 * Runs as a string in the page's global scope. The tab and section are pasted between quotes, so
 * neither may contain one.
 */
const show = (page: Page, tab: string, section = '') =>
  page.evaluate(`QeltWorkspace.open('${tab}', '${section}')`);
/**
 * Lists payloads in the order they were logged. What a test does through `game.act` isn't among
 * them: the first test assigns index 3 that way, yet expects just the page's two assignments.
 */
const sent = ({ pc }: Simulator, action: string) =>
  pc.log.actions.filter((each) => each.action === action).map(({ payload }) => payload);

/**
 * Waits for the connection before showing the tab, so that a test starts with a page that has a
 * game to talk to. It is a full page load, which the favourites test uses to make the page read
 * its stored data again.
 */
async function open(page: Page, layout: string, tab: string, section = ''): Promise<void> {
  await page.goto(`/desktop/renderer.html?host=pc&nosplash=1&workspace=${layout}`);
  await expect(page.locator('#gameStateLine')).toContainText('Game connected');
  await show(page, tab, section);
}

// The layout goes into the title as well, because Playwright refuses two tests of the same title
// in one file.
for (const layout of ['tasks', 'classic']) {
  test(`a pin keeps the values of its moment, and takes a slot that is free now (${layout})`, async ({
    page,
    simulator,
  }) => {
    await open(page, layout, 'item-pool');
    await page.getByLabel('Search Item Pools').fill('common pistol');
    // 99 goes in, but the payload expected below carries level 70, so this also covers the cap on
    // the level.
    await page.locator('#itempoolLevel').fill('99');
    await page.getByLabel('Quantity').fill('4');
    await pinOf(page, 'spawnItempoolBtn').waitFor();
    // Index 3 is the first free slot when the page loads. Taking it behind the page's back, once
    // the pin button is there, shows that the slot is chosen at the click: the pin has to land on
    // index 4.
    await simulator.pc.game.act('quick_menu_assign_slot', { page: 0, slot: 3, action: 'open_bank' });
    await pinOf(page, 'spawnItempoolBtn').click();
    await expect(page.locator('#quickMenuAddTitle')).toHaveText('Add Common Pistol');
    expect(await barriers(page, '#quickMenuAddModal')).toEqual([]);
    await click(page, 'Add to Quick Menu');
    await expect(page.locator('#quickMenuStatus')).toHaveText('Pinned spawn_itempool to page 1, slot 5.');
    await expect(slots(page).nth(4)).toContainText('5. Common Pistol');
    expect(await barriers(page, '#tab-quick-menu')).toEqual([]);

    // Changes the form after pinning. Saving the slot's label must send the pinned count of 4
    // again, not the 9 that now stands in the form.
    await page.evaluate("itempoolCount.value = '9'");
    await page.locator('#quickMenuCustomLabel').fill('Pistols');
    await click(page, 'Save Slot');
    await expect(slots(page).nth(4)).toContainText('5. Pistols');
    const values = { itempool_name: 'ItemPool_Pistol_Common_1', itempool_level: 70, itempool_count: 4 };
    // Matching against an array also checks its length: one assignment from pinning and one from
    // saving, with the same values.
    expect(sent(simulator, 'quick_menu_assign_slot')).toMatchObject([
      { command_payload: values },
      { command_payload: values },
    ]);
    // Pinning a command must not run it.
    expect(sent(simulator, 'spawn_itempool')).toEqual([]);
  });
}

test('the editor follows the game without losing what is typed, or undoing what was changed there', async ({
  page,
  simulator,
}) => {
  const { game } = simulator.pc;
  await open(page, 'tasks', 'quick-menu');
  await slots(page).nth(7).click();
  await page.locator('#quickMenuCustomLabel').fill('Half a lab');
  // Fills the very slot whose label is being typed. The tile has to show the new command while the
  // unsaved text stays in its field.
  await game.act('quick_menu_assign_slot', { page: 0, slot: 7, action: 'open_bank' });
  await page.evaluate("document.dispatchEvent(new Event('visibilitychange'))");
  await expect(slots(page).nth(7)).toContainText('Open Bank');
  await expect(page.locator('#quickMenuCustomLabel')).toHaveValue('Half a lab');

  await game.act('quick_menu_assign_slot', { page: 0, slot: 8, action: 'max_sdu' });
  await page.getByLabel('Show rarity sliders in the F7 menu').click();
  await expect(page.locator('#quickMenuModulesStatus')).toHaveText('Rarity panel: equipped on F7');
  // Three slots are filled from the start, and the game added indexes 7 and 8, which makes 5. If
  // the toggle had written back a page read before index 8 was taken, the count would be 4.
  await expect(page.locator('#quickMenuPageSummary')).toHaveText('5 / 21 assigned');

  // A command run in the game counts as the last command too. Index 7 is still selected and now
  // holds Open Bank, hence the question before it is replaced.
  await game.act('travel_to_map', { travel_map: 'Tuba_P' });
  await click(page, 'Pin Last Command to Selected Slot');
  await expect(page.getByRole('dialog')).toContainText('Open Bank');
  await click(page, 'Replace');
  await expect(page.locator('#quickMenuStatus')).toHaveText('Pinned Travel to Map to page 1, slot 8.');
  // The single entry also shows that the half-typed label was never saved.
  expect(sent(simulator, 'quick_menu_assign_slot')).toMatchObject([
    { label_mode: 'basic', command_payload: { travel_map: 'Tuba_P' } },
  ]);
  await click(page, 'Toggle Lock Player');
  await expect(page.locator('#quickMenuLockStatus')).toContainText('Lock Player: ON → ');
  await click(page, 'Clear Current Page');
  await expect(page.getByRole('dialog')).toContainText('Clear all 21 slots on page 1?');
  await click(page, 'Clear Page');
  await expect(page.locator('#quickMenuPageSummary')).toHaveText('0 / 21 assigned');
});

test('a filled slot is given up only by whoever has just clicked it, and a free one is found on any page', async ({
  page,
  simulator,
}) => {
  const { game } = simulator.pc;
  // Reads the game's own menu on every call, so it shows what was really stored and not what the
  // page displays.
  const held = (slot: number) => slotAt(game.quickMenu(), { page: 0, slot });
  const status = page.locator('#quickMenuStatus');
  const pin = () => click(page, 'Pin Last Command to Selected Slot');
  await game.act('give_currency', { currency_kind: 'cash', amount: 5, target_player: '1|Ana' });
  await open(page, 'tasks', 'quick-menu');
  await expect(slots(page).first()).toContainText('Max All');
  // The first slot is selected without anyone having clicked it, so its command may not be
  // replaced without asking.
  await pin();
  await expect(page.getByRole('dialog')).toContainText('Max All');
  await click(page, 'Cancel');
  expect(held(0)?.action).toBe('max_all');

  // This slot is filled as well, but a click on it just before pinning stands in for the answer,
  // and no dialog comes.
  await slots(page).nth(1).click();
  await pin();
  await expect(status).toHaveText('Pinned Give Currency to page 1, slot 2.');
  // `toEqual` fails on extra keys, so the target player of the original command must be gone from
  // the pin.
  expect(held(1)?.payload).toEqual({ currency_kind: 'cash', amount: 5 });
  await game.act('open_bank', {});
  // The click was used up by the first pin. A second pin to the same slot has to ask again.
  await pin();
  await expect(page.getByRole('dialog')).toContainText('Give Currency');
  await click(page, 'Cancel');

  // A newer game no longer offers this command.
  await game.act('quick_menu_assign_slot', { page: 0, slot: 7, action: 'retired_command' });
  await click(page, 'Refresh From Game');
  await slots(page).nth(7).click();
  await page.locator('#quickMenuCustomLabel').fill('Old friend');
  await click(page, 'Save Slot');
  await expect(slots(page).nth(7)).toContainText('Old friend');
  expect(held(7)?.action).toBe('retired_command');

  // Fills what is still free on page 1, so that the dialog has to go on to page 2 for its first
  // empty slot.
  for (let slot = 0; slot < 21; slot++)
    if (!held(slot)) await game.act('quick_menu_assign_slot', { page: 0, slot, action: 'open_bank' });
  await show(page, 'item-pool');
  await pinOf(page, 'spawnItempoolBtn').click();
  await expect(page.locator('#quickMenuAddSlot option:checked')).toHaveText('Slot 1 — empty');
  await click(page, 'Add to Quick Menu');
  await expect(status).toHaveText('Pinned spawn_itempool to page 2, slot 1.');
});

test('what a paused game has only taken down is neither replaced nor undone', async ({ page, simulator }) => {
  const { faults, game } = simulator.pc;
  const held = () => [3, 4].map((slot) => slotAt(game.quickMenu(), { page: 0, slot })?.action);
  // Both kinds of write get the fault because the test mixes them: two pins, then a change to the
  // modules.
  for (const action of ['assign_slot', 'set_layout'])
    faults.set(`game.quick_menu_${action}.queued`, { value: 8000 });
  await open(page, 'tasks', 'item-pool');
  for (const slot of [4, 5]) {
    await show(page, 'item-pool');
    await pinOf(page, 'spawnItempoolBtn').click();
    // The second round must offer slot 5, so the pin that is merely queued already counts as
    // occupying slot 4.
    await expect(page.locator('#quickMenuAddSlot option:checked')).toHaveText(`Slot ${slot} — empty`);
    await click(page, 'Add to Quick Menu');
    await expect(page.locator('#quickMenuAddModal')).toBeHidden();
  }
  await page.getByLabel('Show rarity sliders in the F7 menu').click();
  await expect(page.locator('#quickMenuModulesStatus')).toHaveText('Rarity panel: equipped on F7');
  expect(held()).toEqual(['spawn_itempool', 'spawn_itempool']);
});

test('pools land near the player who is shown, and a run of many can be cancelled', async ({
  page,
  simulator,
}) => {
  await open(page, 'tasks', 'item-pool');
  const pools = page.locator('#tab-item-pool');
  await pools.getByLabel('Named spawn player').selectOption('1 | Ana');
  await pools.getByLabel('Spawn near').selectOption('selected');
  // Waits until the game itself has both settings. Spawning earlier could still use the previous
  // anchor.
  await expect
    .poll(() => simulator.pc.game.status())
    .toMatchObject({ spawn_anchor: 'selected', selected_player: 'Ana' });
  // Picks two entries with a gap between them; each becomes a `spawn_itempool` action of its own.
  await page.locator('#itempoolList').selectOption([{ index: 0 }, { index: 2 }]);
  await click(page, 'Spawn Selected Item Pool(s)');
  await expect(page.locator('#latestActivity')).toContainText('dropped near Ana.');
  expect(sent(simulator, 'spawn_itempool')).toHaveLength(2);

  await click(page, 'Spawn All Filtered');
  await expect(page.locator('#qeltBulkProgress')).toBeVisible();
  // A filtered run sends many names in one action, 200 in the first.
  expect(sent(simulator, 'spawn_itempool_all')[0]?.itempool_names).toHaveLength(200);
  await click(page, 'Cancel Bulk Spawn');
  await expect(page.locator('#itempoolOutput')).toContainText('cancelled');
  expect(await barriers(page, '#tab-item-pool')).toEqual([]);
});

test('favourites lead to their places, and survive a failed load and a refused save', async ({
  page,
  simulator,
}) => {
  const { faults, game } = simulator.pc;
  const [rows, summary] = [
    page.locator('#travelFavoriteRows button'),
    page.locator('#travelFavoriteSummary'),
  ];
  await open(page, 'tasks', 'map-travel', 'travel');
  await expect(page.locator('#travelMapList')).toHaveValue('Tuba_P');
  await page.getByLabel('Search Maps').fill('vision quest');
  await click(page, 'Add Station to Favorites');
  await expect(summary).toHaveText('Added station favorite.');

  faults.set('host.loadTravelFavorites.refuse', { value: 'The file is locked.' });
  await open(page, 'tasks', 'map-travel', 'travel');
  await expect(summary).toHaveText('Travel favorites failed to load: The file is locked.');
  // Adding a favourite after the failed load must not overwrite the stored list with the empty one
  // on screen. Both the earlier station and the new map are expected.
  faults.clear();
  await click(page, 'Add Map to Favorites');
  await expect(rows).toHaveText([/^\[Mission\] Vision Quest Start/, /^Tuba/]);

  faults.set('host.saveTravelFavorites.refuse', { value: 'The disk is full.', times: 1 });
  await click(page, 'Remove Favorite');
  await expect(summary).toHaveText('Travel favorites failed to save: The disk is full.');
  // The refused save has to put the removed row back.
  await expect(rows).toHaveCount(2);
  // A second try must not hit another favourite.
  await expect(rows.last()).toHaveAttribute('aria-pressed', 'true');
  // A double click travels to the favourite and also selects it, so the label edited next belongs
  // to this first row.
  await rows.first().dblclick();
  await expect.poll(() => game.map).toBe('Bespoke_VisionQuest');
  // A label of nothing but spaces counts as none, and the row falls back to the station's full
  // name.
  await page.locator('#travelFavoriteLabel').fill('  ');
  await click(page, 'Save Label/Note');
  await expect(rows.first().locator('strong')).toHaveText('Bespoke_VisionQuest.LT_DGN_VisionQuest_Start');
  await click(page, 'Travel to Selected Map');
  await expect.poll(() => game.map).toBe('Tuba_P');
  expect(await barriers(page, '#tab-map-travel')).toEqual([]);
});

test('a pin of Saved Items delivers their copies when the game fires it', async ({ page, simulator }) => {
  const { game } = simulator.pc;
  await storeItems(page, [{ id: 'a', name: 'Pump', group: 'Default', serial: '@Ugr1' }]);
  await open(page, 'tasks', 'serial-tools', 'saved');
  await page.locator('#tab-serial-tools').getByText('Quick Menu shortcuts').click();
  await page.locator('#bookmarkSelectAllBtn').click();
  await page.locator('#bookmarkSerialCopies').fill('2');
  await click(page, '+ QM Other Players');
  await click(page, 'Add to Quick Menu');
  await expect(slots(page).nth(3)).toContainText('4. Pump');
  const { action, payload } = slotAt(game.quickMenu(), { page: 0, slot: 3 })!;
  // Fires the pin with exactly what the slot holds, as the game would.
  await game.act(action, payload!);
  await game.act('read_inventory', {});
  const copies = game.party.map(({ backpack }) => backpack.filter(({ serial }) => serial === '@Ugr1').length);
  // The first party member is the player, who gets nothing from a pin for the others. The other
  // three get 2 copies each.
  expect(copies).toEqual([0, 2, 2, 2]);
});
