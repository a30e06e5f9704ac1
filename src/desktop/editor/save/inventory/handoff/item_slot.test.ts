/*
 * Checks that a remembered slot survives level changes but not a change of item. The inventory
 * runs over a YAML string held in memory, and its edits come back as splices to that string. The
 * slot is taken once, before the edits, so each lookup compares the present serial with the first
 * one.
 */
import { expect, test } from 'vitest';
import { decodeSerial, encodeSerial } from '../../../../../../simulator/services/serial_format';
import { updateSerialLevel } from '../../../serial/level';
import { applySplices } from '../../../yaml/splices';
import { Inventory } from '../../text/inventory';
import { setOwnSerial } from '../../text/item_edits';
import { itemInSlot, slotOf } from './item_slot';

test.each([
  ['raised', 50, [70]],
  ['raised from below 16', 10, [70]],
  ['lowered by a slip, and raised', 50, [7, 70]],
])('an item keeps its slot when it is %s, but not when it becomes another', (_, level, levels) => {
  const [first, other] = [1, 2].map((part) => encodeSerial(`18, 0, 1, ${level}| 2, 7|| {${part}}|`));
  let text = `state:\n  inventory:\n    items:\n      backpack:\n        slot_0:\n          serial: '${first}'\n`;
  const inventory = new Inventory({
    read: () => text,
    splice: (splices) => {
      text = applySplices(text, splices);
    },
    whileBusy: (_, work) => work(),
  });
  const [item] = inventory.items();
  const slot = slotOf(inventory, item!);
  // With [7, 70] the item passes through two new serials, while the slot still holds that of level
  // 50.
  for (const next of levels)
    inventory.editEach((outline, each) => setOwnSerial(outline, each, updateSerialLevel(each.serial, next)));
  expect(decodeSerial(itemInSlot(slot)!.serial)).toBe('18, 0, 1, 70| 2, 7|| {1}|');
  // Part {2} replaces {1}, which is more than a level, so the slot counts as lost although an item
  // still lies there.
  inventory.editEach((outline, each) => setOwnSerial(outline, each, other!));
  expect(itemInSlot(slot)).toBeUndefined();
});
