/** Where a list that drops from a field stands on the screen. */

const GAP = 4;
const SIDE_INSET = 8;
const TALLEST = 560;
const SHARE_OF_SCREEN = 0.68;
/** With less room than this below the field, the list opens upwards. */
const CRAMPED = 140;
const LOWEST = 160;
const NARROWEST = 200;

type Box = Pick<DOMRect, 'top' | 'bottom' | 'left' | 'width'>;

/** The room that a list asks for, where the field's width or a few rows won't do. */
type Needs = Partial<Pick<DOMRect, 'width' | 'height'>>;

/** Below the field, or above it where there is more room; `edge` is the list's side that touches the field. */
export function dropDownPlace(field: Box, screen: { width: number; height: number }, needs: Needs = {}) {
  const below = screen.height - field.bottom - 2 * GAP;
  const above = field.top - 2 * GAP;
  const isAbove = below < (needs.height ?? CRAMPED) && above > below;
  const width = Math.min(
    Math.max(field.width, needs.width ?? 0),
    Math.max(NARROWEST, screen.width - 2 * SIDE_INSET),
  );
  return {
    isAbove,
    edge: isAbove ? field.top - GAP : field.bottom + GAP,
    left: Math.max(SIDE_INSET, Math.min(field.left, screen.width - width - SIDE_INSET)),
    width,
    maxHeight: Math.max(LOWEST, Math.min(TALLEST, SHARE_OF_SCREEN * screen.height, isAbove ? above : below)),
  };
}

/** Puts a list of fixed position at its field. */
export function placeDropDown(list: HTMLElement, field: HTMLElement, needs?: Needs): void {
  const place = dropDownPlace(
    field.getBoundingClientRect(),
    { width: innerWidth, height: innerHeight },
    needs,
  );
  Object.assign(list.style, {
    left: '0',
    top: '0',
    width: `${place.width}px`,
    maxHeight: `${place.maxHeight}px`,
  });
  // An ancestor with a filter or transform takes the screen's place as the origin.
  const origin = list.getBoundingClientRect();
  list.style.left = `${place.left - origin.left}px`;
  list.style.top = `${place.edge - (place.isAbove ? origin.bottom : origin.top)}px`;
}
