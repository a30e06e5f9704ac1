import { hostOffers } from '../../bridges/desktop_contract';
import { make } from '../../shared/dom/elements';
import type { ItemCardEntry } from './card_entry';
import { createCardFrame } from './card_frames';
import { type CardElement, QELTItemCards } from './card_view';
import { drawCard, drawWithFacts, standIn } from './drawn_card';
import { hasGameLayout, QELTNativeCard } from './native_card_model';

/** How long a tile waits for its card page, in milliseconds. */
const FRAME_PATIENCE = 8000;

/**
 * Fills an element with an item's card, as well as the host can: a picture, the game's layout in a frame, or a
 * card drawn here. Without an item the element is hidden.
 */
export function fillBl4ItemCard(element: CardElement, entry?: ItemCardEntry | null): CardElement {
  if (entry?.serial && hostOffers('nativeItemPreview')) return QELTItemCards.show(element, entry);
  if (entry && hasGameLayout(entry.item_type) && QELTNativeCard.enabled !== false) mountFrame(element, entry);
  else fillLegacyBl4ItemCard(element, entry);
  return element;
}

/** A new card. It has to enter the page in the same turn: no picture is fetched for one outside. */
export function createBl4ItemCard(entry: ItemCardEntry): CardElement {
  return fillBl4ItemCard(make('div'), entry);
}

function fillLegacyBl4ItemCard(element: CardElement, entry?: ItemCardEntry | null): void {
  element.replaceChildren();
  element.classList.add('bl4-item-card');
  element.dataset.i18nSkip = '';
  element.classList.remove('native-game-card');
  element.classList.toggle('hidden', !entry);
  if (entry) element.cardRequest = drawWithFacts(element, element, entry);
  else delete element.dataset.rarity;
}

function mountFrame(element: HTMLElement, entry: ItemCardEntry): void {
  // A tile has waited until it was near the view already.
  const tile = element.classList.contains('saved-item-card');
  const frame = createCardFrame(entry, tile ? 'eager' : 'lazy');
  // The styles show it until the frame has drawn.
  const face = standIn();
  drawCard(element, face, entry);
  element.classList.remove('hidden');
  element.classList.add('bl4-item-card', 'native-game-card');
  element.dataset.i18nSkip = '';
  element.replaceChildren(frame, face, frameNote(entry));
  if (!tile) return;
  const giveUp = () => {
    if (element.isConnected && element.contains(frame) && !frame.dataset.rendered)
      fillLegacyBl4ItemCard(element, entry);
  };
  frame.addEventListener('error', giveUp, { once: true });
  setTimeout(giveUp, FRAME_PATIENCE);
}

function frameNote({ name_status }: ItemCardEntry): HTMLElement {
  return make('div', {
    class: 'bl4-card-stats-status native-game-card-status',
    'data-i18n-ui': true,
    text:
      name_status === 'partial'
        ? 'Partial name · details still being validated'
        : 'Card details still being validated',
    title:
      'Original game layout with offline calculations. Mixed-part perk selection, elemental values, and some combat values remain unverified.',
  });
}
