import { all } from './elements';

/** What Tab stops at. */
const STOPS = 'a[href], button, input, select, textarea, summary, [tabindex]:not([tabindex="-1"])';
const TOGGLES = 'input:is([type="checkbox"], [type="radio"])';
/** What a blank or Enter presses. */
const PRESSED_BY_KEYS = `a[href], button, summary, ${TOGGLES}`;
/** Where somebody types. */
const TYPED_IN = `input:not(${TOGGLES}, [type="range"], [type="file"]), textarea, [contenteditable="true"]`;

/** What comes within this time after a press, in milliseconds, is its answer at once. */
const AT_ONCE = 1000;

let latestPress = Number.NEGATIVE_INFINITY;
/** How often the user has pressed something or hit a key. */
let moves = 0;
/** The field in which somebody has begun to type since his latest press. */
let typedIn: Element | null = null;

/**
 * Follows what the user's hands do, so that what appears by itself, or after a wait, takes no key that was meant for
 * something else.
 */
function followHands(): void {
  const isField = (target: EventTarget | null): target is Element =>
    target instanceof Element && target.matches(TYPED_IN);
  const press = () => {
    latestPress = performance.now();
    typedIn = null;
  };
  const options = { capture: true };
  const follow = ({ target, isTrusted }: Event) => {
    if (isTrusted) moves++;
    if (isField(target)) typedIn = target;
    else press();
  };
  addEventListener('click', follow, options);
  addEventListener('change', press, options);
  addEventListener(
    'keydown',
    (event) => {
      follow(event);
      const isSent = event.key === 'Enter' && event.target instanceof HTMLInputElement;
      if (isSent || event.key === 'Escape') press();
    },
    options,
  );
}

/** Whether somebody types in a field, and has pressed nothing since. */
export const isTyping = () => typedIn !== null && typedIn === document.activeElement;

/** Whether what appears now is the answer at once to the user's latest press. */
export const isAwaited = () => !isTyping() && performance.now() - latestPress < AT_ONCE;

/**
 * Begins at a press whose answer may come late. The function tells whether the user has pressed and typed nothing since:
 * only then may the answer lead him elsewhere.
 */
export function watchHands(): () => boolean {
  const movesBefore = moves;
  return () => moves === movesBefore;
}

/**
 * Many buttons hide or remove themselves, as what closes a notice does. Whoever pressed one by keyboard goes on with
 * the next control in sight, unless the press has led him elsewhere.
 */
export function wireFocus(): void {
  followHands();
  addEventListener(
    'click',
    ({ detail, target }) => {
      const pressed = document.activeElement as HTMLElement;
      if (detail || target !== pressed || !pressed.matches(STOPS)) return;
      const stops = all(STOPS);
      const at = stops.indexOf(pressed);
      setTimeout(() => {
        const { activeElement, body } = document;
        const isLost = activeElement === body || activeElement === pressed;
        if (!isLost || pressed.checkVisibility()) return;
        const others = [...stops.slice(at + 1), ...stops.slice(0, at).reverse()];
        others.find((stop) => stop.checkVisibility() && !stop.matches(':disabled'))?.focus();
      });
    },
    { capture: true },
  );
}

/**
 * Moves the focus to a part of the page that the user is led to. It goes along with every scroll that a press causes:
 * else the next Tab leads back to where he was. What takes no focus now, as a locked field, hands it to what holds it,
 * and so does a button that the user didn't wait for. Whoever types keeps the focus.
 */
export function focusOn(part: HTMLElement): void {
  if (isTyping()) return;
  const usable = !part.matches(':disabled') && part.getClientRects().length > 0;
  const isSafe = isAwaited() || !part.matches(PRESSED_BY_KEYS);
  const target = usable && isSafe ? part : (part.closest('label') ?? part.parentElement);
  if (!target) return;
  if (target.tabIndex < 0 && !target.hasAttribute('tabindex')) target.tabIndex = -1;
  // A section is heard by its heading: without a name, all of its text would be read out. As a group it is no landmark,
  // of which the tab around it may be one of the same name.
  const nameless = target.matches('section:not([aria-label], [aria-labelledby])');
  const heading = nameless && target.querySelector('h2, h3');
  if (heading) {
    target.role = 'group';
    target.setAttribute('aria-labelledby', idOf(heading));
  }
  target.focus({ preventScroll: true });
}

/** Leads the user to a part of the page, by eye and by focus, unless he types meanwhile. */
export function leadTo(part: HTMLElement, place: ScrollIntoViewOptions = { block: 'nearest' }): void {
  if (isTyping()) return;
  focusOn(part);
  part.scrollIntoView(place);
}

/** Whether the user sees the middle of an element: it is on the screen, and nothing covers it. */
export function isInSight(element: Element): boolean {
  const { left, top, width, height } = element.getBoundingClientRect();
  return element.contains(document.elementFromPoint(left + width / 2, top + height / 2));
}

let idsGiven = 0;

function idOf(part: Element): string {
  part.id ||= `named-${++idsGiven}`;
  return part.id;
}

/**
 * Adds to a control's name what it is for, so that whoever hears it without its surroundings knows: "Spawn" becomes
 * "Spawn Bandit". The name follows both texts, in any language.
 */
export function nameWith(control: Element, subject: Element): void {
  control.setAttribute('aria-labelledby', `${idOf(control)} ${idOf(subject)}`);
}
