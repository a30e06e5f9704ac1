/** One slot of a root card. It lives as long as the card, so its search text and its unchanged part cards stay. */

import { all, datum, make } from '../../../../shared/dom/elements';
import { reconcile } from '../../../../shared/dom/list';
import { setText } from '../../../../shared/dom/status_text';
import type { DepEntry } from '../../gamedata/record';
import { dataFact } from '../facts';
import { getInvCompRarityOutlineColor } from '../loot/badges';
import { getTrueforgeInvCompPartDisplayName } from '../names/composition_names';
import { getMiPartTypeLabel } from '../names/slot_titles';
import type { Composition } from '../rules/composition';
import { getSelectedPartValidityState } from '../rules/scoped_rules';
import { type PartState, partCard } from './part_card';
import { miSplitSearchTerms } from './part_search';
import type { SlotModel } from './slot_model';
import { countText, type HiddenPart, hiddenLabel, type SlotOffer, slotOffer } from './slot_offer';

/**
 * Draws one slot of a card: its header, a search field, the cards on offer and a fold with the
 * hidden parts. The frame is built once, and each call of show fills it from the offer that
 * slotOffer sorts out, then filters the cards again by the search text. A click runs the other
 * way: the part's key goes to the callback given to the constructor, and the redraw that follows
 * arrives through show.
 */
const MOST_PARTS_WITHOUT_SEARCH = 10;
/**
 * In milliseconds. Each keystroke restarts the wait, so the filter runs once typing pauses.
 */
const SEARCH_DELAY = 120;

export class SlotTable {
  readonly element: HTMLElement;
  readonly #table: string;
  readonly #header = make('div', { class: 'dep-table-header' });
  readonly #field: HTMLInputElement;
  readonly #found = make('span', { class: 'dep-table-search-meta', 'aria-live': 'polite' });
  readonly #search: HTMLElement;
  readonly #items = make('div', { class: 'dep-items' });
  readonly #hidden = make('details', { class: 'vuzed-hidden-parts hidden-items-section' });

  constructor(table: string, pick: (partKey: string) => void) {
    this.#table = table;
    this.#field = make('input', {
      type: 'search',
      class: 'dep-table-search',
      placeholder: 'Filter parts…',
      'aria-label': `Filter ${table.trim()} parts`,
      autocomplete: 'off',
    });
    this.#search = make('div', { class: 'dep-table-search-wrap' }, this.#field, this.#found);
    const children = [this.#header, this.#search, this.#items, this.#hidden];
    this.element = make('div', { class: 'dep-table', data: { depTable: table } }, ...children);
    let timer: ReturnType<typeof setTimeout> | undefined;
    this.#field.addEventListener('input', () => {
      clearTimeout(timer);
      timer = setTimeout(() => this.#applyDepTableSearchFilter(), SEARCH_DELAY);
    });
    // One listener on the container also serves cards made later, and closest finds the card when
    // the click lands on something inside it. Cards not marked as selectable are ignored.
    this.#items.addEventListener('click', ({ target }) => {
      const card = (target as Element).closest<HTMLElement>('.dep-item[data-is-selectable="true"]');
      if (card) this.#pickInPlace(card, pick);
    });
  }

  /** Brings the table in line with the item. `missing` says how many parts the slot still needs, `misfits` why picks fail. */
  show(model: SlotModel, missing: number, misfits?: ReadonlyMap<string, string>): void {
    const offer = slotOffer(model, this.#table);
    this.element.classList.toggle('is-needed', missing > 0);
    this.#header.replaceChildren(...headerOf(offer, model.isSimple));
    const cards = offer.shown.map((part) => ({
      part,
      state: stateOf(model, offer, part, misfits?.get(part.key)),
    }));
    // The state is part of the key, so a card whose state changes is replaced rather than updated.
    // Whatever else partCard reads from the model does not refresh a card that stays.
    reconcile(this.#items, cards, {
      key: ({ part, state }) => JSON.stringify([part.rootKey, part.key, part.serialIndex, state]),
      create: ({ part, state }) => partCard(model, part, state),
    });
    // Must be set before the filter runs, which reads it: 10 cards show no field, 11 do.
    this.#search.hidden = offer.shown.length <= MOST_PARTS_WITHOUT_SEARCH;
    this.#applyDepTableSearchFilter();
    this.#hidden.hidden = !offer.hidden.length;
    this.#showHidden(offer.hidden);
  }

  /** A pick redraws the card and can shorten all tables; the user's place on the screen and the focus stay. */
  #pickInPlace(card: HTMLElement, pick: (partKey: string) => void): void {
    const { partKey = '' } = card.dataset;
    const topOf = (element: Element) => element.getBoundingClientRect().top;
    // Measured before the pick, since the old card may be gone afterwards.
    const [tableTop, cardTop] = [topOf(this.element), topOf(card)];
    pick(partKey);
    // A card still in the document was not replaced, so focus and scrolling are left alone. This
    // relies on pick redrawing before it returns.
    if (card.isConnected) return;
    // Finds nothing if the part is no longer shown after the pick; the table then serves as the
    // anchor.
    const redrawn = all('.dep-item', this.#items).find(({ dataset }) => dataset.partKey === partKey);
    redrawn?.focus({ preventScroll: true });
    // If the table began above the top edge of the window, the card is held in place, otherwise
    // the top of the table. A card that was at 300 and is redrawn at 180 gives -120, and scrolling
    // up by 120 puts it back at 300.
    const shift = redrawn && tableTop < 0 ? topOf(redrawn) - cardTop : topOf(this.element) - tableTop;
    window.scrollBy({ top: shift, behavior: 'instant' });
  }

  #applyDepTableSearchFilter(): void {
    // Text left in a hidden field does not count, or cards would vanish with no visible field to
    // clear. Without terms every card is found.
    const terms = this.#search.hidden ? [] : miSplitSearchTerms(this.#field.value);
    const cards = all('.dep-item', this.#items);
    for (const card of cards) {
      const isFound = terms.every((term) => card.dataset.depSearch?.includes(term));
      // A selected card stays visible even if it does not match, so that it can still be seen and
      // taken back.
      card.hidden = !isFound && !card.classList.contains('selected');
    }
    // Selected cards that do not match are counted too: two matches and one such card make 3.
    const shown = cards.filter(({ hidden }) => !hidden).length;
    setText(this.#found, terms.length ? `Showing ${shown} of ${cards.length}` : '');
  }

  /** A class mod hides hundreds of passives, so their reasons are written only for whoever asks. */
  #showHidden(hidden: readonly HiddenPart[]): void {
    const body = make('div', { class: 'vuzed-hidden-parts-body' });
    const fill = () => this.#hidden.open && body.replaceChildren(...hidden.map(reasonCard));
    this.#hidden.replaceChildren(
      make('summary', { class: 'vuzed-hidden-parts-toggle', text: hiddenLabel(hidden) }),
      body,
    );
    // Assigned as a property, so each redraw replaces the former handler, which would fill a body
    // no longer in the document.
    this.#hidden.ontoggle = fill;
    // A fold that is already open fires no toggle event on a redraw, so it is filled at once.
    fill();
  }
}

function headerOf(offer: SlotOffer, isSimple: boolean): HTMLElement[] {
  // In the simple view a full slot shows only its picks, so the two counts can differ: with 8 of
  // 20 parts kept and one picked, the header reads '(8/20)' and '1 item'.
  const { table, kept, shown, filteredFrom } = offer;
  return [
    make(
      'span',
      {},
      isSimple ? make('b', { text: getMiPartTypeLabel(table), title: table }) : make('b', {}, datum(table)),
      filteredFrom !== null && ` (${kept.length}/${filteredFrom})`,
      ' ',
      make('span', { class: 'dep-table-count', text: countText(offer) }),
    ),
    make('span', { text: `${shown.length} ${shown.length === 1 ? 'item' : 'items'}` }),
  ];
}

function stateOf(
  model: SlotModel,
  { table, rules, isDisabled }: SlotOffer,
  part: DepEntry,
  issue?: string,
): PartState {
  const isPicked = model.picks.includes(part.key);
  // A composition is outlined by its own rarity and a barrel by that of the picked composition;
  // until one is picked, barrels have no outline.
  const composition = table === 'inv_comp' ? part : table === 'barrel' && model.rules?.compEntry;
  // The rules judge a pick by those made before it, the validator by those that the line lists before it.
  const validity: PartState['validity'] = issue
    ? { isCurrentlyValid: false, status: 'hard-invalid', message: issue }
    : getSelectedPartValidityState(model, part, rules, table);
  // Validity is given for picks only, so a change in it does not alter the key of an unpicked
  // card.
  return {
    validity: isPicked ? validity : null,
    // A part that was picked before its slot closed must still be able to leave.
    isDisabled: isDisabled && !isPicked,
    outline: composition ? outlineOf(model, composition) : null,
  };
}

const outlineOf = ({ data, root }: SlotModel, composition: Composition) =>
  getInvCompRarityOutlineColor(composition, getTrueforgeInvCompPartDisplayName(data, root, composition)) ??
  null;

/**
 * Several reasons can hold at once, so missing tags, exclusions and a foreign root each have their
 * own line.
 */
function reasonCard({ part, missingTags, excludedBy, isForeign }: HiddenPart): HTMLElement {
  return make(
    'div',
    { class: 'vuzed-hidden-reason-card' },
    datum(part.key, 'vuzed-hidden-reason-title'),
    dataFact('Missing:', missingTags.join(', '), 'vuzed-hidden-reason-line'),
    dataFact('Excluded by:', excludedBy.join(', '), 'vuzed-hidden-reason-line'),
    isForeign && dataFact('Wrong root:', part.rootKey, 'vuzed-hidden-reason-line'),
  );
}
