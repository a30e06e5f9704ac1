import { expect, test } from 'vitest';
import { openInventory } from './inventory_fixture';

const FIRST = `state:
  inventory:
    items:
      backpack:
        slot_0:
          serial: '@UgFirst'
          memo: |
            slot_5:
            # serial: '@UgMemo'
            \tflags: 5
`;
const SECOND = `# mine
        slot_1:

          serial: "@UgSecond"
          found: {slot_1: 5}
          parts:
            slot_1: 5
            slot_2: 6
            slot_3: 7
          note: "two
            flags: 3"
`;
const REST = `      flags: 7
    equipped_inventory:
      equipped:
        slot_3:
          serial: '@UgWorn'
`;
const NEW = `        slot_1:
          serial: '@UgNew'
          source: vending
          state_flags: 3
`;

/** What the text becomes a moment after somebody has pasted something into it. */
function settled(text: string, pasted: string) {
  const { file, inventory } = openInventory(text);
  const before = inventory.items();
  file.text = pasted;
  // Game data may arrive in this moment, and the cards are drawn anew.
  inventory.items();
  inventory.settle();
  const kept = before.filter(({ id, serial }) => inventory.item(id)?.serial === serial);
  return { text: file.text, lost: before.length - kept.length };
}

test.each([
  [
    'in the column of its section',
    "      slot_1:\n        serial: '@UgNew'\n        source: vending\n        state_flags: 3\n",
  ],
  ['at the margin, without quotes', 'slot_1:\nserial: @UgNew\nsource: vending\nstate_flags:3\n'],
  [
    'inside the slot above',
    "          slot_1:\n            serial: '@UgNew\n            source: vending\n           state_flags: 3\n",
  ],
  [
    'with tabs and another spelling',
    '\tSlot 1:\n\t\tserial: "@UgNew\'\n\t\tsource: vending\n\t\t\tstate_flags: 3\n',
  ],
  ['as it should be', NEW],
])('a slot that was pasted %s becomes one like the others', (_, pasted) => {
  const text = FIRST + SECOND + REST;
  expect(settled(text, FIRST + pasted + SECOND + REST)).toEqual({
    text: FIRST + NEW + SECOND.replace('slot_1:\n', 'slot_2:\n') + REST,
    lost: 0,
  });
  const last = pasted.replace(/(slot.)1/i, '$12');
  expect(settled(text, FIRST + SECOND + last + REST)).toEqual({
    text: FIRST + SECOND + NEW.replace('slot_1', 'slot_2') + REST,
    lost: 0,
  });
});

test('the first slot of an empty backpack gets its place, and what is half typed stays', () => {
  const empty = 'state:\n  inventory:\n    items:\n      backpack: {} # none\n  cash: 1\n';
  const typed = empty.replace('none\n', "none\n      slot_4:\n        serial: '@Ug\n");
  expect(settled(empty, typed).text).toBe(
    "state:\n  inventory:\n    items:\n      backpack: # none\n        slot_0:\n          serial: '@Ug\n  cash: 1\n",
  );
});

test('a serial gets its quotes only when the user has left its line', () => {
  const { file, inventory } = openInventory(FIRST + REST);
  const typed = '        slot_1:\n          serial: @UgNew';
  file.text = `${FIRST}${typed}\n${REST}`;
  inventory.settle(FIRST.length + typed.length);
  expect(file.text).toBe(`${FIRST}${typed}\n${REST}`);
  inventory.settle(FIRST.length);
  expect(file.text).toContain("serial: '@UgNew'\n");
});
