/** The plain list that some cards show until their first refresh puts a real picker in its place. */
import { make } from '../../../../shared/dom/elements';
import { currentItem } from '../../classic/form/form_state';
import type { CandidateLookup } from '../candidates/lookup';
import { displayText, type Offer, offersOf } from '../editing/offers';
import type { Slot } from '../slots';
import { addButton, NO_CANDIDATES, NOTHING_PICKED, quantityInput } from './controls';
import type { StaticPicker } from './requirement_lists';

/** The controls, as yet without candidates. */
export function staticPicker(slot: Slot, { labels, selectorOnly }: StaticPicker): HTMLElement {
  const id = `select-${slot}`;
  const placeholder = make('option', { value: '', text: NOTHING_PICKED });
  const select = make('select', { id, name: id, data: { category: slot } }, placeholder);
  const controls = selectorOnly ? [select] : [select, quantityInput(slot), addButton(slot)];
  const labelled = controls.flatMap((control, at) => [
    labels?.[at] && make('label', { class: 'sr-only visually-hidden', for: control.id, text: labels[at] }),
    control,
  ]);
  return make('div', { class: 'guideline-part-dropdown' }, ...labelled);
}

/** Fills the list of a card's picker, if it still is the plain one. */
export function refillStaticPicker(block: HTMLElement, candidatesOf: CandidateLookup): void {
  const select = block.querySelector<HTMLSelectElement>('select[data-category]');
  if (!select) return;
  const offers = offersOf(currentItem(), candidatesOf(select.dataset.category as Slot));
  const placeholder = make('option', { value: '', text: offers.length ? NOTHING_PICKED : NO_CANDIDATES });
  select.replaceChildren(placeholder, ...offers.map(optionOf));
  select.disabled = !offers.length;
}

function optionOf(offer: Offer): HTMLOptionElement {
  const text = 'tiers' in offer.data ? offer.data.skillName : displayText(offer);
  const option = make('option', { value: offer.value, text, 'data-i18n-skip': true });
  option.style.color = offer.rarityColor;
  return option;
}
