import { byId, make } from '../../shared/dom/elements';
import { checkingFields } from '../../shared/dom/field_problem';
import { reconcile } from '../../shared/dom/list';
import { markPressed } from '../../shared/dom/press';
import { lowerText } from '../../shared/text';

/** The names that hold the searched text, in their order. */
export function matchingActors(names: readonly string[], search: string): string[] {
  const query = lowerText(search);
  return names.filter((name) => name.toLowerCase().includes(query));
}

/** Draws one page of actors as buttons. Where the list has a `selected` one, that one is marked. */
export function drawActorButtons(
  id: string,
  names: readonly string[],
  { tap, selected }: { tap(name: string): void; selected?: string },
): void {
  const list = byId(id);
  reconcile(list, names, {
    key: (name) => name,
    create(name) {
      const button = make('button', { type: 'button', text: name, 'data-i18n-skip': true });
      button.addEventListener('click', () => checkingFields(button, () => tap(name)));
      return button;
    },
    update(button, name) {
      if (selected === undefined) return;
      markPressed(button, name === selected, 'selected');
    },
  });
  if (!names.length) list.append(make('p', { class: 'note', text: 'No actors match.' }));
}
