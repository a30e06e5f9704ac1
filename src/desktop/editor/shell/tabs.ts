import { all, maybeById } from '../../../shared/dom/elements';
import { focusOn, isAwaited } from '../../../shared/dom/focus';
import { ALONG_A_ROW, cursorAfter } from '../../../shared/dom/list_keys';
import { letSettle } from '../../../shared/dom/press';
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

const isTab = (button: HTMLElement) => button.getAttribute('role') === 'tab';

/** Shows one of the four main tabs. */
export function switchTab(tabId: string): void {
  const panel = maybeById(tabId);
  const left = document.activeElement?.closest('.tab-content');
  for (const tab of all('.tab-content')) tab.classList.toggle('active', tab.id === tabId);
  for (const button of all('.tab-button')) {
    const shown = button.dataset.tab === tabId;
    button.classList.toggle('active', shown);
    button.setAttribute(isTab(button) ? 'aria-selected' : 'aria-current', String(shown));
    // The tab bar is one stop of the Tab key; the arrow keys lead on from there.
    if (isTab(button)) button.tabIndex = shown ? 0 : -1;
  }
  scrollMainViewportToTop();
  if (!left || !panel || left === panel) return;
  if (!isAwaited()) letSettle(panel);
  // What was pressed there hides with its tab.
  focusOn(panel);
}

/** Binds the tab bar and the quick tabs. */
export function wireTabs(): void {
  // A reload opens the page at its top: what stood further down is gone.
  history.scrollRestoration = 'manual';
  for (const button of all('.tab-button')) {
    button.addEventListener('click', () => switchTab(button.dataset.tab!));
  }
  const tabs = all('.tab-button').filter(isTab);
  for (const [at, tab] of tabs.entries())
    tab.addEventListener('keydown', (event) => {
      const next = tabs[cursorAfter(event, at, tabs.length, ALONG_A_ROW) ?? -1];
      if (!next) return;
      event.preventDefault();
      switchTab(next.dataset.tab!);
      next.focus();
    });
  // Hosts pick a tab from outside.
  publish({ switchTab });
}
