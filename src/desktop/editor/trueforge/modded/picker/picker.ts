/*
 * Lets the user search a slot's candidate parts, select some and add them to the item. Opening the
 * drop-down builds its panel once, then asks the source for candidates, filters them by the search
 * text, cuts them to the source's cap and hands them to the list. The list calls back whenever its
 * selection changes, and the button's label, the checkbox and the add button are redrawn from
 * that. Adding turns the selection into part keys and passes them on as one line edit. The item is
 * asked for anew at each of these steps, so no model is kept between them.
 */
import { make } from '../../../../../shared/dom/elements';
import { checkingFields } from '../../../../../shared/dom/field_problem';
import { readField } from '../../../../../shared/dom/number_fields';
import { setText } from '../../../../../shared/dom/status_text';
import type { SlotModel } from '../../cards/slot_model';
import { type Candidate, makeMiSlotItemRef, matching } from '../catalogue/candidate';
import { editLines } from '../editing';
import { addParts, COMPOSITION } from '../line_edits';
import { MI_CROSS_TABLE } from '../part_lines';
import { quantityField } from '../slots/picked_line';
import { CandidateList, isTouchScreen } from './candidate_list';
import { candidateLine, candidateRow } from './candidate_row';
import { Dropdown } from './dropdown';
import { crossSource, type Source, slotSource } from './sources';

/**
 * A slot without an entry here gets the general prompt of #showSelection.
 */
const PROMPTS: Readonly<Record<string, string>> = {
  [COMPOSITION]: 'Choose inventory comp…',
  [MI_CROSS_TABLE]: 'Choose cross-manufacturer parts…',
};

/** The drop-down from which parts are added to one slot. Its panel is made when it first opens. */
export class Picker {
  readonly dropdown: Dropdown;
  readonly list: CandidateList;
  readonly #slot: string;
  readonly #item: () => SlotModel;
  readonly #source: Source;
  readonly #selectAll = make('input', { type: 'checkbox', class: 'mi-slot-select-all' });
  readonly #selectAllLabel = make('span', { class: 'mi-slot-select-all-label' });
  readonly #foot = make('p', { class: 'mi-passive-cand-foot', role: 'status' });
  readonly #quantity = quantityField('mi-slot-bulk-qty', 'Quantity per selected part');
  readonly #addButton = make('button', { type: 'button', class: 'mi-slot-add-selected primary' });
  /**
   * Set by #refill from the source's offer and read by #lineOf, so rows and the button's label
   * name origins in the same way.
   */
  #isOfAllRoots = false;

  constructor(slot: string, item: () => SlotModel) {
    this.#slot = slot;
    this.#item = item;
    // Chosen once for the picker's life: the search text and the controls' settings therefore
    // outlast a closing of the panel.
    this.#source = slot === MI_CROSS_TABLE ? crossSource() : slotSource(item().root.key, slot);
    this.list = new CandidateList({
      name: this.#source.listName,
      isSingle: slot === COMPOSITION,
      rowOf: (candidate) => candidateRow(candidate, this.#lineOf(candidate)),
      changed: () => this.#showSelection(),
      confirmed: () => this.#add(),
    });
    this.dropdown = new Dropdown({
      opening: () => {
        // An empty panel means that it was never built. Building it again would attach the
        // listeners to the source's controls a second time.
        if (!this.dropdown.panel.firstChild) this.#buildPanel();
        this.#refill();
      },
      // On a phone the keyboard would cover the list.
      opened: () => isTouchScreen() || this.#source.search.focus({ preventScroll: true }),
    });
    this.dropdown.element.classList.toggle('mi-cross-cand-dropdown', slot === MI_CROSS_TABLE);
    // The list reports changes only, so the first label and the disabled add button have to be set
    // here, once list and drop-down both exist.
    this.#showSelection();
  }

  #buildPanel(): void {
    const { controls, search } = this.#source;
    const takesMany = this.#slot !== COMPOSITION;
    const tip = 'Selects only rows currently shown (after filter and list cap).';
    const selectAll = make(
      'label',
      { class: 'mi-slot-select-all-wrap', title: tip },
      this.#selectAll,
      this.#selectAllLabel,
    );
    const actions = make(
      'div',
      { class: 'mi-slot-picker-actions mi-slot-picker-actions--dropdown' },
      takesMany &&
        make('label', { class: 'mi-part-slot-qty-label' }, make('span', { text: 'Qty' }), this.#quantity),
      this.#addButton,
    );
    setText(this.#addButton, takesMany ? 'Add selected' : 'Set comp');
    const { panel } = this.dropdown;
    panel.append(...controls, search, takesMany ? selectAll : '', this.list.element, this.#foot, actions);

    for (const control of controls) control.addEventListener('change', () => this.#narrow());
    search.addEventListener('input', () => this.#narrow());
    // What was sought last is typed over.
    search.addEventListener('focus', () => search.select());
    // The first row gets the cursor if none had it. Enter here only moves into the list; it takes
    // a second Enter there to add the part.
    search.addEventListener('keydown', (event) => {
      if (event.key !== 'ArrowDown' && event.key !== 'Enter') return;
      event.preventDefault();
      this.list.enter();
    });
    this.#selectAll.addEventListener('change', () =>
      this.list.select(this.#selectAll.checked ? this.list.shown : []),
    );
    const add = () => void checkingFields(this.#addButton, () => this.#add());
    this.#quantity.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter') return;
      // Else the key would go on to the drop-down's button, which takes the focus, and open it again.
      event.preventDefault();
      add();
    });
    this.#addButton.addEventListener('click', add);
  }

  #narrow(): void {
    this.list.element.scrollTop = 0;
    // CandidateList.show keeps selected rows that are still offered. Clearing first makes a new
    // filter start with nothing selected, whereas reopening, which only refills, keeps the
    // selection.
    this.list.select([]);
    this.#refill();
  }

  #refill(): void {
    const model = this.#item();
    const { search, advice } = this.#source;
    const { candidates, isOfAllRoots, cap } = this.#source.offer(model);
    const found = matching(model.data, model.root, candidates, search.value);
    const shown = found.slice(0, cap);
    // With 250 found and a cap of 200, 200 are shown and cut is 50, which both the list's note and
    // the foot then report.
    const cut = found.length - shown.length;
    // Must precede show, which draws rows and label through #lineOf.
    this.#isOfAllRoots = isOfAllRoots;
    this.list.show(shown, cut ? `… ${cut} more — ${advice}` : '');
    setText(this.#selectAllLabel, `Select all visible (${shown.length})`);
    this.#foot.replaceChildren(
      `Showing ${shown.length} of ${found.length} after filter${cut ? ` (${cut} past list cap — ${advice})` : ''}.`,
      ' ',
      isOfAllRoots ? '' : 'Enable cross-manufacturer above to list this slot from every root.',
    );
  }

  #lineOf(candidate: Candidate): HTMLElement {
    const { data, root } = this.#item();
    return candidateLine(data, root, candidate, this.#isOfAllRoots);
  }

  #showSelection(): void {
    const { selected, shown } = this.list;
    const [only] = selected.length === 1 ? selected : [];
    const text = selected.length
      ? `${selected.length} parts selected`
      : (PROMPTS[this.#slot] ?? 'Choose parts from catalog…');
    this.dropdown.label.replaceChildren(
      make('span', only ? { text: this.#lineOf(only).textContent, 'data-i18n-skip': true } : { text }),
    );
    this.#addButton.disabled = !selected.length;
    // With 10 rows shown, 10 selected gives a tick, 3 the in-between state and 0 neither; an empty
    // list stays unticked too.
    this.#selectAll.checked = selected.length > 0 && selected.length === shown.length;
    this.#selectAll.indeterminate = selected.length > 0 && selected.length < shown.length;
  }

  #add(): void {
    const { data, root } = this.#item();
    // Taken before the selection is cleared below. The keys follow the list's order, not that of
    // the clicks, so when addParts reaches its line limit the lower rows are left out.
    const keys = this.list.selected.map(({ entry }) => makeMiSlotItemRef(data, root, entry));
    if (!keys.length) return;
    const quantity = Number(readField(this.#quantity));
    this.dropdown.close();
    // A tap adds to the selection: what stayed selected would be added again with the next part.
    if (this.#slot !== COMPOSITION) this.list.select([]);
    editLines(root.key, addParts(this.#slot, keys, quantity));
  }
}
