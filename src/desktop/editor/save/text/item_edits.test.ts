import { load } from 'js-yaml';
import { describe, expect, test } from 'vitest';
import { Random } from '../../../../../simulator/sample_data/random';
import { applySplices, type Splice } from '../../yaml/splices';
import { openInventory } from './inventory_fixture';
import {
  addLostLoot,
  addSlots,
  reindexBackpackSlots,
  removeItem,
  setInMachine,
  setSerial,
  setStateFlags,
} from './item_edits';
import { readSaveOutline, type SaveOutline } from './outline';

const AWKWARD = `progression:
  nodes:
  - name: Backpack_01
    backpack: 5
notes: |
  inventory:
    items:
      backpack:

        slot_0:
          serial: '@UgInText'
state:
  pending_rewards:
    items:
      backpack:
        slot_0:
          serial: '@UgReward'
  inventory:
    items:
      backpack: # carried
        slot_4:
          state_flags: 3 # mine
          serial: '@UgAAA/x'
# in between

        slot_1:
          serial: "@UgAAA"
          flags: 3
          pickup_source: vending
        slot_9:
          serial: '@UgAAA'
          flags: 1
          memo: |
            serial: '@UgAAA'

            # no comment
        slot_7:
          serial: 'half typed'
        unknown_items:
          slot_0:
            serial: '@UgAAA'
    equipped_inventory:
      equipped: !tags
        slot_0:
        - state_flags: 1
          serial: '@UgAAA'
        slot_6:
          - serial: '@UgBank$&'
            flags: 1
          - serial: '@UgCCC'
            state_flags:
        slot_8:
          serial: '@UgDDD'
  cash: 1.0
lostloot:
  slots: 3
  items:
  - serial: '@UgAAA'
    in_machine: True
  - serial: '@UgAAA'
  - serial: '@UgEEE'
    in_machine: false`;

const withBackpack = (value: string, lostLoot = '') =>
  `state:\n  inventory:\n    items:\n      backpack:${value}\n  cash: 5\n${lostLoot}`;

const SAVES = {
  awkward: AWKWARD,
  'with CRLF': `${AWKWARD}\n`.replaceAll('\n', '\r\n'),
  'with quoted keys': AWKWARD.replace(/^( *(?:- +)?)(\w+):/gm, '$1"$2":'),
  'backpack: {}': withBackpack(' {} # none', 'lostloot:\n  items: []\n'),
  'a bare backpack key': withBackpack('', 'lostloot:'),
  'a tagged empty backpack': withBackpack(' !tags {}', 'lostloot:\n  slots: 0\nlast: 1\n'),
  'no backpack': 'state:\n  inventory:\n    items: {}\nlostloot: {}\n',
  'no inventory': 'state:\n  cash: 5',
};

const edited = (text: string, change: (outline: SaveOutline) => Splice[] | undefined) => {
  const splices = change(readSaveOutline(text));
  return splices && applySplices(text, splices);
};

test('the outline holds the items of the inventory and nothing that only looks like one', () => {
  const items = readSaveOutline(AWKWARD).items.map((item) =>
    [
      item.location,
      item.key || item.slot,
      item.serial,
      item.state_flags,
      item.in_machine,
      item.copy?.key,
    ].join(),
  );
  expect(items).toEqual([
    'backpack,slot_4,@UgAAA/x,3,false,',
    'backpack,slot_1,@UgAAA,,false,',
    'backpack,slot_9,@UgAAA,,false,slot_0',
    'equipped,slot_0,@UgAAA,1,false,slot_9',
    'equipped,slot_6[0],@UgBank$&,,false,',
    'equipped,slot_6[1],@UgCCC,,false,',
    'equipped,slot_8,@UgDDD,,false,',
    'lost_loot,0,@UgAAA,,true,',
    'lost_loot,1,@UgAAA,,false,',
    'lost_loot,2,@UgEEE,,false,',
  ]);
});

test('renumbering renames keys in the order of their numbers and drops nothing', () => {
  const expected = AWKWARD.replace('slot_1:', 'slot_0:')
    .replace('slot_4:', 'slot_1:')
    .replace('slot_7:', 'slot_2:')
    .replace('slot_9:', 'slot_3:');
  expect(edited(AWKWARD, reindexBackpackSlots)).toBe(expected);
});

test.each([
  ['a profile', 'domains:\n  local: {}\n'],
  [
    'brackets on the line of their key',
    withBackpack(" {slot_0: {serial: '@UgAAA'}}", "lostloot:\n  items: [{serial: '@UgAAA'}]\n"),
  ],
  [
    'brackets below their key',
    withBackpack(
      "\n        {\n          slot_0: {serial: '@UgAAA'},\n        }",
      "lostloot:\n  items:\n    # found\n    [{serial: '@UgAAA'}]\n",
    ),
  ],
  [
    'a list of slots and keys for lost loot',
    withBackpack("\n      - serial: '@UgAAA'", "lostloot:\n  items:\n    first:\n      serial: '@UgAAA'\n"),
  ],
])('nothing is added where it would be lost or break the text: %s', (_, text) => {
  expect(edited(text, (outline) => addSlots(outline, 'backpack', [{ serial: '@UgNew' }]))).toBeUndefined();
  expect(edited(text, (outline) => addLostLoot(outline, '@UgNew'))).toBeUndefined();
});

test('items written on one line keep their place and count while their neighbours come and go', () => {
  const { file, inventory } = openInventory(
    withBackpack(
      "\n        slot_0:\n          serial: '@UgOld'\n        slot_5: {serial: '@UgAAA', flags: 1}",
      "lostloot:\n  items:\n  - {serial: '@UgBBB'}\n  - serial: '@UgOld'\n  slots: 2\n",
    ),
  );
  inventory.edit((outline) => addSlots(outline, 'backpack', [{ serial: '@UgNew' }]));
  for (const { id } of inventory.items().filter(({ serial }) => serial === '@UgOld'))
    inventory.edit((outline) => removeItem(outline, inventory.item(id)!), { renumber: true });
  const backpack = { slot_0: { serial: '@UgAAA', flags: 1 }, slot_1: { serial: '@UgNew' } };
  expect(load(file.text)).toEqual({
    state: { inventory: { items: { backpack } }, cash: 5 },
    lostloot: { items: [{ serial: '@UgBBB' }], slots: 1 },
  });
});

test("a profile's bank is made, filled and changed like a backpack", () => {
  const { file, inventory } = openInventory(
    'domains:\n  local:\n    shared: !tags\n      big: 98765432109876543210\n',
  );
  const add = () =>
    inventory.edit((outline) => addSlots(outline, 'bank', [{ serial: '@UgOld', stateFlags: '1' }]));
  const [first] = [...add()!, ...add()!];
  inventory.edit((outline) => setSerial(outline, inventory.item(first!.id)!, '@UgNew'));
  expect(file.text).toBe(`domains:
  local:
    shared: !tags
      big: 98765432109876543210
      inventory:
        items:
          bank:
            slot_0:
              serial: '@UgNew'
              state_flags: 1
            slot_1:
              serial: '@UgOld'
              state_flags: 1
`);
});

test('an item is found again after others changed the text, and never in another file', () => {
  const { file, inventory } = openInventory(AWKWARD);
  const idOf = (key: string) => inventory.items().find((item) => item.key === key)!.id;
  const [twin, worn] = [idOf('slot_1'), idOf('slot_9')];
  file.text = file.text.replace(/ +slot_1:\n.*\n.*\n.*\n/, '').replace('slot_9', 'slot_1');
  expect(inventory.item(twin)).toBeUndefined();
  expect(inventory.item(worn)).toMatchObject({ key: 'slot_1', flags: '1' });
  inventory.reset();
  expect(inventory.item(worn)).toBeUndefined();
});

describe('random edits', () => {
  // biome-ignore lint/suspicious/noExplicitAny: the model walks whatever the parser gives.
  type Node = Record<string, any>;
  const SERIALS = ['@UgAAA', '@UgAAA/x', '@UgCCC', '@Ug$&$`#{x}'];
  const OWN_LINE =
    /^ *(- *)?("?(slot_\d+|serial|flags|state_flags|in_machine|slots|items|backpack|inventory|lostloot)"?:|$)/;
  const parse = (text: string) => load(text.replaceAll(' !tags', '')) as Node;
  const otherLines = (text: string) => text.split(/\r?\n/).filter((line) => !OWN_LINE.test(line));

  /** The edits once more, on a parsed document. A record stands for its item wherever that moves. */
  function modelOf(text: string) {
    const save = parse(text);
    const backpack = (): Node => {
      save.state.inventory ??= { items: {} };
      save.state.inventory.items.backpack ??= {};
      return save.state.inventory.items.backpack;
    };
    const slotKeys = () =>
      Object.keys(save.state.inventory?.items.backpack ?? {}).filter((key) => /^slot_/.test(key));
    const numberOf = (key: string) => Number(key.slice(5));
    return {
      save,
      recordAt({ location, key, slot }: { location: string; key: string; slot: number }): Node {
        if (location === 'lost_loot') return save.lostloot.items[slot];
        if (location === 'backpack') return backpack()[key];
        const held = save.state.inventory.equipped_inventory.equipped[`slot_${slot}`];
        return Array.isArray(held) ? held[Number(/\[(\d)/.exec(key)?.[1] ?? 0)] : held;
      },
      addSlot(record: Node) {
        backpack()[`slot_${Math.max(-1, ...slotKeys().map(numberOf)) + 1}`] = record;
      },
      addLostLoot(record: Node) {
        const items = [...(save.lostloot?.items ?? []), record];
        save.lostloot = { items, slots: items.length };
      },
      remove(record: Node) {
        const carried = slotKeys().find((key) => backpack()[key] === record);
        if (carried) delete backpack()[carried];
        const without = (list: Node[]) => list.filter((each) => each !== record);
        if (save.lostloot?.items?.includes(record))
          save.lostloot = { items: without(save.lostloot.items), slots: save.lostloot.slots - 1 };
        const worn = save.state.inventory?.equipped_inventory?.equipped ?? {};
        for (const [key, held] of Object.entries<Node>(worn))
          if ([held].flat().includes(record)) worn[key] = Array.isArray(held) ? without(held) : {};
      },
      renumber() {
        const keys = slotKeys().sort((a, b) => numberOf(a) - numberOf(b));
        const records = keys.map((key) => backpack()[key]);
        for (const key of keys) delete backpack()[key];
        for (const [at, record] of records.entries()) backpack()[`slot_${at}`] = record;
      },
    };
  }

  function play(start: string, random: Random): void {
    const { file, inventory } = openInventory(start);
    const model = modelOf(start);
    const records = new Map(inventory.items().map((item) => [item.id, model.recordAt(item)]));
    const add = (change: (outline: SaveOutline) => Splice[] | undefined, record: Node) =>
      records.set(inventory.edit(change)![0]!.id, record);
    for (let step = 0; step < 10; step++) {
      const before = file.text;
      const serial = random.pick(SERIALS);
      const item =
        inventory.items().length > 0 && random.chance(0.7) ? random.pick(inventory.items()) : undefined;
      const record = item && records.get(item.id)!;
      const copy = item?.copy && model.recordAt(item.copy);
      const kind = random.whole(0, 2);
      if (!item || !record) {
        const fresh = kind === 0 ? { serial, in_machine: true } : { serial, state_flags: 9 };
        if (kind === 0) model.addLostLoot(fresh);
        else model.addSlot(fresh);
        add(
          (outline) =>
            kind === 0
              ? addLostLoot(outline, serial)
              : addSlots(outline, 'backpack', [{ serial, stateFlags: '9' }]),
          fresh,
        );
      } else if (kind === 0) {
        inventory.edit((outline) => setSerial(outline, item, serial), { renumber: true });
        for (const each of [record, copy]) if (each) each.serial = serial;
        model.renumber();
      } else if (kind === 1 && item.location === 'lost_loot') {
        record.in_machine = random.chance(0.5);
        inventory.edit((outline) => setInMachine(outline, item, record.in_machine));
      } else if (kind === 1) {
        const value = random.pick(['', '17']);
        inventory.edit((outline) => setStateFlags(outline, item, value));
        for (const each of [record, (item.location === 'backpack' || copy?.flags === 1) && copy]) {
          if (each && value) each.state_flags = Number(value);
          else if (each) delete each.state_flags;
        }
      } else {
        inventory.edit((outline) => removeItem(outline, item), { renumber: true });
        model.remove(record);
        model.renumber();
        records.delete(item.id);
      }
      expect(parse(file.text), before).toEqual(model.save);
      expect(inventory.items().every((each) => records.get(each.id) === model.recordAt(each))).toBe(true);
      expect(inventory.items().length).toBe(records.size);
      const gone =
        kind === 2 && item ? before.slice(0, item.block.start) + before.slice(item.block.end) : before;
      expect(otherLines(file.text)).toEqual(otherLines(gone));
      expect(/(^|[^\r])\n/.test(file.text)).toBe(!start.includes('\r'));
    }
  }

  test.each(Object.entries(SAVES))(
    'change what they name and no other line: %s',
    { timeout: 60_000 },
    (_name, text) => {
      for (let seed = 1; seed <= 300; seed++) play(text, new Random(seed));
    },
  );
});
