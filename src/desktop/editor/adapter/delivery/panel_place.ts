/*
 * Keeps the place of the delivery panel and whether it is minimized, on the page and in storage.
 * Dragging, a resized window and a resized panel all go through one function that clamps the place
 * to the window, while storage is written only when a drag ends or the toggle is clicked.
 */
import { byId } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { fieldsOf } from '../../../../shared/loose_data';
import { readStored, writeStored } from '../../../../shared/platform/storage';
import { clamp } from '../../../../shared/text';
import { isAtLowerEdge, type Place } from '../../shell/switcher/geometry';

const COLLAPSED_KEY = 'qelt-delivery-collapsed';
const PLACE_KEY = 'qelt-delivery-panel-pos';
const MINIMIZED = 'is-minimized';
const PLACED = 'is-placed';

/** Lets the user minimize the panel and drag it about. Both are remembered, and it never leaves the window. */
export function makeDeliveryPanelDraggable(panel: HTMLElement): void {
  // Undefined as long as the style sheet alone places the panel; `keepInside` then does nothing.
  let placed: Place | undefined;
  const moveTo = ({ left, top }: Place) => {
    panel.classList.add(PLACED);
    // In a window 1000 wide a panel 300 wide may have a left of 0 to 700, so 850 becomes 700. The
    // inner `Math.max` keeps the upper bound from going below 0 when the panel is larger than the
    // window.
    placed = {
      left: Math.round(clamp(left, 0, Math.max(0, innerWidth - panel.offsetWidth))),
      top: Math.round(clamp(top, 0, Math.max(0, innerHeight - panel.offsetHeight))),
    };
    panel.style.inset = `${placed.top}px auto auto ${placed.left}px`;
  };
  const keepInside = () => placed && moveTo(placed);
  // Minimized and let go at the lower edge, it rests there again.
  const drop = () => {
    const view = { width: innerWidth, height: innerHeight };
    if (
      placed &&
      panel.matches(`.${MINIMIZED}`) &&
      isAtLowerEdge(placed, panel.getBoundingClientRect(), view)
    ) {
      // Forgetting the place, the class and the inline inset together hands the panel back to the
      // style sheet.
      placed = undefined;
      panel.classList.remove(PLACED);
      panel.removeAttribute('style');
    }
    // An empty object stands for no place: it has no numbers, so the next start moves nothing.
    writeStored(PLACE_KEY, placed ?? {});
  };

  // Comes before the stored place is restored, because the clamping measures the panel at its
  // present size.
  wireMinimizing(panel);
  const { left, top } = fieldsOf(readStored(PLACE_KEY, {}));
  if (typeof left === 'number' && typeof top === 'number') moveTo({ left, top });
  window.addEventListener('resize', keepInside);
  // Expanding makes the panel taller without any resize of the window, and could push its lower
  // part out of sight.
  new ResizeObserver(keepInside).observe(panel);

  const handle = byId('qelt-delivery-drag-handle');
  let grip: Place | undefined;
  handle.addEventListener('pointerdown', ({ button, target, clientX, clientY, pointerId }) => {
    if (button !== 0 || (target as Element).closest('button')) return;
    const corner = panel.getBoundingClientRect();
    // Where in the panel it was gripped: pressed at 120 with the panel at 100 gives 20, so a
    // pointer at 150 puts the panel at 130.
    grip = { left: clientX - corner.left, top: clientY - corner.top };
    // With the capture, moves still arrive when the pointer outruns the handle, and its loss ends
    // the drag whether the pointer was released or cancelled.
    handle.setPointerCapture(pointerId);
  });
  handle.addEventListener('pointermove', ({ clientX, clientY }) => {
    if (grip) moveTo({ left: clientX - grip.left, top: clientY - grip.top });
  });
  handle.addEventListener('lostpointercapture', () => {
    grip = undefined;
    drop();
  });
}

function wireMinimizing(panel: HTMLElement): void {
  const toggle = byId('qelt-delivery-toggle');
  const content = byId('qelt-delivery-content');
  const applyCollapsed = (collapsed: boolean) => {
    content.hidden = collapsed;
    panel.classList.toggle(MINIMIZED, collapsed);
    setText(toggle, collapsed ? 'Expand' : 'Minimize');
    toggle.setAttribute('aria-expanded', String(!collapsed));
  };
  // Open, it stands where the builders show their codes, so it waits until it is asked for.
  applyCollapsed(readStored(COLLAPSED_KEY, true) === true);
  toggle.addEventListener('click', () => {
    applyCollapsed(!content.hidden);
    writeStored(COLLAPSED_KEY, content.hidden);
  });
}
