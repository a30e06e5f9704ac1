import { byId, make, maybeById } from '../../../../shared/dom/elements';
import { focusOn } from '../../../../shared/dom/focus';
import { onPress } from '../../../../shared/dom/press';
import { gameData } from '../../gamedata/game_data';
import { bankInventory } from '../../profile/bank/bank_inventory';
import { saveEditorState } from '../../save/file/save_state';
import {
  addItemsToBackpack,
  loadSaveFileFromItemEditor,
  overwriteSlot,
} from '../../save/inventory/handoff/builder_items';
import { itemInSlot, nameOfSlot } from '../../save/inventory/handoff/item_slot';
import { saveInventory } from '../../save/inventory/save_inventory';
import { normalizeDeserializedSerialInterPartSpacing } from '../../serial/line_segments';
import { pastedItem } from '../../serial/pasted_items';
import { holdsSeveralItems, isBase85Format } from '../../serial/serial_calls';
import { removeNotification, showNotification } from '../../shell/notifications';
import { hideError, SEVERAL_ITEMS, showError, VUZED_BACKPACK_TOAST_ID } from '../builder/messages';
import {
  builderEl,
  holdsItem,
  SERIALIZING,
  shownItems,
  strictBuilder,
  type TrueforgeInstance,
  trueforgeInstances,
} from '../instances';
import { lacksLine, onOutputChanged } from '../output/final_output';
import { checkItemNumbers } from '../output/item_fields';
import { serialShownFor } from '../output/serial_field';
import {
  itemInValidator,
  lastValidated,
  onValidated,
  validatorHandOffs,
  validatorText,
} from '../validator/hand_off';
import { decodeAndValidateSerial } from '../validator/single/single_validator';
import { newItem, type WorkItem } from '../work_item';
import {
  type ButtonFace,
  builderAddFace,
  type FieldState,
  inspectAddFace,
  overwriteFace,
  validatorAddFace,
} from './backpack_labels';
import { resolveSerialB85ForBackpack } from './serial_for_save';
import { guardBuiltItems, isChanged, isInFile, isInOpenFile, keepItem } from './unkept_items';

const NO_ITEM = 'There is no item yet. Pick its parts first.';
const ALL_IN_FILES =
  'These items are in a save or profile already. To add one again, clear the others first.';
const LACKS_LINE =
  'Press "Push to Modded Builder" first, then set seed, flags and skin. A serial follows only the level.';
const CODE_CHANGED = 'The code was changed meanwhile. Nothing was written.';

/** An item on its way into a save, in the form that it has when the user presses. */
interface Sent {
  readonly item: WorkItem;
  readonly line: string;
  /** Its serial, where that is known. */
  readonly base85?: string | null | undefined;
}

type Encoded = Sent & { readonly base85: string };

/** The items that a button stands for, or why there are none. */
type Found = readonly Sent[] | string | Promise<readonly Sent[] | string>;

/** Binds the buttons that add items to the open save, or write one over the slot that it came from. */
export function wireHandOffToSave(): void {
  for (const builder of trueforgeInstances) {
    onPress(builderEl(builder, 'addToBackpackBtn'), () =>
      addToSave(() => newItemsIn(builder), shownItems(builder).length > 1),
    );
    onPress(builderEl(builder, 'overwriteSourceBtn'), () => {
      checkItemNumbers(builder);
      const item = returningItem(builder);
      return overwriteSource(item, () => (item ? [sentFrom(builder, item)] : NO_ITEM));
    });
  }
  onPress(byId('vuzedValidatorBackpackBtn'), () => addToSave(validatedItem));
  onPress(byId('vuzedValidatorOverwriteBtn'), () =>
    overwriteSource(itemInValidator(strictBuilder), validatedItem),
  );
  validatorHandOffs.addToBackpack = ({ deserialized, base85 }) =>
    addToSave(() =>
      deserialized || base85
        ? [{ item: newItem(), line: deserialized, base85 }]
        : 'No serial context for this inspect view.',
    );
  validatorHandOffs.refreshButtons = updateVuzedValidatorBackpackButton;
  for (const inventory of [saveInventory, bankInventory])
    inventory.onChange(updateVuzedValidatorBackpackButton);
  for (const follow of [onValidated, onOutputChanged]) follow(updateVuzedValidatorBackpackButton);
  updateVuzedValidatorBackpackButton();
  guardBuiltItems();
}

/** Adds items to the open save. Where others are left out, `tellsCount` has the user told how many are added. */
async function addToSave(find: () => Found, tellsCount = false): Promise<void> {
  const save = saveEditorState.opened;
  if (!save) return loadSaveFileFromItemEditor();
  hideError();
  const found = find();
  // The validator waits for the game data. They may never come, so the save is not held meanwhile.
  if (!gameData()) await found;
  // Whoever writes the save out or opens another waits for the item.
  await saveInventory.buffer.whileBusy('Adding an item', async () => {
    const items = await encoded(found, 'Adding to backpack (Please Wait)');
    if (!items) return;
    if (saveEditorState.opened !== save)
      return showError('Another save was opened meanwhile. Nothing was written.');
    const { length } = items;
    const count = length === 1 ? 'Added 1 item to backpack' : `Added ${length} items to backpack`;
    const slots = addItemsToBackpack(
      items.map(({ base85 }) => base85),
      tellsCount ? count : 'Added to backpack',
    );
    for (const [at, { item, line }] of items.entries()) if (slots) keepItem(item, line, slots[at]);
  });
}

/** Writes an item over the slot that it came from. Whoever has changed it meanwhile can write that as well. */
async function overwriteSource(item: WorkItem | undefined, find: () => Found): Promise<void> {
  const slot = item?.slot;
  if (!slot || !nameOfSlot(slot))
    return showError('Open an item from Save Editor or Profile Editor first to overwrite its original slot.');
  hideError();
  await slot.inventory.buffer.whileBusy('Overwriting an item', async () => {
    const [sent] = (await encoded(find(), SERIALIZING)) ?? [];
    if (!sent) return;
    if (!itemInSlot(slot))
      return showError('The save or the edited slot changed meanwhile. Nothing was written.');
    const written = overwriteSlot(slot, sent.base85);
    if (!written) return;
    item.slot = trueforgeInstances.some((builder) => isShownOtherwise(builder, sent)) ? written : null;
    keepItem(item, sent.line, written);
    updateVuzedValidatorBackpackButton();
  });
}

const isShownOtherwise = (builder: TrueforgeInstance, { item, line }: Sent) =>
  shownItems(builder).includes(item) && item.line !== line;

function refusalOf(items: readonly Sent[]): string {
  if (items.some(({ line }) => holdsSeveralItems(line))) return SEVERAL_ITEMS;
  return items.some(({ item }) => lacksLine(item)) ? LACKS_LINE : '';
}

/** The items that a button stands for, with their serials; nothing when one lacks it, and the user is told why. */
async function encoded(found: Found, notice: string): Promise<Encoded[] | undefined> {
  const sent = await found;
  const items = typeof sent === 'string' ? sent : refusalOf(sent) || sent;
  if (typeof items === 'string') {
    showError(items);
    return undefined;
  }
  const encode = ({ line, base85 }: Sent) =>
    resolveSerialB85ForBackpack(normalizeDeserializedSerialInterPartSpacing(line), base85);
  const replies = await withNotice(notice, Promise.all(items.map(encode)));
  const refused = replies.find((reply) => !reply.ok);
  if (refused) showError(refused.message);
  return refused
    ? undefined
    : replies.flatMap((reply, at) => (reply.ok ? { ...items[at]!, base85: reply.serial } : []));
}

/** Says what the user is waiting for, as long as it takes. */
function withNotice<T>(notice: string, work: Promise<T>): Promise<T> {
  showNotification(notice, 'info', { durationMs: 0, replaceId: VUZED_BACKPACK_TOAST_ID });
  return work.finally(() => removeNotification(VUZED_BACKPACK_TOAST_ID));
}

function validatorField(): FieldState {
  const text = validatorText(strictBuilder);
  if (!text) return 'blank';
  return text === lastValidated(strictBuilder)?.line ? 'checked' : 'unchecked';
}

/** The item in the validator's field, checked first if it was not. The verdict is the user's to weigh. */
async function validatedItem(): Promise<readonly Sent[] | string> {
  const text = pastedItem(validatorText(strictBuilder));
  if (!text) return 'Paste a serial in the field above first.';
  if (holdsSeveralItems(text)) return SEVERAL_ITEMS;
  const item = itemInValidator(strictBuilder);
  if (validatorField() === 'unchecked') {
    const check = decodeAndValidateSerial(strictBuilder);
    // One that waits for the game data says so itself, and may do so for ever.
    await (gameData() ? withNotice('Validating…', check) : check);
  }
  // The user may have pasted another one meanwhile.
  if (itemInValidator(strictBuilder) !== item) return CODE_CHANGED;
  const validated = lastValidated(strictBuilder);
  return validated && validatorField() === 'checked'
    ? [{ item, line: validated.line, base85: validated.base85 }]
    : 'Could not validate this serial. Fix errors above or run Parse serial / Decode & Validate.';
}

/** An item of a builder as it stands there now. */
function sentFrom(builder: TrueforgeInstance, item: WorkItem): Sent {
  const { line, given } = item;
  const known = line === given?.line ? given.serial : null;
  return { item, line, base85: isBase85Format(line) ? line : (known ?? serialShownFor(builder, line)) };
}

/**
 * The items of a builder that are in no file yet; without any, those that the open save lacks, for another character may
 * want the same. One that stands there alone may be wanted once more.
 */
function newItemsIn(builder: TrueforgeInstance): readonly Sent[] | string {
  checkItemNumbers(builder);
  const items = shownItems(builder);
  if (!items.length) return NO_ITEM;
  const isNew = (item: WorkItem) => !isInFile(item, item.line);
  const lacking = items.some(isNew) ? isNew : (item: WorkItem) => !isInOpenFile(item);
  const wanted = items.length > 1 ? items.filter(lacking) : items;
  return wanted.length ? wanted.map((item) => sentFrom(builder, item)) : ALL_IN_FILES;
}

/** The item of a builder that can go back to its slot. While another one is worked on, that is worth it after a change. */
function returningItem(builder: TrueforgeInstance): WorkItem | undefined {
  const items = shownItems(builder).filter(({ slot }) => nameOfSlot(slot));
  return items.find((item) => item === builder.item || isChanged(item, item.line));
}

function updateVuzedValidatorBackpackButton(): void {
  const hasSave = saveEditorState.opened !== null;
  for (const builder of trueforgeInstances) {
    const edited = nameOfSlot(returningItem(builder)?.slot ?? null);
    builderEl(builder, 'saveBar').hidden = !shownItems(builder).length;
    showFace(`${builder.idPrefix}addToBackpackBtn`, builderAddFace(hasSave));
    showFace(`${builder.idPrefix}overwriteSourceBtn`, edited && overwriteFace(edited));
  }
  // The builder's item goes into the save by the builder's own buttons, also while the validator holds a copy of it.
  const field = validatorField();
  const item = itemInValidator(strictBuilder);
  const isCopy = holdsItem(strictBuilder, item);
  const isSpare = shownItems(strictBuilder).length > 0 && (field === 'blank' || isCopy);
  const edited = field === 'blank' || isSpare ? null : nameOfSlot(item.slot);
  showFace('vuzedValidatorBackpackBtn', isSpare ? null : validatorAddFace(hasSave, field));
  showFace('vuzedValidatorOverwriteBtn', edited && overwriteFace(edited, field));
  showFace('vuzedBulkInspectBackpackBtn', inspectAddFace(hasSave));
}

/** What each button was last given; what it shows may be a translation. */
const faces = new WeakMap<HTMLElement, string>();

function showFace(id: string, face: ButtonFace | null): void {
  const button = maybeById(id);
  if (!button) return;
  const wasPressed = button === document.activeElement;
  button.hidden = !face;
  // Whoever works by keyboard goes on beside it.
  if (!face && wasPressed) focusOn(button);
  if (!face || faces.get(button) === face.text + face.title) return;
  faces.set(button, face.text + face.title);
  button.title = face.title;
  const icon = face.icon ? [make('span', { text: face.icon, 'aria-hidden': 'true' }), ' '] : [];
  button.replaceChildren(...icon, make('span', { text: face.text }));
}
