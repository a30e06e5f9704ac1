/** The buttons of a card that send its item to a builder, or put its parts in order on the spot. */
import { showMessage } from '../../../../../shared/dom/dialogs';
import { gameData } from '../../../gamedata/game_data';
import {
  ensurePack4RavorLoaded,
  isPack4Loaded,
  textMightReferencePack4ClassMod,
} from '../../../gamedata/load/pack4';
import { showNotification } from '../../../shell/notifications';
import { clearAllSelectedParts } from '../../../trueforge/builder/clearing';
import { VUZED_BACKPACK_TOAST_ID } from '../../../trueforge/builder/messages';
import { openLineInModdedBuilder } from '../../../trueforge/handoff/line_to_modded';
import { pushValidationToTrueforge } from '../../../trueforge/handoff/push_to_builder';
import { keepItem, mayReplaceItem, mayReplaceRepair } from '../../../trueforge/handoff/unkept_items';
import { moddedBuilder, strictBuilder } from '../../../trueforge/instances';
import {
  getOrValidateSerialResult,
  getReorderedSerialForFailOrder,
} from '../../../trueforge/validator/item_results';
import {
  clearSerialDecoderValidator,
  openDecodedSerialInVuzedValidator,
} from '../../../trueforge/validator/single/single_validator';
import type { HeldItem, Inventory } from '../../text/inventory';
import { wornIn } from '../cards/card_pieces';
import { changeLine, type ItemRef, lineOfItem } from '../cards/item_changes';
import { setInventoryEditSession } from './edit_session';

const NO_LINE = 'No decoded serial found for this item.';
const NOT_PUSHED =
  'This item cannot be pushed directly to Trueforge (balance, prerequisites, part order, or other rules). ' +
  'Opening the validator so you can inspect or fix it.';

/** An item of a file with its line. */
interface Sent {
  readonly item: HeldItem;
  readonly line: string;
}

function sentItem(ref: ItemRef): Sent | null {
  const item = ref.inventory.item(ref.id);
  const line = lineOfItem(ref);
  return item && line ? { item, line } : null;
}

/**
 * Opens an item's slot for a builder or the validator. "Overwrite" writes what the validator holds, which must not be
 * the item that was edited before this one.
 */
export function openSlot(inventory: Inventory, item: HeldItem): void {
  keepItem(item.serial);
  setInventoryEditSession(inventory, item);
  clearSerialDecoderValidator(strictBuilder);
}

/** Only the item that was pressed last is opened. */
let presses = 0;

/** Opens an item in the strict builder. When that cannot take it, it goes to the validator, and the builder is empty. */
export async function openSaveInventoryInTrueforge(ref: ItemRef): Promise<void> {
  const press = ++presses;
  // An add-on's item would be refused for want of its files.
  if (!isPack4Loaded() && textMightReferencePack4ClassMod(lineOfItem(ref))) await ensurePack4RavorLoaded();
  if (press !== presses) return;
  const sent = sentItem(ref);
  if (!sent) return showMessage(NO_LINE);
  if (!(await mayReplaceItem(strictBuilder)) || !(await mayReplaceRepair())) return;
  const { line, item } = sent;
  openSlot(ref.inventory, item);
  const options = { inventoryPushSilent: true, serial: item.serial };
  if (pushValidationToTrueforge(getOrValidateSerialResult(gameData(), line), options)) return;
  clearAllSelectedParts(strictBuilder);
  showNotification(NOT_PUSHED, 'info', { durationMs: 6000, replaceId: VUZED_BACKPACK_TOAST_ID });
  await openDecodedSerialInVuzedValidator(line, item.serial);
}

/** Opens an item in the validator, whatever its verdict. */
export async function openSaveInventoryInVuzedValidator(ref: ItemRef): Promise<void> {
  const sent = sentItem(ref);
  if (!sent) return showMessage(NO_LINE);
  if (!(await mayReplaceRepair())) return;
  openSlot(ref.inventory, sent.item);
  await openDecodedSerialInVuzedValidator(sent.line, sent.item.serial);
}

/** Opens an item in the Modded builder; one that is worn is edited as its equipped slot. */
export async function openSaveInventoryInModdedBuilder(ref: ItemRef): Promise<void> {
  const sent = sentItem(ref);
  if (!sent) return showMessage(NO_LINE);
  if (!(await mayReplaceItem(moddedBuilder))) return;
  const { line, item } = sent;
  const worn = wornIn(item) && ref.inventory.items().find(({ block }) => block === item.copy?.block);
  keepItem(item.serial);
  setInventoryEditSession(ref.inventory, worn || item);
  await openLineInModdedBuilder(line, item.serial);
}

/** Replaces an item whose only fault is the order of its parts by the same item in the right order. */
export async function applyVuzedReorderFromSaveInventory(ref: ItemRef): Promise<void> {
  const reordered = getReorderedSerialForFailOrder(gameData(), lineOfItem(ref));
  if (!reordered) return showMessage('No reorder suggestion is available for this serial.');
  const written = await changeLine(ref, reordered, { failure: 'Failed to serialize reordered serial: ' });
  if (!written.ok) await showMessage(written.message);
}
