/*
 * Runs the search field in the header: what is typed becomes a list of places, and a chosen one is
 * jumped to. Typing or focus calls showResults, which gathers the entries on first need, has them
 * scored and draws one button for each hit. The marked button is not held in a variable but read
 * back from its active class, so the arrow keys and Enter work on what the list shows. Leaving the
 * field closes the list and drops the gathered entries.
 */
import { announceSoon } from '../../shared/dom/announce';
import { all, byId, make } from '../../shared/dom/elements';
import { collectAppFinderEntries } from './finder_entries';
import { jump } from './finder_jump';
import { type FinderEntry, findEntries } from './finder_score';

const field = () => byId<HTMLInputElement>('appFinderInput');
const list = () => byId('appFinderResults');

/** What there is to find, read from the page once for each visit of the field, not for each key. */
let entries: FinderEntry[] | undefined;

/** Binds the search field in the header, which leads to any tab, panel or control. */
export function wireAppFinder(): void {
  const input = field();
  for (const event of ['input', 'focus']) input.addEventListener(event, showResults);
  input.addEventListener('blur', () => {
    entries = undefined;
    closeResults();
  });
  input.addEventListener('keydown', obeyKey);
  document.addEventListener('keydown', (event) => {
    if (!(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'k') return;
    // Ctrl+K or Cmd+K pressed inside a form field, this one included, keeps whatever meaning it
    // has there.
    if ((event.target as Element).matches('input, textarea, select')) return;
    event.preventDefault();
    input.focus();
    input.select();
  });
}

function showResults(): void {
  const text = field().value.trim();
  if (!text) {
    closeResults();
    return;
  }
  entries ??= collectAppFinderEntries();
  const hits = findEntries(entries, text);
  list().replaceChildren(...(hits.length ? hits.map(resultButton) : [nothingFound()]));
  // The field tells of the results one by one, but not that there is none.
  if (!hits.length) announceSoon(list().firstElementChild!);
  list().hidden = false;
  list().classList.remove('hidden');
  field().setAttribute('aria-expanded', 'true');
  // With no hits there is no button to mark, so the field is left without an active descendant.
  choose(0);
}

function resultButton(entry: FinderEntry, position: number): HTMLElement {
  const { title, hint, tab } = entry;
  const button = make(
    'button',
    { type: 'button', role: 'option', id: `appFinderOption-${position}`, tabindex: '-1' },
    make('span', { text: title }),
    make('small', { text: hint || tab }),
  );
  // The field keeps the focus, else its list would close before the click arrives.
  button.addEventListener('mousedown', (event) => event.preventDefault());
  button.addEventListener('click', () => {
    closeResults();
    jump(entry);
  });
  return button;
}

const nothingFound = () =>
  make('p', { class: 'muted-line', role: 'option', 'aria-disabled': 'true', text: 'Nothing was found.' });

function closeResults(): void {
  list().replaceChildren();
  list().hidden = true;
  list().classList.add('hidden');
  field().setAttribute('aria-expanded', 'false');
  field().removeAttribute('aria-activedescendant');
}

/**
 * Buttons only, so the line that says nothing was found can't be chosen or counted.
 */
const results = () => all<HTMLButtonElement>('button[role="option"]', list());
const chosen = () => results().findIndex((button) => button.classList.contains('active'));

/**
 * Marks one result and unmarks the rest; a position that no button has, such as -1, leaves none
 * marked.
 */
function choose(position: number): void {
  field().removeAttribute('aria-activedescendant');
  for (const [at, button] of results().entries()) {
    button.classList.toggle('active', at === position);
    button.setAttribute('aria-selected', String(at === position));
    if (at !== position) continue;
    field().setAttribute('aria-activedescendant', button.id);
    button.scrollIntoView({ block: 'nearest' });
  }
}

function obeyKey(event: KeyboardEvent): void {
  // Keys pressed while an input method composes a character belong to it, Enter and the arrows
  // included.
  if (event.isComposing) return;
  const open = !list().hidden;
  // Worked out when needed, since showResults may have changed the list by then. With 5 results it
  // is 4, so ArrowDown on the last gives min(5, 4) and stays there.
  const last = () => results().length - 1;
  if (event.key === 'Escape' && open) closeResults();
  else if (event.key === 'Enter' && open) results()[chosen()]?.click();
  else if (event.key === 'ArrowDown' && open) choose(Math.min(chosen() + 1, last()));
  else if (event.key === 'ArrowUp' && open) choose(Math.max(chosen() - 1, 0));
  else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
    showResults();
    // An empty field opens no list, so the key keeps its default action.
    if (list().hidden) return;
    if (event.key === 'ArrowUp') choose(last());
  } else return;
  event.preventDefault();
}
