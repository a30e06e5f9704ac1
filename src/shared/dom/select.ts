import { atOnce, type Steps } from '../turns';
import { setText } from './status_text';

export interface Choice {
  value: string;
  label: string;
  /** Data such as player names, which the translator leaves alone. */
  data?: boolean;
  /** Interface text among options that count as data: in the editor, and in a list of names. */
  ui?: boolean;
  disabled?: boolean;
}

/**
 * Brings the options of a list in line with the wanted ones and keeps its value while that is offered.
 * Options are reused and nothing is written without need: writing closes a picker that is open.
 * Answers the value that is chosen afterwards.
 */
export function fillSelect(
  select: HTMLSelectElement,
  choices: readonly Choice[],
  wanted = select.value,
): string {
  const old = new Map([...select.options].map((option) => [option.value, option]));
  const kept = new Set<HTMLOptionElement>();
  choices.forEach((choice, index) => {
    let option = old.get(choice.value);
    if (!option || kept.has(option)) {
      option = document.createElement('option');
      option.value = choice.value;
    }
    kept.add(option);
    setText(option, choice.label);
    if (option.disabled !== Boolean(choice.disabled)) option.disabled = Boolean(choice.disabled);
    if (choice.data) option.dataset.i18nSkip = '';
    if (choice.ui) option.dataset.i18nUi = '';
    if (select.options[index] !== option) select.insertBefore(option, select.options[index] ?? null);
  });
  for (const option of [...select.options]) if (!kept.has(option)) option.remove();
  const value = choices.some((choice) => choice.value === wanted) ? wanted : (choices[0]?.value ?? '');
  if (select.value !== value) select.value = value;
  return value;
}

/** Fills a list box. What was chosen stays chosen while it is offered, and nothing is chosen for the user. */
export const fillListBox = (list: HTMLSelectElement, choices: readonly Choice[]) =>
  atOnce(listBoxFilling(list, choices));

/** The same for thousands of choices, which take a while to make. */
export function* listBoxFilling(list: HTMLSelectElement, choices: readonly Choice[]): Steps {
  const options: HTMLOptionElement[] = [];
  for (const { value, label } of choices) {
    options.push(new Option(label, value));
    yield;
  }
  const chosen = new Set([...list.selectedOptions].map(({ value }) => value));
  for (const option of options) if (chosen.has(option.value)) option.selected = true;
  list.replaceChildren(...options);
}
