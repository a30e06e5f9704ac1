import { all } from './elements';

/** What Tab stops at. */
const STOPS = 'a[href], button, input, select, textarea, summary, [tabindex]:not([tabindex="-1"])';

/**
 * Many buttons hide or remove themselves, as what closes a notice does. Whoever pressed one by keyboard goes on with
 * the next control in sight, unless the press has led him elsewhere.
 */
export function wireFocus(): void {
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
 * else the next Tab leads back to where he was. What takes no focus now, as a locked field, hands it to what holds it.
 */
export function focusOn(part: HTMLElement): void {
  const usable = !part.matches(':disabled') && part.getClientRects().length > 0;
  const target = usable ? part : (part.closest('label') ?? part.parentElement);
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
