/** In pixels. */
const WIDEST = 580;
const GAP = 12;
const LEAST_HEIGHT = 320;

/** Where an enlarged card stands, in pixels: right of its thumbnail, else left of it, else in the middle. */
export function popoutPlace(
  thumbnail: Pick<DOMRect, 'left' | 'right' | 'top'>,
  viewWidth: number,
  viewHeight: number,
) {
  const width = Math.min(WIDEST, viewWidth - 2 * GAP);
  const sides = [thumbnail.right + GAP, thumbnail.left - width - GAP];
  const left =
    sides.find((side) => side >= GAP && side + width <= viewWidth - GAP) ??
    Math.max(GAP, (viewWidth - width) / 2);
  const top = Math.max(GAP, Math.min(thumbnail.top, viewHeight - LEAST_HEIGHT));
  return { width, left, top, 'max-height': viewHeight - top - GAP };
}
