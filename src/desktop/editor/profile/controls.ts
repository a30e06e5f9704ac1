import { all, datum, make } from '../../../shared/dom/elements';
import { reconcile } from '../../../shared/dom/list';
import { NUMBER_FIELD } from '../../../shared/dom/number_fields';
import { onPress } from '../../../shared/dom/press';

/** A row that stays on the page while its values change, and so keeps the focus. */
export interface Row<Item> {
  readonly element: HTMLElement;
  show(item: Item): void;
}

const rows = new WeakMap<HTMLElement, Row<never>>();
let lastRow = 0;

/** Shows one row for each item; rows are kept by their keys. */
export function showRows<Item>(
  container: HTMLElement,
  items: readonly Item[],
  key: (item: Item) => string,
  createRow: (item: Item) => Row<Item>,
): void {
  reconcile(container, items, {
    key,
    create(item) {
      const row = createRow(item);
      rows.set(row.element, row);
      return row.element;
    },
    update: (element, item) => (rows.get(element) as Row<Item>).show(item),
  });
}

/** A name out of the profile or the game data. */
export const nameOf = (text: string) => datum(text, 'profile-name');

export function actionButton(text: string, action: () => unknown): HTMLButtonElement {
  const button = make('button', { type: 'button', text });
  onPress(button, action);
  return button;
}

/** A line of a list: what it is about, how that stands, and what can be done. */
export function actionRow(
  name: HTMLElement,
  state: HTMLElement,
  ...buttons: HTMLButtonElement[]
): HTMLElement {
  name.id = `profile-row-name-${++lastRow}`;
  const group = { class: 'profile-row', role: 'group', 'aria-labelledby': name.id };
  return make('div', group, name, state, make('div', { class: 'actions' }, ...buttons));
}

/** Takes back what the user has written into fields and the profile does not hold. That profile is gone. */
export function dropTyped(): void {
  for (const field of all<HTMLInputElement>('[data-of-file]')) {
    field.value = field.defaultValue;
    field.removeAttribute('aria-invalid');
  }
}

/** Shows a value of the profile in a field, unless the user is writing another into it or has one to put right. */
export function showValue(field: HTMLInputElement, value: unknown): void {
  field.toggleAttribute('data-of-file', true);
  const isHeld = field === document.activeElement || field.matches('[aria-invalid="true"]');
  const isBeingTyped = isHeld && field.value !== field.defaultValue;
  field.defaultValue = String(value);
  if (!isBeingTyped) field.value = field.defaultValue;
}

/** A field for a whole number. Its range is the business of whoever writes it into the profile. */
export const numberField = (id?: string) => make('input', { id, ...NUMBER_FIELD });

/** Calls back with the number that the user has entered. The next drawing shows what became of it. */
export function onNumber(field: HTMLInputElement, entered: (value: number) => void): void {
  field.addEventListener('change', () => {
    if (field.value === field.defaultValue) return;
    field.defaultValue = field.value;
    entered(Number(field.value));
  });
}
