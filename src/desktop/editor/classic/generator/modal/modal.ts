/** The dialog of the random item generator. */
import { all, make, maybeById } from '../../../../../shared/dom/elements';
import { pageFields } from '../../../../../shared/dom/form_fields';
import { numberIn } from '../../../../../shared/dom/number_fields';
import { type LineKind, setLine, setText } from '../../../../../shared/dom/status_text';
import { classicCatalogue } from '../../../host_catalogue/catalogue';
import type { SaveFollower } from '../../../save/file/save_events';
import { saveEditorState } from '../../../save/file/save_state';
import { openModal, wireModal } from '../../../shell/modal';
import { validSignature } from '../../../shell/seed/loot_signature';
import { field, setShown } from '../../form/fields';
import type { GeneratorSettings } from '../generate';
import { ANY_TYPE, offeredTypes, saveFileNote, typeGroups, typesOfChoice } from './modal_model';

const ONE_AT_A_TIME =
  'Generate and Parse only supports 1 item at a time. Use "Generate and Add to Backpack" for multiple items.';

/** The second button leads to the save tab while no save is open. */
const ADD_BUTTON = { icon: '📦', text: 'Generate and Add to Backpack', title: '' };
const LOAD_BUTTON = {
  icon: '💾',
  text: 'Load Save',
  title: 'Click to go to Save Editor and load a save file',
};

/** The types of which "Random" draws one: those that the list offered when the dialog last opened. */
export const offeredTypeIds = { validRandomTypeIds: [] as number[] };

/** A batch holds the dialog open while it makes its items, and the buttons disabled until its end. */
let batchStage: 'generating' | 'delivering' | null = null;
let tidyTimer: ReturnType<typeof setTimeout> | undefined;

const modal = () => maybeById<HTMLDialogElement>('randomItemModal');

/** The dialog's buttons follow the open save. */
export const randomItemButtons: SaveFollower = {
  opened: updateRandomItemModalButtonStates,
  cleared: updateRandomItemModalButtonStates,
};

/** Binds the ways of closing the dialog. */
export function wireClosing(): void {
  const dialog = modal();
  if (!dialog) return;
  const hold = (event: Event) => {
    if (batchStage !== 'generating') return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  for (const type of ['click', 'cancel']) dialog.addEventListener(type, hold);
  wireModal(dialog);
}

/** Opens the dialog over the present catalogue. Level, modification level and quantity stay as they were. */
export function showRandomItemModal(): void {
  const [dialog, select] = [modal(), field('randomItemTypeSelect')];
  if (!dialog || !select) return;
  const types = offeredTypes(classicCatalogue);
  offeredTypeIds.validRandomTypeIds = types.map(({ id }) => id);
  const groups = typeGroups(types).map(({ label, options }) =>
    make('optgroup', { label, 'data-i18n-skip': true }, ...options.map((option) => make('option', option))),
  );
  select.replaceChildren(
    make('option', { value: ANY_TYPE, text: '🎲 Random (All Types)', 'data-i18n-ui': true }),
    ...groups,
  );
  select.value = ANY_TYPE;
  if (!batchStage) resetProgress(0);
  updateRandomItemModalButtonStates();
  if (!dialog.open) openModal(dialog);
}

/** Closes the dialog. A batch that is under way goes on. */
export function hideRandomItemModal(): void {
  if (batchStage !== 'generating') modal()?.close();
}

/** Sets the buttons and the note by the quantity and by whether a save is open. */
export function updateRandomItemModalButtonStates(): void {
  if (!field('randomItemQuantity')) return;
  const [isBatch, hasSave] = [shownQuantity() > 1, Boolean(saveEditorState.opened)];
  const { icon, text, title } = hasSave ? ADD_BUTTON : LOAD_BUTTON;
  setButton('generateAndParseBtn', isBatch, isBatch ? ONE_AT_A_TIME : '');
  setButton('generateAndAddBtn', false, title);
  setButton('randomItemCancelBtn', false, '');
  setIconAndText('generateAndAddBtn', icon, text)?.classList.toggle('needs-save', !hasSave);
  const [note, warns] = [saveFileNote(isBatch, hasSave), isBatch && !hasSave];
  setIconAndText('randomItemSaveFileNote', warns ? '⚠️' : 'ℹ️', note)?.classList.toggle('warning', warns);
  setShown('randomItemSaveFileNote', Boolean(note));
}

function setButton(id: string, disabled: boolean, title: string): void {
  Object.assign(field(id) ?? {}, { disabled: disabled || Boolean(batchStage), title });
}

function setIconAndText(id: string, icon: string, text: string): HTMLElement | null {
  const [iconSpan = null, textSpan = null] = all(`#${id} > span`);
  setText(iconSpan, icon);
  setText(textSpan, text);
  return maybeById(id);
}

/** The value of the type list. */
export const typeChoice = () => pageFields.text('randomItemTypeSelect');

/** The types that the choice stands for, or why there are none. */
export const chosenTypes = () =>
  typesOfChoice(classicCatalogue, typeChoice(), offeredTypeIds.validRandomTypeIds);

/** How many items are asked for, as far as the field tells. */
const shownQuantity = () => numberIn(field('randomItemQuantity')!) ?? 1;

/** How many items are asked for. */
export const chosenQuantity = () => Number(pageFields.text('randomItemQuantity'));

/** What the dialog and the pinned seed say about an item. */
export function chosenSettings(): GeneratorSettings {
  return {
    level: pageFields.text('randomItemLevel'),
    modLevel: pageFields.text('randomItemModLevel'),
    pinnedSeed: validSignature(),
  };
}

export const isBatchRunning = () => batchStage !== null;

export function setBatchStage(stage: typeof batchStage): void {
  batchStage = stage;
  updateRandomItemModalButtonStates();
}

/** Shows an empty bar for so many items; for none it hides. What an earlier batch left to do is dropped. */
export function resetProgress(quantity: number): void {
  clearTimeout(tidyTimer);
  showProgressText('Generating items...');
  showProgress(0, quantity, 0);
  setShown('randomItemProgressContainer', quantity > 0);
}

export function showProgressText(text: string, kind?: LineKind): void {
  setLine(maybeById('randomItemProgressText'), text, kind);
}

/** The count beside the text, and the share of the whole batch (0 to 1) that the bar shows. */
export function showProgress(done: number, total: number, share: number): void {
  setText(maybeById('randomItemProgressCount'), `${done} / ${total}`);
  maybeById('randomItemProgressBar')?.style.setProperty('width', `${share * 100}%`);
}

/** Leaves a batch's last words standing for a while. */
export function tidyUpAfter(milliseconds: number, { close }: { close: boolean }): void {
  tidyTimer = setTimeout(() => {
    setShown('randomItemProgressContainer', false);
    if (close) hideRandomItemModal();
  }, milliseconds);
}
