/** The search over all unique items that stands above each builder's list. */

import { all, datum, make } from '../../../../shared/dom/elements';
import { markPressed } from '../../../../shared/dom/press';
import { publish } from '../../../../shared/publish';
import { clamp } from '../../../../shared/text';
import { gameData, onGameData } from '../../gamedata/game_data';
import { builderEl, type TrueforgeInstance, trueforgeInstances } from '../instances';
import {
  CATALOGUE_UPDATED,
  type UniqueCompQuickAccessEntry as Entry,
  publishUniqueCatalogue,
  uniqueCatalogue,
} from './catalogue';
import { ALL, categoryChips, filterUniqueCompQuickAccess } from './filter';
import { jumpToBuilderUniqueComp } from './jump';
import { placeDropDown } from './placement';

const named = (part: string) => `unique-quick-access-${part}`;

class QuickAccessPanel {
  readonly #instance: TrueforgeInstance;
  readonly #panel: HTMLElement;
  readonly #chips: HTMLElement;
  readonly #field: HTMLInputElement;
  readonly #list: HTMLElement;
  #tier = ALL;
  #category = ALL;
  #shown: readonly Entry[] = [];
  /** The suggestion that the arrow keys have reached; -1 for none. */
  #active = -1;
  #isPlacing = false;

  constructor(instance: TrueforgeInstance) {
    this.#instance = instance;
    this.#panel = builderEl(instance, 'uniqueQuickAccessPanel');
    this.#panel.classList.toggle('mi-quick-access-compact', instance.relaxedPicker);
    this.#chips = this.#part('categories');
    this.#field = this.#part('input');
    this.#list = this.#part('suggest');
  }

  #part<T extends HTMLElement>(name: string): T {
    return this.#panel.querySelector<T>(`.${named(name)}`)!;
  }

  wire(): void {
    onChoice(this.#part('tiers'), ({ tier = ALL }) => {
      this.#tier = tier;
      this.#refresh();
    });
    onChoice(this.#chips, ({ category = ALL }) => {
      this.#category = category;
      this.#field.focus();
      this.#open();
    });
    // The name of the item that was chosen last is typed over.
    this.#field.addEventListener('focus', () => this.#field.select());
    for (const type of ['focus', 'input']) this.#field.addEventListener(type, () => this.#open());
    this.#field.addEventListener('click', () => this.#list.hidden && this.#open());
    this.#field.addEventListener('keydown', (event) => this.#onKey(event));
    // The field keeps the focus, and the list stays until the click is complete.
    this.#list.addEventListener('mousedown', (event) => event.preventDefault());
    this.#list.addEventListener('click', ({ target }) =>
      this.#pick(Number((target as Element).closest<HTMLElement>('[data-idx]')?.dataset.idx)),
    );
    for (const type of ['mousedown', 'focusin'])
      document.addEventListener(type, ({ target }) => this.#panel.contains(target as Node) || this.#close());
    for (const type of ['scroll', 'resize']) window.addEventListener(type, () => this.#placeSoon(), true);
    window.addEventListener(CATALOGUE_UPDATED, () => {
      this.#drawChips();
      this.#refresh();
    });
  }

  #drawChips(): void {
    const { entries } = uniqueCatalogue(gameData());
    const chips = categoryChips(entries);
    if (!chips.some(({ category }) => category === this.#category)) this.#category = ALL;
    const chip = (category: string, text: string, title?: string) =>
      make('button', { type: 'button', class: named('category'), text, title, data: { category } });
    this.#chips.replaceChildren(
      chip(ALL, 'All'),
      ...chips.map(({ category, text, count }) => chip(category, text, `${count} uniques`)),
    );
    markChosen(this.#chips, ({ dataset }) => dataset.category === this.#category);
    this.#chips.hidden = !entries.length;
  }

  #refresh(): void {
    if (!this.#list.hidden) this.#open();
  }

  #open(): void {
    const { entries } = uniqueCatalogue(gameData());
    const search = { text: this.#field.value, tier: this.#tier, category: this.#category };
    const { items, footer } = filterUniqueCompQuickAccess(entries, search);
    const message = entries.length
      ? 'No matches. Try another search or tier filter.'
      : 'Legendary and pearlescent uniques are listed here as soon as the game data are loaded.';
    const note = (kind: string, text: string) =>
      make('div', { class: named(kind), text, role: 'option', 'aria-disabled': 'true' });
    this.#list.replaceChildren(
      ...items.map((entry, at) => suggestion(entry, at, this.#list.id)),
      ...(items.length ? [] : [note('empty', message)]),
      ...(footer ? [note('footer', footer)] : []),
    );
    const wasClosed = this.#list.hidden;
    this.#show(items, true);
    if (wasClosed) placeDropDown(this.#list, this.#field);
    else this.#placeSoon();
  }

  #close(): void {
    if (this.#list.hidden) return;
    this.#list.replaceChildren();
    this.#show([], false);
  }

  #show(entries: readonly Entry[], isOpen: boolean): void {
    this.#shown = entries;
    this.#active = -1;
    this.#list.hidden = !isOpen;
    this.#panel.classList.toggle(named('open'), isOpen);
    this.#field.setAttribute('aria-expanded', String(isOpen));
    this.#field.removeAttribute('aria-activedescendant');
  }

  #placeSoon(): void {
    if (this.#list.hidden || this.#isPlacing) return;
    this.#isPlacing = true;
    requestAnimationFrame(() => {
      this.#isPlacing = false;
      placeDropDown(this.#list, this.#field);
    });
  }

  #onKey(event: KeyboardEvent): void {
    if (event.key === 'ArrowDown' && this.#list.hidden) this.#open();
    const action = {
      ArrowDown: () => this.#activate(this.#active + 1),
      ArrowUp: () => this.#activate(this.#active - 1),
      Enter: () => this.#pick(this.#active),
      Escape: () => this.#close(),
    }[event.key];
    if (this.#list.hidden || !action) return;
    event.preventDefault();
    action();
  }

  #activate(wanted: number): void {
    if (!this.#shown.length) return;
    this.#active = clamp(wanted, 0, this.#shown.length - 1);
    const row = this.#list.children[this.#active]!;
    for (const other of [...all('.is-active', this.#list), row]) {
      other.classList.toggle('is-active', other === row);
      other.setAttribute('aria-selected', String(other === row));
    }
    this.#field.setAttribute('aria-activedescendant', row.id);
    row.scrollIntoView({ block: 'nearest' });
  }

  #pick(at: number): void {
    const entry = this.#shown[at];
    if (!entry) return;
    this.#close();
    this.#field.value = entry.label;
    jumpToBuilderUniqueComp(entry, { modded: this.#instance.relaxedPicker });
  }
}

function markChosen(row: HTMLElement, isChosen: (button: HTMLElement) => boolean): void {
  for (const button of all('button', row)) {
    markPressed(button, isChosen(button), 'is-active');
  }
}

/** Lets one button of a row be the chosen one. */
function onChoice(row: HTMLElement, choose: (dataset: DOMStringMap) => void): void {
  row.addEventListener('click', ({ target }) => {
    const pressed = (target as Element).closest('button');
    if (!pressed) return;
    markChosen(row, (button) => button === pressed);
    choose(pressed.dataset);
  });
}

function suggestion({ label, tier, rootKey, compKey }: Entry, at: number, listId: string): HTMLElement {
  const isPearl = tier === 'pearlescent';
  return make(
    'div',
    {
      id: `${listId}-${at}`,
      class: `${named('item')} ${named(isPearl ? 'item--pearl' : 'item--leg')}`,
      role: 'option',
      data: { idx: String(at), rootKey, compKey, tier },
    },
    datum(label, named('item-label')),
    make(
      'div',
      { class: named('item-meta') },
      make('span', { class: named('tier'), text: isPearl ? 'Pearlescent' : 'Legendary' }),
      datum(` · ${rootKey} · ${compKey}`),
    ),
  );
}

/** Binds both panels, and renews the catalogue with the game data. */
export function initUniqueQuickAccessPanels(): void {
  onGameData((data) => void publishUniqueCatalogue(data));
  for (const instance of trueforgeInstances) new QuickAccessPanel(instance).wire();
  publish({ jumpToBuilderUniqueComp });
}
