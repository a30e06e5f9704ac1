/*
 * Turns typing in the search field into a list of result buttons and leads to the place behind the
 * chosen one. Each input event, and each focus on the field, rebuilds the list through `findRows`;
 * a click on a button empties the list before `jump` shows the screen. Arrow keys, Enter and
 * Escape are handled on the element around field and list.
 */
import { translated } from '../../i18n/page_translator';
import { all, byId, make, maybeById } from '../../shared/dom/elements';
import { operations } from '../operations';
import { type FinderRow, findRows } from './finder_rows';
import { bringIntoView, openPanel } from './screens';

/** Binds the search field that leads to any screen, panel or switch. */
export function wireAppFinder(): void {
  const input = byId<HTMLInputElement>('appFinderInput');
  const results = byId('appFinderResults');
  const finder = input.parentElement!;
  // Keeps the rows, unlike `close`: the next focus on the field searches again anyway.
  const hide = () => {
    results.hidden = true;
    input.setAttribute('aria-expanded', 'false');
  };
  const close = () => {
    hide();
    results.replaceChildren();
    input.blur();
  };
  const search = () => {
    const rows = findRows(input.value, translated);
    results.replaceChildren(
      ...rows.map((row, index) =>
        resultButton(row, !index, () => {
          close();
          jump(row);
        }),
      ),
    );
    results.hidden = !rows.length;
    input.setAttribute('aria-expanded', String(rows.length > 0));
  };
  input.addEventListener('input', search);
  input.addEventListener('focus', () => {
    input.select();
    search();
  });
  finder.addEventListener('keydown', (event) => {
    const buttons = all('button', results);
    // The field is stop 0 and the results follow, so ArrowDown in the field goes to the first
    // result, and ArrowUp there finds stop -1 and moves nothing.
    const stops = [input, ...buttons];
    const at = stops.indexOf(event.target as HTMLElement);
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (event.key === 'Escape') close();
    else if (step) stops[at + step]?.focus();
    else if (event.key === 'Enter' && at === 0 && buttons.length) buttons[0]!.click();
    else return;
    event.preventDefault();
  });
  const hideOutside = (place: EventTarget | null) => {
    // Focus that goes nowhere has a null `relatedTarget`, which leaves the list open.
    if (place instanceof Node && !finder.contains(place)) hide();
  };
  document.addEventListener('click', ({ target }) => hideOutside(target));
  finder.addEventListener('focusout', ({ relatedTarget }) => hideOutside(relatedTarget));
}

function resultButton({ title, hint, screen }: FinderRow, first: boolean, choose: () => void): HTMLElement {
  const button = make(
    'button',
    { type: 'button', role: 'option', class: first ? 'active' : '', 'aria-selected': String(first) },
    make('strong', { text: title }),
    make('small', { text: hint || screen }),
  );
  button.addEventListener('click', choose);
  return button;
}

function jump({ screen, panel, focus }: FinderRow): void {
  operations.showScreen(screen);
  if (panel) openPanel(panel);
  const control = focus && maybeById(focus);
  if (!control) return;
  // A hidden control has no place to scroll to, so it is shown first.
  control.hidden = false;
  void bringIntoView(control, { block: 'start' });
  control.classList.add('finder-flash');
  setTimeout(() => control.classList.remove('finder-flash'), 1400);
}
