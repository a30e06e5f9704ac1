import { reconcile } from '../../shared/dom/list';
import { discardSavedCards } from '../cards/lazy_tiles';

/** `reconcile` for children that hold lazy cards: those that leave are no longer waited for. */
export const reconcileCards: typeof reconcile = (container, items, rules) => {
  const before = [...container.children];
  reconcile(container, items, rules);
  for (const child of before) if (child.parentNode !== container) discardSavedCards(child);
};
