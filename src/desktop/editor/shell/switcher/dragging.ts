import { dragStarts, type Place } from './geometry';

/** Pressing these never moves the panel. */
const PLAIN_CONTROLS = 'button:not(.floating-tab-btn), input, label';
const DRAGGING = 'floating-tab-handle--dragging';
const GRIP = '.floating-tab-handle-move-grip';
const KEY_STEP = 24;
const ARROWS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
};

/** Lets a panel be moved with a pointer, and with the arrow keys on its grip. */
export function makeDraggable(panel: HTMLElement, move: (place: Place) => void, drop: () => void): void {
  let press: { pointerId: number; x: number; y: number; from: Place; dragging: boolean } | undefined;
  let swallowClick = false;

  panel.addEventListener('pointerdown', ({ button, target, pointerId, clientX: x, clientY: y }) => {
    swallowClick = false;
    if (button !== 0 || (target as Element).closest(PLAIN_CONTROLS)) return;
    press = { pointerId, x, y, from: panel.getBoundingClientRect(), dragging: false };
  });
  // A quick pointer has left the panel before the drag begins.
  window.addEventListener('pointermove', ({ pointerId, pointerType, clientX, clientY }) => {
    if (press?.pointerId !== pointerId) return;
    const [x, y] = [clientX - press.x, clientY - press.y];
    if (!press.dragging && !dragStarts(x, y, pointerType)) return;
    press.dragging = true;
    panel.classList.add(DRAGGING);
    panel.setPointerCapture(pointerId);
    move({ left: press.from.left + x, top: press.from.top + y });
  });
  for (const type of ['pointerup', 'pointercancel'] as const)
    window.addEventListener(type, ({ pointerId }) => {
      if (press?.pointerId !== pointerId) return;
      swallowClick = press.dragging;
      if (press.dragging) drop();
      panel.classList.remove(DRAGGING);
      press = undefined;
    });
  // A drag that began on a tab's button must not open that tab. A click by keyboard has no detail.
  const guardClick = (click: MouseEvent) => swallowClick && click.detail > 0 && click.stopPropagation();
  panel.addEventListener('click', guardClick, { capture: true });

  panel.querySelector<HTMLElement>(GRIP)?.addEventListener('keydown', (key) => {
    const step = ARROWS[key.key];
    if (!step) return;
    key.preventDefault();
    const { left, top } = panel.getBoundingClientRect();
    move({ left: left + step[0], top: top + step[1] });
    drop();
  });
}
