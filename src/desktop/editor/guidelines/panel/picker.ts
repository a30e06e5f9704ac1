/** The picker of a card: tick some candidates, say how many of each, add them. It lasts until the next refresh. */
import { showMessage } from '../../../../shared/dom/dialogs';
import { all, make } from '../../../../shared/dom/elements';
import { readField } from '../../../../shared/dom/number_fields';
import { setText } from '../../../../shared/dom/status_text';
import { errorText, leadingInt } from '../../../../shared/text';
import { currentItem } from '../../classic/form/form_state';
import { showStatus } from '../../classic/form_status';
import { changeParts } from '../../classic/parts/part_list';
import type { Candidate, CandidateLookup } from '../candidates/lookup';
import { displayText, type Offer, offersOf } from '../editing/offers';
import { withPicked } from '../editing/part_changes';
import { MAX_POINTS } from '../skills/skill_records';
import type { Slot } from '../slots';
import { addButton, NO_CANDIDATES, NOTHING_PICKED, newBadge, quantityInput, smallButton } from './controls';
import { currentCandidates } from './form_item';

const POINTS_TITLE = 'Select number of skill points (1-5)';

interface Picker extends ReturnType<typeof pickerElements> {
  slot: Slot;
  candidates: readonly Candidate[];
  /** The rows of the list. There can be thousands, so they are made only once it is opened. */
  options?: Map<HTMLInputElement, Offer>;
  /** By value, in the order of picking. It outlasts a refill, also where the new list lacks an entry. */
  selectedItems: Map<string, Offer>;
}

const pickers = new WeakMap<Element, Picker>();

function pickerElements(slot: Slot) {
  const data = { category: slot };
  const button = make('button', { type: 'button', class: 'multi-select-button', data });
  const list = make('div', { class: 'multi-select-dropdown', data });
  const container = make(
    'div',
    { class: 'multi-select-container', id: `multiselect-${slot}`, data },
    button,
    list,
  );
  const chips = make('div', { class: 'selected-chips', data });
  const [quantity, add] = [quantityInput(slot), addButton(slot)];
  if (slot === 'skills') Object.assign(quantity, { max: String(MAX_POINTS), placeholder: 'Points' });
  quantity.setAttribute('aria-label', slot === 'skills' ? 'Points' : 'Quantity');
  const quantityRow = make('div', { class: 'guideline-quantity' }, quantity, add);
  const block = make('div', { class: 'guideline-part-dropdown', data }, container, chips, quantityRow);
  const selectAll = make('input', { type: 'checkbox', id: `select-all-${slot}` });
  return { block, container, button, list, selectAll, chips, quantity, add };
}

/** A closed picker with nothing picked. */
export function partPicker(slot: Slot, candidatesOf: CandidateLookup): HTMLElement {
  const picker: Picker = { ...pickerElements(slot), slot, candidates: [], selectedItems: new Map() };
  const { block, button, list, selectAll, quantity, add } = picker;
  button.addEventListener('click', () => setOpen(picker, !isOpen(picker)));
  list.addEventListener('click', (event) => event.stopPropagation());
  selectAll.addEventListener('change', () => pickAll(picker, selectAll.checked));
  quantity.addEventListener('input', () => updateQuantityInputTitle(picker));
  quantity.addEventListener('keydown', ({ key }) => {
    if (key === 'Enter' && !add.disabled) addPartWithQuantity(picker);
  });
  add.addEventListener('click', () => addPartWithQuantity(picker));
  pickers.set(block, picker);
  updateDropdown(picker, candidatesOf);
  return block;
}

/** Gives a card's picker other candidates, if it is one of these. */
export function refillPicker(block: HTMLElement, candidatesOf: CandidateLookup): void {
  const picker = pickers.get(block);
  if (picker) updateDropdown(picker, candidatesOf);
}

/** Closes the lists that a click has missed. */
export function closePickersBeside({ target }: Event): void {
  for (const block of all('.guideline-part-dropdown')) {
    const picker = pickers.get(block);
    if (picker && !picker.container.contains(target as Node)) setOpen(picker, false);
  }
}

const isOpen = ({ list }: Picker) => list.classList.contains('open');

function setOpen(picker: Picker, open: boolean): void {
  for (const element of [picker.button, picker.list]) element.classList.toggle('open', open);
  picker.button.setAttribute('aria-expanded', String(open));
  if (!open || picker.options) return;
  drawOptions(picker);
  drawSelection(picker);
}

function updateDropdown(picker: Picker, candidatesOf: CandidateLookup): void {
  picker.candidates = candidatesOf(picker.slot);
  picker.options = undefined;
  picker.list.replaceChildren();
  setOpen(picker, isOpen(picker) && picker.candidates.length > 0);
  drawSelection(picker);
}

function drawOptions(picker: Picker): void {
  const { slot, list, selectAll, candidates } = picker;
  const offers = offersOf(currentItem(), candidates);
  picker.options = new Map(offers.map((offer, at) => [optionBox(slot, offer, at), offer]));
  list.append(make('label', { class: 'multi-select-all' }, selectAll, make('b', { text: 'Select All' })));
  for (const [box, offer] of picker.options) {
    box.addEventListener('change', () => pick(picker, offer, box.checked));
    const label = coloured(offer, make('span', {}, offer.isNew && newBadge(), offer.label));
    list.append(make('label', { class: 'multi-select-option' }, box, label));
  }
}

function optionBox(slot: Slot, offer: Offer, at: number): HTMLInputElement {
  const skill = 'tiers' in offer.data ? offer.data : undefined;
  const { value: partValue, rarityColor } = offer;
  return make('input', {
    type: 'checkbox',
    id: `checkbox-${slot}-${skill?.skillName.replace(/\s+/g, '-') ?? at}`,
    data: { partValue, rarityColor, displayText: displayText(offer), isSkill: String(Boolean(skill)) },
    'data-limiter': skill?.limiter,
  });
}

function coloured({ rarityColor }: Offer, label: HTMLElement): HTMLElement {
  label.style.color = rarityColor;
  label.dataset.i18nSkip = '';
  return label;
}

function pick(picker: Picker, offer: Offer, isPicked: boolean): void {
  if (isPicked) picker.selectedItems.set(offer.value, offer);
  else picker.selectedItems.delete(offer.value);
  drawSelection(picker);
}

function pickAll(picker: Picker, isPicked: boolean): void {
  const offers = isPicked ? [...(picker.options?.values() ?? [])] : [];
  picker.selectedItems = new Map(offers.map((offer) => [offer.value, offer]));
  drawSelection(picker);
}

function drawSelection(picker: Picker): void {
  updateButtons(picker);
  updateChips(picker);
  updateSelectAllState(picker);
  updateQuantityInputTitle(picker);
}

function updateButtons({ button, add, quantity, candidates, selectedItems: { size } }: Picker): void {
  const isEmpty = !candidates.length;
  const picked = size ? `${size}${size === 1 ? ' part selected' : ' parts selected'}` : NOTHING_PICKED;
  setText(button, isEmpty ? NO_CANDIDATES : picked);
  setText(add, size ? `Add Selected (${size})` : 'Add');
  button.classList.toggle('disabled', isEmpty);
  button.disabled = isEmpty;
  quantity.disabled = isEmpty;
  add.disabled = isEmpty || !size;
}

function updateChips(picker: Picker): void {
  const chips = [...picker.selectedItems.values()].map((offer) => {
    const remove = smallButton('×', 'Remove', () => pick(picker, offer, false));
    remove.className = 'selected-chip-remove';
    return make(
      'span',
      { class: 'selected-chip' },
      coloured(offer, make('span', { text: displayText(offer) })),
      remove,
    );
  });
  picker.chips.replaceChildren(...chips);
}

function updateSelectAllState({ options, selectedItems, selectAll }: Picker): void {
  if (!options) return;
  for (const [box, { value }] of options) box.checked = selectedItems.has(value);
  const ticked = [...options.keys()].filter(({ checked }) => checked).length;
  selectAll.checked = ticked === options.size;
  selectAll.indeterminate = ticked > 0 && !selectAll.checked;
}

/** More points than a picked skill takes are marked, but allowed: each skill is capped when it is added. */
function updateQuantityInputTitle({ slot, selectedItems, quantity }: Picker): void {
  if (slot !== 'skills') return;
  const limits = [...selectedItems.values()].flatMap(({ data }) => ('limiter' in data ? data.limiter : []));
  const limit = Math.min(...limits);
  quantity.title = limits.length ? `${POINTS_TITLE}. Max for selected skills: ${limit}` : POINTS_TITLE;
  quantity.classList.toggle('too-many', leadingInt(quantity.value) > limit);
}

function addPartWithQuantity(picker: Picker): void {
  const picked = [...picker.selectedItems.values()].map(({ data }) => data);
  try {
    const { parts, message, refusal } = withPicked(
      currentItem(),
      picker.slot,
      picked,
      readField(picker.quantity),
    );
    if (refusal) showMessage(refusal);
    if (!message) return;
    changeParts(parts);
    picker.selectedItems.clear();
    // As a rule the refresh has replaced this picker by now.
    if (picker.block.isConnected) updateDropdown(picker, currentCandidates());
    showStatus('outputStatus', message, 'success');
  } catch (error) {
    showMessage(`Error adding parts: ${errorText(error)}`);
  }
}
