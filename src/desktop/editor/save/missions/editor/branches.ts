import { make, maybeById, type Piece } from '../../../../../shared/dom/elements';

/** Which contents are open. This outlasts the drawings that follow an edit, so that nothing jumps. */
const chosen = new Map<string, boolean>();

/** The next drawing opens only what is unfinished. */
export function forgetOpenBranches(): void {
  chosen.clear();
}

/** Lets a button show and hide a content, which is filled when it is first shown. */
export function disclose(
  button: HTMLElement,
  content: HTMLElement,
  isOpenAtStart: boolean,
  fill: () => readonly Piece[],
  arrow?: HTMLElement,
): void {
  const show = (isOpen: boolean) => {
    if (isOpen && !content.firstChild) for (const child of fill()) if (child) content.append(child);
    chosen.set(content.id, isOpen);
    content.hidden = !isOpen;
    button.setAttribute('aria-expanded', String(isOpen));
    if (arrow) arrow.textContent = isOpen ? '▼' : '▶';
  };
  button.setAttribute('aria-controls', content.id);
  button.addEventListener('click', () => show(Boolean(content.hidden)));
  show(chosen.get(content.id) ?? isOpenAtStart);
}

type BranchKind = 'group' | 'subgroup' | 'missionset';

interface Options {
  readonly heading: readonly Piece[];
  /** Stands below the heading, also while the branch is closed. */
  readonly note?: Piece;
  readonly isOpenAtStart: boolean;
  fill(): readonly Piece[];
}

/** A group, location or set of the tree. */
export function branch(
  kind: BranchKind,
  id: string,
  { heading, note, isOpenAtStart, fill }: Options,
): HTMLElement {
  const arrow = make('span', { id: `${kind}-toggle-${id}`, 'aria-hidden': 'true' });
  const button = make(
    'button',
    { type: 'button', id: `${kind}-heading-${id}`, class: 'mission-branch-heading' },
    arrow,
    ...heading,
  );
  const content = make('div', { id: `${kind}-content-${id}`, class: 'mission-branch-content' });
  disclose(button, content, isOpenAtStart, fill, arrow);
  return make('div', { class: `mission-branch mission-branch--${kind}` }, button, note, content);
}

/** Opens a branch that is closed. */
export function openBranch(kind: BranchKind, id: string): void {
  if (maybeById(`${kind}-content-${id}`)?.hidden) maybeById(`${kind}-heading-${id}`)?.click();
}

/** A remark in small type. */
export const remark = (text: string) => make('span', { text, class: 'muted help' });
