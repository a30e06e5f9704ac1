/*
 * Takes one item through the whole chain in the German interface: pairing by camera, building,
 * delivery to one player, the inventory, a save file, and that save again after a reload. The
 * steps build on each other and cannot be reordered: the serial from the editor goes into the
 * delivery and the search, and the one read from the inventory goes into the save. What the pages
 * report is compared with the simulated PC and game, which the test reads directly.
 */
import { readFileSync } from 'node:fs';
import type { FrameLocator, Locator, Page } from '@playwright/test';
import { hostOf } from '../simulator/host/desktop_app';
import { SAMPLE_STEAM_ID } from '../simulator/sample_data/saves';
import { decryptSave } from '../simulator/services/save_format';
import { decodeSerial } from '../simulator/services/serial_format';
import { tapNext } from './buttons';
import { part } from './editor_builder_page';
import { test, expect as usualExpect } from './fixtures';
import { openIn } from './in_language';
import { photographOf, pointCameraAt } from './phone_camera';

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, actionTimeout: 90_000 });

/** All that the phone asks of the PC waits in one line, behind the game data. */
const expect = usualExpect.configure({ timeout: 90_000 });

const GERMAN: Record<string, string> = JSON.parse(
  readFileSync(new URL('../src/i18n/languages/de.json', import.meta.url), 'utf8'),
);

/** What a text reads in German. Finding a control by it proves that the control was translated. */
function german(english: string): string {
  // A text without an entry stops here with its English words in the message. Passed on as
  // undefined, the name would filter nothing, and `tap` would take the first button it met.
  expect(GERMAN[english], `the German for "${english}"`).toBeTruthy();
  return GERMAN[english]!;
}

/**
 * A name given as a string also matches longer names that contain it, so several buttons may fit;
 * the first one is tapped.
 */
const tap = (place: Page | FrameLocator | Locator, english: string) =>
  place
    .getByRole('button', { name: german(english) })
    .first()
    .tap();

test('in German, a paired phone builds an item, delivers it, finds it and keeps it in a save', async ({
  page: phone,
  browser,
  baseURL,
  storageState,
  simulator: { pc },
}) => {
  test.setTimeout(300_000);
  // The tools are a frame in the phone page, and the editor is a frame in the tools. These
  // locators look their frames up anew at each use, so they can be made before the frames exist
  // and still work after the reload in the last step.
  const tools = phone.frameLocator('#desktopToolsFrame');
  const editor = tools.frameLocator('#editorFrame');
  const errors: string[] = [];
  phone.on('pageerror', ({ message }) => errors.push(message));

  async function openTools(): Promise<void> {
    await expect(phone.locator('#connectionBadge')).toHaveText('ONLINE');
    await phone.locator('[data-nav="home"]').first().tap();
    await tap(phone, 'Open all Windows tools');
    await expect(tools.locator('#bridgeSummary')).toContainText('Spieler: 4');
  }

  async function openTask(english: string): Promise<void> {
    await tools.locator('#appFinderInput').fill(german(english));
    await tools.getByRole('listbox').getByText(german(english), { exact: true }).first().tap();
  }

  async function openEditor(tab: string): Promise<void> {
    await openTask('Dorv Editor');
    await expect(editor.locator('#dataStatusIndicator')).toHaveClass(/success/);
    await tools.locator('#editorTabChoice').selectOption(tab);
  }

  await test.step('the phone’s camera reads the code from the PC’s screen', async () => {
    const desktop = await browser.newPage({
      baseURL,
      storageState,
      hasTouch: true,
      viewport: { width: 1280, height: 800 },
    });
    await openIn(desktop, 'de', '/desktop/renderer.html?host=pc&nosplash=1&workspace=classic');
    await tap(desktop, 'Gateway');
    await expect(desktop.locator('#mobileGatewayCode')).toHaveText(pc.pairing.code);
    const picture = await photographOf(desktop.locator('#mobileGatewayQr'));
    await desktop.close();

    await openIn(phone, 'de', '/');
    await pointCameraAt(phone, picture);
    await tap(phone, 'Set up connection');
    await tap(phone, 'Scan QR to pair');
    await openTools();
  });

  const serial = await test.step('a legendary shield is built', async () => {
    await openEditor('trueforge-tab');
    await tap(editor.locator('#rootsContent'), 'Shields');
    const card = editor.locator('#rootsContent .root-item[data-root-key="tor_shield"]');
    await tapNext(card.locator('.root-header-clickable'));
    await tapNext(part(card, 'comp_05_legendary_glasshouse'));
    const needed = card.locator('.dep-table.is-needed .dep-item.selectable:not(.selected)');
    await needed.first().waitFor();
    // `count` does not wait, so without the `waitFor` before it the loop could end before the
    // needed parts are shown. The locator is evaluated afresh each round: a part that gets
    // selected drops out, parts that become needed join in, and the loop ends when none is left.
    while (await needed.count()) await needed.first().tap();
    await editor.locator('#outputLevel').fill('33');
    await expect(editor.locator('#finalOutputString')).toHaveValue(/^\d+, 0, 1, 33\|/);
    await expect(editor.locator('#finalOutputBase85')).toHaveValue(/^@U/);
    const built = await editor.locator('#finalOutputBase85').inputValue();
    // The simulator's own decoder must turn the short form back into exactly the text shown beside
    // it, so the two outputs describe the same item.
    await expect(editor.locator('#finalOutputString')).toHaveValue(decodeSerial(built));
    return built;
  });

  await test.step('it is delivered to Ana, and to nobody else', async () => {
    await openTask('Give Items by Serial');
    const panel = tools.locator('[data-qelt-panel="boost-serial"]');
    await panel.locator('#boostSerialText').fill(serial);
    await panel.locator('#boostSerialTargetSelect').selectOption('1 | Ana');
    await expect(tools.locator('#bridgeSummary')).toContainText('Ana');
    await panel.locator('[data-boost-serial-mode="selected"]').tap();
    const owners = () => {
      pc.game.clock.skip(60_000);
      pc.game.status();
      // Gives a name once for each matching item, so `['Ana']` also rules out a double delivery,
      // which would read `['Ana', 'Ana']`. Each poll first moves the game's clock on by 60_000 and
      // asks for its status.
      return pc.game.party.flatMap(({ name, backpack }) =>
        backpack.filter((item) => item.serial === serial).map(() => name),
      );
    };
    await expect.poll(owners).toEqual(['Ana']);
  });

  const found = await test.step('it is found in her inventory', async () => {
    await openTask('Inventory');
    await tools.locator('#invTargetSelect').selectOption('1 | Ana');
    await tap(tools, 'Refresh Inventory');
    await expect(tools.locator('#invReading')).toContainText('Ana');
    await tools.locator('#invSearch').fill(serial);
    const tile = tools.locator('#invBackpackGrid .inv-item-card');
    await expect(tile).toHaveCount(1);
    await tile.locator('.inv-pick').tap();
    await expect(tools.locator('#invDetailTitle')).toContainText('Glass House');
    // Hands on what the inventory shows, not what the editor built; the save is later searched for
    // the built serial, so both must agree.
    return tools.locator('#invDetailSerial').inputValue();
  });

  await test.step('it is put into a save on the PC', async () => {
    await openEditor('save-editor-tab');
    await editor.locator('#save-file-input').tap();
    // The choice of a file appears in the phone page itself, two frames above the editor whose
    // field was tapped.
    await tap(phone, 'PC save folders');
    for (const name of ['Ordner: client', '1.sav']) await tapNext(phone.getByRole('button', { name }));
    await expect(editor.locator('#save-decrypt-status')).toContainText('✅');
    await tap(editor, '📍 Backpack Items');
    await editor.locator('#add-to-backpack-serial-input').fill(found);
    await tapNext(editor.getByRole('button', { name: german('📦 Add to Backpack') }));
    await editor.locator('#overwrite-save-btn').tap();
    await tap(editor.getByRole('dialog'), 'Overwrite');
    await expect(editor.locator('#save-encrypt-status')).toHaveText(/^✅ .*1\.sav.* überschrieben/);
    // Goes past the status text: the file is read from the simulated PC and decrypted, so a
    // success message without a written item would still fail.
    const { files } = hostOf(pc);
    expect(decryptSave(files.read(files.find('\\1.sav')[0]!), SAMPLE_STEAM_ID)).toContain(serial);
  });

  await test.step('after a restart of the phone the save holds it, as an item that the game accepts', async () => {
    // Nobody scans a code again after this, so the phone must come back ONLINE with the pairing it
    // has kept.
    await phone.reload();
    await openTools();
    await openEditor('save-editor-tab');
    await tap(editor, 'Reopen last save');
    await tapNext(editor.getByRole('button', { name: german('📍 Backpack Items') }));
    await editor.locator('#backpack-search-input').fill(serial);
    const card = editor.locator('.backpack-slot-item');
    await expect(card).toHaveCount(1);
    await expect(card).toContainText(/Glass House.*33/);
    await expect(card.locator('.save-inv-validity-indicator')).toHaveText(german('Valid'));
  });
  expect(errors).toEqual([]);
});
