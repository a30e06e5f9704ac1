/*
 * Drives the editor page and checks how game data get into it: by the automatic load, by files or
 * a folder picked by hand, and by a later request for the add-on. The status that the page
 * publishes (file count, roots, add-on flag) shows which data won after a step. Simulator faults,
 * route handlers and replaced browser functions fail or delay chosen files, so that a test decides
 * in which order loads end. Such hooks have to be in place before the step that sets off the load.
 */
import type { Page, Route } from '@playwright/test';
import { sampleTables } from '../simulator/sample_data/game_data/files';
import { JUDGED_ITEMS } from '../simulator/sample_data/judged_items';
import { fileNameOfKey } from '../src/desktop/editor/gamedata/load/file_set';
import { barriers } from './barriers';
import { button, click } from './buttons';
import { expect, test } from './fixtures';

/**
 * What the page reports about its data. When no source could be loaded, roots is null and not 0.
 */
interface Status {
  loaded: boolean;
  fileCount: number;
  roots: number | null;
  pack4RavorLoaded: boolean;
}

interface EditorWindow {
  getTrueforgeDatasetStatus(): Status;
  ensurePack4RavorLoaded(): Promise<boolean>;
}

const header = (page: Page) => page.locator('#dataStatusIndicator');
const builder = (page: Page) => page.locator('#trueforge-tab');
const statusOf = (page: Page) =>
  page.evaluate(() => (window as unknown as EditorWindow).getTrueforgeDatasetStatus());

/** A file of the sample game, as the user has it on disk. */
const file = (key: string, name = `Ravor-Data-${key}.json`) => ({
  name,
  mimeType: 'application/json',
  buffer: Buffer.from(JSON.stringify(sampleTables().get(key))),
});

/** Five clicks on the header lead to advanced mode and ask for files. */
async function pick(page: Page, ...files: ReturnType<typeof file>[]): Promise<void> {
  // The wait starts before the click, or the chooser event could pass unseen. Called without files
  // it makes an empty choice, which serves to reach advanced mode alone.
  const chooser = page.waitForEvent('filechooser');
  await header(page).click({ clickCount: 5 });
  await (await chooser).setFiles(files);
}

/** The next request for an address, which waits until the test lets it go. */
const held = (page: Page, address: RegExp) =>
  new Promise<Route>((resolve) => void page.route(address, resolve, { times: 1 }));

test('the game data load by themselves, and the files that fail come later', async ({ page, simulator }) => {
  simulator.pc.faults.set('game-data.ui_stat0.cut', {});
  simulator.pc.faults.set('game-data.inv6.page', {});
  simulator.pc.faults.set('game-data.challenge4.status', { value: 500 });
  await page.goto('/desktop/editor/index.html');
  // Each of the three files has a fault of its own kind, and none of them keeps the rest from
  // loading: 57 - 3 = 54 files, with the full 99 roots.
  await expect(header(page)).toHaveText('⚠️ 3 of 57 data files missing');
  expect(await statusOf(page)).toEqual({ loaded: true, fileCount: 54, roots: 99, pack4RavorLoaded: true });
  await expect(page.getByRole('group', { name: 'Missing game data' })).toContainText('Some game data');
  // A preset would call the add-ons' challenges completed.
  expect(await page.evaluate('RAVOR_CHALLENGE_LIST_COMPLETION_IDS')).toEqual([]);
  // The faults go first, or the second try would fail like the first.
  simulator.pc.faults.clear();
  await click(page, 'Try again');
  await expect(header(page)).toHaveText('✅ Trueforge / Ravor JSON ready');
  await expect(button(page, 'Try again')).toBeHidden();
  expect(await statusOf(page)).toMatchObject({ fileCount: 57 });
  expect(await page.evaluate('RAVOR_CHALLENGE_LIST_COMPLETION_IDS')).toHaveLength(6);
});

test('what a break of the line has cut off comes by itself, and nothing is judged before', async ({
  page,
}) => {
  // Counts requests while the line is down: numbers 1 and 2 go through, later ones are aborted.
  // Once isBack is true the || stops there and the counting ends. Of 58 files 2 have come, so the
  // header reports 56 missing.
  let asked = 0;
  let isBack = false;
  // The two files by which the page knows its source have come.
  await page.route(/file=/, (route) => (isBack || ++asked <= 2 ? route.continue() : route.abort()));
  await page.goto('/desktop/editor/index.html');
  await expect(header(page)).toHaveText('⚠️ 56 of 58 data files missing');
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  const card = page.locator('#serialValidationResult');
  await page.locator('#serialInput').fill(JUDGED_ITEMS.find(({ line }) => line.startsWith('404'))!.line);
  await click(page, 'Decode & Validate');
  await expect(card).toContainText('Not checked');
  // From here on requests go through. Nothing more is clicked, so both the reload and the new
  // verdict on the item already shown must come from the page itself.
  isBack = true;
  await expect(header(page)).toHaveText('✅ Trueforge / Ravor JSON ready');
  await expect(card).toContainText('Critical Rules: ✓ Pass');
});

test('without game data an item waits for them, and the way to load them is at hand', async ({
  page,
  simulator,
}) => {
  simulator.pc.faults.set('game-data.missing', {});
  await page.goto('/desktop/editor/index.html?qeltShell=1#trueforge-tab');
  const help = page.getByRole('group', { name: 'Missing game data' });
  await expect(help).toContainText('The game data have not loaded.');
  await page.locator('#serialInput').fill(JUDGED_ITEMS[0]!.line);
  await button(page, 'Decode & Validate').press('Enter');
  await expect(help).toBeFocused();
  expect(await barriers(page, '#missingData')).toEqual([]);
  const chooser = page.waitForEvent('filechooser');
  await click(page, 'Choose files');
  // The item was entered before there were data. It has to be decoded now without a second press
  // of the button, and one inventory file is enough for that.
  await (await chooser).setFiles([file('inv0')]);
  await expect(page.locator('#serialValidationResult')).toContainText('Decoded Serial');
  await expect(help).toBeHidden();
});

test('a plain folder beside the page will do, whatever its server says to other addresses', async ({
  page,
}) => {
  const folder = new Map([...sampleTables()].map(([key, table]) => [fileNameOfKey(key), table]));
  await page.route(/vuzeditems|ravor_data_proxy|\/json\//i, (route) => {
    const { pathname } = new URL(route.request().url());
    // An address outside the folder gives null, hence an empty name and no table. The answer is
    // then an HTML page with status 200, so the status does not tell the page that a file is
    // missing.
    const [, name = ''] = /^\/desktop\/editor\/VuzedItems\/([^/]+)$/.exec(pathname) ?? [];
    const table = folder.get(name);
    return route.fulfill(table ? { json: table } : { contentType: 'text/html', body: '<h1>Welcome</h1>' });
  });
  await page.goto('/desktop/editor/index.html');
  await expect(header(page)).toHaveText('✅ Trueforge / Ravor JSON ready');
  expect(await statusOf(page)).toMatchObject({ fileCount: 57, roots: 99 });
});

test('without a file that makes a source, the page says which one it lacks', async ({ page, simulator }) => {
  // Unlike the files that fail in the first test, inv0 is indispensable: without it nothing counts
  // as loaded.
  simulator.pc.faults.set('game-data.inv0.missing', {});
  await page.goto('/desktop/editor/index.html');
  await expect(header(page)).toHaveText('❌ Ravor JSON not loaded (Ravor-Data-inv0.json is missing)');
  expect(await statusOf(page)).toEqual({ loaded: false, fileCount: 0, roots: null, pack4RavorLoaded: false });
});

test('files picked by hand replace the data, broken ones leave them; an add-on comes when it is needed', async ({
  page,
}) => {
  const errors: string[] = [];
  // The browser reports each place that lacks the file that the game lacks too.
  page.on('console', (message) => {
    const { url } = message.location();
    if (message.type() === 'error' && !url.includes('skilltrees_data6')) errors.push(message.text());
  });
  await page.goto('/desktop/editor/index.html');
  await expect(header(page)).toContainText('ready');
  expect(errors).toEqual([]);
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();

  // An intact inv4 goes along with a cut-off inv0. One broken file spoils the whole choice, so the
  // 57 files from before stay.
  await pick(page, file('inv4'), { ...file('inv0'), buffer: Buffer.from('{ "inv": ') });
  await expect(header(page)).toHaveText('❌ Trueforge JSON failed to load');
  await expect(builder(page).getByRole('alert')).toContainText('Error loading files: Ravor-Data-inv0.json: ');
  expect(await statusOf(page)).toMatchObject({ fileCount: 57, roots: 99 });

  await pick(page, file('inv0'));
  await expect(header(page)).toContainText('ready');
  await expect(builder(page).getByRole('alert')).toBeHidden();
  // A good choice replaces the data instead of adding to them: 57 files become 1, and the roots
  // fall from 99 to 97.
  expect(await statusOf(page)).toMatchObject({ fileCount: 1, roots: 97, pack4RavorLoaded: false });

  const isLoaded = await page.evaluate(() => (window as unknown as EditorWindow).ensurePack4RavorLoaded());
  expect(isLoaded).toBe(true);
  // The add-on, in contrast, joins the picked data: 10 more files make 11, and 2 more roots bring
  // 97 back to 99.
  expect(await statusOf(page)).toMatchObject({ fileCount: 11, roots: 99, pack4RavorLoaded: true });
});

test('an inventory without items is refused, an empty entry passed over, and a name alone is no add-on', async ({
  page,
}) => {
  const holding = (key: string, content: unknown) => ({
    ...file(key),
    buffer: Buffer.from(JSON.stringify(content)),
  });
  await page.goto('/desktop/editor/index.html');
  await expect(header(page)).toContainText('ready');
  await pick(page, holding('ui_stat0', {}));
  await expect(page.locator('.notification')).toContainText('No items in Ravor-Data-ui_stat0.json.');
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  // Three shapes without a list of entries: a text, an object, and no entries at all. They are
  // refused for their shape, whereas the well-formed but empty tables in the next loop are refused
  // for having no items.
  for (const [name, inventory] of [
    ['inv0', { inv: { records: [{ entries: 'none' }] } }],
    ['inv6', { note: 'read by the worker', inv: { records: [{ entries: {} }] } }],
    ['inv4', { inv: { records: [{ items: [] }] } }],
  ] as const) {
    await pick(page, holding(name, inventory));
    await expect(builder(page).getByRole('alert')).toContainText(
      `Ravor-Data-${name}.json: The inventory holds no list`,
    );
    expect(await statusOf(page)).toMatchObject({ roots: 99 });
  }

  for (const [name, content] of [
    ['inv0', { inv: { records: [] } }],
    ['ui_stat0', { ui_stat: { records: [] } }],
  ] as const) {
    await pick(page, holding(name, content));
    await expect(builder(page).getByRole('alert')).toContainText(`No items in Ravor-Data-${name}.json.`);
    expect(await statusOf(page)).toMatchObject({ fileCount: 57, roots: 99 });
  }

  // Parsing gives a copy, so the sample tables stay as they are. The null put in front has to be
  // skipped without costing a root: 97, as for the plain inv0. The file named inv4 holds nothing,
  // so the add-on does not count as loaded.
  const withGap = JSON.parse(file('inv0').buffer.toString());
  withGap.inv.records[0].entries.unshift(null);
  await pick(page, holding('inv0', withGap), holding('inv4', {}));
  // Reading goes on after the files are handed over, so the status is polled until it changes.
  await expect.poll(() => statusOf(page)).toMatchObject({ roots: 97, pack4RavorLoaded: false });
});

test('the add-on waits for the automatic load, and a late failure leaves newer data alone', async ({
  page,
}) => {
  // A Promise runs its executor at once, so release is the real function before the route is set
  // up.
  let release = () => {};
  const waiting = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(/inv_name_part0/, async (route) => {
    await waiting;
    await route.continue();
  });
  await page.goto('/desktop/editor/index.html');
  // The promise is stored in a property of window. If it were returned directly, evaluate would
  // wait for it and release() would not be reached.
  await page.evaluate(() =>
    Object.assign(window, { asked: (window as unknown as EditorWindow).ensurePack4RavorLoaded() }),
  );
  release();
  expect(await page.evaluate('asked')).toBe(true);

  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  // Reading slow.json hangs until failSlowFile is called, while other files are read as usual. It
  // takes a function, not an arrow, for this to be the File.
  await page.evaluate(() => {
    const read = File.prototype.arrayBuffer;
    File.prototype.arrayBuffer = function () {
      if (this.name !== 'slow.json') return read.call(this);
      return new Promise((_, failSlowFile) => Object.assign(window, { failSlowFile }));
    };
  });
  await pick(page, file('inv0', 'slow.json'));
  await pick(page, file('inv0'));
  await expect.poll(() => statusOf(page)).toMatchObject({ fileCount: 1 });
  // Rejects the older read and then waits for an animation frame, so that the page has had a
  // chance to react before the checks that nothing changed.
  await page.evaluate('failSlowFile(new Error("gone")), new Promise(requestAnimationFrame)');
  await expect(header(page)).toContainText('ready');
  await expect(builder(page).getByRole('alert')).toBeHidden();
});

test('files picked while a source or the add-on is still awaited stay, whatever comes of that', async ({
  page,
}) => {
  const asked = held(page, /itempool0/);
  await page.goto('/desktop/editor/index.html');
  const search = await asked;
  await pick(page, file('inv0'));
  await expect(header(page)).toContainText('ready');
  await search.continue();
  // The add-on waits for the automatic load.
  await page.evaluate(() => (window as unknown as EditorWindow).ensurePack4RavorLoaded());
  // 1 picked file and 10 of the add-on. Had the automatic load won, its 57 files would be counted.
  expect(await statusOf(page)).toMatchObject({ fileCount: 11 });

  // Picking again drops the add-on, so that the loop has something left to download.
  await pick(page, file('inv0'));
  await expect.poll(() => statusOf(page)).toMatchObject({ fileCount: 1 });
  // Two ways for the add-on to come too late: its download fails after a newer choice, or it
  // succeeds after one. Both times the answer is false and the file count stays that of the
  // choice, 2 and then 1.
  for (const [late, end, files] of [
    [/file=inv4/, 'abort', ['inv0', 'inv_name_part0']],
    [/file=inv_stat4/, 'continue', ['inv0']],
  ] as const) {
    const addOn = held(page, late);
    // Not awaited yet, since it cannot end while its download is held.
    const loading = page.evaluate(() => (window as unknown as EditorWindow).ensurePack4RavorLoaded());
    const download = await addOn;
    await pick(page, ...files.map((key) => file(key)));
    await expect.poll(() => statusOf(page)).toMatchObject({ fileCount: files.length });
    await download[end]();
    expect(await loading).toBe(false);
    await expect(header(page)).toContainText('ready');
  }
});

test('picked files that are still being read when a source is found have the last word', async ({ page }) => {
  const asked = held(page, /itempool0/);
  await page.goto('/desktop/editor/index.html');
  const search = await asked;
  // Replaced after the goto, because a navigation would bring back the browser's own function.
  // From here on a read waits for releaseFile().
  await page.evaluate(() => {
    const read = File.prototype.arrayBuffer;
    const released = new Promise((releaseFile) => Object.assign(window, { releaseFile }));
    File.prototype.arrayBuffer = function () {
      return released.then(() => read.call(this));
    };
  });
  await pick(page, file('inv0'));
  await expect(header(page)).toContainText('Loading');
  await search.continue();
  // The automatic load ends first and shows its 57 files, but the choice made by hand replaces
  // them as soon as its read is through.
  await expect.poll(() => statusOf(page)).toMatchObject({ fileCount: 57 });
  await page.evaluate('releaseFile()');
  await expect.poll(() => statusOf(page)).toMatchObject({ fileCount: 1 });
  await expect(header(page)).toContainText('ready');
});

test('a folder is loaded with all that lies in it', async ({ page }) => {
  // The argument of an init script is serialized on its way to the page, so the buffers are turned
  // into text.
  const files = ['inv0', 'inv_name_part0']
    .map((key) => file(key))
    .map(({ name, buffer }) => [name, buffer.toString()]);
  await page.addInitScript(async (texts) => {
    const folder = await navigator.storage.getDirectory();
    const inner = await folder.getDirectoryHandle('tables', { create: true });
    // Position 0, which is inv0, goes into the top folder and the other three into tables, so
    // loading has to enter subfolders. Of these four files 2 are counted: notes.txt and
    // broken.json are passed over.
    for (const [at, [name, text]] of [...texts, ['notes.txt', 'x'], ['broken.json', '{']].entries()) {
      const handle = await (at ? inner : folder).getFileHandle(name!, { create: true });
      const stream = await handle.createWritable();
      await stream.write(text!);
      await stream.close();
    }
    // Answers with the prepared folder where the browser would show its own dialog.
    Object.assign(window, { showDirectoryPicker: async () => folder });
  }, files);
  await page.goto('/desktop/editor/index.html');
  await expect(header(page)).toContainText('ready');
  await page.getByRole('tab', { name: 'Vuzed Item Builder' }).click();
  await pick(page);
  await builder(page).getByRole('button', { name: 'Load Folder' }).click();
  await expect(builder(page).locator('#fileCount')).toHaveText('2');
  await builder(page).getByText('Loaded files:').click();
  await expect(builder(page).locator('#fileList')).toContainText('tables/Ravor-Data-inv_name_part0.json');

  await page.evaluate(async () => {
    const folder = await navigator.storage.getDirectory();
    // A writable starts out empty unless told to keep the data, so closing it at once leaves a
    // file of 0 bytes. The second load fails on it, and the 2 files of the first one stay.
    await (await (await folder.getFileHandle('Ravor-Data-inv0.json')).createWritable()).close();
  });
  await builder(page).getByRole('button', { name: 'Load Folder' }).click();
  await expect(builder(page).getByRole('alert')).toContainText('Ravor-Data-inv0.json');
  expect(await statusOf(page)).toMatchObject({ fileCount: 2, roots: 97 });
});
