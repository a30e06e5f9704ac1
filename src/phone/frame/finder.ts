import { byId, make, maybeById } from '../../shared/dom/elements';
import { operations } from '../operations';
import { type FinderRow, findRows } from './finder_rows';
import { bringIntoView, openPanel } from './screens';

/** Binds the search field that leads to any screen, panel or switch. */
export function wireAppFinder(): void {
  const input = byId<HTMLInputElement>('appFinderInput');
  const results = byId('appFinderResults');
  const close = () => {
    results.hidden = true;
    results.replaceChildren();
    input.setAttribute('aria-expanded', 'false');
    input.blur();
  };
  const search = () => {
    const rows = findRows(input.value);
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
  input.addEventListener('focus', search);
  input.addEventListener('keydown', (event) => {
    if (event.key === 'Escape') close();
    const first = results.querySelector('button');
    if (event.key !== 'Enter' || !first) return;
    event.preventDefault();
    first.click();
  });
  document.addEventListener('click', ({ target }) => {
    if (!(target instanceof Element && target.closest('.app-finder'))) results.hidden = true;
  });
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
  control.hidden = false;
  void bringIntoView(control, { block: 'start' });
  control.classList.add('finder-flash');
  setTimeout(() => control.classList.remove('finder-flash'), 1400);
}
