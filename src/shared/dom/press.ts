import { all } from './elements';
import { checkingFields } from './field_problem';

const busy = new WeakSet<Element>();

/**
 * Does a control's work unless its last press is still under way. The control is marked as busy meanwhile,
 * not disabled: it keeps the focus, and whoever enables and disables it is not disturbed.
 */
export async function guardPress<T>(control: Element, work: () => T | Promise<T>): Promise<T | undefined> {
  if (busy.has(control)) return undefined;
  busy.add(control);
  let hasFocus = document.activeElement === control;
  // Who points at something meanwhile has turned away, if only to the bare page.
  const turnAway = () => {
    hasFocus = false;
  };
  document.addEventListener('pointerdown', turnAway, { capture: true });
  control.setAttribute('aria-busy', 'true');
  try {
    return await checkingFields(control, work);
  } finally {
    busy.delete(control);
    control.removeAttribute('aria-busy');
    document.removeEventListener('pointerdown', turnAway, { capture: true });
    if (hasFocus) returnFocus(control);
  }
}

/**
 * Whoever works with the keyboard stays where he was, though the page locked the control during its work. One that
 * is still locked, as a start is once something runs, hands the focus to a button beside it.
 */
function returnFocus(control: Element): void {
  const { activeElement, body } = document;
  if (activeElement !== body && activeElement !== control) return;
  const beside = control.parentElement ? all('button:not([disabled])', control.parentElement) : [];
  const heir = control.hasAttribute('disabled') ? beside[0] : control;
  if (heir instanceof HTMLElement) heir.focus({ preventScroll: true });
}

/** Binds a control that sends a request: one press, one effect. */
export function onPress(control: HTMLElement, work: (event: MouseEvent) => unknown): void {
  control.addEventListener('click', (event) => void guardPress(control, () => work(event)));
}

/** How soon the second half of a double tap follows the first, in milliseconds. */
const DOUBLE = 500;
/** Longer than between the clicks of any mouse that the system counts together, in milliseconds. */
const SERIES = 1000;
/** How far the hand wanders between them, in pixels: half a fingertip. */
const REACH = 30;

/** The latest press on this page: when, and what of the screen a second half can hit. */
let latest = { at: Number.NEGATIVE_INFINITY, isHitBy: (_event: MouseEvent) => false };
let isMouse = false;
/** Whether what the hand presses now is the second half of a double click. */
let isSecondHalf = false;
/** What its second half can hit, noted as the hand comes down: a label's click is followed by one of its field. */
let reach = latest.isHitBy;

/**
 * One press, one effect, on every control of the page: a key that is held repeats nothing, and a double click, which is
 * a habit of the mouse, does what one click does. Its second half often finds something else under the hand: the next
 * item of a list, a question, another page. What is made for many quick presses, as the buttons that turn pages, carries
 * `data-repeats`.
 */
export function wirePresses(): void {
  // On the window they come before everybody who listens on the page.
  const capture = { capture: true };
  addEventListener(
    'keydown',
    (event) => {
      // Whoever types in between begins anew. A key that is held, as Ctrl is while items are picked, says nothing new.
      if (!event.repeat) latest = { at: event.timeStamp, isHitBy: () => false };
      else if (isEnterOnControl(event)) stop(event);
    },
    capture,
  );
  addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      isMouse = pointerType === 'mouse';
      isSecondHalf = false;
    },
    capture,
  );
  addEventListener(
    'mousedown',
    (event) => {
      isSecondHalf = followsFirstHalf(event);
      if (!isSecondHalf) reach = reachOf(event);
      // Nor does it take the focus from where the first half has led, open a list of choices or move a slider.
      if (isSecondHalf && !isInFocus(event)) event.preventDefault();
    },
    capture,
  );
  addEventListener(
    'click',
    (event) => {
      // Keys and scripts press without a place.
      if (!event.detail) return;
      latest = { at: event.timeStamp, isHitBy: reach };
      if (isSecondHalf && !isMadeToRepeat(event)) stop(event);
    },
    capture,
  );
  addEventListener('dblclick', (event) => isSecondHalf || stop(event), capture);
}

/**
 * A second half lies where the pressed control lay. A press beside that is one of its own: browsers count clicks within
 * 20 pixels together, and phones two quick taps on neighbours. How quick a double click is has been set by whoever owns
 * the mouse; of taps some browsers count none.
 */
function followsFirstHalf(event: MouseEvent): boolean {
  const since = event.timeStamp - latest.at;
  const isCounted = event.detail > 1;
  // The first half has hit another frame, and opened this one.
  if (since > SERIES) return isCounted;
  return (isMouse ? isCounted : since < DOUBLE) && latest.isHitBy(event);
}

const CONTROLS = 'a[href], button, input, select, textarea, summary, [contenteditable="true"]';
/** What takes the focus when it is clicked. */
const FOCUSED_BY_CLICK = `${CONTROLS}, [tabindex]`;
/** What is pressed by itself. A part of the page to which somebody was led takes the focus too, with all that it holds. */
const PRESSED = `${CONTROLS}, label, [role="option"], [role="button"]`;

/** What a second half hits: the place of the pressed control, near the hand. */
function reachOf({ target, clientX, clientY }: MouseEvent): (event: MouseEvent) => boolean {
  const isNear = ({ clientX: x, clientY: y }: MouseEvent) => Math.hypot(x - clientX, y - clientY) < REACH;
  const control = (target as Element).closest(`dialog, ${PRESSED}`) ?? document.body;
  const { left, right, top, bottom } = control.getBoundingClientRect();
  const isOn = (x: number, y: number) => x >= left && x <= right && y >= top && y <= bottom;
  // A dialog is also pressed by a click beside it.
  const isBeside = !isOn(clientX, clientY);
  // Whoever has missed a control presses it now. On a card, which is none itself, a double click is still one.
  if (!control.matches(PRESSED) && !(isBeside && control.matches('dialog')))
    return (event) => isNear(event) && !(event.target as Element).closest(PRESSED);
  return (event) => isNear(event) && (isBeside || isOn(event.clientX, event.clientY));
}

const isInFocus = ({ target }: Event) =>
  ((target as Element).closest(FOCUSED_BY_CLICK) ?? document.body) === document.activeElement;

const isMadeToRepeat = ({ target }: Event) => (target as Element).closest('[data-repeats]') !== null;

const SETTLING = 400;

/**
 * Has a part of the page that appears or moves without being asked for take no click for a moment, in milliseconds: it
 * was meant for what lay there before.
 */
export const letSettle = (part: Element) => part.animate({ pointerEvents: ['none', 'none'] }, SETTLING);

/** In a text of several lines, each Enter is a line break. */
const isEnterOnControl = ({ key, target }: KeyboardEvent) =>
  key === 'Enter' && !(target instanceof HTMLTextAreaElement || (target as HTMLElement).isContentEditable);

function stop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Shows whether a button is the chosen one or switched on: to the eye by a class, and to screen readers. */
export function markPressed(button: Element, pressed: boolean, className = 'active'): void {
  button.classList.toggle(className, pressed);
  button.setAttribute('aria-pressed', String(pressed));
}

/** Has Enter in a search box do something, unless it only ends the composing of a sign. */
export function onEnter(box: HTMLElement, work: () => unknown): void {
  box.addEventListener('keydown', (key) => {
    if (key.key !== 'Enter' || key.isComposing) return;
    key.preventDefault();
    void checkingFields(box, work);
  });
}
