/*
 * Shows one card picture enlarged in a popover panel, either as a passing preview while a pointer
 * rests on it or pinned open by the card's button. `attach` wires a picture and keeps one button
 * per card element; resting and pressing both lead to `open`, which closes whatever is shown
 * before it builds a new panel. `popout` and the two timers are shared by all cards, so at most
 * one panel is up. `watch` calls `close` when the user turns elsewhere, and `close` ends that
 * watch again.
 */
import { all, make } from '../../shared/dom/elements';
import { nameWith } from '../../shared/dom/focus';
import { guardPress } from '../../shared/dom/press';
import { popoutPlace } from './popout_place';

/** A card whose picture can be enlarged. */
interface Zoomable {
  button: HTMLButtonElement;
  picture: HTMLImageElement;
  live: () => boolean;
}

interface Popout {
  owner: Zoomable;
  panel: HTMLElement;
  copy: HTMLImageElement;
  /** Opened by the button: it stays, and takes the focus. Otherwise it follows the pointer's rest. */
  pinned: boolean;
  stopWatching: () => void;
}

/** In milliseconds. */
const OPEN_AFTER = 220;
const CLOSE_AFTER = 120;

const zoomables = new WeakMap<HTMLElement, Zoomable>();
let popout: Popout | undefined;
let openTimer: ReturnType<typeof setTimeout> | undefined;
let closeTimer: ReturnType<typeof setTimeout> | undefined;

/** A button on a card. The tile around the card hears nothing of its use. */
export function cardButton(className: string, text: string, press: () => unknown): HTMLButtonElement {
  const button = make('button', { type: 'button', class: className, 'data-i18n-ui': true, text });
  // Stopping propagation here does not keep the button's own click listener below from running;
  // only the elements around it miss the event.
  for (const type of ['click', 'keydown', 'keyup'])
    button.addEventListener(type, (event) => event.stopPropagation());
  button.addEventListener('click', () => guardPress(button, press));
  return button;
}

/** Gives a card's picture its "View card" button, and an enlarged preview under a resting pointer. */
function attach(element: HTMLElement, picture: HTMLImageElement, live: () => boolean): void {
  // Refilling a card's element throws its button out, so a disconnected button means adopting the
  // element anew. Otherwise the known record is changed in place, because the button's press
  // handler and an open popout both hold that same object.
  const known = zoomables.get(element);
  const card = known?.button.isConnected
    ? Object.assign(known, { picture, live })
    : adopt(element, picture, live);
  for (const button of all('button', element)) nameWith(button, picture);
  picture.classList.add('item-card-thumbnail');
  // A page that scrolls brings cards under a hand that lies still.
  picture.addEventListener('pointermove', ({ pointerType }) => {
    if (pointerType === 'touch') return;
    // Coming back to the picture within the 120 ms of grace keeps the preview open.
    clearTimeout(closeTimer);
    // Each move restarts the wait, so the preview opens only once the pointer has been still for
    // 220 ms.
    clearTimeout(openTimer);
    openTimer = setTimeout(() => open(card, false), OPEN_AFTER);
  });
  picture.addEventListener('pointerleave', () => {
    clearTimeout(openTimer);
    scheduleClose();
  });
  // A new picture for the card on show, such as its other layout, goes into the open panel, which
  // keeps its zoom.
  if (popout?.owner === card) Object.assign(popout.copy, { src: picture.src, alt: picture.alt });
}

function adopt(element: HTMLElement, picture: HTMLImageElement, live: () => boolean): Zoomable {
  const button = cardButton('item-card-view-button', 'View card', () => open(card, true));
  button.setAttribute('aria-haspopup', 'dialog');
  button.setAttribute('aria-expanded', 'false');
  const card: Zoomable = { button, picture, live };
  element.append(button);
  zoomables.set(element, card);
  return card;
}

const isShown = ({ live, picture }: Zoomable) => live() && picture.isConnected;

function open(owner: Zoomable, pinned: boolean): void {
  const same = popout?.owner === owner;
  // A press is ignored only when this card is already pinned, so it turns a preview into a pinned
  // panel. A resting pointer is ignored when this card is shown in either way or any card is
  // pinned.
  if (!isShown(owner) || (pinned ? same && popout?.pinned : same || popout?.pinned)) return;
  close();
  const { src, alt } = owner.picture;
  const copy = make('img', { src, alt, draggable: 'false', referrerpolicy: 'no-referrer' });
  const panel = buildPanel(copy, pinned);
  const place = popoutPlace(owner.picture.getBoundingClientRect(), innerWidth, innerHeight);
  for (const [name, pixels] of Object.entries(place)) panel.style.setProperty(name, `${pixels}px`);
  // Outside an open dialog the panel would take no input.
  (owner.picture.closest('dialog') ?? document.body).append(panel);
  panel.showPopover();
  popout = { owner, panel, copy, pinned, stopWatching: watch(owner, panel, pinned) };
  owner.button.setAttribute('aria-expanded', 'true');
  // Only a pinned panel holds a button, so a preview leaves the focus alone. A scroll of the page
  // caused by focusing would make `watch` close the panel.
  panel.querySelector('button')?.focus({ preventScroll: true });
}

/**
 * The browser does not dismiss a `manual` popover by itself, which leaves Escape and outside
 * presses to `watch`.
 */
function buildPanel(copy: HTMLImageElement, pinned: boolean): HTMLElement {
  const tools = pinned ? pinnedTools(copy) : ['Preview · Click View card to keep open, scroll or zoom'];
  const scroller = { role: 'group', 'aria-label': 'Full card; scroll to read', tabindex: pinned ? 0 : -1 };
  return make(
    'div',
    {
      class: 'item-card-popout',
      data: { mode: pinned ? 'pinned' : 'hover' },
      role: pinned ? 'dialog' : 'tooltip',
      'aria-label': copy.alt || 'Full item card',
      popover: 'manual',
      inert: !pinned,
    },
    make('div', { class: 'item-card-popout-tools' }, ...tools),
    make('div', { class: 'item-card-popout-scroll', ...scroller }, copy),
  );
}

function pinnedTools(copy: HTMLImageElement): HTMLElement[] {
  const slider = make('input', { type: 'range', min: 100, max: 200, step: 25, 'aria-label': 'Card zoom' });
  slider.value = '100';
  const readout = make('output', { text: '100%' });
  slider.addEventListener('input', () => {
    copy.style.width = `${slider.value}%`;
    readout.textContent = `${slider.value}%`;
  });
  const button = make('button', { type: 'button', text: 'Close' });
  button.addEventListener('click', () => close(true));
  return [make('label', { text: 'Zoom ' }, slider), readout, button];
}

/** Closes the panel when the user turns elsewhere or its card goes; answers what ends the watch. */
function watch(owner: Zoomable, panel: HTMLElement, pinned: boolean): () => void {
  const listeners = new AbortController();
  // Scroll events of inner elements do not bubble, so only capturing listeners on the window
  // notice them. The one signal removes all four listeners.
  const options = { signal: listeners.signal, capture: true };
  const outside = (event: Event, ...nodes: Node[]) =>
    !nodes.some((node) => event.composedPath().includes(node));
  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    event.stopPropagation();
    close(pinned);
  };
  addEventListener('keydown', onKey, options);
  addEventListener('resize', () => close(), options);
  addEventListener('scroll', (event) => outside(event, panel) && close(), options);
  // The owner's button is excepted because a press on it would otherwise close a pinned panel here
  // and open it again with the click that follows.
  addEventListener(
    'pointerdown',
    (event) => outside(event, panel, owner.button, owner.picture) && close(),
    options,
  );
  const tree = new MutationObserver(() => isShown(owner) || close());
  tree.observe(document.body, { childList: true, subtree: true });
  return () => {
    listeners.abort();
    tree.disconnect();
  };
}

function scheduleClose(): void {
  clearTimeout(closeTimer);
  // Leaving the picture of a pinned card gets here too, hence the check when the timer fires.
  closeTimer = setTimeout(() => popout?.pinned || close(), CLOSE_AFTER);
}

/** Closes the enlarged card; the focus may go back to the button that opened it. */
function close(returnFocus = false): void {
  clearTimeout(closeTimer);
  if (!popout) return;
  const { owner, panel, stopWatching } = popout;
  // Cleared before the teardown, so that a nested call finds nothing left to close.
  popout = undefined;
  stopWatching();
  panel.remove();
  owner.button.setAttribute('aria-expanded', 'false');
  if (returnFocus) owner.button.focus({ preventScroll: true });
}

/** The one enlarged card of the page. */
export const QELTCardPreview = { attach, close };
