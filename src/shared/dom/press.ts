import { checkingFields } from './field_problem';

const busy = new WeakSet<Element>();

/**
 * Does a control's work unless its last press is still under way. The control is marked as busy meanwhile,
 * not disabled: it keeps the focus, and whoever enables and disables it is not disturbed.
 */
export async function guardPress<T>(control: Element, work: () => T | Promise<T>): Promise<T | undefined> {
  if (busy.has(control)) return undefined;
  busy.add(control);
  control.setAttribute('aria-busy', 'true');
  try {
    return await checkingFields(control, work);
  } finally {
    busy.delete(control);
    control.removeAttribute('aria-busy');
  }
}

/** Binds a control that sends a request: one press, one effect. The second half of a double click is no press. */
export function onPress(control: HTMLElement, work: (event: MouseEvent) => unknown): void {
  control.addEventListener('click', (event) => {
    // A quick game has answered before the second click comes.
    if (event.detail < 2) void guardPress(control, () => work(event));
  });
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
