/** A finger on a slider. */
interface Touch {
  slider: HTMLInputElement;
  x: number;
  y: number;
  /** The value that the page has been told with "change". */
  told: string;
  /** The value under the finger, which the slider takes if this turns out to be a tap. */
  tapped?: string;
  /** Where the finger went: along the slider, or across it to scroll the page. */
  way?: 'along' | 'across';
}

/** A finger that moves less has not set out (px). */
const STILL = 8;

let touch: Touch | undefined;

const tell = (slider: HTMLInputElement, type: 'input' | 'change') =>
  slider.dispatchEvent(new Event(type, { bubbles: true }));

function settle({ slider, told, tapped = told, way }: Touch): void {
  if (!way && tapped !== told) {
    slider.value = tapped;
    tell(slider, 'input');
  }
  if (slider.value !== told) tell(slider, 'change');
}

/**
 * Has the page's sliders follow a finger along their own direction, or go to where it taps. A browser moves them as
 * soon as a finger comes down, also one that only scrolls the page. Comes before the views bind their listeners.
 */
export function wireTouchSliders(): void {
  const on = <Type extends keyof DocumentEventMap>(
    type: Type,
    handle: (event: DocumentEventMap[Type]) => void,
  ) => document.addEventListener(type, handle, { capture: true });

  on('pointerdown', ({ target, pointerType, clientX: x, clientY: y }) => {
    const isSlider = target instanceof HTMLInputElement && target.type === 'range';
    touch = isSlider && pointerType === 'touch' ? { slider: target, x, y, told: target.value } : undefined;
  });
  on('pointermove', ({ clientX, clientY }) => {
    if (!touch || touch.way) return;
    const [along, across] = [Math.abs(clientX - touch.x), Math.abs(clientY - touch.y)];
    if (Math.max(along, across) > STILL) touch.way = along > across ? 'along' : 'across';
  });
  on('input', (event) => {
    if (!touch || event.target !== touch.slider || !event.isTrusted || touch.way === 'along') return;
    event.stopImmediatePropagation();
    touch.tapped = touch.slider.value;
    touch.slider.value = touch.told;
  });
  // The browser scrolls now.
  on('pointercancel', () => {
    if (touch) touch.way ??= 'across';
  });
  on('touchend', () => {
    if (!touch) return;
    const ended = touch;
    settle(ended);
    // What the browser itself tells at the end comes right after this.
    setTimeout(() => {
      if (touch === ended) touch = undefined;
    });
  });
  // Told once, whether the browser tells it as well or not.
  on('change', (event) => {
    if (!touch || event.target !== touch.slider) return;
    if (touch.slider.value === touch.told) event.stopImmediatePropagation();
    touch.told = touch.slider.value;
  });
}
