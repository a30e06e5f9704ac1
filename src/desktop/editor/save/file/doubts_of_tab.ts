import { all } from '../../../../shared/dom/elements';
import type { Inventory } from '../text/inventory';

/** An entry that was refused stays in its field, where it looks like a part of the file. */
const REFUSED_FIELDS = '[aria-invalid="true"]:is(.save-inv-card *, #edit-values-inputs *, [data-of-file])';
export const REFUSED_ENTRY = '⚠ An entry that was refused is not in the save. It still stands in its field.';

/** What speaks against writing the file of a tab as it stands. */
export const doubtsOfTab = (tabId: 'save-editor-tab' | 'profile-editor-tab', inventory: Inventory) => [
  ...(all(`#${tabId} ${REFUSED_FIELDS}`).length ? [REFUSED_ENTRY] : []),
  ...lostItems(inventory),
];

/** Speaks against a text in which many items have vanished: one slip of the indentation hides them all. */
function lostItems(inventory: Inventory): string[] {
  const lost = inventory.lost();
  if (!lost) return [];
  return [
    `⚠ Items would be lost: there were ${lost.before}, and the text holds only ${lost.now} now. If you did not delete ` +
      'the others there, cancel and undo your last change of the text.',
  ];
}
