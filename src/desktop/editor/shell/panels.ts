import { all, maybeById } from '../../../shared/dom/elements';

/** Opens a closed panel of the save or profile tab, and closes an open one. */
export function toggleSection(contentId: string): void {
  const content = maybeById(contentId);
  if (!content) return;
  content.hidden = !content.hidden;
  const arrow = maybeById(`${contentId}-toggle`);
  if (arrow) arrow.textContent = content.hidden ? '▶' : '▼';
  document
    .querySelector(`[aria-controls="${contentId}"]`)
    ?.setAttribute('aria-expanded', String(!content.hidden));
}

/** Lets the headings of the collapsible panels open and close them. */
export function wirePanels(): void {
  for (const heading of all('.panel-heading')) {
    heading.addEventListener('click', () => toggleSection(heading.getAttribute('aria-controls')!));
  }
}
