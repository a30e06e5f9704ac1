import { applySplices } from '../../yaml/splices';
import { Inventory } from './inventory';

/** A text with its inventory, for tests: what the inventory changes stands in `file.text`. */
export function openInventory(text: string) {
  const file = { text };
  const inventory = new Inventory({
    read: () => file.text,
    splice: (splices) => {
      file.text = applySplices(file.text, splices);
    },
    whileBusy: (_name, work) => work(),
  });
  return { file, inventory };
}
