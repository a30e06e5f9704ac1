import type { Inventory } from '../text/inventory';

/** What speaks against writing a text in which many items have vanished: one slip of the indentation hides them all. */
export function lostItems(inventory: Inventory): string[] {
  const lost = inventory.lost();
  if (!lost) return [];
  return [
    `⚠ Items would be lost: there were ${lost.before}, and the text holds only ${lost.now} now. If you did not delete ` +
      'the others there, cancel and undo your last change of the text.',
  ];
}
