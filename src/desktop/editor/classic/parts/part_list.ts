/** The list of the item's parts. It is drawn anew after every change. */
import { all, make, maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import type { ItemCodePart } from '../../serial/item_line';
import { markActive, setShown } from '../form/fields';
import { classicForm, classicOperations } from '../form/form_state';
import { generateCode } from '../form/write_line';
import { elementNamed } from './part_builder';
import { renderSinglePart } from './part_card';
import { PART_FORMS } from './part_edits';

const NO_PARTS = 'No parts added yet. Configure a part above and click "Add Part" to get started.';

/** Draws the parts, writes the item's line and refreshes the guidelines, on a page that has the list. */
export function renderParts(): void {
  if (!maybeById('partsContainer')) return;
  drawParts();
  generateCode();
  if (classicForm.currentParts.length) classicOperations.updateGuidelinesChecklist?.();
}

/** Gives the item other parts, and redraws once whatever the page has that shows them. */
export function changeParts(parts: ItemCodePart[] | undefined): void {
  if (!parts) return;
  classicForm.currentParts = parts;
  drawParts();
  generateCode();
  classicOperations.updateGuidelinesChecklist?.();
}

function drawParts(): void {
  const container = maybeById('partsContainer');
  if (!container) return;
  const { currentParts, viewMode } = classicForm;
  container.replaceChildren();
  setShown('partsHeader', currentParts.length > 0);
  if (!currentParts.length) {
    container.append(make('p', { class: 'empty-state', text: NO_PARTS }));
    return;
  }
  setText(maybeById('partsSummary'), partsSummary(currentParts));
  if (viewMode === 'grouped') renderGroupedParts(container);
  else renderListParts(container);
}

/** The positions of the parts of each form that the item has. */
function groupsOf(parts: readonly ItemCodePart[]) {
  return Object.entries(PART_FORMS)
    .map(([form, name]) => ({
      name,
      title: form === 'string' ? 'Strings' : name,
      positions: [...parts.keys()].filter((at) => parts[at]?.type === form),
    }))
    .filter(({ positions }) => positions.length);
}

function partsSummary(parts: readonly ItemCodePart[]): string {
  const counts = groupsOf(parts).map(({ name, title, positions: { length } }) => {
    return `${length} ${length > 1 ? title : name}`;
  });
  return `${parts.length} parts total${counts.length ? ` (${counts.join(', ')})` : ''}`;
}

function renderGroupedParts(container: HTMLElement): void {
  const parts = classicForm.currentParts;
  for (const { title, positions } of groupsOf(parts)) {
    const cards = make('div', { hidden: true }, ...positions.map((at) => renderSinglePart(parts[at]!, at)));
    const arrow = make('span', { text: '▶', 'aria-hidden': 'true' });
    const count = make('span', { class: 'part-group-count', text: String(positions.length) });
    const header = make(
      'button',
      { type: 'button', 'aria-expanded': 'false' },
      make('b', { text: title }),
      count,
      arrow,
    );
    header.addEventListener('click', () => {
      cards.hidden = !cards.hidden;
      arrow.textContent = cards.hidden ? '▶' : '▼';
      header.setAttribute('aria-expanded', String(!cards.hidden));
    });
    container.append(make('div', { class: 'part-group' }, header, cards));
  }
}

/** Appends the cards of all parts in their order. */
export function renderListParts(container: HTMLElement): void {
  container.append(...classicForm.currentParts.map(renderSinglePart));
}

/** Shows the parts "grouped" by their form, as a "list", or as a "compact" one. */
export function setViewMode(mode: string): void {
  classicForm.viewMode = mode;
  markActive(all('.view-toggle-btn'), elementNamed('view', mode));
  renderParts();
}
