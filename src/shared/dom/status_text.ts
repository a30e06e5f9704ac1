/** The states of a status line. Without one the line is plain. */
export type LineKind = 'ok' | 'warning' | 'bad';

const KINDS: readonly LineKind[] = ['ok', 'warning', 'bad'];

/** What was last written to an element. What it shows may be a translation of it. */
const written = new WeakMap<Element, string>();

/** Writes an interface text. An unchanged text is not written again: that would cost a translation. */
export function setText(node: Element | null | undefined, text: string): void {
  if (!node || written.get(node) === text) return;
  written.set(node, text);
  node.textContent = text;
}

/** Writes a status line and marks it with its state. */
export function setLine(node: Element | null | undefined, text: string, kind?: LineKind): void {
  if (!node) return;
  setText(node, text);
  for (const other of KINDS) node.classList.toggle(other, other === kind);
}
