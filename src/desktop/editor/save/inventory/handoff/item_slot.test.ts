import { expect, test } from 'vitest';
import { encodeSerial } from '../../../../../../simulator/services/serial_format';
import { updateSerialLevel } from '../../../serial/level';
import { applySplices } from '../../../yaml/splices';
import { Inventory } from '../../text/inventory';
import { setOwnSerial } from '../../text/item_edits';
import { itemInSlot, slotOf } from './item_slot';

test('an item keeps its slot through a change of its level, but not of itself', () => {
  const [first, other] = [1, 2].map((part) => encodeSerial(`18, 0, 1, 50| 2, 7|| {${part}}|`));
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
  inventory.editEach((outline, each) => setOwnSerial(outline, each, updateSerialLevel(first!, 70)));
  expect(itemInSlot(slot)?.serial).toBe(encodeSerial('18, 0, 1, 70| 2, 7|| {1}|'));
  inventory.editEach((outline, each) => setOwnSerial(outline, each, other!));
  expect(itemInSlot(slot)).toBeUndefined();
});
