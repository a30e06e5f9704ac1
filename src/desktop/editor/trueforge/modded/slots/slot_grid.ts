/** The body of a root card in the Modded builder: a card for each slot, drawn from the item's part lines. */
import { make } from '../../../../../shared/dom/elements';
import { reconcile } from '../../../../../shared/dom/list';
import { fillSelect } from '../../../../../shared/dom/select';
import type { SlotsView } from '../../cards/slot_list';
import type { SlotModel } from '../../cards/slot_model';
import { moddedBuilder, picksChanged } from '../../instances';
import { getMiPartTypeLabel } from '../../names/slot_titles';
import { getMiGlobalPartCatalog, prepareCatalogue } from '../catalogue/catalogue';
import { editLines, linesOf } from '../editing';
import { clearSlot, moveLine } from '../line_edits';
import { isAdvancedSlot } from '../view_filters';
import { enableLineDrag } from './line_drag';
import { lineOfRow, SlotCard } from './slot_card';
import { planSlots } from './slot_plan';

const extrasOf = (rootKey: string) => moddedBuilder.miModdedExtraPartSlots.get(rootKey) ?? [];
const planOf = (model: SlotModel) => planSlots(model, linesOf(model.root.key), extrasOf(model.root.key));

/**
 * Both steps are needed: a slot that still holds a line gets a card even when it is no extra. The
 * list of extras goes first, so that a redraw set off by the edit no longer finds the slot there.
 */
function removeExtraSlot(rootKey: string, slot: string): void {
  const left = extrasOf(rootKey).filter((extra) => extra !== slot);
  moddedBuilder.miModdedExtraPartSlots.set(rootKey, left);
  editLines(rootKey, clearSlot(slot));
}

/** Gives the item a slot that its kind doesn't have. The list is filled when the user turns to it. */
function slotAdder(item: () => SlotModel): HTMLElement {
  const select = make('select', { 'aria-label': 'Part type to add' });
  const button = make('button', { type: 'button', text: 'Add category', disabled: true });
  const offer = (slots: readonly string[]) => {
    const choices = slots.map((value) => ({ value, label: getMiPartTypeLabel(value), ui: true }));
    // The button stays disabled while the prompt, whose value is empty, is selected.
    button.disabled = !fillSelect(select, [{ value: '', label: '— Part type —', ui: true }, ...choices]);
  };
  function offerAbsentSlots(): void {
    const { data, root, isSimple } = item();
    // Slots with a card are left out, whether they come from the root, from the extras or from a
    // line.
    const shown = new Set(planOf(item()).map(({ slot }) => slot));
    const { types } = getMiGlobalPartCatalog(data, isSimple);
    // The simple view hides an advanced slot that has no line, so adding one there would bring up
    // no card.
    offer(types.filter((slot) => !shown.has(slot) && !(isSimple && isAdvancedSlot(root, slot))));
  }
  // Starts with the prompt alone, since there is no model to read before the first show.
  offer([]);
  // Pointer and focus fill the list for mouse and keyboard before a choice is made; change runs it
  // again so that the button follows the chosen value.
  for (const type of ['pointerdown', 'focus', 'change']) select.addEventListener(type, offerAbsentSlots);
  button.addEventListener('click', () => {
    const { key } = item().root;
    moddedBuilder.miModdedExtraPartSlots.set(key, [...extrasOf(key), select.value]);
    picksChanged(moddedBuilder, key);
    offerAbsentSlots();
  });
  return make('div', { class: 'actions mi-slot-adder' }, select, button);
}

/** Makes the grid for one root card. */
export function slotGrid(): SlotsView {
  const grid = make('div', { class: 'dep-tables mi-part-grid' });
  // Leads from an element, which is what reconcile hands back, to the card that drew it.
  const cards = new WeakMap<HTMLElement, SlotCard>();
  // Unset until the first show; nothing may call item before that.
  let model: SlotModel;
  const item = () => model;

  // Rows are turned into lines at the moment of the drop. If either row shows no line, nothing
  // moves.
  enableLineDrag(grid, (dragged, { row, isBefore }) => {
    const [line, target] = [lineOfRow(dragged), lineOfRow(row)];
    if (line && target) editLines(model.root.key, moveLine(line, target, isBefore));
  });

  function show(next: SlotModel): void {
    // Must come before reconcile, because a new card reads the item in its constructor and again
    // in its show.
    model = next;
    // Drawing doesn't wait for the catalogue.
    void prepareCatalogue(model.data, model.isSimple);
    // Keyed by slot, so a card and its picker last as long as the plan has that slot.
    reconcile(grid, planOf(model), {
      key: ({ slot }) => slot,
      create: ({ slot }) => {
        // The root key is read when Remove is clicked, not when the card is made.
        const card = new SlotCard(slot, item, () => removeExtraSlot(model.root.key, slot));
        cards.set(card.element, card);
        return card.element;
      },
      update: (element, plan) => cards.get(element)?.show(plan),
    });
  }
  return { elements: [make('div', { class: 'mi-part-grid-shell' }, grid), slotAdder(item)], show };
}
