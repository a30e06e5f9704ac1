// @vitest-environment happy-dom
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { showMessage } from '../../../../../shared/dom/dialogs';
import { all, byId } from '../../../../../shared/dom/elements';
import { classicCatalogue } from '../../../host_catalogue/catalogue';
import { nestedExport, SAMPLE_EXPORTS, SAMPLE_TYPES } from '../../../host_catalogue/fixtures/sample_export';
import { type OpenedSave, saveEditorState } from '../../../save/file/save_state';
import { addFromBulkBox } from '../../../save/inventory/adding/adders';
import { enter, openClassicForm } from '../../fixtures/form';
import { seededRandom } from '../../fixtures/seeded_random';
import { smallCatalogue } from '../../fixtures/small_catalogue';
import { clearItemEditor } from '../../form/clear_form';
import { boxText, getOutputCode } from '../../form/fields';
import { classicForm } from '../../form/form_state';
import { loadExample } from '../../form/read_line';
import { generateCode } from '../../form/write_line';
import { wireRandomItems } from '../start';
import { generateRandomItemAndAddToBackpack } from './into_backpack';
import { generateRandomItem, generateRandomItemAndParse } from './into_form';
import { showRandomItemModal } from './modal';
import markup from './modal.html?raw';
import { offeredTypes, typeGroups } from './modal_model';

vi.mock('../../../../../shared/dom/dialogs', async (load) => ({
  ...(await load<object>()),
  showMessage: vi.fn(),
}));
vi.mock('../../../save/inventory/adding/adders');

const OWN_LINE = '21, 0, 1, 50| 9, 1| 2, 306|| {95} {1}|';
const dialog = () => byId<HTMLDialogElement>('randomItemModal');
const button = (id: string) => byId<HTMLButtonElement>(id);

function openGenerator(data: unknown = nestedExport(), hasSave = false): void {
  openClassicForm(data, `${markup}<textarea id="save-bulk-items-input"></textarea>`);
  saveEditorState.opened = hasSave ? ({} as OpenedSave) : null;
  onTestFinished(() => void vi.resetAllMocks());
  wireRandomItems();
  showRandomItemModal();
}

it('lists the item types by category, and grenades and repkits under their own', () => {
  const catalogue = smallCatalogue(
    { 263: 'Ordnance', 261: 'gadget', 9: 'gadget', 245: 'Grenades', 255: 'Class Mod' },
    [],
  );
  Object.assign(catalogue.typeIdMap.get(255)!, { name: 'Amon Class Mod', manufacturer: 'AMON' });
  const groups = typeGroups(offeredTypes(catalogue));
  expect(groups.map(({ label, options }) => [label, ...options.map(({ text }) => text)])).toEqual([
    ['Class Mod', '255 - Amon Class Mod'],
    ['Grenades', '263 - Unknown Type 263'],
    ['Repkits', '261 - Unknown Type 261'],
    ['gadget', '9 - Unknown Type 9'],
  ]);
});

it.each([
  ['0', false, [false, 'Load Save', /^ℹ️ Note: Click "Load Save"/]],
  ['2', false, [true, 'Load Save', /^⚠️ Note: When generating multiple items.*load a save file first\.$/]],
  ['2', true, [true, 'Generate and Add to Backpack', /\(not parse\)\.$/]],
  ['1', true, [false, 'Generate and Add to Backpack', /^$/]],
] as const)(
  'sets buttons and note for quantity %s (save: %s)',
  (quantity, hasSave, [disabled, add, note]) => {
    openGenerator(undefined, hasSave);
    enter('randomItemQuantity', quantity);
    expect(button('generateAndParseBtn').disabled).toBe(disabled);
    expect(button('generateAndAddBtn').lastChild?.textContent).toBe(add);
    expect(byId('randomItemSaveFileNote').hidden ? '' : boxText('randomItemSaveFileNote')).toMatch(note);
  },
);

describe('one item', () => {
  it.each(Object.entries(SAMPLE_EXPORTS))(
    'of every kind is read back unchanged (%s export)',
    async (_, data) => {
      openGenerator(data());
      // Drawing thousands of cards would take this test a long time and tell it nothing.
      byId('partsContainer').remove();
      for (const typeId of Object.values(SAMPLE_TYPES)) {
        for (const modLevel of [0, 9]) {
          enter('randomItemTypeSelect', String(typeId));
          enter('randomItemModLevel', String(modLevel));
          expect(generateRandomItem(seededRandom(typeId + modLevel)), `type ${typeId}`).toBe(true);
          const [line, parts] = [getOutputCode(), classicForm.currentParts];
          expect(line).toMatch(new RegExp(`^${typeId}, 0, 1, \\d+\\| 2, \\d+\\|\\| \\{\\d+\\} `));
          await clearItemEditor();
          await loadExample(line);
          generateCode();
          expect(getOutputCode()).toBe(line);
          expect(classicForm.currentParts).toEqual(expect.arrayContaining(parts));
        }
      }
    },
  );

  it('takes the place of a parsed item without a question, with the level and the pinned seed', async () => {
    openGenerator();
    await loadExample(OWN_LINE);
    localStorage.setItem('permanentSeed', '77');
    enter('randomItemTypeSelect', '3');
    enter('randomItemLevel', '12');
    button('generateAndParseBtn').click();
    expect(getOutputCode()).toMatch(/^3, 0, 1, 12\| 2, 77\|\| /);
    expect(boxText('manufacturer')).toBe('Jakobs');
    expect(boxText('outputStatus')).toBe('✅ Generated random Pistol (Level 12)!');
    expect(dialog().open).toBe(false);
  });

  it.each<[string, () => unknown, RegExp]>([
    ['no choice', () => enter('randomItemTypeSelect', ''), /^Please select an item type/],
    ['a quantity', () => enter('randomItemQuantity', '2'), /only supports 1 item/],
    ['an unknown type', () => classicCatalogue.partsByTypeId.delete(3), /^Invalid item type/],
    ['a type without parts', () => classicCatalogue.partsByTypeId.set(3, []), /for typeId 3\.$/],
  ])('is refused for %s, and the form keeps its item', async (_, spoil, message) => {
    openGenerator();
    await loadExample(OWN_LINE);
    enter('randomItemTypeSelect', '3');
    spoil();
    generateRandomItemAndParse();
    expect(showMessage).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(message));
    expect([getOutputCode(), dialog().open]).toEqual([OWN_LINE, true]);
  });
});

describe('a batch', () => {
  const SERIAL = '@Ugr$ZCm/&tH!t{KgK/Shxu>k';
  const BUSY = '❌ Cannot add items while another process is running. Please wait.';
  type Order = { deserialized_strings?: string[]; deserialized?: string };

  /** The last words of a batch of three, for a service that answers so. */
  async function runBatch(answer: (order: Order) => unknown): Promise<string> {
    openGenerator(undefined, true);
    await loadExample(OWN_LINE);
    vi.clearAllTimers();
    vi.stubGlobal('fetch', async (_: string, { body, signal }: RequestInit) => {
      const aborted = new Promise((_, reject) =>
        signal?.addEventListener('abort', () => reject(signal.reason)),
      );
      return Response.json(await Promise.race([answer(JSON.parse(String(body))), aborted]));
    });
    vi.mocked(addFromBulkBox).mockImplementation(async () => ({
      added: saveEditorState.isProcessing ? 0 : boxText('save-bulk-items-input').split('\n').length,
      message: BUSY,
    }));
    enter('randomItemTypeSelect', '3');
    enter('randomItemQuantity', '3');
    let isDone = false;
    void generateRandomItemAndAddToBackpack().then(() => (isDone = true));
    expect(all('#randomItemModal .actions button:enabled')).toEqual([]);
    while (!isDone) await vi.advanceTimersByTimeAsync(100);
    saveEditorState.isProcessing = false;
    return boxText('randomItemProgressText');
  }

  const meanwhile = (change: object) => () => Object.assign(saveEditorState, change) && [SERIAL];

  it.each<[string, (order: Order) => unknown, string]>([
    ['all', () => [SERIAL, SERIAL, SERIAL], '✅ Successfully added 3 items to backpack!'],
    ['a short list', () => ['', SERIAL], '✅ Successfully added 1 item to backpack! (2 failed)'],
    [
      'no list',
      ({ deserialized }) => (deserialized ? { serial_b85: SERIAL } : {}),
      '✅ Successfully added 3 items to backpack!',
    ],
    ['errors', () => ({ error: 'No', serial_b85: SERIAL }), '❌ Failed to generate any items.'],
    ['nothing', () => new Promise(() => {}), '❌ Failed to generate any items.'],
    ['while the save is busy', meanwhile({ isProcessing: true }), BUSY],
    [
      'while another save is opened',
      meanwhile({ opened: {} }),
      '❌ The save was closed before the items could be added.',
    ],
  ])('says what was added when the service answers %s', async (_, answer, words) => {
    expect(await runBatch(answer)).toBe(words);
    expect(getOutputCode()).toBe(OWN_LINE);
    expect(button('generateAndAddBtn').disabled).toBe(false);
    vi.advanceTimersByTime(3000);
    expect([byId('randomItemProgressContainer').hidden, dialog().open]).toEqual([
      true,
      words.startsWith('❌'),
    ]);
  });

  it.each([
    ['101', true, 'Quantity must be between 1 and 100.'],
    ['-3', true, 'Quantity must be between 1 and 100.'],
    ['1', false, 'Please load a save file first in the Save Editor tab!'],
  ])('of %s is refused (save: %s)', async (quantity, hasSave, message) => {
    openGenerator(undefined, hasSave);
    enter('randomItemQuantity', quantity);
    await generateRandomItemAndAddToBackpack();
    expect(showMessage).toHaveBeenCalledExactlyOnceWith(message);
    expect(byId('randomItemProgressContainer').hidden).toBe(true);
  });
});
