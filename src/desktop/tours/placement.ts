import { clamp } from '../../shared/text';
import { type Box, intersect, overlap } from '../panel_layout/geometry';

/** Between the card and the target, and between the card and the window's edges. */
const GAP = 16;
/** How far the frame reaches beyond what it lights. */
const FRAME_PAD = 8;
const LEAST_FRAME = 36;

type Size = Pick<Box, 'w' | 'h'>;

/**
 * Where the card and the frame go for a target, in pixels of the window. The card never covers the frame:
 * of a target too large to leave it room, the part above or beside the card is lit.
 */
export function placeCard(target: Box, size: Size, view: Size): { card: Box; frame: Box } {
  const { x, y } = target;
  const [right, bottom] = [x + target.w + GAP, y + target.h + GAP];
  const [lastX, lastY] = [Math.max(GAP, view.w - size.w - GAP), Math.max(GAP, view.h - size.h - GAP)];
  const corners: [number, number][] = [
    [x, bottom],
    [x, y - size.h - GAP],
    [right, y],
    [x - size.w - GAP, y],
    [lastX, bottom],
    [GAP, lastY],
    [lastX, GAP],
    [lastX, lastY],
  ];
  const frame = frameAround(target, view);
  const free = corners
    .map(([left, top]) => ({ ...size, x: clamp(left, GAP, lastX), y: clamp(top, GAP, lastY) }))
    .find((card) => !overlap(card, frame));
  if (free) return { card: free, frame };
  const above = intersect(frame, { x: 0, y: 0, w: view.w, h: lastY - FRAME_PAD });
  const beside = intersect(frame, { x: 0, y: 0, w: lastX - FRAME_PAD, h: view.h });
  return {
    card: { ...size, x: lastX, y: lastY },
    frame: above.h >= size.h / 2 || above.w * above.h >= beside.w * beside.h ? above : beside,
  };
}

function frameAround(target: Box, view: Size): Box {
  const w = Math.max(LEAST_FRAME, target.w + 2 * FRAME_PAD);
  const h = Math.max(LEAST_FRAME, target.h + 2 * FRAME_PAD);
  const frame = { x: target.x - (w - target.w) / 2, y: target.y - (h - target.h) / 2, w, h };
  return intersect(frame, { x: 0, y: 0, ...view });
}
