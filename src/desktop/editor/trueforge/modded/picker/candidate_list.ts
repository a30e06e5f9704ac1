import { make } from '../../../../../shared/dom/elements';
import { cursorAfter } from '../../../../../shared/dom/list_keys';
import { listSelectionGesture } from '../../../../../shared/dom/list_selection';
import { drawInSlices } from '../../../../../shared/dom/slices';
import { clamp } from '../../../../../shared/text';
import type { Candidate } from '../catalogue/candidate';

/** Whether the screen is worked by finger, where no key can be held down. */
export const isTouchScreen = () => matchMedia('(hover: none), (pointer: coarse)').matches;

interface Options {
  readonly name: string;
  readonly isSingle: boolean;
  rowOf(candidate: Candidate): HTMLElement;
  /** The selection is another. */
  changed(): void;
  /** Enter was pressed. */
  confirmed(): void;
}

type Keys = Pick<MouseEvent, 'ctrlKey' | 'metaKey' | 'shiftKey'>;

function mark(row: Element, isSelected: boolean): void {
  if (row.classList.contains('mi-cand-selected') === isSelected) return;
  row.classList.toggle('mi-cand-selected', isSelected);
  row.setAttribute('aria-selected', String(isSelected));
}

let lists = 0;

/** A list in which parts are selected by mouse, by finger, or with the arrow keys and the space bar. */
export class CandidateList {
  readonly element: HTMLElement;
  shown: readonly Candidate[] = [];
  /** In the order of the list. */
  selected: readonly Candidate[] = [];
  readonly #options: Options;
  #anchor = '';
  #cursor = -1;

  constructor(options: Options) {
    this.#options = options;
    this.element = make('div', {
      id: `mi_candidates${++lists}`,
      class: 'mi-passive-candidate-list mi-slot-candidate-rich',
      role: 'listbox',
      tabindex: 0,
      'aria-label': options.name,
      'aria-multiselectable': String(!options.isSingle),
    });
    this.element.addEventListener('click', (event) => this.#click(event));
    this.element.addEventListener('keydown', (event) => this.#key(event));
  }

  /** Shows other rows, and after them a note if there is one. Of the selection stays what is among them. */
  show(candidates: readonly Candidate[], note: string): void {
    this.shown = candidates;
    this.#anchor = '';
    this.#cursor = -1;
    this.element.removeAttribute('aria-activedescendant');
    const before = new Set(this.selected);
    this.selected = candidates.filter((candidate) => before.has(candidate));
    this.#options.changed();
    void this.#draw(note);
  }

  async #draw(note: string): Promise<void> {
    const isWhole = await drawInSlices(this.element, this.shown, (candidate) => {
      const row = this.#options.rowOf(candidate);
      mark(row, this.selected.includes(candidate));
      return row;
    });
    const more = { class: 'mi-passive-cand-more', role: 'option', 'aria-disabled': 'true', text: note };
    if (isWhole && note) this.element.append(make('div', more));
  }

  select(candidates: readonly Candidate[]): void {
    this.selected = candidates;
    const chosen = new Set(candidates);
    for (const [at, row] of [...this.element.children].entries()) mark(row, chosen.has(this.shown[at]!));
    this.#options.changed();
  }

  /** Takes the focus, with the cursor on a row. */
  enter(): void {
    this.element.focus({ preventScroll: true });
    this.#point(this.#cursor);
  }

  #click(event: MouseEvent): void {
    const at = [...this.element.children].findIndex((row) => row.contains(event.target as Node));
    if (!this.shown[at]) return;
    this.#point(at);
    this.#choose(event, (event as PointerEvent).pointerType === 'touch' || isTouchScreen());
  }

  #key(event: KeyboardEvent): void {
    const next = cursorAfter(event, this.#cursor, this.shown.length);
    const moves = next !== undefined;
    if (!this.shown.length || !(moves || event.key === ' ' || event.key === 'Enter')) return;
    event.preventDefault();
    this.#point(next ?? this.#cursor);
    if (event.key === 'Enter') {
      if (!this.selected.length) this.#choose(event, false);
      this.#options.confirmed();
    } else if (!moves || event.shiftKey || this.#options.isSingle) this.#choose(event, !moves);
  }

  #point(at: number): void {
    const rows = this.element.children;
    rows[this.#cursor]?.classList.remove('mi-cand-cursor');
    this.#cursor = clamp(at, 0, this.shown.length - 1);
    const row = rows[this.#cursor];
    if (!row) return;
    row.id = `${this.element.id}_${this.#cursor}`;
    row.classList.add('mi-cand-cursor');
    row.scrollIntoView({ block: 'nearest' });
    this.element.setAttribute('aria-activedescendant', row.id);
  }

  /** Selects the row under the cursor: alone, in addition, or with all up to the one chosen before. */
  #choose(keys: Keys, toggles: boolean): void {
    const { shown } = this;
    if (this.#options.isSingle) {
      this.select([shown[this.#cursor]!]);
      return;
    }
    const before = this.selected.map((candidate) => shown.indexOf(candidate));
    const after = listSelectionGesture(before, shown.keys(), this.#cursor, this.#anchor, keys, toggles);
    this.#anchor = after.anchor;
    this.select(shown.filter((_, at) => after.selected.has(String(at))));
  }
}
