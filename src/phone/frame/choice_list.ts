import { byId, make } from '../../shared/dom/elements';
import { markPressed } from '../../shared/dom/press';
import { setText } from '../../shared/dom/status_text';
import { nextFrame } from '../../shared/time';

/** Rows come in blocks, one a frame, and the browser lays out only the blocks in view. The first fills the list. */
const FIRST_BLOCK = 12;
const BLOCK = 100;

interface Rows<Row> {
  label(row: Row): string;
  title?(row: Row): string;
  isSelected(row: Row): boolean;
  /** Changes the selection; the list shows the new one by itself. */
  tap(row: Row): void;
}

/** A list of buttons to choose from, which follows the typing in a search box however long it is. */
interface ChoiceList<Row> {
  /** Shows these rows, and a note after them. */
  draw(rows: readonly Row[], note?: string): Promise<void>;
  /** Shows a selection that has changed without a tap. */
  mark(): void;
}

/** Makes a choice list of the element with this id. Nothing is read from the page before the first drawing. */
export function choiceList<Row>(id: string, { label, title, isSelected, tap }: Rows<Row>): ChoiceList<Row> {
  let drawn = new Map<HTMLElement, Row>();

  function show(button: HTMLElement, row: Row): void {
    const selected = isSelected(row);
    setText(button, label(row));
    markPressed(button, selected, 'selected');
  }

  function mark(): void {
    for (const [button, row] of drawn)
      if (button.classList.contains('selected') !== isSelected(row)) show(button, row);
  }

  function buttonOf(row: Row): HTMLElement {
    const button = make('button', { type: 'button', title: title?.(row) });
    button.addEventListener('click', () => {
      tap(row);
      mark();
    });
    drawn.set(button, row);
    show(button, row);
    return button;
  }

  const blockOf = (rows: readonly Row[]) =>
    make('div', { style: `--rows: ${rows.length}`, 'data-i18n-skip': true }, ...rows.map(buttonOf));

  async function draw(rows: readonly Row[], note = ''): Promise<void> {
    const list = byId(id);
    const own = new Map<HTMLElement, Row>();
    drawn = own;
    // Scrolling needs a layout, which the frame makes anyway.
    requestAnimationFrame(() => list.scrollTo(0, 0));
    list.replaceChildren();
    if (rows.length) list.append(blockOf(rows.slice(0, FIRST_BLOCK)));
    for (let from = FIRST_BLOCK; from < rows.length; from += BLOCK) {
      await nextFrame();
      if (drawn !== own) return;
      list.append(blockOf(rows.slice(from, from + BLOCK)));
    }
    if (note) list.append(make('p', { class: 'note', text: note }));
  }

  return { draw, mark };
}
