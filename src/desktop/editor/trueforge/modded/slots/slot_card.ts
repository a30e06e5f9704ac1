/*
 * Draws one slot of an item and turns clicks and typing in it into edits of the item's part lines.
 * Nothing is changed in the card directly: a handler finds the line behind a row, passes an edit
 * to editLines, and show later brings the card in step with a new plan. The link from row to line
 * is a map shared by all cards, which also lets a drag between cards find its lines. Since show
 * renews that link, it has to run after the lines change and before a row is used again.
 */
import { make } from '../../../../../shared/dom/elements';
import { reconcile } from '../../../../../shared/dom/list';
import type { SlotModel } from '../../cards/slot_model';
import { getMiPartTypeDisplayLabel, getMiPartTypeLabel } from '../../names/slot_titles';
import { resolvePartEntryForSerialOutput } from '../../text/part_tokens';
import { candidateOf } from '../catalogue/candidate';
import { editLines } from '../editing';
import {
  COMPOSITION,
  clearSlot,
  type LineEdit,
  type Lines,
  moveLine,
  removeLine,
  setQuantity,
} from '../line_edits';
import { MI_CROSS_TABLE, MI_DOES_NOT_EXIST_TABLE, type MiPartLine } from '../part_lines';
import { Picker } from '../picker/picker';
import { pickedLine } from './picked_line';
import type { SlotPlan } from './slot_plan';

/**
 * Ten lines still fit; the eleventh makes the list scroll.
 */
const LINES_WITHOUT_SCROLLING = 10;

const NATIVE = { card: 'part-slot-card', slot: 'mi-slot-picker-slot', rows: 'mi-slot-picked-rows' };
/**
 * Slots without an entry here get the native classes.
 */
const CLASSES: Readonly<Record<string, typeof NATIVE>> = {
  [MI_CROSS_TABLE]: {
    card: 'part-slot-card mi-part-slot-card--cross',
    slot: 'mi-cross-root-slot',
    rows: 'mi-cross-slot-rows',
  },
  [MI_DOES_NOT_EXIST_TABLE]: {
    card: 'mi-part-slot-card--dne',
    slot: 'mi-does-not-exist-root-slot',
    rows: 'mi-cross-slot-rows',
  },
};

/**
 * Weak, so a row that is dropped from the page doesn't stay in memory with its line.
 */
const shownLines = new WeakMap<Element, MiPartLine>();

/** The line that a picked row shows. */
export const lineOfRow = (row: Element | null) => (row && shownLines.get(row)) ?? undefined;

/** Equal parts may stand in several lines of a slot; a row stays with the same one of them. */
function keyed(lines: Lines): { key: string; line: MiPartLine }[] {
  // Counts the copies seen so far. Two lines of part P without a token get the keys "1 P " and "2
  // P "; if the first is removed, the other becomes copy 1 and takes over that row. Quantity is
  // left out of the key, so changing it doesn't replace the row that is being typed in.
  const seen = new Map<string, number>();
  return lines.map((line) => {
    const part = `${line.partKey} ${line.token ?? ''}`;
    const copy = (seen.get(part) ?? 0) + 1;
    seen.set(part, copy);
    return { key: `${copy} ${part}`, line };
  });
}

/** One slot of an item: its status, the picker that adds to it, and its picked rows. */
export class SlotCard {
  readonly element: HTMLElement;
  /**
   * A function, because the model is replaced on each draw while the card stays.
   */
  readonly #item: () => SlotModel;
  /**
   * Null for the table of parts that don't exist, as nothing can be picked for it.
   */
  readonly #picker: Picker | null;
  readonly #status = make('span', { 'aria-hidden': 'true' });
  readonly #clear = make('button', { type: 'button', class: 'mi-slot-clear-category', text: 'Clear' });
  readonly #remove = make('button', {
    type: 'button',
    class: 'mi-compact-remove-extra-slot',
    text: 'Remove',
    title: 'Remove this category',
  });
  readonly #rows = make('div', { class: 'mi-compact-slot-rows' });
  readonly #list = make('div', { class: 'mi-part-slot-picked-list' }, this.#rows);

  constructor(slot: string, item: () => SlotModel, removeSlot: () => void) {
    const classes = CLASSES[slot] ?? NATIVE;
    this.#item = item;
    this.#picker = slot === MI_DOES_NOT_EXIST_TABLE ? null : new Picker(slot, item);
    this.#rows.classList.add(classes.rows);
    const header = make(
      'div',
      { class: 'mi-part-slot-card-header' },
      this.#status,
      make('span', { class: 'mi-part-slot-title' }, ...getMiPartTypeDisplayLabel(slot)),
      this.#remove,
    );
    // Without a picker the Clear button isn't placed either; such lines go one by one.
    const controls =
      this.#picker &&
      make(
        'div',
        { class: `mi-compact-slot ${classes.slot}`, data: { rootKey: item().root.key, tableName: slot } },
        this.#picker.dropdown.element,
        this.#clear,
      );
    this.element = make(
      'div',
      {
        class: `mi-part-slot-card ${classes.card}`,
        role: 'group',
        'aria-label': getMiPartTypeLabel(slot),
        data: { miDepFilter: slot },
      },
      header,
      make('div', { class: 'mi-part-slot-controls' }, controls, this.#list),
    );
    this.#clear.addEventListener('click', () => this.#edit(clearSlot(slot)));
    this.#remove.addEventListener('click', removeSlot);
    // Bound to the container, since rows come and go while it stays.
    this.#rows.addEventListener('click', (click) => this.#press(click));
    this.#rows.addEventListener('change', ({ target }) => {
      const field = target as HTMLInputElement;
      const line = lineOfRow(field.closest('.mi-slot-picked-line'));
      if (line) this.#edit(setQuantity(line, field.value));
    });
  }

  /**
   * Expects the item's model to be the one that the plan was made from, as it reads the data and
   * root from there.
   */
  show({ slot, lines, requiredMin, status, isExtra }: SlotPlan): void {
    const { data, root } = this.#item();
    this.element.dataset.miRequiredMin = String(requiredMin);
    this.#status.className = `mi-part-slot-status mi-part-slot-status--${status}`;
    this.#remove.hidden = !isExtra;
    this.#clear.hidden = !lines.length;
    this.#list.hidden = !lines.length;
    this.#list.classList.toggle('scrollable', lines.length > LINES_WITHOUT_SCROLLING);
    reconcile(this.#rows, keyed(lines), {
      key: ({ key }) => key,
      create: ({ line }) => pickedLine(data, root, line),
      update: (row, { line }) => {
        // Set for rows that stay as well: an edit may replace the line object, and a row with the
        // old one would send edits for a line that is gone.
        shownLines.set(row, line);
        row.querySelector('input')!.value = String(line.qty);
      },
    });
    // In other slots the picker's selection is left alone, so a redraw doesn't undo what the user
    // has marked there.
    if (slot !== COMPOSITION) return;
    // The list of compositions opens on the one that the item has.
    const entry = lines[0] && resolvePartEntryForSerialOutput(data, root, lines[0].partKey);
    // An empty list clears the mark when there is no composition or it can't be resolved.
    this.#picker?.list.select(entry ? [candidateOf(data, entry)] : []);
  }

  #press(click: MouseEvent): void {
    const target = click.target as Element;
    const row = target.closest('.mi-slot-picked-line');
    const line = lineOfRow(row);
    if (!row || !line) return;
    // False for any click other than on the up button; the neighbour is then the next row, which
    // counts only if the down button was hit.
    const isUp = target.matches('.mi-picked-line-move-up');
    // At the end of the list there is no neighbour, so the button does nothing. With rows A, B, C,
    // up on B puts it before A, and down puts it after C.
    const neighbour = lineOfRow(isUp ? row.previousElementSibling : row.nextElementSibling);
    if (target.matches('.mi-picked-line-remove')) this.#edit(removeLine(line));
    else if (neighbour && (isUp || target.matches('.mi-picked-line-move-down')))
      this.#edit(moveLine(line, neighbour, isUp));
  }

  /** The focus stays on a row that moves; from a control that goes, it passes to the picker. */
  #edit(edit: LineEdit): void {
    // Has to be read before the edit, which may take the focused element off the page.
    const focused = document.activeElement as HTMLElement;
    const hadFocus = this.element.contains(focused);
    editLines(this.#item().root.key, edit);
    // Remove takes its own row away, and Clear is hidden once the slot is empty. In both cases the
    // picker's trigger takes over, if the card has one.
    const next = focused.isConnected && !focused.hidden ? focused : this.#picker?.dropdown.trigger;
    if (hadFocus) next?.focus({ preventScroll: true });
  }
}
