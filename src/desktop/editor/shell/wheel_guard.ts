/** How long (ms) the pointer rests over an inner scrolling area before the wheel scrolls that area. */
const HOVER_DELAY_MS = 500;

/** The scrolling parts of the YAML editor; they don't say so by their style while they are short. */
const EDITOR_AREAS = '.cm-editor, .cm-scroller';

/** Keeps the page scrolling while the pointer merely passes over an inner list. */
export function installWheelGuard(): void {
  const arrivals = new WeakMap<Element, number>();
  let current: Element | null = null;

  const hover = ({ target }: Event) => {
    const area = innerArea(target, 0, 1);
    if (area && area !== current) arrivals.set(area, performance.now());
    current = area;
  };
  document.addEventListener(
    'pointermove',
    (event) => {
      if (event.pointerType !== 'touch') hover(event);
    },
    { capture: true, passive: true },
  );
  document.addEventListener('pointerover', hover, { capture: true, passive: true });

  document.addEventListener(
    'wheel',
    (event) => {
      if (event.defaultPrevented || event.ctrlKey) return;
      const { deltaX, deltaY } = event;
      const area = innerArea(event.target, deltaX, deltaY);
      if (!area) return;
      const arrival = arrivals.get(area);
      if (arrival === undefined) arrivals.set(area, performance.now());
      else if (performance.now() - arrival >= HOVER_DELAY_MS) return;
      event.preventDefault();
      event.stopPropagation();
      const sideways = event.shiftKey && Math.abs(deltaX) < Math.abs(deltaY);
      window.scrollBy({
        left: sideways ? deltaY : deltaX,
        top: sideways ? 0 : deltaY,
        behavior: 'instant',
      });
    },
    { capture: true, passive: false },
  );
}

/** The innermost area around an event's target that a wheel movement would scroll. */
function innerArea(target: EventTarget | null, dx: number, dy: number): Element | null {
  const start = target instanceof Element ? target : target instanceof Node ? target.parentElement : null;
  for (let node = start; node && node !== document.body; node = node.parentElement) {
    if (node !== document.documentElement && canScroll(node, dx, dy)) return node;
  }
  return start?.closest(EDITOR_AREAS) ?? null;
}

function canScroll(element: Element, dx: number, dy: number): boolean {
  const vertical = Math.abs(dy) >= Math.abs(dx);
  const [distance, offset, visible, whole] = vertical
    ? [dy, element.scrollTop, element.clientHeight, element.scrollHeight]
    : [dx, element.scrollLeft, element.clientWidth, element.scrollWidth];
  if (whole <= visible + 1) return false;
  const style = getComputedStyle(element);
  if (!/auto|scroll|overlay/.test(vertical ? style.overflowY : style.overflowX)) return false;
  if (distance < 0) return offset > 0;
  return distance === 0 || offset + visible < whole - 1;
}
