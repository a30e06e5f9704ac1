import { byId, make, maybeById } from '../../../../shared/dom/elements';
import { focusOn } from '../../../../shared/dom/focus';
import { checkNumbers } from '../../../../shared/dom/number_fields';
import { onPress } from '../../../../shared/dom/press';
import { saveEditorState } from '../../save/file/save_state';
import {
  addItemToBackpack,
  loadSaveFileFromItemEditor,
  overwriteEditedItem,
} from '../../save/inventory/handoff/builder_items';
import {
  addWorkbench,
  editedItem,
  editSession,
  onEditSessionChange,
} from '../../save/inventory/handoff/edit_session';
import { saveInventory } from '../../save/inventory/save_inventory';
import { normalizeDeserializedSerialInterPartSpacing } from '../../serial/line_segments';
import { holdsSeveralItems, isBase85Format } from '../../serial/serial_calls';
import { removeNotification, showNotification } from '../../shell/notifications';
import { hideError, SEVERAL_ITEMS, showError, VUZED_BACKPACK_TOAST_ID } from '../builder/messages';
import {
  builderEl,
  builtText,
  SERIALIZING,
  strictBuilder,
  type TrueforgeInstance,
  tfSerialInputEl,
  trueforgeInstances,
} from '../instances';
import { onOutputChanged } from '../output/final_output';
import { serialShownFor } from '../output/serial_field';
import { lastValidated, onValidated, validatorHandOffs } from '../validator/hand_off';
import { pastedItem } from '../validator/pasted_item';
import { decodeAndValidateSerial } from '../validator/single/single_validator';
import {
  type ButtonFace,
  builderAddFace,
  type FieldState,
  inspectAddFace,
  overwriteFace,
  validatorAddFace,
} from './backpack_labels';
import { holdsCopyOfBuild } from './checked_build';
import { resolveSerialB85ForBackpack } from './serial_for_save';
import { guardBuiltItems, keepFiledItem } from './unkept_items';

/** An item on its way into a save; its serial is known when it came as one. */
interface Item {
  readonly deserialized: string;
  readonly base85?: string | null | undefined;
}

type EncodedItem = Item & { readonly base85: string };

/** Gives the item that a button stands for, or says why there is none. */
type ItemSource = () => Item | string | Promise<Item | string>;

/** Stands for what was last pasted into the validator's field. */
let pasted = {};

/** Binds the buttons that add an item to the open save, or write it over the slot that it came from. */
export function wireHandOffToSave(): void {
  for (const builder of trueforgeInstances) {
    const source = () => builtItem(builder);
    onPress(builderEl(builder, 'addToBackpackBtn'), () => addToSave(source));
    onPress(builderEl(builder, 'overwriteSourceBtn'), () => {
      const { item } = builder;
      const line = builtText(builder);
      return overwriteSource(source, item, () => builder.item === item && builtText(builder) !== line);
    });
    addWorkbench(() => (hasItem(builder) ? builder.item : null));
  }
  onPress(byId('vuzedValidatorBackpackBtn'), () => addToSave(validatedItem));
  onPress(byId('vuzedValidatorOverwriteBtn'), () => overwriteSource(validatedItem, pasted));
  addWorkbench(() => (validatorField() === 'blank' ? null : pasted));
  validatorHandOffs.addToBackpack = (item) =>
    addToSave(() => (item.deserialized || item.base85 ? item : 'No serial context for this inspect view.'));
  validatorHandOffs.refreshButtons = updateVuzedValidatorBackpackButton;
  tfSerialInputEl(strictBuilder).addEventListener('input', () => {
    pasted = {};
    updateVuzedValidatorBackpackButton();
  });
  onValidated((instance, validated) => {
    if (instance === strictBuilder && !validated) pasted = {};
  });
  for (const follow of [onEditSessionChange, onValidated, onOutputChanged])
    follow(updateVuzedValidatorBackpackButton);
  updateVuzedValidatorBackpackButton();
  guardBuiltItems();
}

async function addToSave(source: ItemSource): Promise<void> {
  const save = saveEditorState.opened;
  if (!save) return loadSaveFileFromItemEditor();
  // Whoever writes the save out or opens another waits for the item.
  await saveInventory.buffer.whileBusy('Adding an item', async () => {
    const item = await encoded(source, 'Adding to backpack (Please Wait)');
    if (!item) return;
    if (saveEditorState.opened !== save)
      return showError('Another save was opened meanwhile. Nothing was written.');
    if (addItemToBackpack(item.base85).ok) keepFiledItem(item.base85, item.deserialized);
  });
}

/**
 * Writes an item over the slot that is open for it, or for the text in the validator. Whoever has edited the item
 * while it was being encoded can write that as well.
 */
async function overwriteSource(source: ItemSource, place: object, isEdited = () => false): Promise<void> {
  const edited = editedItem(place);
  if (!edited)
    return showError('Open an item from Save Editor or Profile Editor first to overwrite its original slot.');
  await edited.inventory.buffer.whileBusy('Overwriting an item', async () => {
    const item = await encoded(source, SERIALIZING);
    if (!item) return;
    const now = editedItem(place);
    if (now?.inventory !== edited.inventory || now.item.id !== edited.item.id)
      return showError('The save or the edited slot changed meanwhile. Nothing was written.');
    if (overwriteEditedItem(item.base85, place, isEdited()).ok) keepFiledItem(item.base85, item.deserialized);
  });
}

/** The item that a button stands for, with its serial; nothing when there is none, and the user is told why. */
async function encoded(source: ItemSource, notice: string): Promise<EncodedItem | undefined> {
  hideError();
  const found = await source();
  const item = typeof found !== 'string' && holdsSeveralItems(found.deserialized) ? SEVERAL_ITEMS : found;
  if (typeof item === 'string') {
    showError(item);
    return undefined;
  }
  const reply = await withNotice(notice, resolveSerialB85ForBackpack(item.deserialized, item.base85));
  if (reply.ok) return { ...item, base85: reply.serial };
  showError(reply.message);
  return undefined;
}

/** Says what the user is waiting for, as long as it takes. */
function withNotice<T>(notice: string, work: Promise<T>): Promise<T> {
  showNotification(notice, 'info', { durationMs: 0, replaceId: VUZED_BACKPACK_TOAST_ID });
  return work.finally(() => removeNotification(VUZED_BACKPACK_TOAST_ID));
}

function validatorField(): FieldState {
  const text = tfSerialInputEl(strictBuilder).value.trim();
  if (!text) return 'blank';
  return text === lastValidated(strictBuilder)?.line ? 'checked' : 'unchecked';
}

/** The item in the validator's field, checked first if it was not. The verdict is the user's to weigh. */
async function validatedItem(): Promise<Item | string> {
  const text = pastedItem(tfSerialInputEl(strictBuilder).value.trim());
  if (!text) return 'Paste a serial in the field above first.';
  if (holdsSeveralItems(text)) return SEVERAL_ITEMS;
  if (validatorField() === 'unchecked')
    await withNotice('Validating…', decodeAndValidateSerial(strictBuilder));
  const validated = lastValidated(strictBuilder);
  // While a serial was being decoded, the user may have had another item checked.
  const isAskedFor = !isBase85Format(text) || validated?.base85 === text.replace(/\s/g, '');
  return validated && isAskedFor && validatorField() === 'checked'
    ? { deserialized: validated.line, base85: validated.base85 }
    : 'Could not validate this serial. Fix errors above or run Parse serial / Decode & Validate.';
}

const hasItem = (builder: TrueforgeInstance) => builtText(builder) !== '';

/** The item that a builder shows now. */
function builtItem(builder: TrueforgeInstance): Item | string {
  checkNumbers(byId(builder.tabId));
  const text = pastedItem(builtText(builder));
  if (!text) return 'There is no item yet. Pick its parts first.';
  if (text.includes('\n')) return SEVERAL_ITEMS;
  if (isBase85Format(text)) return { deserialized: text, base85: text };
  const base85 = serialShownFor(builder, text);
  return { deserialized: normalizeDeserializedSerialInterPartSpacing(text), base85 };
}

function updateVuzedValidatorBackpackButton(): void {
  const hasSave = saveEditorState.opened !== null;
  for (const builder of trueforgeInstances) {
    const edited = editSession(builder.item);
    builderEl(builder, 'saveBar').hidden = !hasItem(builder);
    showFace(`${builder.idPrefix}addToBackpackBtn`, builderAddFace(hasSave));
    showFace(`${builder.idPrefix}overwriteSourceBtn`, edited && overwriteFace(edited));
  }
  // The builder's item goes into the save by the builder's own buttons, also while the validator holds a copy of it.
  const field = validatorField();
  const isSpare = hasItem(strictBuilder) && (field === 'blank' || holdsCopyOfBuild());
  const edited = field === 'blank' || isSpare ? null : editSession(pasted);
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
