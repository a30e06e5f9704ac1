/** Dragging a picked row by its handle. Pointer events, since phones don't send those of drag and drop. */
import { all } from '../../../../../shared/dom/elements';

const ROW = '.mi-slot-picked-line';

interface DropTarget {
  readonly row: HTMLElement;
  readonly isBefore: boolean;
}

/** The row nearest to the pointer in the card under it; none outside the grid, or in a card without other rows. */
function miFindPickedDropTarget(
  grid: HTMLElement,
  dragged: HTMLElement,
  x: number,
  y: number,
): DropTarget | null {
  const under = document.elementFromPoint(x, y);
  const card = under?.closest('.mi-part-slot-card');
  if (!card || !grid.contains(card) || dragged.contains(under)) return null;
  const rows = all(ROW, card).filter((row) => row !== dragged);
  const next = rows.find((row) => {
    const { top, height } = row.getBoundingClientRect();
    return y < top + height / 2;
  });
  const row = next ?? rows.at(-1);
  return row ? { row, isBefore: row === next } : null;
}

/** Lets the rows of one item be dragged within their slot and into its other slots. */
export function enableLineDrag(
  grid: HTMLElement,
  drop: (dragged: HTMLElement, target: DropTarget) => void,
): void {
  grid.addEventListener('pointerdown', (press) => {
    const handle = (press.target as Element).closest<HTMLElement>('.mi-picked-line-drag-handle');
    const dragged = handle?.closest<HTMLElement>(ROW);
    if (!handle || !dragged || press.button !== 0) return;
    press.preventDefault();
    const dragging = new AbortController();
    const { signal } = dragging;
    let target: DropTarget | null = null;
    const aim = (next: DropTarget | null) => {
      delete target?.row.dataset.drop;
      target = next;
      if (target) target.row.dataset.drop = target.isBefore ? 'before' : 'after';
    };
    const follow = ({ clientX, clientY }: PointerEvent) =>
      aim(miFindPickedDropTarget(grid, dragged, clientX, clientY));
    const end = (reached: DropTarget | null) => {
      dragging.abort();
      aim(null);
      dragged.classList.remove('is-dragged');
      if (reached) drop(dragged, reached);
    };
    handle.setPointerCapture(press.pointerId);
    dragged.classList.add('is-dragged');
    handle.addEventListener('pointermove', follow, { signal });
    handle.addEventListener('pointerup', () => end(target), { signal });
    handle.addEventListener('pointercancel', () => end(null), { signal });
  });
}
