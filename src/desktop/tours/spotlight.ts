import { byId } from '../../shared/dom/elements';
import { nextFrame } from '../../shared/time';
import { type Box, intersect } from '../panel_layout/geometry';
import { placeCard } from './placement';
import type { WalkthroughStep } from './tables/step';
import {
  prepareWalkthroughTarget,
  resolveWalkthroughTarget,
  scrollWalkthroughTargetIntoView,
} from './target';

/** How long a tab's lists may take to load and push the target about, in milliseconds. */
const SETTLE = 520;
/** Less of a target than this is not worth a frame, in pixels. */
const SMALLEST_TARGET = 8;

/** Ends the following of the step that is shown. */
let following: AbortController | undefined;

/** Lights a step's target, and keeps frame and card with it while the page moves. */
export async function placeWalkthroughSpotlight(step: WalkthroughStep): Promise<void> {
  following?.abort();
  following = new AbortController();
  const { signal } = following;
  // The click that led here closes open menus, and the target may lie in one.
  await nextFrame();
  if (signal.aborted) return;
  prepareWalkthroughTarget(step);

  const settled = performance.now() + SETTLE;
  let waiting = false;
  const place = (scroll: boolean) => {
    const target = resolveWalkthroughTarget(step);
    if (target && scroll) scrollWalkthroughTargetIntoView(target);
    draw(target && visiblePart(target));
  };
  const placeSoon = async (scroll: boolean) => {
    if (waiting) return;
    waiting = true;
    await nextFrame();
    waiting = false;
    if (!signal.aborted) place(scroll);
  };
  place(true);
  setTimeout(() => signal.aborted || place(true), SETTLE);
  for (const type of ['resize', 'scroll', 'click', 'transitionend'])
    addEventListener(type, () => placeSoon(false), { capture: true, passive: true, signal });
  const sizes = new ResizeObserver(() => placeSoon(performance.now() < settled));
  for (const watched of [byId('walkthroughCard'), byId(`tab-${step.tab}`), resolveWalkthroughTarget(step)])
    if (watched) sizes.observe(watched);
  signal.addEventListener('abort', () => sizes.disconnect());
}

/** Lights nothing, and leaves the card in the middle. */
export function clearWalkthroughSpotlight(): void {
  following?.abort();
  draw(undefined);
}

function boxOf(element: Element): Box {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x, y, w: width, h: height };
}

/** What the scrolling areas around an element leave of it. */
function visiblePart(element: HTMLElement): Box {
  let part = boxOf(element);
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const { overflowY, position } = getComputedStyle(parent);
    if (overflowY !== 'visible') part = intersect(part, boxOf(parent));
    if (position === 'fixed') break;
  }
  return part;
}

function draw(target: Box | undefined): void {
  const [card, frame] = [byId('walkthroughCard'), byId('walkthroughSpotlight')];
  const lit = target !== undefined && Math.min(target.w, target.h) >= SMALLEST_TARGET;
  frame.hidden = !lit;
  card.classList.toggle('walkthrough-modal-anchored', lit);
  card.classList.toggle('walkthrough-modal-centered', !lit);
  if (!lit) {
    card.removeAttribute('style');
    return;
  }
  const size = { w: card.offsetWidth, h: card.offsetHeight };
  const places = placeCard(target, size, { w: innerWidth, h: innerHeight });
  const px = (length: number) => `${Math.round(length)}px`;
  const { x, y, w, h } = places.frame;
  Object.assign(card.style, { left: px(places.card.x), top: px(places.card.y) });
  Object.assign(frame.style, { left: px(x), top: px(y), width: px(w), height: px(h) });
}
