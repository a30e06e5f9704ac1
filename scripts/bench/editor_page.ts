/*
 * Measures how long the editor blocks the page while it decrypts and shows a large save, and then
 * while someone types in it. The save is encrypted here and chosen as a file; the clock starts
 * only at the press of the decrypt button. Typing needs the opened text, so the two measurements
 * have to keep this order.
 */
import { SAMPLE_STEAM_ID, SAVE_SIZES, sampleSave } from '../../simulator/sample_data/saves';
import { encryptSave } from '../../simulator/services/save_format';
import type { Figure } from '../bench';
import { longestPause, withLivePage } from '../live_page';

export const title = 'The editor with a 2 MB save, in a browser';

export function run(): Promise<Figure[]> {
  // Encrypted for the same account id that is filled in below; with another one the decryption
  // would not succeed.
  const buffer = encryptSave(sampleSave(SAVE_SIZES.large), SAMPLE_STEAM_ID);
  return withLivePage(async (page) => {
    await page.goto('/desktop/editor/index.html');
    // Without an account id the file is only chosen: handing it over costs the page time that no user spends.
    const file = { name: '2.sav', mimeType: 'application/octet-stream', buffer };
    await page.getByLabel('Select .sav').setInputFiles(file);
    await page.getByLabel('Steam ID or Epic ID').fill(SAMPLE_STEAM_ID);
    const text = page.locator('.cm-content');
    // The text, the message of success and another half second are all waited for, so that work
    // done after the text appears is watched too.
    const opening = await longestPause(page, async () => {
      await page.locator('#decrypt-save-btn').click();
      await text.filter({ hasText: 'char_name' }).waitFor();
      await page.locator('#save-decrypt-status', { hasText: 'successfully' }).waitFor();
      await page.waitForTimeout(500);
    });
    // Puts the cursor at the end of a line that surely exists. The 32 characters then come 20 ms
    // apart, which makes about 0.6 s of typing.
    await text.getByText('char_name').click();
    await page.keyboard.press('End');
    const typing = await longestPause(page, () =>
      page.keyboard.type(' and thirty more letters at once', { delay: 20 }),
    );
    return [
      { name: 'longest pause while it opens', value: opening, unit: 'ms', limit: 100 },
      { name: 'longest pause while typing', value: typing, unit: 'ms', limit: 50 },
    ];
  });
}
