import { byId, make, maybeById } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { saveEditorState } from '../../save/file/save_state';
import {
  addItemToBackpack,
  loadSaveFileFromItemEditor,
  overwriteEditedItem,
} from '../../save/inventory/handoff/builder_items';
import { editedItem, editSession, onEditSessionChange } from '../../save/inventory/handoff/edit_session';
import { normalizeDeserializedSerialInterPartSpacing } from '../../serial/line_segments';
import { holdsSeveralItems, isBase85Format } from '../../serial/serial_calls';
import { removeNotification, showNotification } from '../../shell/notifications';
import { SEVERAL_ITEMS, showError, VUZED_BACKPACK_TOAST_ID } from '../builder/messages';
import { moddedBuilder, SERIALIZING, strictBuilder, tfGeneratedHumanEl, tfSerialInputEl } from '../instances';
import { onOutputChanged } from '../output/final_output';
import { readItemFields } from '../output/item_fields';
import { serialShownFor } from '../output/serial_field';
import { withSkin } from '../text/skin_tail';
import { lastValidated, onValidated, validatorHandOffs } from '../validator/hand_off';
import { decodeAndValidateSerial } from '../validator/single/single_validator';
import {
  type ButtonFace,
  type FieldState,
  inspectAddFace,
  moddedAddFace,
  moddedOverwriteFace,
  validatorAddFace,
  validatorOverwriteFace,
} from './backpack_labels';
import { resolveSerialB85ForBackpack } from './serial_for_save';

/** An item on its way into a save; its serial is known when it came as one. */
interface Item {
  readonly deserialized: string;
  readonly base85?: string | null | undefined;
}

/** Gives the item that a button stands for, or says why there is none. */
type ItemSource = () => Item | string | Promise<Item | string>;

/** Binds the buttons that add an item to the open save, or write it over the slot that it came from. */
export function wireHandOffToSave(): void {
  onPress(byId('vuzedValidatorBackpackBtn'), () => handOver(validatedItem, false));
  onPress(byId('vuzedValidatorOverwriteBtn'), () => handOver(validatedItem, true));
  onPress(byId('mi_addToBackpackBtn'), () => handOver(moddedItem, false));
  onPress(byId('mi_overwriteSourceBtn'), () => handOver(moddedItem, true));
  validatorHandOffs.addToBackpack = (item) =>
    handOver(
      () => (item.deserialized || item.base85 ? item : 'No serial context for this inspect view.'),
      false,
    );
  validatorHandOffs.refreshButtons = updateVuzedValidatorBackpackButton;
  tfSerialInputEl(strictBuilder).addEventListener('input', updateVuzedValidatorBackpackButton);
  for (const follow of [onEditSessionChange, onValidated, onOutputChanged])
    follow(updateVuzedValidatorBackpackButton);
  updateVuzedValidatorBackpackButton();
}

async function handOver(source: ItemSource, overwrites: boolean): Promise<void> {
  const [save, edited] = [saveEditorState.opened, editedItem()];
  if (overwrites && !edited)
    return showError('Open an item from Save Editor or Profile Editor first to overwrite its original slot.');
  if (!overwrites && !save) return loadSaveFileFromItemEditor();
  const item = await source();
  if (typeof item === 'string') return showError(item);
  if (holdsSeveralItems(item.deserialized)) return showError(SEVERAL_ITEMS);
  const encoding = resolveSerialB85ForBackpack(item.deserialized, item.base85);
  const encoded = await withNotice(overwrites ? SERIALIZING : 'Adding to backpack (Please Wait)', encoding);
  if (!encoded.ok) return showError(encoded.message);
  const now = editedItem();
  const isSameSlot = now?.inventory === edited?.inventory && now?.item.id === edited?.item.id;
  if (overwrites ? !isSameSlot : saveEditorState.opened !== save)
    return showError('The save or the edited slot changed meanwhile. Nothing was written.');
  if (overwrites) overwriteEditedItem(encoded.serial);
  else addItemToBackpack(encoded.serial);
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
  const text = tfSerialInputEl(strictBuilder).value.trim();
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

function moddedItem(): Item | string {
  const text = tfGeneratedHumanEl(moddedBuilder).value.trim();
  if (!text) return 'Paste or build a serial in Generated Item Code first.';
  if (text.includes('\n')) return SEVERAL_ITEMS;
  if (isBase85Format(text)) return { deserialized: text, base85: text };
  const line = normalizeDeserializedSerialInterPartSpacing(
    withSkin(text, readItemFields(moddedBuilder).skin),
  );
  return { deserialized: line, base85: serialShownFor(moddedBuilder, line) };
}

function updateVuzedValidatorBackpackButton(): void {
  const hasSave = saveEditorState.opened !== null;
  const edited = editSession();
  const field = validatorField();
  const isBlank = !tfGeneratedHumanEl(moddedBuilder).value.trim();
  showFace('vuzedValidatorBackpackBtn', validatorAddFace(hasSave, field));
  showFace('vuzedValidatorOverwriteBtn', edited && validatorOverwriteFace(edited, field));
  showFace('mi_addToBackpackBtn', moddedAddFace(hasSave, isBlank));
  showFace('mi_overwriteSourceBtn', edited && moddedOverwriteFace(edited, isBlank));
  showFace('vuzedBulkInspectBackpackBtn', inspectAddFace(hasSave));
}

/** What each button was last given; what it shows may be a translation. */
const faces = new WeakMap<HTMLElement, string>();

function showFace(id: string, face: ButtonFace | null): void {
  const button = maybeById(id);
  if (!button) return;
  button.hidden = !face;
  if (!face || faces.get(button) === face.text + face.title) return;
  faces.set(button, face.text + face.title);
  button.title = face.title;
  const icon = face.icon ? [make('span', { text: face.icon, 'aria-hidden': 'true' }), ' '] : [];
  button.replaceChildren(...icon, make('span', { text: face.text }));
}
