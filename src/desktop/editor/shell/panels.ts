import { all, maybeById } from '../../../shared/dom/elements';

const OPENED = 'panel-opened';

/** Calls back each time a panel has been opened: what is costly to draw is drawn only while it shows. */
export function onPanelOpen(contentId: string, listener: () => void): void {
  maybeById(contentId)?.addEventListener(OPENED, listener);
}

/** Opens a closed panel of the save or profile tab, and closes an open one. */
export function toggleSection(contentId: string): void {
  const content = maybeById(contentId);
  if (!content) return;
  content.hidden = !content.hidden;
  const heading = document.querySelector(`[aria-controls="${contentId}"]`);
  const arrow = heading?.querySelector('[id$="-toggle"]');
  if (arrow) arrow.textContent = content.hidden ? '▶' : '▼';
  heading?.setAttribute('aria-expanded', String(!content.hidden));
  if (!content.hidden) content.dispatchEvent(new Event(OPENED));
}

/** Lets the headings of the collapsible panels open and close them. */
export function wirePanels(): void {
  for (const heading of all('.panel-heading')) {
    heading.addEventListener('click', () => toggleSection(heading.getAttribute('aria-controls')!));
  }
}
