import { nextFrame } from '../../shared/time';

/** How high each panel would be if nothing limited it, in pixels. */
export function naturalHeights(
  root: HTMLElement,
  panels: ReadonlyMap<string, HTMLElement>,
): Map<string, number> {
  root.classList.add('qelt-measuring');
  const heights = new Map([...panels].map(([id, panel]) => [id, panel.offsetHeight]));
  root.classList.remove('qelt-measuring');
  return heights;
}

/** Reports, at most once a frame, that what these panels hold has changed its size. Answers what ends that. */
export function watchContent(panels: Iterable<HTMLElement>, changed: () => void): () => void {
  let waiting = false;
  let ended = false;
  const sizes = new ResizeObserver(async () => {
    if (waiting) return;
    waiting = true;
    await nextFrame();
    waiting = false;
    if (!ended) changed();
  });
  const watchChildren = (parent: Element) => {
    newcomers.observe(parent, { childList: true });
    // A mere wrapper has no size of its own.
    for (const child of parent.children)
      if (getComputedStyle(child).display === 'contents') watchChildren(child);
      else sizes.observe(child);
  };
  const newcomers = new MutationObserver((changes) => {
    for (const { target } of changes) watchChildren(target as Element);
  });
  for (const panel of panels) watchChildren(panel.querySelector('.qelt-panel-body')!);
  return () => {
    ended = true;
    sizes.disconnect();
    newcomers.disconnect();
  };
}

/**
 * Moves tiles while the one that the user is at stays where it is on the screen. The browser does that by itself
 * only for what flows in the page.
 */
export function keepingInPlace(root: HTMLElement, move: () => void): void {
  const page = root.closest('.tab-shell')!;
  const topOf = (element: Element) => element.getBoundingClientRect().top;
  const inSight = (item: Element) => item.getBoundingClientRect().bottom > topOf(page);
  const [first] = [...root.children].filter(inSight).sort((a, b) => topOf(a) - topOf(b));
  const anchor = page.scrollTop > 0 && (root.querySelector(':scope > :hover') ?? first);
  const before = anchor ? topOf(anchor) : 0;
  move();
  const moved = anchor ? topOf(anchor) - before : 0;
  // Even a scroll by nothing would end the one that leads the user somewhere.
  if (moved) page.scrollBy({ top: moved, behavior: 'instant' });
}
