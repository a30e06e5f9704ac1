/*
 * Tests how the builder tabs of the desktop editor react to picks, searches, late game data and
 * jumps to unique items. The tests reach a root's card through its section and then work on the
 * slots inside it. Locators are resolved anew at each use, so a card or slot found once can still
 * be checked after the page has redrawn it. Faults and routes that must act on loading are set
 * before openBuilder is called.
 */
import type { Locator, Page } from '@playwright/test';
import { barriers } from './barriers';
import { openBuilder, part } from './editor_builder_page';
import { expect, test } from './fixtures';

const builder = (page: Page) => page.locator('#trueforge-tab');
/**
 * The attribute has to match exactly, so barrel does not pick up barrel_acc as well.
 */
const slot = (card: Locator, name: string) => card.locator(`[data-dep-table="${name}"]`);
const cardOf = (tab: Locator, key: string) => tab.locator(`.root-item[data-root-key="${key}"]`);

/**
 * The section is opened before its card is clicked. hasText looks for a substring without regard
 * to case, so a section name that also occurs in another header would match twice and make the
 * click fail.
 */
async function openCard(page: Page, section: string, key: string): Promise<Locator> {
  await builder(page).locator('.manufacturer-header', { hasText: section }).click();
  const card = cardOf(builder(page), key);
  await card.locator('.root-header').click();
  return card;
}

test('a card asks for the parts that are missing and says why others are refused', async ({ page }) => {
  await openBuilder(page, 'Vuzed Item Builder');
  const card = await openCard(page, 'Shotgun', 'jak_sg');
  const needed = card.locator('.still-needed');
  await expect(needed).toHaveText('Still needed:Inventory Comp (Rarity)');

  await part(card, 'comp_04_epic').click();
  await expect(slot(card, 'inv_comp').locator('.dep-item')).toHaveCount(1);
  // Focus must stay on the picked part, or a keyboard user would have to find the way back to the
  // slot after each pick.
  await expect(part(card, 'comp_04_epic')).toBeFocused();
  await slot(card, 'barrel').getByText('part(s) hidden').click();
  await expect(slot(card, 'barrel').locator('.vuzed-hidden-reason-card').first()).toContainText(
    'Missing: uni_',
  );
  expect(await barriers(page, '#trueforge-tab')).toEqual([]);

  // The line leads to each slot in turn, where the keyboard picks the first part.
  while (await needed.getByRole('button').count()) {
    // The first button left in the line is taken each round, so the loop ends when the picks have
    // emptied it. A slot that stayed in the line after its pick would keep the loop going until
    // the test's time limit.
    await needed.getByRole('button').first().click();
    await card.locator('.is-needed .dep-item:not(.selected)').first().press('Enter');
  }
  await expect(needed).toHaveText('Every required slot is filled.');

  await slot(card, 'barrel_acc').locator('.dep-item:not(.selected)').first().click();
  // Clicking the selected barrel takes it out again. The barrel_acc part picked just before now
  // lacks what it depends on: it stays in the card, marked invalid, and the barrel returns to the
  // line of needed slots.
  await slot(card, 'barrel').locator('.selected').click();
  await expect(card.locator('.invalid-selected').first()).toContainText('Missing dependencies: barrel_');
  await expect(needed).toContainText('Barrel');
});

test('the search of a long slot finds parts by their skills and outlasts a pick', async ({ page }) => {
  await openBuilder(page, 'Vuzed Item Builder');
  const card = await openCard(page, 'ClassMods', 'classmod_paladin');
  const passives = slot(card, 'passive_points');
  const name = await passives.locator('.dep-item-head > span').first().innerText();
  // The name comes from the page, so the search fits whichever passive stands first. Upper case
  // checks that the search ignores case.
  await passives.getByRole('searchbox').fill(`tier_1 ${name.toUpperCase()}`);
  const shown = passives.locator('.dep-item:visible');
  await expect(passives).toContainText('Showing');
  // count() does not wait, so the text "Showing" is awaited first. Otherwise the number could be
  // taken before the filter has worked.
  const before = await shown.count();
  // Parts that do not match are hidden but remain in the DOM, so the total without :visible still
  // counts them.
  expect(before).toBeLessThan(await passives.locator('.dep-item').count());
  await slot(card, 'class_mod_body').locator('.dep-item').first().click();
  await expect(shown).toHaveCount(before);
});

test('game data that come late close nothing, and take away no field in which somebody types', async ({
  page,
  simulator,
}) => {
  // Without a times entry the fault lasts until clear() is called, which lets the test choose the
  // moment at which the data arrive.
  simulator.pc.faults.set('game-data.inv6.status', {});
  await openBuilder(page, 'Vuzed Item Builder');
  const shields = builder(page).locator('.manufacturer-header', { hasText: 'Shields' });
  // This section is opened just to see at the end that the late data have not closed it.
  await shields.click();
  const card = await openCard(page, 'ClassMods', 'classmod_paladin');
  const search = slot(card, 'passive_points').getByRole('searchbox');
  await search.click();
  await page.keyboard.type('tier');
  simulator.pc.faults.clear();
  await expect(page.locator('#dataStatusIndicator')).toContainText('ready');
  // Half the word is typed before the data are ready and half after. Had the redraw replaced the
  // field, "_1" would have gone elsewhere and the value would not read tier_1.
  await page.keyboard.type('_1');
  await expect(search).toHaveValue('tier_1');
  // Whoever has done typing gets the new list.
  await search.press('Enter');
  await expect(search).toHaveValue('');
  await expect(shields).toHaveAttribute('aria-expanded', 'true');
});

test('Quick Access shows a unique item in one builder and picks it in the other', async ({ page }) => {
  await openBuilder(page, 'Vuzed Item Builder');
  const key = 'comp_05_legendary_papertiger';
  const field = builder(page).getByRole('combobox', { name: 'Search legendary' });
  // The category is set to one that does not hold the item, so the same search finds nothing here
  // and succeeds once "All" is chosen.
  await builder(page).getByRole('button', { name: 'Shield', exact: true }).click();
  await field.fill('paper tiger');
  await expect(builder(page).getByText('No matches.')).toBeVisible();
  await builder(page).locator('.unique-quick-access-category', { hasText: 'All' }).click();
  expect(await barriers(page, '#uniqueQuickAccessPanel')).toEqual([]);
  await field.press('ArrowDown');
  await field.press('Enter');
  await expect(part(builder(page), key)).toBeInViewport();
  // The jump in this builder just scrolls to the part; a selected item would mean that it had also
  // changed the build.
  await expect(builder(page).locator('.dep-item.selected')).toHaveCount(0);

  await page.locator('.tab-button[data-tab="item-editor-tab"]').first().click();
  const modded = page.locator('#item-editor-tab');
  await modded.getByRole('combobox', { name: 'Search legendary' }).fill('paper tiger');
  await modded.getByRole('option', { name: 'Paper Tiger' }).click();
  // The output must end in a double bar and one number in braces, as in "18, 0, 1, 50|| {7}|",
  // which shows that the pick has reached it.
  await expect(page.locator('#mi_finalOutputString')).toHaveValue(/^18, .*\|\| \{\d+\}\|$/);
});

test('advanced mode shows the files, the rules of a root and the dependency tables', async ({ page }) => {
  await openBuilder(page, 'Vuzed Item Builder');
  // While a filechooser listener is attached, Playwright intercepts file dialogs, so no native one
  // can open over the page during the five clicks.
  page.on('filechooser', () => {});
  await page.locator('#dataStatusIndicator').click({ clickCount: 5 });
  const tab = builder(page);
  await expect(page.locator('#statRoots')).toHaveText('99');
  await tab.getByText('Duplicated Items Between Files:').click();
  await expect(tab.getByText('shared items').first()).toContainText('↔');

  await page.locator('#typeFilter').selectOption("inv'Weapon_SG'");
  // The single digit is deliberate in the pattern: the filter has to leave fewer than ten of the
  // 99 roots.
  await expect(tab.locator('.roots-header-controls')).toContainText(/^\d of 99 Items Available/);
  await tab.locator('.manufacturer-header', { hasText: 'Jakobs' }).click();
  await tab.locator('.category-header:visible').click();
  const card = cardOf(tab, 'jak_sg');
  await card.locator('.root-header').click();
  await card.getByText('Part Type Selection Rules').click();
  await expect(card.locator('.rules-block', { hasText: 'comp_05_legendary_papertiger' })).toContainText(
    'Available Parts (1):',
  );
  expect(await barriers(page, '#trueforge-tab')).toEqual([]);

  await tab.getByRole('button', { name: 'Dependency Tables' }).click();
  const tables = page.locator('#tablesContent');
  for (const name of [/^barrel Table ID/, /^part_barrel_01 \(/, /^JAK \(/])
    await tables.getByRole('button', { name }).click();
  await expect(tables.locator('.table-entry', { hasText: 'jak_sg.part_barrel_01' })).toContainText(
    'SerialID: 18:',
  );
});

test('search results follow new game data, and a jump gets past the type filter', async ({ page }) => {
  // Requests with inv4 in their address fail, so the page starts with a gap in its data.
  await page.route(/inv4/, (route) => route.abort());
  await openBuilder(page, 'Vuzed Item Builder');
  page.on('filechooser', () => {});
  await page.locator('#dataStatusIndicator').click({ clickCount: 5 });
  await page.locator('#searchInput').fill('classmod_');
  await page.locator('#searchInput').press('Enter');
  const found = page.locator('#searchContent');
  await cardOf(found, 'classmod_paladin').locator('.root-header').click();
  // The count of zero means something because another result has just been opened: the list is
  // there and lacks this root.
  await expect(cardOf(found, 'classmod_robodealer')).toHaveCount(0);

  await page.unroute(/inv4/);
  await page.locator('#serialInput').fill('404, 0, 1, 50| 2, 7|| {1}|');
  await page.locator('#validateSerialBtn').click();
  await expect(cardOf(found, 'classmod_robodealer')).toBeVisible();
  // The new data must add the missing card without folding up the one that was already open.
  await expect(cardOf(found, 'classmod_paladin')).toHaveClass(/expanded/);

  // The chosen type does not cover the part sought next, so the jump has to reach past the filter
  // to show it.
  await page.locator('#typeFilter').selectOption("inv'energy_shield'");
  await builder(page).getByRole('combobox', { name: 'Search legendary' }).fill('paper tiger');
  await builder(page).getByRole('option', { name: 'Paper Tiger' }).click();
  await expect(part(builder(page), 'comp_05_legendary_papertiger')).toBeInViewport();
});
