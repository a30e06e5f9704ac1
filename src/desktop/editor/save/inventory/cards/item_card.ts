/*
 * Builds the card of one item in a save or profile and connects its buttons to edits, hand-offs
 * and the validator. The buttons hold an ItemRef, not an item, so a press can look up what the
 * inventory holds by then. The card does not watch the inventory itself: its owner calls `show`
 * with the item and its validation row, and `show` refills the same elements. The details body is
 * made at the first opening and gets the later calls too. Worn items are cleared after a question,
 * others are removed at once with a notice.
 */
import { confirmAction } from '../../../../../shared/dom/dialogs';
import { make } from '../../../../../shared/dom/elements';
import { focusOn } from '../../../../../shared/dom/focus';
import { onPress } from '../../../../../shared/dom/press';
import { setText } from '../../../../../shared/dom/status_text';
import { gameData } from '../../../gamedata/game_data';
import { getRarityStyle } from '../../../serial/rarity';
import { showNotification } from '../../../shell/notifications';
import { getValidatorDerivedString } from '../../../trueforge/validator/item_summary';
import type { HeldItem } from '../../text/inventory';
import { removeItem } from '../../text/item_edits';
import type { ItemLocation } from '../../text/outline';
import {
  applyVuzedReorderFromSaveInventory,
  openSaveInventoryInModdedBuilder,
  openSaveInventoryInTrueforge,
} from '../handoff/card_hand_offs';
import { openValidationPopup } from '../handoff/validation_popup';
import { type SaveItemValidationRow, validationRowOf } from '../items/validation_rows';
import { type CardPart, createCardBody } from './card_body';
import {
  compactSummary,
  getSaveEditorValidationStatusKind,
  headingPieces,
  nameOf,
  summaryPieces,
  wornIn,
} from './card_pieces';
import { changeItem, clearEquippedSlot, type ItemRef } from './item_changes';

const CARD_CLASSES: Record<ItemLocation, string> = {
  backpack: 'backpack-slot-item backpack-slot-shell',
  bank: 'backpack-slot-item backpack-slot-shell bank-slot-row',
  equipped: 'equipped-slot-panel equipped-slot-shell',
  lost_loot: 'lost-loot-slot-item lost-loot-slot-shell',
};

const REORDER_TITLES: Record<ItemLocation, string> = {
  backpack: 'Apply canonical part order and update this slot in the save',
  equipped: 'Apply canonical part order and update this slot in the save',
  lost_loot: 'Apply canonical part order and update this row in the save',
  bank: 'Apply canonical part order and update this slot in the profile bank',
};

const REMOVE_BUTTONS: Record<ItemLocation, Record<string, string>> = {
  backpack: { text: 'Remove', class: 'danger' },
  lost_loot: { text: 'Remove', class: 'danger' },
  bank: { text: 'Remove', class: 'danger remove-bank-slot-btn' },
  equipped: { text: '🗑️ Clear', class: 'danger clear-equipped-slot-btn', title: 'Clear this equipped slot' },
};

const WAY_BACK = 'To get it back, click into the text under "Decrypted YAML" and press Ctrl+Z.';
/** Long enough to read the way back, in milliseconds. */
const REMOVED_TIME = 8000;

/**
 * The keys are weak, so an entry goes when its card element is dropped, and nobody has to delete
 * it.
 */
const itemsOfCards = new WeakMap<Element, ItemRef>();

/** The item on whose card a control stands. */
export const itemOfControl = (control: Element) =>
  itemsOfCards.get(control.closest('.save-inv-card') ?? control);

/**
 * `type` is set to "button" so that a press cannot submit a surrounding form. The work is handed
 * to `onPress` and its result is not awaited here.
 */
function button(properties: Record<string, string>, work: () => unknown): HTMLButtonElement {
  const element = make('button', { type: 'button', ...properties });
  onPress(element, work);
  return element;
}

/** The card of one item. It lives as long as the item does, so it stays open and keeps the focus through every change. */
export function createItemCard(ref: ItemRef, location: ItemLocation): CardPart {
  // The id joins place and item id, as in "bank-item-12", because the card's `aria-labelledby`
  // points to it.
  const heading = make('h3', { id: `${location}-item-${ref.id}`, class: 'backpack-slot-header-minimal' });
  const indicator = button(
    {
      class: 'save-inv-validity-indicator',
      title: 'Click to open the validator details card for this item.',
    },
    () => openValidationPopup(ref),
  );
  const summary = make('span', { class: 'save-inv-item-summary', 'data-i18n-skip': true });
  const line = make('code', { class: 'backpack-slot-compact-summary', 'data-i18n-skip': true });
  const reorder = button(
    { text: 'Reorder here', class: 'save-inv-reorder-btn', title: REORDER_TITLES[location] },
    () => applyVuzedReorderFromSaveInventory(ref),
  );
  const details = make('button', {
    type: 'button',
    text: '▼ Details',
    class: 'backpack-slot-toggle-expand',
    'aria-expanded': 'false',
  });
  const remove = button(REMOVE_BUTTONS[location], () => removeOnRequest(ref));
  const element = make(
    'div',
    {
      class: `save-inv-card backpack-slot--compact ${CARD_CLASSES[location]}`,
      role: 'group',
      'aria-labelledby': heading.id,
    },
    make(
      'div',
      { class: 'save-inv-facts' },
      heading,
      make('div', { class: 'save-inv-validity-row' }, indicator, summary, reorder),
      line,
    ),
    make('div', { class: 'backpack-slot-header-actions' }, ...builderButtons(ref), details, remove),
  );
  // `itemOfControl` climbs from a control to the nearest `.save-inv-card` and looks that element
  // up here, so the class above and this entry belong together.
  itemsOfCards.set(element, ref);
  let body: CardPart | undefined;
  // What was drawn last. It lets `show` skip a repeated drawing and supplies the body when that is
  // made later than the card was filled.
  let shown: { place: string; row: SaveItemValidationRow; item: HeldItem } | undefined;

  details.addEventListener('click', () => {
    const isOpen = element.classList.toggle('backpack-slot--expanded');
    details.setAttribute('aria-expanded', String(isOpen));
    setText(details, isOpen ? '▲ Details' : '▼ Details');
    // Most of the cost of a body is spared until someone opens the card. Closing keeps it, and it
    // is still updated, so reopening finds the same element.
    body ??= createCardBody(ref, location);
    element.append(body.element);
    if (shown) body.show(shown.item, shown.row);
  });

  return {
    element,
    // Safe to call on every drawing of the list: without a change it returns before it touches the
    // page.
    show(item, row) {
      // The item's fields that the card depends on, joined into one text, since an edit may yield
      // another object with equal values. The row is compared by identity instead, so a new row
      // object redraws the card even if the item is the same.
      const place = [item.key, item.slot, item.serial, item.state_flags, item.in_machine, wornIn(item)].join(
        ' ',
      );
      if (shown?.place === place && shown.row === row) return;
      shown = { place, row, item };
      element.dataset.invBase85Serial = item.serial;
      // Lost loot is marked by `data-index`, the other places by `data-slot`. A backpack item in
      // slot 4 gets the number, "4", while worn and bank items get their key.
      if (location === 'lost_loot') element.dataset.index = String(item.slot);
      else element.dataset.slot = location === 'backpack' ? String(item.slot) : item.key;
      if (location === 'bank') element.dataset.bankSlot = item.key;
      // A rarity without a colour yields the empty text, which takes the inline colour away.
      // Otherwise a changed item would keep the border of the former one.
      element.style.borderLeftColor = getRarityStyle(row.rarity ?? '').color ?? '';
      heading.replaceChildren(...headingPieces(item, row));
      summary.title = getValidatorDerivedString(gameData(), row.line);
      setText(indicator, row.statusLabel);
      indicator.dataset.base85 = item.serial;
      indicator.dataset.kind = getSaveEditorValidationStatusKind(row);
      summary.replaceChildren(...summaryPieces(row));
      line.textContent = compactSummary(row.line || item.serial);
      line.title = row.line;
      // Must be asked before the button is hidden, because a hidden button cannot keep the focus.
      const wasPressed = reorder === document.activeElement;
      reorder.hidden = row.statusLabel !== 'Reorder to make vuzed';
      // The verdict beside it tells what came of it.
      if (wasPressed && reorder.hidden) focusOn(indicator);
      body?.show(item, row);
    },
  };
}

function builderButtons(ref: ItemRef): HTMLButtonElement[] {
  return [
    button(
      {
        text: 'Edit in Trueforge',
        class: 'save-inv-open-trueforge-btn',
        title: 'Edit in Trueforge (strict push when valid; otherwise opens validator)',
      },
      () => openSaveInventoryInTrueforge(ref),
    ),
    button({ text: 'Edit in Modded builder', class: 'save-inv-open-modded-btn' }, () =>
      openSaveInventoryInModdedBuilder(ref),
    ),
  ];
}

/**
 * The item is read first only to choose the way. If it is gone, the code falls through to
 * `changeItem`, which finds nothing, reports a change to the inventory and answers undefined, so
 * no notice appears.
 */
async function removeOnRequest(ref: ItemRef): Promise<void> {
  const item = ref.inventory.item(ref.id);
  if (item?.location === 'equipped') {
    const message = `Are you sure you want to clear ${item.key}?`;
    // The dialog may stay open for a while. `clearEquippedSlot` looks the item up again by its id
    // and does not use the one read above.
    if (await confirmAction({ message, action: 'Clear', danger: true })) clearEquippedSlot(ref);
    return;
  }
  // `changeItem` answers the item as it was before the edit, so its serial can still name it in
  // the notice.
  const removed = changeItem(ref, removeItem);
  if (!removed) return;
  const name = nameOf(validationRowOf(removed.serial)) || removed.serial;
  showNotification(`Removed: ${name}\n${WAY_BACK}`, 'info', {
    replaceId: 'save-inv-removed',
    durationMs: REMOVED_TIME,
  });
}
