/** Lines of a label and what it stands for. */
import { datum, make, type Piece } from '../../../shared/dom/elements';

const line = (className: string, label: string, value: Node) =>
  make('div', { class: className }, make('b', { text: label }), ' ', value);

/** A line of a result card. */
export const fact = (label: string, ...value: Piece[]) =>
  line('card-fact', label, make('span', {}, ...value));

/** A line in small type about the game data; none without a value. */
export const dataFact = (label: string, value: string, look = '') =>
  value !== '' && line(['fact', look].join(' '), label, datum(value));
