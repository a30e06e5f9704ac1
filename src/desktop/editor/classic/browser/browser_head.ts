/** The search field and the two rows of filter buttons above a browser's list. They alone hold the filters. */
import { all, make } from '../../../../shared/dom/elements';
import { rarityColors } from '../../serial/rarity';
import { markActive } from '../form/fields';
import { button } from '../parts/record_view';
import { ALL, type Filters } from './browser_list';

export const searchInput = (browser: HTMLElement) =>
  browser.querySelector<HTMLInputElement>('.search-box input');

/** The filters as a browser's head shows them. */
export function filtersOf(browser: HTMLElement): Filters {
  // The active button of a row carries the filter's value in its dataset. A row without one, such
  // as the still empty row of part types, counts as `ALL`.
  const active = (className: string) => browser.querySelector<HTMLElement>(`.${className}.active`)?.dataset;
  return {
    search: searchInput(browser)?.value ?? '',
    rarity: active('rarity-filter-btn')?.rarity ?? ALL,
    partType: active('part-type-filter-btn')?.partType ?? ALL,
  };
}

const label = (text: string) => make('span', { class: 'filter-label', text });

/** A head whose row of part types is still empty. `changed` is called whenever the user changes a filter. */
export function browserHead(
  field: Record<string, string>,
  { search, rarity }: Filters,
  changed: () => void,
): HTMLElement {
  // `field` is spread last, so a caller's attributes replace the defaults of the same name.
  const input = make('input', { type: 'text', value: search, 'aria-label': 'Search parts', ...field });
  // `changed` gets no arguments; the new filters can be read with `filtersOf`.
  input.addEventListener('input', changed);
  const rarities = Object.entries(rarityColors).map(([value, style]) => {
    const colours = `border-color: ${style.borderColor}; background: ${style.bgColor}; color: ${style.textColor}`;
    return { value, text: `${style.badge} ${style.shortName}`, style: colours };
  });
  const rarityButtons = filterButtons('rarity-filter-btn', 'rarity', rarities, rarity, changed);
  const section = make(
    'div',
    { class: 'filter-section' },
    make('div', { class: 'filter-row' }, label('Rarity:'), rarityButtons),
    make('div', { class: 'filter-row part-type-filter' }, label('Type:')),
  );
  return make('div', { class: 'search-box' }, input, section);
}

/** Offers some part types in a browser's head. */
export function showPartTypes(
  browser: HTMLElement,
  partTypes: string[],
  chosen: string,
  changed: () => void,
): void {
  // Only the caption differs: the button for 'Comp' reads "Rarity", but its value, and so the
  // filter, stays 'Comp'.
  const choices = partTypes.map((value) => ({ value, text: value === 'Comp' ? 'Rarity' : value }));
  const buttons = filterButtons('part-type-filter-btn', 'partType', choices, chosen, changed);
  // The old buttons go, and with them the active mark, which is why the choice has to be passed in
  // as `chosen`. The label is replaced too and so made anew. This does not call `changed`.
  browser.querySelector('.part-type-filter')?.replaceChildren(label('Type:'), buttons);
}

/**
 * Builds one row with "All" in front. `className` and `key` must be those that `filtersOf` looks
 * up, or the row's choice would read as `ALL`.
 */
function filterButtons(
  className: string,
  key: string,
  choices: readonly { value: string; text: string; style?: string }[],
  chosen: string,
  changed: () => void,
): HTMLElement {
  const group = make('div', { class: 'filter-buttons' });
  for (const { value, text, ...look } of [{ value: ALL, text: 'All' }, ...choices]) {
    const choose = () => {
      // The mark has to move before `changed` runs, since the filters are read from the active
      // buttons. `element` is declared further down, but this runs only at a click, when it is
      // set.
      markActive(all('button', group), element);
      changed();
    };
    const element = button(text, choose, { class: className, data: { [key]: value }, ...look });
    // An empty choice activates "All". One that is not offered, say 'Grip' among 'Barrel' and
    // 'Scope', activates no button, and `filtersOf` then gives `ALL`.
    element.classList.toggle('active', value === (chosen || ALL));
    group.append(element);
  }
  return group;
}
