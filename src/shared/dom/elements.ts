import { readField } from './number_fields';

/** The element with this id. Throws when the page has none, so that a missing control shows at start. */
export function byId<T extends HTMLElement = HTMLElement>(id: string): T {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page has no element "${id}".`);
  return element as T;
}

/** The element with this id, for controls that not every layout shows. */
export function maybeById<T extends HTMLElement = HTMLElement>(id: string): T | null {
  return document.getElementById(id) as T | null;
}

/** What a field of the page holds, without blanks around it. Throws when a number field holds no number. */
export const fieldText = (id: string) => readField(byId<HTMLInputElement>(id));

/** All matching elements below a node, in page order. */
export function all<T extends Element = HTMLElement>(selector: string, root: ParentNode = document): T[] {
  return [...root.querySelectorAll<T>(selector)];
}

/** Something inside an element, or nothing where its condition fails. */
export type Piece = Node | string | null | undefined | false;

type Properties = { class?: string; text?: string; data?: Record<string, string> } & Record<string, unknown>;

/**
 * Makes an element: `class`, `text` and `data` (dataset), other names as attributes, `true` for a bare attribute.
 * Text always enters as text, never as markup.
 */
export function make<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  { class: className, text, data, ...attributes }: Properties = {},
  ...children: Piece[]
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  if (className) element.className = className;
  if (text !== undefined) element.textContent = text;
  if (data) Object.assign(element.dataset, data);
  for (const [name, value] of Object.entries(attributes)) {
    if (value === false || value === null || value === undefined) continue;
    element.setAttribute(name, value === true ? '' : String(value));
  }
  for (const child of children) if (child) element.append(child);
  return element;
}

/** A name, a key or a number in a line of the interface: never translated. */
export const datum = (text: string | number, className?: string) =>
  make('span', { class: className, text: String(text), 'data-i18n-skip': true });
