import { make } from '../../../../../shared/dom/elements';
import { placeDropDown } from '../../quick_access/placement';

/** What a panel needs to show a few rows beside its controls. */
const ROOM_FOR_LIST = { width: 420, height: 420 };

interface Content {
  /** Fills the panel, each time before it opens. */
  opening(): void;
  /** Puts the focus where it belongs in the open panel. */
  opened(): void;
}

/** A button and the panel that drops from it. A press elsewhere closes it, so at most one is open. */
export class Dropdown {
  readonly label = make('span', { class: 'mi-slot-cand-dropdown-label' });
  readonly panel = make('div', { class: 'mi-slot-cand-dropdown-panel', hidden: true, tabindex: -1 });
  readonly trigger = make(
    'button',
    {
      type: 'button',
      class: 'mi-slot-cand-dropdown-trigger',
      'aria-haspopup': 'listbox',
      'aria-expanded': 'false',
    },
    this.label,
    make('span', { class: 'mi-slot-cand-dropdown-chevron', text: '▼', 'aria-hidden': 'true' }),
  );
  readonly element = make('div', { class: 'mi-slot-cand-dropdown' }, this.trigger, this.panel);
  /** Ends the listeners on the page; there is one only while the panel is open. */
  #whileOpen: AbortController | null = null;

  constructor(content: Content) {
    this.trigger.addEventListener('click', () => (this.#whileOpen ? this.close() : this.#open(content)));
    this.element.addEventListener('keydown', (event) => {
      if (event.key !== 'Escape' || !this.#whileOpen) return;
      event.preventDefault();
      this.close();
    });
  }

  /** Closes the panel. The focus, if it was in there, returns to the button. */
  close(): void {
    if (this.panel.contains(document.activeElement)) this.trigger.focus({ preventScroll: true });
    this.#whileOpen?.abort();
    this.#whileOpen = null;
    this.#show(false);
  }

  #open(content: Content): void {
    this.#whileOpen = new AbortController();
    const options = { signal: this.#whileOpen.signal, capture: true };
    const place = () => placeDropDown(this.panel, this.trigger, ROOM_FOR_LIST);
    const isInside = ({ target }: Event) => target instanceof Node && this.element.contains(target);
    for (const type of ['click', 'focusin'])
      document.addEventListener(type, (event) => isInside(event) || this.close(), options);
    // Browsers send these at most once a frame.
    for (const type of ['scroll', 'resize'])
      window.addEventListener(type, (event) => isInside(event) || place(), options);
    content.opening();
    this.#show(true);
    place();
    content.opened();
  }

  #show(isOpen: boolean): void {
    this.element.classList.toggle('mi-slot-cand-dropdown--open', isOpen);
    this.panel.classList.toggle('mi-slot-cand-dropdown-panel--fixed', isOpen);
    this.trigger.setAttribute('aria-expanded', String(isOpen));
    this.panel.hidden = !isOpen;
  }
}
