// @vitest-environment happy-dom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { assemble } from '../../../../../vite_partials';
import type { ItemSlot } from '../../save/inventory/handoff/item_slot';
import { clearAllSelectedParts } from '../builder/clearing';
import { togglePartSelection } from '../builder/picking';
import { wireBuilders } from '../builder/start';
import { openLineInModdedBuilder } from '../handoff/line_to_modded';
import { holdsUnkeptItem, keepItem } from '../handoff/unkept_items';
import { builderEl, builtText, moddedBuilder, strictBuilder, type TrueforgeInstance } from '../instances';
import { editLines } from '../modded/editing';
import { addParts } from '../modded/line_edits';
import { lineOf, sampleData } from '../rules/fixture';
import { newItem } from '../work_item';

vi.mock('../../gamedata/game_data', async (original) => ({
  ...(await original<object>()),
  gameData: () => sampleData,
}));
// The serial service never answers.
vi.stubGlobal('fetch', () => new Promise(() => {}));

const page = /<body[^>]*>(.*)<\/body>/s.exec(assemble('desktop/editor/index.html'))![1]!;

function set(instance: TrueforgeInstance, id: string, value: string | boolean): void {
  const field = builderEl<HTMLInputElement>(instance, id);
  if (typeof value === 'string') field.value = value;
  else field.checked = value;
  field.dispatchEvent(new Event('input'));
}

const pickBody = (rootKey: string, key: string) => editLines(rootKey, addParts('body', [key], 1));

beforeAll(() => {
  document.body.innerHTML = page.replace(/<script.*?<\/script>/gs, '');
  wireBuilders();
});
beforeEach(() => clearAllSelectedParts(moddedBuilder));

test('the seed that is rolled for an item leaves the one that was typed for another', () => {
  togglePartSelection(strictBuilder, 'jak_sg', 'comp_05_legendary');
  set(strictBuilder, 'outputSeed', '5000');
  togglePartSelection(strictBuilder, 'tor_shield', 'comp_05_legendary');
  expect(builtText(strictBuilder)).toMatch(/^312, 0, 1, 70\| 2, (?!5000)\d+\|.*\n9, 0, 1, 70\| 2, 5000\|/);
});

test('flags and skin that are set for the next item outlast one that is opened, and change none that was added', async () => {
  const slot = { inventory: { item: () => ({}) }, id: 0, serial: '', file: null } as unknown as ItemSlot;
  pickBody('jak_sg', 'part_body');
  const added = moddedBuilder.item;
  const { line } = added;
  keepItem(added, line, slot);
  set(moddedBuilder, 'buyback', true);
  set(moddedBuilder, 'skinCustomizationValue', '70');
  expect(holdsUnkeptItem(moddedBuilder)).toBe(false);
  pickBody('ted_ps', 'part_ted_body');
  expect(added.line).toBe(line);

  const opened = lineOf('jak_sg', 'comp_05_legendary part_body');
  await openLineInModdedBuilder(opened, { ...newItem({ line: opened, slot }), slot }, '@Ug');
  expect(builtText(moddedBuilder)).toBe(opened);
  clearAllSelectedParts(moddedBuilder);
  pickBody('ted_ps', 'part_ted_body');
  expect(builtText(moddedBuilder)).toBe('12, 0, 1, 70| 10, 1| 2, 1|| {2}| "c", 70|');
});
