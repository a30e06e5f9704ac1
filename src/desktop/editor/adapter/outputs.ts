import { maybeById } from '../../../shared/dom/elements';
import { textOf } from '../../../shared/text';

/** What a field of the page holds or an element says; empty when there is none of this id. */
export function textFromElement(id: string): string {
  const element = maybeById<HTMLInputElement>(id);
  return textOf(element?.value) || textOf(element?.textContent);
}
