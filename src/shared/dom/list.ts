const keys = new WeakMap<Node, string>();

/**
 * Brings the children of a container in line with a list of items: children are reused by key,
 * kept in place where possible, and only updated, so focus and scroll position survive.
 */
export function reconcile<Item, Node extends HTMLElement>(
  container: HTMLElement,
  items: readonly Item[],
  {
    key,
    create,
    update,
  }: { key: (item: Item) => string; create: (item: Item) => Node; update?: (node: Node, item: Item) => void },
): void {
  const old = new Map<string, Node>();
  const itemKeys = items.map((item) => key(item));
  const wanted = new Set(itemKeys);
  // What leaves goes first: standing in the way, it would make all children after it move.
  for (const child of [...container.children] as Node[]) {
    const childKey = keys.get(child);
    if (childKey === undefined || !wanted.has(childKey) || old.has(childKey)) child.remove();
    else old.set(childKey, child);
  }
  let next = container.firstElementChild;
  for (const [at, item] of items.entries()) {
    const itemKey = itemKeys[at]!;
    let node = old.get(itemKey);
    old.delete(itemKey);
    if (!node) {
      node = create(item);
      keys.set(node, itemKey);
    }
    update?.(node, item);
    if (node === next) next = next.nextElementSibling;
    else container.insertBefore(node, next);
  }
}
