import { all, make } from '../../shared/dom/elements';
import { panelTitle } from './chrome';

/** A tab's panels, as far as a menu needs them. */
interface Listed {
  readonly panels: ReadonlyMap<string, HTMLElement>;
  readonly arrangement: { readonly hidden: readonly string[] };
  hidePanel(id: string): void;
  showPanel(id: string): void;
}

const listedIn = new WeakMap<Element, Listed>();

/** Lists a tab's panels, each with a box that shows or hides it. The rows keep their order and the focus. */
export function refreshPanelsMenu(host: Element, layout: Listed): void {
  if (listedIn.get(host) !== layout) {
    listedIn.set(host, layout);
    host.replaceChildren(...[...layout.panels].map(([id, panel]) => makeRow(id, panelTitle(panel), layout)));
  }
  for (const box of all<HTMLInputElement>('input', host))
    box.checked = !layout.arrangement.hidden.includes(box.value);
}

function makeRow(id: string, title: string, layout: Listed): HTMLElement {
  const box = make('input', { type: 'checkbox', value: id });
  box.addEventListener('change', () => (box.checked ? layout.showPanel(id) : layout.hidePanel(id)));
  return make('label', { class: 'check qelt-panels-menu-item' }, box, title);
}
