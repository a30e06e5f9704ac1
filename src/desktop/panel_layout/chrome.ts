import { all, byId, make } from '../../shared/dom/elements';
import { nameWith } from '../../shared/dom/focus';
import { markPressed } from '../../shared/dom/press';
import { setText } from '../../shared/dom/status_text';
import type { Tile } from './arrangement';

/** A fresh copy of one of the page's templates. */
export function fromTemplate(id: string): HTMLElement {
  return document.importNode(byId<HTMLTemplateElement>(id).content, true).firstElementChild as HTMLElement;
}

/** What a panel is called in title bars and menus. */
export function panelTitle({ dataset }: HTMLElement): string {
  return dataset.qeltTitle || dataset.qeltPanel || 'Panel';
}

/** Gives a panel its title bar, and wraps what it held in a body that can scroll. Both stay for good. */
export function ensureChrome(panel: HTMLElement): void {
  if (panel.querySelector(':scope > .qelt-panel-chrome')) return;
  const chrome = fromTemplate('qeltPanelChrome');
  const title = chrome.querySelector('.qelt-panel-title')!;
  setText(title, panelTitle(panel));
  for (const control of all('[aria-label]', chrome)) nameWith(control, title);
  panel.querySelector('h2, h3')?.classList.add('qelt-panel-h2-hidden', 'visually-hidden');
  panel.append(chrome, make('div', { class: 'qelt-panel-body' }, ...panel.childNodes));
}

/** Shows how a panel stands in its tile; without one it is hidden. */
export function markPanel(panel: HTMLElement, tile: Tile | undefined): void {
  const collapsed = tile?.collapsed ?? false;
  const stacked = tile && tile.panels.length > 1;
  panel.classList.toggle('qelt-panel-hidden', !tile);
  panel.classList.toggle('qelt-panel-collapsed', collapsed);
  panel.classList.toggle('qelt-stack-active', Boolean(stacked && tile.active === panel.dataset.qeltPanel));
  const button = panel.querySelector('.qelt-panel-collapse');
  setText(button, collapsed ? '▸' : '▾');
  button?.setAttribute('aria-expanded', String(!collapsed));
}

/** Marks the chosen one among the buttons of a switch, which carry their value in this attribute. */
export function pressSwitch(root: ParentNode, attribute: string, chosen: string): void {
  for (const button of root.querySelectorAll(`button[${attribute}]`))
    markPressed(button, button.getAttribute(attribute) === chosen);
}
