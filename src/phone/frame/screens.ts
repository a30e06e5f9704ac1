import { addressOf } from '../../shared/addresses';
import { all, byId, maybeById } from '../../shared/dom/elements';
import { focusOn, isInSight, isTyping } from '../../shared/dom/focus';
import { untilThere } from '../../shared/read_until_there';
import { runSteps } from '../../shared/steps';
import { nextFrame } from '../../shared/time';
import { operations } from '../operations';
import { openOutside } from './android_host';

interface ShowOptions {
  /** Scroll there; on unless switched off. */
  scroll?: boolean;
}

/** Counts the screens and panels that were opened. */
let opened = 0;

/** Another number than before tells that the user has gone elsewhere meanwhile. */
export const timesOpened = () => opened;

const entryHooks: { place: string; act: () => unknown }[] = [];

/**
 * Lets a feature act whenever a screen, by its name, or a panel, by its id, is shown. One that answers false does so
 * again for as long as the user stays there.
 */
export function whenShown(place: string, act: () => unknown): void {
  entryHooks.push({ place, act });
}

function runEntryHooks(shown: string): void {
  const wanted = entryHooks.filter(({ place }) => place === shown);
  const steps = wanted.map(({ act }) => [`showing ${shown}`, act] as const);
  const showing = opened;
  runSteps(untilThere(steps, () => showing === opened));
}

/** Binds the bottom bar and all buttons that lead to a screen or a panel. */
export function wireNavigation(): void {
  // Every start shows the top of the home screen, not the place where another screen was left.
  history.scrollRestoration = 'manual';
  for (const button of all('[data-nav], [data-goto-screen]')) {
    const name = button.dataset.nav ?? button.dataset.gotoScreen ?? '';
    button.addEventListener('click', () => operations.showScreen(name));
  }
  for (const button of all('[data-open-panel]'))
    button.addEventListener('click', () => togglePanel(button.dataset.openPanel ?? ''));
  markHiddenEnds(byId('bottomBar'));
}

/** Keeps a bar that scrolls sideways marked at each end that hides something. */
function markHiddenEnds(bar: HTMLElement): void {
  const mark = () => {
    bar.classList.toggle('more-before', bar.scrollLeft > 1);
    bar.classList.toggle('more-after', bar.scrollLeft + bar.clientWidth < bar.scrollWidth - 1);
  };
  bar.addEventListener('scroll', mark, { passive: true });
  new ResizeObserver(mark).observe(bar);
}

/** Binds the button that leads to the makers' support page. */
export function wireSupport(): void {
  byId('supportDevelopmentBtn').addEventListener('click', () => openOutside(addressOf('phoneSupport')));
}

/** Shows a screen by name; false when there is none. Call it through the operations. */
export function showScreen(name: string, { scroll = true }: ShowOptions = {}): boolean {
  const screen = all('[data-screen]').find(({ dataset }) => dataset.screen === name.trim());
  if (!screen) return false;
  activate(screen);
  if (scroll) window.scrollTo(0, 0);
  const button = document.querySelector('[data-nav].active');
  if (button) void bringIntoView(button, { block: 'nearest', inline: 'nearest' });
  runEntryHooks(name.trim());
  return true;
}

/** Shows a screen. The focus goes on to it, or to a part of it, when the screen that is left had it. */
function activate(screen: HTMLElement, part = screen): void {
  opened++;
  const left = document.activeElement?.closest('[data-screen]');
  for (const other of all('[data-screen]')) other.classList.toggle('active', other === screen);
  for (const button of all('[data-nav]')) {
    const active = button.dataset.nav === screen.dataset.screen;
    button.classList.toggle('active', active);
    if (active) button.setAttribute('aria-current', 'page');
    else button.removeAttribute('aria-current');
  }
  if (!left || left === screen) return;
  part.tabIndex = -1;
  part.focus({ preventScroll: true });
}

/** Opens one of the More screen's panels, together with its screen; false when there is no such panel. */
export function openPanel(id: string, { scroll = true }: ShowOptions = {}): boolean {
  const panel = maybeById(id);
  if (!panel) return false;
  const screen = panel.closest<HTMLElement>('[data-screen]');
  panel.hidden = false;
  if (screen) activate(screen, panel);
  runEntryHooks(id);
  if (scroll) void bringIntoView(panel, { block: 'start' });
  return true;
}

function togglePanel(id: string): void {
  const panel = maybeById(id);
  if (panel && !panel.hidden && panel.closest('[data-screen].active')) panel.hidden = true;
  else openPanel(id);
}

/**
 * Leads the user on to what his press was for, unless he sees it already, or types meanwhile: on small phones it stands
 * out of sight.
 */
export async function leadTo(part: Element, focus: HTMLElement): Promise<void> {
  if (isTyping() || isInSight(part)) return;
  focusOn(focus);
  await bringIntoView(part, { block: 'nearest' });
}

/** Scrolls an element into view once the page has been laid out. */
export async function bringIntoView(element: Element, place: ScrollIntoViewOptions): Promise<void> {
  await nextFrame();
  const calm = matchMedia('(prefers-reduced-motion: reduce)').matches;
  element.scrollIntoView({ behavior: calm ? 'instant' : 'smooth', ...place });
}
