const BELOW_FIELD = 4;

/** Raised on the document when a press ends because of a field. What came of an earlier press is old news then. */
export const PRESS_REFUSED = 'qelt-press-refused';

/** A field doesn't hold what it should. Its readers throw this, and the press that needed the value shows it. */
export class FieldProblem extends Error {
  constructor(
    readonly field: HTMLInputElement,
    message: string,
  ) {
    super(message);
  }
}

/**
 * Does what a control asks for. When a field that this needs holds nothing sound, it ends there, and the user is told.
 * `onPress`, `onEnter` and `listen` work this way.
 */
export async function checkingFields<T>(
  control: Element,
  work: () => T | Promise<T>,
): Promise<T | undefined> {
  if (control === refused) hideProblem();
  try {
    return await work();
  } catch (problem) {
    if (!(problem instanceof FieldProblem)) throw problem;
    showProblem(problem, control);
    return undefined;
  }
}

let shown: AbortController | undefined;
/** The control whose press the shown problem has ended. */
let refused: Element | undefined;

/**
 * Marks a field and says below it what is wrong, until the user goes on. When the field is out of sight, the note
 * stands below the control that was pressed.
 */
export function showProblem({ field, message }: FieldProblem, pressed?: Element): void {
  hideProblem();
  field.setAttribute('aria-invalid', 'true');
  const isInSight = !pressed || field.checkVisibility();
  if (pressed && isInSight) field.focus();
  if (pressed) document.dispatchEvent(new Event(PRESS_REFUSED));
  const spot = isInSight ? field : pressed;

  // No `make` here: `elements.ts` needs this module itself.
  const note = document.createElement('p');
  note.className = 'field-problem';
  note.popover = 'manual';
  note.role = 'alert';
  note.textContent = message;
  // Whatever lies outside an open dialog can't be heard.
  (spot.closest('dialog') ?? document.body).append(note);
  note.showPopover();
  const place = () => {
    const { left, bottom } = spot.getBoundingClientRect();
    note.style.left = `${Math.max(0, Math.min(left, innerWidth - note.offsetWidth))}px`;
    note.style.top = `${Math.min(bottom + BELOW_FIELD, innerHeight - note.offsetHeight)}px`;
  };
  place();

  refused = pressed;
  shown = new AbortController();
  const { signal } = shown;
  signal.addEventListener('abort', () => note.remove());
  document.addEventListener('scroll', place, { capture: true, signal });
  const options = { capture: true, signal };
  document.addEventListener('keydown', hideProblem, options);
  // The second half of a double click is no press, and must not take away the answer to the first.
  document.addEventListener(
    'pointerdown',
    ({ target }) => pressed?.contains(target as Node) || hideProblem(),
    options,
  );
}

/** Takes the note away; the field stays marked. */
export const hideProblem = () => shown?.abort();
