/*
 * Checks the mission editor, where a tree of mission sets and the YAML text show the same save. A
 * small save is loaded and the editor opened before each test. The tests then change missions in
 * the tree or by zone and look for the result in the tree, the text or both. Completing a zone
 * waits for template data, and holdTemplates stretches that wait so that a test can act in the
 * middle of it.
 */
import type { Page } from '@playwright/test';
import { barriers } from './barriers';
import { openSample, savedText } from './editor_save_page';
import { expect, test } from './fixtures';

/**
 * The leading zeros of the seed are deliberate test data: reading it as a number and writing it
 * back would give 7. The text ends inside local_sets, so further sets can be appended to it
 * directly.
 */
const SAVE = `state:
  seed: 007
missions:
  local_sets:
    missionset_main_beach:
      status: Active
      missions:
        mission_main_beach:
          status: Active
          objectives:
            reach_camp:
              status: dormant
        micro_detour:
          status: WaitingOnMission
`;

const yaml = (page: Page) => page.getByRole('textbox', { name: 'Decrypted YAML' });
const tree = (page: Page) => page.locator('#mission-editor-container');

/**
 * The button in the dialog has the same label as the one that opens it, so the second search is
 * limited to the dialog.
 */
async function confirm(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name }).click();
  await page.getByRole('dialog').getByRole('button', { name }).click();
}

/** Keeps completions waiting for their templates, and answers what lets them through. */
async function holdTemplates(page: Page): Promise<() => void> {
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Once released, the promise stays settled, so later template requests in the same test pass
  // without waiting.
  await page.route(/missions\.yaml\?cb=/, (route) => released.then(() => route.continue()));
  return release;
}

test.beforeEach(async ({ page }) => {
  await page.goto('/desktop/editor/index.html');
  // The input also takes plain YAML, so no encrypted file or ID is needed here.
  await page
    .getByLabel('Select .sav')
    .setInputFiles({ name: '1.yaml', mimeType: 'text/yaml', buffer: Buffer.from(SAVE) });
  await page.getByRole('button', { name: 'Mission State Editor' }).click();
});

test('missions are edited in the tree, which keeps its place', async ({ page }) => {
  const beach = page.getByRole('group', { name: 'mission_main_beach' });
  await expect(tree(page)).toContainText('Requires: missionset_main_prisonprologue — Prisonprologue');
  await expect(tree(page)).toContainText('Needs attention (2)');
  await beach.getByRole('button', { name: 'Details' }).click();
  // The choice reads as separate words, but the save must get the spelling with an underscore.
  await beach.getByLabel('reach_camp').selectOption('Completed Post Finished');
  await expect(yaml(page)).toContainText('status: Completed_PostFinished');
  expect(await barriers(page, '#save-mission-editor-content')).toEqual([]);

  await page.getByRole('group', { name: 'micro_detour' }).getByRole('button', { name: 'Remove' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  await expect(tree(page)).not.toContainText('micro_detour');
  await expect(yaml(page)).not.toContainText('micro_detour');

  await page.getByRole('button', { name: 'Main Missions' }).click();
  await page.getByRole('button', { name: 'Jump' }).click();
  await expect(beach).toBeInViewport();
  await beach.getByLabel('Status:').selectOption('Completed');
  await expect(tree(page)).toContainText('Completed: 1');
  // Changing the status updates the tree. The focus and the opened details have to survive that,
  // or keyboard users would lose their place.
  await expect(beach.getByLabel('Status:')).toBeFocused();
  await expect(beach.getByLabel('reach_camp')).toBeVisible();

  await page.getByLabel('Filter missions:').selectOption('dormant');
  await page.getByRole('button', { name: 'Main Missions' }).click();
  await page.getByRole('button', { name: 'Other (1 set)' }).click();
  // The only dormant entry in the save was reach_camp, which was completed above, so the filter
  // finds nothing in this set.
  await expect(tree(page).getByText('missionset_main_beach')).toHaveCount(0);
});

test('a set far down a long tree is there when it is jumped or scrolled to', async ({ page }) => {
  // The indentation is that of the sets in SAVE, so the result continues the same mapping.
  const set = (number: number) =>
    `    missionset_side_${number}:\n      missions:\n        errand_${number}:\n          status: Active\n`;
  const sets = Array.from({ length: 300 }, (_, at) => set(100 + at));
  // The 300 sets are numbered 100 to 399. In the last one, replace changes only the set's name to
  // missionset_dlc_last, and its mission stays errand_1.
  await openSample(page, SAVE + sets.join('') + set(1).replace('side_1', 'dlc_last'));
  await tree(page).getByRole('listitem').filter({ hasText: 'dlc_last' }).getByRole('button').click();
  // An exact name is needed because errand_1 is also the beginning of errand_100 and its
  // successors.
  const last = page.getByRole('group', { name: 'errand_1', exact: true });
  await expect(last).toBeInViewport();
  await last.getByLabel('Status:').selectOption('Completed');
  await expect(tree(page)).toContainText('Completed: 1');
  await expect(last).toBeInViewport();
  // A mission far from the visible part is not in the page at all. It appears only when its bundle
  // is scrolled to, here the twentieth, as nth counts from 0.
  await expect(page.getByRole('group', { name: 'errand_250' })).toHaveCount(0);
  await tree(page).locator('.mission-bundle').nth(19).scrollIntoViewIfNeeded();
  await expect(page.getByRole('group', { name: 'errand_250' })).toBeVisible();
});

// The second case expects null because match returns that, and not an empty list, when no line
// contains the typed sign.
for (const [place, line, marked] of [
  ['outside a late change go on where they were', 'seed: 007', ['  seed: 007 #']],
  ['inside a late change go nowhere', 'reach_camp:', null],
] as const)
  test(`keys typed ${place}`, async ({ page }) => {
    const release = await holdTemplates(page);
    await confirm(page, 'Skip / complete Main');
    // The cursor is placed while the completion is still held. The change then arrives under it,
    // and typing starts only after the status has appeared.
    await yaml(page).getByText(line).click();
    await page.keyboard.press('End');
    release();
    // The detour is no mission that the game data know, and goes on.
    await expect(page.locator('#save-preset-status')).toContainText('⚠️ Completed, except for missions');
    // A space and a hash sign begin a YAML comment, so the typed keys leave the save readable.
    // SAVE has no such sign of its own.
    await page.keyboard.type(' #');
    expect((await savedText(page)).match(/.*#.*/g)).toEqual(marked);
  });

test('sets are completed from templates and game data, and reset', async ({ page }) => {
  await expect(tree(page)).toContainText('— Beach');
  // A reset that overtook a completion would be undone by it.
  const release = await holdTemplates(page);
  await confirm(page, 'Complete Mountains');
  await expect(page.getByRole('button', { name: 'Reset Mountains' })).toBeDisabled();
  release();
  await expect(tree(page)).toContainText('Completed: 5');
  await expect(page.locator('#mission-editor-status')).toHaveText(
    '✅ Zone missions completed (template merge).',
  );
  // This objective is not in SAVE, so it can only have come from the template.
  expect(await savedText(page)).toContain('talk_to_contact:');
  // Only the game data know this one.
  await confirm(page, 'Complete Bounty Pack 5');
  await expect(tree(page)).toContainText('DLC Missions(1 set)');
  // The save has no set of this zone, so the reset reports that and has nothing to remove.
  await confirm(page, 'Reset Elpis');
  await expect(page.locator('.notification[data-type=error]')).toHaveText(
    '⚠️ No mission sets in save matched this zone.',
  );
  await confirm(page, 'Reset all missions');
  await expect(tree(page)).toContainText('No missions found in save file.');
  // Resetting the missions must leave the rest of the text as it was written, including the zeros
  // of the seed.
  await expect(yaml(page)).toContainText('seed: 007');
});
