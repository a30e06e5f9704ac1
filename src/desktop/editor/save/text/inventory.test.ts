import { expect, test } from 'vitest';
import { openInventory } from './inventory_fixture';
import { addSlots, removeItem } from './item_edits';

const HEAD = 'state:\n  inventory:\n    items:\n      backpack:\n';

const slots = (count: number) =>
  Array.from({ length: count }, (_, at) => `        slot_${at}:\n          serial: '@UgItem${at}'\n`).join(
    '',
  );

function openFile(count: number) {
  const { file, inventory } = openInventory(`${HEAD}${slots(count)}rewards:\n- '@UgReward'\n`);
  inventory.items();
  return {
    file,
    inventory,
    /** Somebody misspells the key of the backpack. */
    slip() {
      file.text = file.text.replace('backpack', 'packback');
    },
    remove(number: number) {
      for (const item of inventory.items().slice(0, number))
        inventory.edit((outline) => removeItem(outline, item), { renumber: true });
    },
    add(number: number) {
      const items = Array.from({ length: number }, (_, at) => ({ serial: `@UgNew${at}` }));
      inventory.edit((outline) => addSlots(outline, 'backpack', items));
    },
  };
}

test.each<[string, number, (save: ReturnType<typeof openFile>) => void, [number, number] | undefined]>([
  ['the page has removed twenty', 30, ({ remove }) => remove(20), undefined],
  ['a slip hides all', 30, ({ slip }) => slip(), [30, 0]],
  [
    'a slip hides one of many',
    30,
    ({ file }) => Object.assign(file, { text: file.text.replace('slot_7', 'slto_7') }),
    [30, 29],
  ],
  ['a slip hides the only one', 1, ({ slip }) => slip(), [1, 0]],
  [
    'three were deleted in the text',
    30,
    ({ file }) => Object.assign(file, { text: HEAD + slots(27) }),
    undefined,
  ],
  [
    'a slip hides what was added',
    2,
    ({ add, slip }) => {
      add(20);
      slip();
    },
    [22, 0],
  ],
  [
    'an addition was undone, and some others removed',
    30,
    ({ add, remove, file, inventory }) => {
      const before = file.text;
      add(20);
      file.text = before;
      inventory.items();
      remove(20);
    },
    undefined,
  ],
  [
    'twenty removals were undone and made again',
    30,
    ({ file, inventory, remove }) => {
      const before = file.text;
      remove(20);
      for (const text of [before, file.text]) {
        file.text = text;
        inventory.items();
      }
    },
    undefined,
  ],
  [
    'a slip falls into the time of writing',
    30,
    ({ inventory, slip }) => {
      const written = inventory.beginWriting();
      slip();
      written();
    },
    [30, 0],
  ],
])('whether items are missing when %s', (_, count, change, lost) => {
  const save = openFile(count);
  change(save);
  expect(save.inventory.lost()).toEqual(lost && { before: lost[0], now: lost[1] });
});

test('an item that an undo brings back is still the same, and its twin another', () => {
  const { file, inventory } = openInventory(`${HEAD}${slots(3).replace('Item2', 'Item1')}`);
  const ids = () => inventory.items().map(({ id }) => id);
  const [before, text] = [ids(), file.text];
  inventory.edit((outline) => removeItem(outline, inventory.items()[1]!), { renumber: true });
  expect(ids()).toEqual([before[0], before[2]]);
  file.text = text;
  expect(new Set(ids())).toEqual(new Set(before));
});
