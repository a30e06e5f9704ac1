import { clamp, readDecimal, readWhole } from '../text';
import { FieldProblem, hideProblem, showProblem } from './field_problem';

/*
 * A number field is `<input role="spinbutton" inputmode="numeric" min="1" max="70">`, with `inputmode="decimal"` where
 * fractions count. The browser's own kind is of no use to people who write "1.000.000" or "1,5": it drops signs as they
 * type, and tells the page another number than they see. Here the text stays until the field is left; then it becomes
 * the plain number that will be sent, and what is no number is refused. A field may be empty when it has a placeholder,
 * which says what that means, and when it takes fractions: those have usual values.
 */
const FIELDS = 'input[role="spinbutton"]';
/** Also those for amounts that are too large for a number field. */
const AMOUNTS = `${FIELDS}, input[inputmode="numeric"]`;

/** What makes a number field of an input that is made in code: `make('input', { ...NUMBER_FIELD, min: 1 })`. */
export const NUMBER_FIELD = { role: 'spinbutton', inputmode: 'numeric', autocomplete: 'off' } as const;

/** What the user typed into the fields. Any other text there was written by the page, and has a decimal point. */
const typed = new WeakMap<Element, string>();
/** What stood there before he typed. */
const replaced = new WeakMap<Element, string>();

/** An iPhone's decimal keypad has no minus sign, so a field that may go below zero has the keyboard for text. */
const isWhole = (field: HTMLInputElement) => !['decimal', 'text'].includes(field.inputMode);
const limit = (written: string, none: number) => (written ? Number(written) : none);

/** The number in a field as it will be sent; nothing while there is none. For views that follow the typing. */
export function numberIn(field: HTMLInputElement): number | undefined {
  const text = field.value.trim();
  // A typed "1.200" is more than a thousand where so much is possible, and a little more than one on a scale. Places in
  // the world have neither limit nor step, and the game writes them as "96.045".
  const takesThousands = field.max ? Number(field.max) >= 1000 : !field.step && text.includes(',');
  const mayPartThousands = typed.get(field) === field.value && takesThousands;
  const number = isWhole(field) ? readWhole(text) : readDecimal(text, mayPartThousands);
  return number === undefined
    ? undefined
    : clamp(number, limit(field.min, -Infinity), limit(field.max, Infinity));
}

/** The number in a field, or while there is none, the one before it. For settings that are kept as they are edited. */
export const latestNumberIn = (field: HTMLInputElement) => numberIn(field) ?? Number(field.ariaValueNow);

/** Ends a press, as `readField` does, when one of an area's number fields lacks its number. */
export function checkNumbers(area: Element): void {
  for (const field of area.querySelectorAll<HTMLInputElement>(FIELDS)) readField(field);
}

/**
 * What a field holds, without blanks around it; of a number field the plain number.
 * Throws a `FieldProblem` when a number is needed and there is none: `onPress` shows it.
 */
export function readField(field: HTMLInputElement): string {
  const text = field.value.trim();
  if (!field.matches(FIELDS)) return text;
  if (!text && (field.placeholder || !isWhole(field))) return text;
  const number = numberIn(field);
  if (number === undefined) throw new FieldProblem(field, demandOf(field));
  return String(number);
}

function demandOf(field: HTMLInputElement): string {
  const label = field.ariaLabel || field.labels?.[0]?.textContent || field.placeholder;
  // A label may tell the limits too: "Level (1-70):".
  const name = label.replace(/\(.*|:\s*$/s, '').trim();
  const language = document.documentElement.lang || 'en';
  const [min, max] = [field.min, field.max].map((written) => Number(written).toLocaleString(language));
  return `${name} must be a ${isWhole(field) ? 'whole number' : 'number'}${field.max ? ` from ${min} to ${max}` : ''}.`;
}

/** Tells screen readers what they would know of a browser's own number field. */
function describe(field: HTMLInputElement): void {
  field.ariaValueMin = field.min || null;
  field.ariaValueMax = field.max || null;
  field.ariaValueNow = numberIn(field)?.toString() ?? field.ariaValueNow;
}

function settle(field: HTMLInputElement): void {
  const text = readField(field);
  if (field.value !== text) field.value = text;
  field.removeAttribute('aria-invalid');
  hideProblem();
  describe(field);
}

function step(field: HTMLInputElement, steps: number): void {
  const size = Number(field.step) || 1;
  const next = (numberIn(field) ?? 0) + steps * size;
  // Tenths don't add up exactly.
  field.value = String(Number(next.toFixed(6)));
  field.value = String(numberIn(field));
  tellOfChange(field);
}

/** Browsers tell nobody of a text that the page itself has written. */
function tellOfChange(field: HTMLInputElement): void {
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
}

/** Whether the page had written a text of its own over the typed one before what the user does now. */
let isRewritten = false;

function beforeTyping(field: HTMLInputElement, { inputType }: InputEvent): void {
  isRewritten = typed.get(field) !== field.value;
  if (isRewritten && !inputType.startsWith('history')) replaced.set(field, field.value);
}

/**
 * Browsers take back the user's typing also when the page has put the number in order since, which gives a number of
 * both. So undoing then brings back what stood there before he typed, and redoing what he had typed.
 */
function afterTyping(field: HTMLInputElement, event: Event): void {
  if (!(event instanceof InputEvent)) return;
  const known = isRewritten && { historyUndo: replaced, historyRedo: typed }[event.inputType];
  if (!known) {
    typed.set(field, field.value);
    return;
  }
  event.stopImmediatePropagation();
  field.value = known.get(field) ?? field.value;
  tellOfChange(field);
}

/** Makes the page's number fields work, also those that come later. Comes before the views bind their listeners. */
export function wireNumberFields(): void {
  const on = <Type extends 'focusin' | 'beforeinput' | 'input' | 'change' | 'keydown'>(
    type: Type,
    handle: (field: HTMLInputElement, event: HTMLElementEventMap[Type]) => void,
    fields = FIELDS,
  ) =>
    document.addEventListener(
      type,
      (event) => {
        const { target } = event;
        if (target instanceof HTMLInputElement && target.matches(fields)) handle(target, event);
      },
      { capture: true },
    );
  on('focusin', (field) => {
    // The page may have written a number over what was refused.
    if (numberIn(field) !== undefined) field.removeAttribute('aria-invalid');
    describe(field);
  });
  on('beforeinput', beforeTyping, AMOUNTS);
  on('input', afterTyping, AMOUNTS);
  on('input', (field) => {
    field.removeAttribute('aria-invalid');
    hideProblem();
  });
  on('change', (field, event) => {
    try {
      settle(field);
    } catch (problem) {
      if (!(problem instanceof FieldProblem)) throw problem;
      // Whoever acts when a field is left hears nothing of a number that is none.
      event.stopImmediatePropagation();
      showProblem(problem);
    }
  });
  on('keydown', (field, event) => {
    const steps = { ArrowUp: 1, ArrowDown: -1 }[event.key];
    if (!steps || field.readOnly) return;
    event.preventDefault();
    step(field, steps);
  });
}
