import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { make } from '../../../../shared/dom/elements';
import { flashButton } from '../../../../shared/dom/flash';
import { pretty } from '../../../../shared/text';
import { showError } from '../../gamedata/load/messages';
import type { GameDataRecord, MultiplierStruct } from '../../gamedata/record';
import { builderEl, type TrueforgeInstance } from '../instances';

const COPIED_TIME = 2000;

const byName = <T>(named: ReadonlyMap<string, T>) => [...named].sort(([a], [b]) => a.localeCompare(b));

/** Lists the multiplier structs of the game data in one builder, with a box to search their names and stats. */
export function displayMultiplierStructs(instance: TrueforgeInstance, data: GameDataRecord): void {
  const area = builderEl(instance, 'multipliersContent');
  const { size } = data.multiplierStructs;
  if (!size) {
    area.replaceChildren(make('p', { class: 'builder-empty', text: 'No multiplier structs loaded' }));
    return;
  }
  const cards = byName(data.multiplierStructs).map(([name, struct]) => ({
    card: structCard(name, struct),
    names: [name, ...struct.normalized.keys()].map((text) => text.toLowerCase()),
  }));
  const hint = 'Search struct name or stat...';
  const search = make('input', {
    id: `${instance.idPrefix}multiplierSearchInput`,
    type: 'search',
    placeholder: hint,
    'aria-label': hint,
  });
  search.addEventListener('input', () => {
    const term = search.value.trim().toLowerCase();
    for (const { card, names } of cards) card.hidden = !names.some((name) => name.includes(term));
  });
  area.replaceChildren(
    make('p', { class: 'muted', text: `Showing ${size} multiplier struct${size === 1 ? '' : 's'}` }),
    search,
    make(
      'div',
      { id: `${instance.idPrefix}multiplierStructsList`, class: 'builder-stack' },
      ...cards.map(({ card }) => card),
    ),
  );
}

/** A heading that opens and closes what stands below it; that is made when it is first opened. */
function fold(heading: readonly (Node | string)[], content: () => Node[]): HTMLDetailsElement {
  const header = make('summary', {}, ...heading);
  const body = make('div', { class: 'builder-stack collapsed' });
  const details = make('details', { class: 'builder-fold' }, header, body);
  details.addEventListener('toggle', () => {
    if (!body.hasChildNodes()) body.append(...content());
    header.classList.toggle('expanded', details.open);
    body.classList.toggle('collapsed', !details.open);
  });
  return details;
}

function structCard(name: string, { normalized, rawDefaultProperties }: MultiplierStruct): HTMLElement {
  const count = `${normalized.size} normalized propert${normalized.size === 1 ? 'y' : 'ies'}`;
  const heading = [
    make('strong', { text: name, 'data-i18n-skip': true }),
    ' ',
    make('span', { class: 'muted', text: count }),
  ];
  const card = fold(heading, () => [
    make('strong', { text: 'Normalized Properties:' }),
    propertyTable(normalized),
    make('div', { class: 'actions' }, copyButton(normalized)),
    fold(['Raw DefaultProperties'], () => [
      make('pre', { text: pretty(rawDefaultProperties), tabindex: 0, 'data-i18n-skip': true }),
    ]),
  ]);
  card.classList.add('card', 'struct-card');
  card.dataset.structName = name;
  return card;
}

function propertyTable(properties: ReadonlyMap<string, unknown>): HTMLElement {
  const row = (cell: 'th' | 'td', ...texts: string[]) =>
    make('tr', {}, ...texts.map((text) => make(cell, { text })));
  return make(
    'table',
    {},
    make('thead', {}, row('th', 'Property', 'Value')),
    make(
      'tbody',
      { 'data-i18n-skip': true },
      ...byName(properties).map(([name, value]) => row('td', name, JSON.stringify(value))),
    ),
  );
}

function copyButton(properties: ReadonlyMap<string, unknown>): HTMLElement {
  const button = make('button', { type: 'button', text: '📋 Copy normalized JSON' });
  button.addEventListener('click', async () => {
    if (await copyToClipboard(pretty(Object.fromEntries(properties))))
      flashButton(button, '✓ Copied!', true, COPIED_TIME);
    else showError('Failed to copy to clipboard');
  });
  return button;
}
