/** The classic form's elements. No page is bound to have them, so one that is missing is passed over. */
import { maybeById } from '../../../../shared/dom/elements';
import { type Choice, fillSelect } from '../../../../shared/dom/select';

export const NO_TYPE_CHOSEN = 'Please select a Type ID first';
export const NO_CODE_YET = 'Generated code will appear here...';
export const NO_SERIAL_YET = 'Serialized code will appear here...';

/** An element of the form; null when the page lacks it. */
export const field = (id: string) => maybeById<HTMLInputElement>(id);

/** What a box holds: the value of a field, the text of any other element. */
export function boxText(id: string): string {
  const box = maybeById(id);
  return (box && 'value' in box ? String(box.value) : box?.textContent) ?? '';
}

/** Writes into a field, or into an element that stands for one. */
export function setBox(id: string, text: string | number): void {
  const box = maybeById(id);
  if (box && 'value' in box) box.value = String(text);
  else if (box) box.textContent = String(text);
}

/** Ticks or clears a check box. */
export function setTicked(id: string, ticked: boolean): void {
  const box = field(id);
  if (box) box.checked = ticked;
}

/** Shows or hides an element. */
export function setShown(id: string, shown: boolean): void {
  const element = maybeById(id);
  if (element) element.hidden = !shown;
}

/** Gives a list other options and chooses the first. */
export function setChoices(id: string, choices: readonly Choice[]): void {
  const select = maybeById<HTMLSelectElement>(id);
  if (select) fillSelect(select, choices, choices[0]?.value);
}

/** Listens to an element, if the page has it. */
export function bindIfPresent(id: string, event: string, handler: () => unknown): void {
  maybeById(id)?.addEventListener(event, () => handler());
}

/** Marks one of some elements as the active one. */
export function markActive(elements: Iterable<Element>, active: Element | null): void {
  for (const element of elements) element.classList.remove('active');
  active?.classList.add('active');
}

/** The text of the output box, placeholders included. */
export const getOutputCode = () => boxText('outputCode');

/** Writes into the output box. */
export const setOutputCode = (text: string) => setBox('outputCode', text);

/** The line in the output box; empty while the box holds a placeholder. */
export function outputLine(): string {
  const text = getOutputCode().trim();
  return text === NO_TYPE_CHOSEN || text === NO_CODE_YET ? '' : text;
}
