import { make, type Piece } from '../../../../shared/dom/elements';

/** A header, and below it a content that is made when it is first opened. */
export interface Fold {
  readonly header: HTMLButtonElement;
  readonly content: HTMLElement;
  open(): void;
}

interface FoldClasses {
  readonly header: string;
  readonly icon: string;
  readonly content: string;
}

/** Makes a closed fold. `fill` runs once, at the first opening. */
export function fold(classes: FoldClasses, label: readonly Piece[], fill: () => readonly Piece[]): Fold {
  const icon = make('span', { class: `fold-icon ${classes.icon}`, text: '▶', 'aria-hidden': 'true' });
  const header = make(
    'button',
    { type: 'button', class: `fold-header ${classes.header}`, 'aria-expanded': 'false' },
    icon,
    ...label,
  );
  const content = make('div', { class: `fold-content collapsed ${classes.content}` });
  let isFilled = false;
  const show = (isOpen: boolean) => {
    if (!isFilled) content.append(...fill().flatMap((child) => child || []));
    isFilled = true;
    header.classList.toggle('expanded', isOpen);
    header.setAttribute('aria-expanded', String(isOpen));
    content.classList.toggle('collapsed', !isOpen);
    // An element that begins with this fold, such as a root's card, is marked too: open cards are found by it.
    if (header.parentElement?.firstElementChild === header)
      header.parentElement.classList.toggle('expanded', isOpen);
  };
  header.addEventListener('click', () => show(content.classList.contains('collapsed')));
  return { header, content, open: () => show(true) };
}

/** The classes of a fold whose three elements are named after one word. */
export const foldClasses = (kind: string, header = `${kind}-header`): FoldClasses => ({
  header,
  icon: `${kind}-expand-icon`,
  content: `${kind}-content`,
});
