import { breather } from '../time';

/** The newest drawing of each container. */
const drawings = new WeakMap<Element, symbol>();

/**
 * Replaces a container's children by one node for each item, and lets the page breathe meanwhile; the first
 * nodes stand at once. Answers false when a newer drawing of the same container took over.
 */
export async function drawInSlices<Item>(
  container: Element,
  items: readonly Item[],
  create: (item: Item, index: number) => Node,
): Promise<boolean> {
  const drawing = Symbol();
  drawings.set(container, drawing);
  container.replaceChildren();
  const breathe = breather();
  for (const [index, item] of items.entries()) {
    container.append(create(item, index));
    const pause = breathe();
    if (!pause) continue;
    await pause;
    if (drawings.get(container) !== drawing) return false;
  }
  return true;
}
