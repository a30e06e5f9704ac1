/** What cards and both kinds of picker have in common. */
import { make } from '../../../../shared/dom/elements';
import { NUMBER_FIELD } from '../../../../shared/dom/number_fields';
import { MAX_QUANTITY } from '../editing/part_changes';
import type { Slot } from '../slots';

export const NOTHING_PICKED = 'Select a part to add...';
export const NO_CANDIDATES = 'No parts available for this category';

/** The mark of a part that the latest release brought. */
export const newBadge = () => make('span', {}, make('b', { class: 'new-badge', text: 'NEW!' }), ' ');

/** A button in a chip. Its click goes no further, so an open picker stays open. */
export function smallButton(sign: string, title: string, action: () => void): HTMLButtonElement {
  const button = make('button', { type: 'button', text: sign, title, 'aria-label': title });
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    action();
  });
  return button;
}

/** The field for how many copies are added. */
export function quantityInput(slot: Slot): HTMLInputElement {
  const id = `quantity-${slot}`;
  const limits = { min: 1, max: MAX_QUANTITY, value: 1 };
  return make('input', {
    ...NUMBER_FIELD,
    id,
    name: id,
    ...limits,
    placeholder: 'Qty',
    data: { category: slot },
  });
}

/** The button beside it. */
export function addButton(slot: Slot): HTMLButtonElement {
  return make('button', { type: 'button', id: `add-btn-${slot}`, text: 'Add', data: { category: slot } });
}
