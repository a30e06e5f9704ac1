import { translated } from '../../../../../i18n/page_translator';
import { all, byId, make, maybeById } from '../../../../../shared/dom/elements';
import { focusOn, isTyping } from '../../../../../shared/dom/focus';
import { reconcile } from '../../../../../shared/dom/list';
import { pageOf } from '../../../../../shared/dom/pager';
import { setText } from '../../../../../shared/dom/status_text';
import { breather } from '../../../../../shared/time';
import type { HeldItem, Inventory } from '../../text/inventory';
import type { ItemLocation } from '../../text/outline';
import { placePieces } from '../items/slot_labels';
import { validationRowOf, warmSaveEditorValidatorForList } from '../items/validation_rows';
import type { CardPart } from './card_body';
import { UNWRITTEN } from './code_field';
import { createItemCard } from './item_card';
import { countInBrackets, createPagingBar, type Paging } from './paging';

interface Options {
  readonly location: ItemLocation;
  /** What the ids of its search box (`…-search-input`), count (`…-items-count`) and paging bar begin with. */
  readonly name: string;
  readonly containerId: string;
  /** Without it all items stand on one page. */
  readonly paging?: Paging;
}

const GLOW_TIME = 2000;

/** Whether an item's serial, slot, names and parts hold all these words. */
function matches(item: HeldItem, words: readonly string[]): boolean {
  const place = item.location === 'equipped' ? [...placePieces(item), item.key] : [];
  const own = [item.serial, ...place, ...place.map(translated)].join(' ').toLowerCase();
  const { filterSearchText } = validationRowOf(item.serial);
  return words.every((word) => filterSearchText.includes(word) || own.includes(word));
}

/** The cards of one place of a save or profile, with search and paging. They follow the inventory by themselves. */
export class ItemList {
  private readonly search: HTMLInputElement;
  private readonly stack: HTMLElement;
  private readonly emptyNote = make('p', { class: 'muted', role: 'status' });
  private readonly bar;
  /** Those of the page in their order; behind them, hidden, others with an entry that is not written. */
  private cards = new Map<number, CardPart>();
  /** The search that found them. */
  private searched = '';
  private page = 1;
  private drawings = 0;
  /** The item to bring into view with the next drawing. */
  private sought: number | undefined;

  constructor(
    private readonly inventory: Inventory,
    private readonly options: Options,
  ) {
    const { name, containerId, paging } = options;
    this.search = byId(`${name}-search-input`);
    this.stack = make('div', { class: 'backpack-slots-stack', tabindex: '-1' });
    if (paging) this.stack.id = `${name}-slots-container`;
    this.bar = paging && createPagingBar(name, paging, (page) => this.turnTo(page));
    byId(containerId).append(...(this.bar ? [this.bar.element] : []), this.stack, this.emptyNote);
    this.search.addEventListener('input', () => this.turnTo(1));
    inventory.onChange(() => void this.draw());
    void this.draw();
  }

  /** Turns to an item's page, scrolls to its card and lets that glow, unless the user types elsewhere by now. */
  async reveal({ id }: HeldItem): Promise<void> {
    if (isTyping()) return;
    this.search.value = '';
    this.sought = id;
    return this.draw();
  }

  private turnTo(page: number): void {
    this.page = page;
    void this.draw();
  }

  /** A drawing that a newer one overtakes leaves the page to that one. */
  private async draw(): Promise<void> {
    const drawing = ++this.drawings;
    const isNewest = () => drawing === this.drawings;
    const { location, name } = this.options;
    const items = this.inventory
      .items()
      .filter((item) => item.location === location)
      .sort((a, b) => a.slot - b.slot);
    setText(maybeById(`${name}-items-count`), countInBrackets(items.length));
    const search = this.search.value;
    const words = search.toLowerCase().match(/\S+/g);
    if (words) await warmSaveEditorValidatorForList(items, isNewest);
    if (!isNewest()) return;
    // Whoever edits what a search has found goes on with it, whatever it has become.
    const former = new Set(search === this.searched ? this.shownCards().map(([id]) => id) : []);
    const found = words ? items.filter((item) => former.has(item.id) || matches(item, words)) : items;
    const size = this.bar?.size() ?? Math.max(1, found.length);
    const inUse = this.shownCards().find(([, { element }]) => element.contains(document.activeElement))?.[0];
    const soughtAt = found.findIndex(({ id }) => id === (this.sought ?? inUse));
    const shown = pageOf(found, soughtAt < 0 ? this.page : Math.floor(soughtAt / size) + 1, size);
    const cards = await this.prepareCards(shown.pageItems, isNewest);
    if (!isNewest()) return;
    this.page = shown.page;
    this.searched = search;
    this.place(cards);
    this.bar?.show(shown);
    setText(
      this.emptyNote,
      found.length > 0 ? '' : items.length > 0 ? 'No item matches the filter.' : 'No items.',
    );
    this.showSought();
  }

  private async prepareCards(
    items: readonly HeldItem[],
    isNewest: () => boolean,
  ): Promise<Map<number, CardPart>> {
    const cards = new Map<number, CardPart>();
    const breathe = breather();
    for (const item of items) {
      const { id, location, serial } = item;
      const card = this.cards.get(id) ?? createItemCard({ inventory: this.inventory, id }, location);
      card.show(item, validationRowOf(serial));
      cards.set(id, card);
      const pause = breathe();
      if (pause) await pause;
      if (!isNewest()) break;
    }
    return cards;
  }

  private place(cards: Map<number, CardPart>): void {
    const focused = document.activeElement as HTMLElement;
    const former = this.shownCards().map(([, { element }]) => element);
    const at = former.findIndex((card) => card.contains(focused));
    const buttonAt = at < 0 ? -1 : all('button', former[at]).indexOf(focused);
    const isByKey = focused?.matches(':focus-visible');
    for (const { element } of cards.values()) element.hidden = false;
    for (const [id, card] of this.cards) {
      if (cards.has(id)) continue;
      // Taken out first: closing the gap by moving the others would cost them the focus.
      card.element.remove();
      card.element.hidden = true;
      if (this.inventory.item(id) && card.element.querySelector(UNWRITTEN)) cards.set(id, card);
    }
    this.cards = cards;
    reconcile(this.stack, [...cards], { key: ([id]) => String(id), create: ([, card]) => card.element });
    if (at >= 0 && !this.stack.contains(document.activeElement)) this.focusCard(at, isByKey ? buttonAt : -1);
  }

  private shownCards(): [number, CardPart][] {
    return [...this.cards].filter(([, { element }]) => !element.hidden);
  }

  /**
   * Whoever worked on a card that is gone goes on with the one in its place: by keyboard with the same button. After a
   * click of the mouse, a blank is meant to scroll the page and must not press it.
   */
  private focusCard(at: number, buttonAt: number): void {
    const shown = this.shownCards();
    const card = shown.at(Math.min(at, shown.length - 1))?.[1].element;
    const button = card && all('button', card)[buttonAt];
    focusOn((button?.checkVisibility() && button) || card || this.stack);
  }

  private showSought(): void {
    const card = this.sought === undefined ? undefined : this.cards.get(this.sought)?.element;
    this.sought = undefined;
    if (!card) return;
    card.scrollIntoView({ block: 'center' });
    card.classList.add('save-inv-card--new');
    setTimeout(() => card.classList.remove('save-inv-card--new'), GLOW_TIME);
  }
}
