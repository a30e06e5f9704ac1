import { all } from '../../../shared/dom/elements';
import { publish } from '../../../shared/publish';

let keepPosition = false;

/** A caller that scrolls to a place of its own after a switch asks for this just before it. */
export function suppressScrollToTopOnce(): void {
  keepPosition = true;
}

/** Brings the page back to its top, unless the next jump was suppressed. */
function scrollMainViewportToTop(): void {
  if (keepPosition) keepPosition = false;
  else window.scrollTo({ top: 0, left: 0, behavior: 'instant' });
}

/** Shows one of the four main tabs. */
export function switchTab(tabId: string): void {
  for (const tab of all('.tab-content')) tab.classList.toggle('active', tab.id === tabId);
  for (const button of all('.tab-button')) {
    const shown = button.dataset.tab === tabId;
    button.classList.toggle('active', shown);
    button.setAttribute(button.role === 'tab' ? 'aria-selected' : 'aria-current', String(shown));
  }
  scrollMainViewportToTop();
}

/** Binds the tab bar and the quick tabs. */
export function wireTabs(): void {
  // A reload opens the page at its top: what stood further down is gone.
  history.scrollRestoration = 'manual';
  for (const button of all('.tab-button')) {
    button.addEventListener('click', () => switchTab(button.dataset.tab!));
  }
  // Hosts pick a tab from outside.
  publish({ switchTab });
}
