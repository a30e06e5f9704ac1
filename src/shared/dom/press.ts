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

/** How soon the second half of a double click follows the first, in milliseconds. */
const DOUBLE = 300;
/** How long what has come by itself takes no press, in milliseconds: it was meant for what lay there before. */
const SETTLING = 500;
/** Longer than between two clicks of any mouse that the system counts together, in milliseconds. */
const SLOWEST_DOUBLE = 1000;
/** How far the hand wanders meanwhile, in pixels: half a fingertip. */
const REACH = 30;

const CONTROLS = 'a[href], button, input, select, textarea, summary, [contenteditable="true"]';
/** What takes the focus when it is clicked. */
const FOCUSED_BY_CLICK = `${CONTROLS}, [tabindex]`;
/** What is pressed by itself. A part of the page to which somebody was led takes the focus too, with all that it holds. */
const PRESSED = `${CONTROLS}, label, [role="option"], [role="button"]`;

/**
 * One press, one effect, on every control of the page:
 *
 * - A key that is held repeats nothing.
 * - A double click, which is a habit of the mouse, does what one click does. Whoever goes on means it. What is made for
 *   many quick presses, as the buttons that turn pages, carries `data-repeats`, and takes the second one too.
 * - What has come under the hand since its last press, as the next item of a list, a question or another page, takes none
 *   until the hand has paused.
 */
export function wirePresses(): void {
  /** The latest press, the control that it was for, and where that lay. */
  let latest = new MouseEvent('mousedown');
  let control: Element = document.body;
  let box = new DOMRect();
  /** How often that control was pressed in a row; 0 once something else has come in its place. */
  let count = 0;
  let isSlip = false;
  let isMouse = false;

  /** Whether the hand presses on in one place, without having looked at what lies there by now. */
  function goesOn(event: MouseEvent, since: number): boolean {
    const isNear = Math.hypot(event.clientX - latest.clientX, event.clientY - latest.clientY) < REACH;
    // A press on the neighbour is one of its own. A dialog is also pressed by a click beside it.
    const isThere = isNear && (isOn(box, event) || !isOn(box, latest));
    // How quick a double click is has been set by whoever owns the mouse; of taps some browsers count none.
    const isQuick = isMouse ? event.detail > 1 && since < SLOWEST_DOUBLE : since < SETTLING;
    // Whoever pauses after a press that came to nothing has looked.
    return isThere && isQuick && (count > 0 || since < DOUBLE);
  }

  function follow(event: MouseEvent): void {
    const target = event.target as Element;
    const pressed = target.closest('label') ?? target.closest(`dialog, ${PRESSED}`) ?? document.body;
    const since = event.timeStamp - latest.timeStamp;
    const isSeries = goesOn(event, since);
    // Whoever has missed a control presses it now. A first half that this page knows nothing of has hit another frame.
    const isNew = isSeries ? !control.contains(pressed) : event.detail > 1 && since > SLOWEST_DOUBLE;
    if (isNew) count = 0;
    else {
      count = isSeries && pressed === control ? count + 1 : 1;
      control = pressed;
      box = pressed.getBoundingClientRect();
    }
    latest = event;
    isSlip = isNew || (count === 2 && since < DOUBLE && !target.closest('[data-repeats]'));
    // Nor does it take the focus from where the press before has led, open a list of choices or move a slider.
    const focused = target.closest(FOCUSED_BY_CLICK) ?? document.body;
    if (isSlip && focused !== document.activeElement) event.preventDefault();
  }

  // On the window they come before everybody who listens on the page.
  const capture = { capture: true };
  addEventListener('keydown', (event) => event.repeat && isEnterOnControl(event) && stop(event), capture);
  addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      isMouse = pointerType === 'mouse';
      isSlip = false;
    },
    capture,
  );
  addEventListener('mousedown', follow, capture);
  // Keys and scripts press without a place.
  addEventListener('click', (event) => event.detail && isSlip && stop(event), capture);
  // Browsers also count two clicks on neighbours together.
  addEventListener('dblclick', (event) => count > 1 || stop(event), capture);
}

const isOn = ({ left, right, top, bottom }: DOMRect, { clientX: x, clientY: y }: MouseEvent) =>
  x >= left && x <= right && y >= top && y <= bottom;

/**
 * Has a part of the page that appears or moves without being asked for take no click for a moment: it was meant for what
 * lay there before.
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
