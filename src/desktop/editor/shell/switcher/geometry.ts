import { clamp } from '../../../../shared/text';

const MARGIN = 8;
/** Squared distances: a finger is less steady than a mouse, but must win against the page's scrolling. */
const DRAG_THRESHOLD = { touch: 20, other: 64 };

/** Where the panel's upper left corner stands in the window. */
export interface Place {
  left: number;
  top: number;
}

interface Size {
  width: number;
  height: number;
}

/** Pulls a panel into the window. Of one that is too large, the lower right corner stays in sight. */
export function clampPanel({ left, top }: Place, panel: Size, window: Size): Place {
  return {
    left: clamp(left, MARGIN, window.width - panel.width - MARGIN),
    top: clamp(top, MARGIN, window.height - panel.height - MARGIN),
  };
}

/** Whether a panel was moved as far down as it goes. */
export const isAtLowerEdge = ({ top }: Place, panel: Size, window: Size) =>
  top >= window.height - panel.height - MARGIN;

/** Whether a pointer has travelled far enough from its press to mean a drag rather than a click. */
export function dragStarts(x: number, y: number, pointerType: string): boolean {
  return x * x + y * y >= DRAG_THRESHOLD[pointerType === 'touch' ? 'touch' : 'other'];
}
