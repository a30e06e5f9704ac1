/** The buttons of a card that send its item to a builder, or put its parts in order on the spot. */
import { confirmAction, showMessage, withdrawMessage } from '../../../../../shared/dom/dialogs';
import { watchHands } from '../../../../../shared/dom/focus';
import { gameData } from '../../../gamedata/game_data';
import { neededGameData } from '../../../gamedata/load/needed_data';
import { ensurePack4RavorLoaded, textMightReferencePack4ClassMod } from '../../../gamedata/load/pack4';
import { profileChanges } from '../../../profile/file/profile_buffer';
import { hideVuzedActivityPill } from '../../../shell/activity_pill';
import { showNotification } from '../../../shell/notifications';
import { clearAllSelectedParts } from '../../../trueforge/builder/clearing';
import { VUZED_BACKPACK_TOAST_ID } from '../../../trueforge/builder/messages';
import { openLineInModdedBuilder } from '../../../trueforge/handoff/line_to_modded';
import { pushValidationToTrueforge } from '../../../trueforge/handoff/push_to_builder';
import { mayReplaceCode, mayReplaceItem } from '../../../trueforge/handoff/unkept_items';
import { moddedBuilder, strictBuilder } from '../../../trueforge/instances';
import {
  getOrValidateSerialResult,
  getReorderedSerialForFailOrder,
  isJudged,
} from '../../../trueforge/validator/item_results';
import {
  clearSerialDecoderValidator,
  openDecodedSerialInVuzedValidator,
} from '../../../trueforge/validator/single/single_validator';
import { newItem, type WorkItem } from '../../../trueforge/work_item';
import { REFUSED_ENTRY } from '../../file/doubts_of_tab';
import { saveChanges } from '../../file/save_busy';
import type { HeldItem, Inventory } from '../../text/inventory';
import { nameOf, wornIn } from '../cards/card_pieces';
import { changeLine, type ItemRef, lineOfItem } from '../cards/item_changes';
import { awaitsAnswer, decodeSerials } from '../items/item_lines';
import { validationRowOf } from '../items/validation_rows';
import { slotOf } from './item_slot';

const NO_LINE = 'No decoded serial found for this item.';
const NOT_PUSHED =
  'This item cannot be pushed directly to Trueforge (balance, prerequisites, part order, or other rules). ' +
  'Opening the validator so you can inspect or fix it.';

/** An item of a file with its line. */
interface Sent {
  readonly item: HeldItem;
  readonly line: string;
}

const READY = 'The item can be opened now. Press its button again.';
const READY_TIME = 10_000;

/** Only the item that was pressed last is opened. */
let presses = 0;

/**
 * The item of a card with all that was typed there, once that can be judged. Nothing when the user has gone on to
 * something else meanwhile, when he would rather look at what he typed, and without a line; `otherwise` tells him so.
 * The messages are `about` the button that he has pressed.
 */
export async function sentItem(ref: ItemRef, about: string, otherwise = NO_LINE): Promise<Sent | undefined> {
  withdrawMessage(about);
  const press = ++presses;
  const isUntouched = watchHands();
  do {
    await untilJudgeable(ref);
  } while (saveChanges.any() || profileChanges.any());
  if (press !== presses) return undefined;
  const item = ref.inventory.item(ref.id);
  if (item && !isUntouched()) {
    const name = nameOf(validationRowOf(item.serial)) || item.serial;
    showNotification(`${name}\n${READY}`, 'info', { durationMs: READY_TIME, replaceId: 'item-ready' });
    return undefined;
  }
  const line = lineOfItem(ref);
  if (!item || !line) {
    showMessage(otherwise, about);
    return undefined;
  }
  const isMeant =
    !holdsRefusedEntry(item) || (await confirmAction({ message: REFUSED_ENTRY, action: 'Continue' }));
  return isMeant ? { item, line } : undefined;
}

/** Whether the card of an item shows something that the item is not. */
const holdsRefusedEntry = ({ location, id }: HeldItem) =>
  document.querySelector(`[aria-labelledby="${location}-item-${id}"] [aria-invalid="true"]`) !== null;

/** Waits for what was typed on a card, for the line of its item, and for the game data that this needs. */
async function untilJudgeable(ref: ItemRef): Promise<void> {
  await Promise.all([saveChanges.landed(), profileChanges.landed()]);
  const serial = ref.inventory.item(ref.id)?.serial;
  if (serial && awaitsAnswer(serial)) {
    await decodeSerials([serial], () => true);
    hideVuzedActivityPill();
  }
  await neededGameData();
  if (textMightReferencePack4ClassMod(lineOfItem(ref))) await ensurePack4RavorLoaded();
}

/** Lets an item of a file be worked on elsewhere, and be written back to its slot. */
export function itemFromSlot(inventory: Inventory, item: HeldItem, line: string): WorkItem {
  const slot = slotOf(inventory, item);
  return { ...newItem({ line, slot }), slot };
}

/** Opens an item in the strict builder. When that cannot take it, it goes to the validator, and the builder is empty. */
export async function openSaveInventoryInTrueforge(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref, 'Edit in Trueforge');
  if (!sent || !(await mayReplaceItem(strictBuilder)) || !(await mayReplaceCode(strictBuilder))) return;
  const { line, item: held } = sent;
  const item = itemFromSlot(ref.inventory, held, line);
  clearSerialDecoderValidator(strictBuilder);
  const options = { inventoryPushSilent: true, serial: held.serial, item };
  const result = getOrValidateSerialResult(gameData(), line);
  if (pushValidationToTrueforge(result, options)) return;
  clearAllSelectedParts(strictBuilder);
  // Of an item without a verdict, the validator says why.
  if (isJudged(result))
    showNotification(NOT_PUSHED, 'info', { durationMs: 6000, replaceId: VUZED_BACKPACK_TOAST_ID });
  await openDecodedSerialInVuzedValidator(line, item, held.serial);
}

/** Opens an item in the validator, whatever its verdict. */
export async function openSaveInventoryInVuzedValidator(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref, 'Edit in Trueforge');
  if (!sent || !(await mayReplaceCode(strictBuilder))) return;
  const { line, item } = sent;
  await openDecodedSerialInVuzedValidator(line, itemFromSlot(ref.inventory, item, line), item.serial);
}

/** Opens an item in the Modded builder; one that is worn is edited as its equipped slot. */
export async function openSaveInventoryInModdedBuilder(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref, 'Edit in Modded builder');
  if (!sent || !(await mayReplaceItem(moddedBuilder)) || !(await mayReplaceCode(moddedBuilder))) return;
  const { line, item } = sent;
  const worn = wornIn(item) && ref.inventory.items().find(({ block }) => block === item.copy?.block);
  await openLineInModdedBuilder(line, itemFromSlot(ref.inventory, worn || item, line), item.serial);
}

/** The button of a card that does this, as messages name it. */
const REORDER = 'Reorder here';

/** Replaces an item whose only fault is the order of its parts by the same item in the right order. */
export async function applyVuzedReorderFromSaveInventory(ref: ItemRef): Promise<void> {
  withdrawMessage(REORDER);
  const reordered = getReorderedSerialForFailOrder(gameData(), lineOfItem(ref));
  if (!reordered) return showMessage('No reorder suggestion is available for this serial.', REORDER);
  const written = await changeLine(ref, reordered, { failure: 'Failed to serialize reordered serial: ' });
  if (!written.ok) showMessage(written.message, REORDER);
}
