/** The small things of which result cards are made. */
import { make, type Piece } from '../../../../../shared/dom/elements';
import { isTyping, leadTo } from '../../../../../shared/dom/focus';
import { onPress } from '../../../../../shared/dom/press';
import { fact } from '../../facts';
import { getDamageTypeColor } from '../../names/element_types';
import { capitalisedWords } from '../../names/part_names';
import { isJudged } from '../item_results';
import { getValidationChecks } from '../outcome';
import type { SerialValidationDetails } from '../result';

/** Gives an element the colour from which its edge, its tint and its marked texts take theirs. */
export function toned<E extends HTMLElement>(element: E, color: string): E {
  element.style.setProperty('--tone', color);
  return element;
}

/** Words in the colour of their outcome. */
export const marked = (color: string, ...pieces: Piece[]) =>
  toned(make('span', { class: 'marked' }, ...pieces), color);

/** Pieces with a separator between them. */
export const joined = (pieces: readonly Piece[], separator: string): Piece[] =>
  pieces.flatMap((piece, at) => [at > 0 && separator, piece]);

/** A line of several findings in pieces, so that each is translated by itself. */
export const findingsIn = (line: string) => line.split(/(; | \| )/);

/** A tinted box under a title. */
export const callout = (color: string, title: Piece, ...pieces: Piece[]) =>
  toned(make('div', { class: 'callout' }, title && make('b', { class: 'marked' }, title), ...pieces), color);

/** Texts behind bullets; null without any. */
export const bullets = (texts: readonly string[]) =>
  texts.length ? make('ul', { class: 'bullets' }, ...texts.map((text) => make('li', { text }))) : null;

/** A box that scrolls, also by keyboard. */
export const scrollBox = (label: string, ...pieces: Piece[]) =>
  make('section', { class: 'scroll-box', tabindex: 0, 'aria-label': label }, ...pieces);

/**
 * Brings the head of a result into sight, at once and when the check has ended. On a phone it lies below the edge of
 * the screen, and the press would seem to do nothing.
 */
export async function revealResult(area: HTMLElement, head: string, check: Promise<unknown>): Promise<void> {
  const reveal = () => {
    if (!isTyping())
      (area.querySelector(head) ?? area).scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  };
  reveal();
  await check;
  reveal();
}

/** Leads the user to the head of a result, by eye and by focus: the button that he pressed went with the former one. */
export const leadToResult = (area: HTMLElement) =>
  leadTo(area.querySelector('h3') ?? area, { behavior: 'smooth', block: 'start' });

/** A button whose work is done once for each press. */
export function button(text: string, work: () => unknown, attributes: Record<string, unknown> = {}) {
  const element = make('button', { type: 'button', text, ...attributes });
  onPress(element, work);
  return element;
}

/** Elements by name, each in its colour; null without any. */
export function elementsFact(label: string, elements: readonly string[]): HTMLElement | null {
  const names = elements.map((element) => marked(getDamageTypeColor(element), capitalisedWords(element)));
  return names.length ? fact(label, ...joined(names, ', ')) : null;
}

/** The four checks and how each went; compact for a row of a table. */
export function checkRows(details: SerialValidationDetails | null, { compact = false } = {}) {
  const rows = getValidationChecks(isJudged({ details }) ? details : null).map(
    ({ label, hasFailed, color }) => {
      const [icon, value] = hasFailed ? ['✗', 'Fail'] : ['✓', 'Pass'];
      const outcome = make('span', { text: value });
      return compact
        ? marked(color, `${icon} `, make('span', { text: label }), ' ', outcome)
        : fact(label, marked(color, `${icon} `, outcome));
    },
  );
  return make('div', { class: compact ? 'checks-compact' : 'checks' }, ...rows);
}
