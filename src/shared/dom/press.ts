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

/** The longest time that systems allow between the halves of a double click, in milliseconds. */
const DOUBLE_CLICK = 900;

/** Binds a control that sends a request: one press, one effect. The second half of a double click is no press. */
export function onPress(control: HTMLElement, work: (event: MouseEvent) => unknown): void {
  let latest = Number.NEGATIVE_INFINITY;
  control.addEventListener('click', (event) => {
    // A quick game has answered before the second click comes. Browsers also count on when the first one hit another
    // control, which has moved away since: that is a press.
    const isSecondHalf = event.detail > 1 && event.timeStamp - latest < DOUBLE_CLICK;
    latest = event.timeStamp;
    if (!isSecondHalf) void guardPress(control, () => work(event));
  });
}

/**
 * One press, one effect, on every control of the page: a key that is held repeats nothing, and neither that nor the
 * second half of a double click, which is a habit of the mouse, answers a question that has opened meanwhile.
 */
export function wirePresses(): void {
  // On the window they come before everybody who listens on the page.
  window.addEventListener('keydown', (event) => event.repeat && isEnterOnControl(event) && stop(event), true);

  let pressedIn: Element | null = null;
  const dialogOf = ({ target }: Event) => (target instanceof Element ? target.closest('dialog') : null);
  window.addEventListener(
    'click',
    (event) => {
      if (event.detail === 1) pressedIn = dialogOf(event);
      else if (event.pointerType === 'mouse' && dialogOf(event) !== pressedIn) stop(event);
    },
    true,
  );
}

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
