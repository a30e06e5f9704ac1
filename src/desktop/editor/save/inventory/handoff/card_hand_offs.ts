/** The buttons of a card that send its item to a builder, or put its parts in order on the spot. */
import { confirmAction, showMessage } from '../../../../../shared/dom/dialogs';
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
import { keepFiledItem, mayReplaceItem, mayReplaceRepair } from '../../../trueforge/handoff/unkept_items';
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
import { REFUSED_ENTRY } from '../../file/doubts_of_tab';
import { saveChanges } from '../../file/save_busy';
import type { HeldItem, Inventory } from '../../text/inventory';
import { wornIn } from '../cards/card_pieces';
import { changeLine, type ItemRef, lineOfItem } from '../cards/item_changes';
import { awaitsAnswer, decodeSerials } from '../items/item_lines';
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

const READY = 'The item can be opened now. Press its button again.';

/** Only the item that was pressed last is opened. */
let presses = 0;

/**
 * The item of a card with all that was typed there, once that can be judged. Nothing when the user has gone on to
 * something else meanwhile, when he would rather look at what he typed, and without a line; `otherwise` tells him so.
 */
export async function sentItem(ref: ItemRef, otherwise = NO_LINE): Promise<Sent | undefined> {
  const press = ++presses;
  const isUntouched = watchHands();
  do await untilJudgeable(ref);
  while (saveChanges.any() || profileChanges.any());
  if (press !== presses) return undefined;
  if (!isUntouched()) {
    showMessage(READY);
    return undefined;
  }
  const item = ref.inventory.item(ref.id);
  const line = lineOfItem(ref);
  if (!item || !line) {
    showMessage(otherwise);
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

/**
 * Opens an item's slot for a builder or the validator. "Overwrite" writes what the validator holds, which must not be
 * the item that was edited before this one.
 */
export function openSlot(inventory: Inventory, item: HeldItem): void {
  keepFiledItem(item.serial);
  setInventoryEditSession(inventory, item);
  clearSerialDecoderValidator(strictBuilder);
}

/** Opens an item in the strict builder. When that cannot take it, it goes to the validator, and the builder is empty. */
export async function openSaveInventoryInTrueforge(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref);
  if (!sent || !(await mayReplaceItem(strictBuilder)) || !(await mayReplaceRepair())) return;
  const { line, item } = sent;
  openSlot(ref.inventory, item);
  const options = { inventoryPushSilent: true, serial: item.serial };
  const result = getOrValidateSerialResult(gameData(), line);
  if (pushValidationToTrueforge(result, options)) return;
  clearAllSelectedParts(strictBuilder);
  // Of an item without a verdict, the validator says why.
  if (isJudged(result))
    showNotification(NOT_PUSHED, 'info', { durationMs: 6000, replaceId: VUZED_BACKPACK_TOAST_ID });
  await openDecodedSerialInVuzedValidator(line, item.serial);
}

/** Opens an item in the validator, whatever its verdict. */
export async function openSaveInventoryInVuzedValidator(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref);
  if (!sent || !(await mayReplaceRepair())) return;
  openSlot(ref.inventory, sent.item);
  await openDecodedSerialInVuzedValidator(sent.line, sent.item.serial);
}

/** Opens an item in the Modded builder; one that is worn is edited as its equipped slot. */
export async function openSaveInventoryInModdedBuilder(ref: ItemRef): Promise<void> {
  const sent = await sentItem(ref);
  if (!sent || !(await mayReplaceItem(moddedBuilder))) return;
  const { line, item } = sent;
  const worn = wornIn(item) && ref.inventory.items().find(({ block }) => block === item.copy?.block);
  keepFiledItem(item.serial);
  setInventoryEditSession(ref.inventory, worn || item);
  await openLineInModdedBuilder(line, item.serial);
}

/** Replaces an item whose only fault is the order of its parts by the same item in the right order. */
export async function applyVuzedReorderFromSaveInventory(ref: ItemRef): Promise<void> {
  const reordered = getReorderedSerialForFailOrder(gameData(), lineOfItem(ref));
  if (!reordered) return showMessage('No reorder suggestion is available for this serial.');
  const written = await changeLine(ref, reordered, { failure: 'Failed to serialize reordered serial: ' });
  if (!written.ok) showMessage(written.message);
}
