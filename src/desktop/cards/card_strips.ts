/*
 * Adds a fold after each serial field that shows the codes in it as cards. Opening the fold, or a
 * pause after a change of the field, runs `refresh`, which rebuilds the grid only if the list of
 * codes differs from `shown`. `addPage` then appends up to forty cards, and does so again for each
 * press of the button.
 */
import { byId, make } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { afterPause } from '../../shared/time';
import { discardSavedCards, savedItemCard } from './lazy_tiles';

/** The fields that hold serials. */
const FIELDS = [
  'boostSerialText',
  'serialToolsSerialized',
  'validatorBasicInput',
  'validatorBulkInput',
  'bl4Serial',
  'afkCodes',
  'afkGuaranteedCodes',
];

const PAGE = 40;
/** The pause in typing after which the cards follow, in milliseconds. */
const TYPING_PAUSE = 250;

/** Puts a fold under each serial field that shows its items as cards. Nothing is built while it is closed. */
export function installCardStrips(): void {
  for (const id of FIELDS) {
    const field = byId<HTMLTextAreaElement>(id);
    field.after(cardStrip(field));
  }
}

function cardStrip(field: HTMLTextAreaElement): HTMLElement {
  const summary = make('summary', { text: 'Item cards' });
  const grid = make('div', { class: 'card-grid' });
  const more = make('button', { type: 'button', text: 'Show more cards', hidden: true });
  const marks = { class: 'serial-card-previews', data: { serialPreviewFor: field.id } };
  const strip = make('details', marks, summary, grid, more);
  let shown: string[] | undefined;

  const addPage = (codes: string[]) => {
    // The number of tiles is the offset of the next page: with 40 of 85 shown, codes 40 to 79
    // follow.
    const start = grid.childElementCount;
    grid.append(...codes.slice(start, start + PAGE).map((serial) => savedItemCard({ serial })));
    more.hidden = grid.childElementCount >= codes.length;
  };
  const refresh = () => {
    // Changes made while the fold is closed are picked up by its `toggle` event.
    if (!strip.open) return;
    const codes = [...new Set(field.value.split(/\s+/).filter((piece) => piece.startsWith('@U')))];
    // Before the first run `shown` is undefined, so even an empty field gets its count of 0.
    if (codes.join(' ') === shown?.join(' ')) return;
    shown = codes;
    discardSavedCards(grid);
    grid.replaceChildren();
    setText(summary, `Item cards (${codes.length})`);
    addPage(codes);
  };

  more.addEventListener('click', () => addPage(shown ?? []));
  strip.addEventListener('toggle', refresh);
  const { schedule } = afterPause(TYPING_PAUSE, refresh);
  for (const type of ['input', 'change', 'qelt-value-changed']) field.addEventListener(type, schedule);
  return strip;
}
