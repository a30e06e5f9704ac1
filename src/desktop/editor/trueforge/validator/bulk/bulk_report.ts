/** What a bulk run shows: its counts, a row for each item, and the parts that the game data lack. */
import { copyToClipboard } from '../../../../../shared/dom/clipboard';
import { datum, make, type Piece } from '../../../../../shared/dom/elements';
import { showError, showSuccess } from '../../builder/messages';
import { button, callout, checkRows, findingsIn, marked, scrollBox, toned } from '../card/pieces';
import { getValidationClassFromResult } from '../item_results';
import {
  GREEN,
  getSerialValidationClassPresentation,
  NO_ITEM_CODE,
  NOT_CHECKED,
  ORANGE,
  RED,
  SERIAL_VALIDATION_CLASS,
} from '../outcome';
import type { SerialValidationDetails } from '../result';
import { type BulkValidationRow, errorCellOf, missingPartKey, sortedDistinctKeys } from './bulk_rows';

const { PASS_ALL, FAIL_ORDER, FAIL_TAG_DEPS, HARD_FAIL } = SERIAL_VALIDATION_CLASS;

/** The whole report; `inspect` shows a row's card. */
export function bulkReport(rows: readonly BulkValidationRow[], inspect: (row: BulkValidationRow) => void) {
  const isClean = rows.every(({ valid }) => valid);
  const isChecked = rows.some(({ details }) => details?.rootKey);
  const hasInvalid = rows.some(({ valid, details }) => !valid && details?.rootKey);
  const mark = isClean ? '✓ ' : hasInvalid ? '✗ ' : '? ';
  const heading = isChecked ? 'Validation Complete' : 'Nothing was checked';
  const report = make(
    'div',
    { class: 'result-card' },
    make('h3', {}, marked(isClean ? GREEN : ORANGE, mark, make('span', { text: heading }))),
    counts(rows),
    table(
      'Validation Complete',
      ['#', 'Line', 'Status', 'Checks', 'Root', 'Parts', 'Error'],
      rows,
      (row, at) => resultRow(row, at, () => inspect(row)),
    ),
    missingPartsSummary(rows),
  );
  return toned(report, isClean ? GREEN : hasInvalid ? RED : ORANGE);
}

function counts(rows: readonly BulkValidationRow[]): HTMLElement {
  const cell = (count: number, color: string, caption: string) =>
    make('div', {}, marked(color, datum(count)), make('span', { text: caption }));
  const valid = rows.filter((row) => row.valid).length;
  const judged = rows.filter(({ details }) => details?.rootKey).length;
  const classes = rows.map(getValidationClassFromResult);
  const ofClass = (wanted: (typeof classes)[number]) => {
    const { color, label } = getSerialValidationClassPresentation(wanted);
    return cell(classes.filter((other) => other === wanted).length, color, label);
  };
  return make(
    'div',
    { class: 'bulk-counts' },
    cell(rows.length, 'var(--accent)', 'Total Serials'),
    cell(valid, GREEN, 'Valid'),
    cell(judged - valid, RED, 'Invalid'),
    ...[PASS_ALL, FAIL_ORDER, FAIL_TAG_DEPS, HARD_FAIL].map(ofClass),
    ...([NOT_CHECKED, NO_ITEM_CODE] as const).filter((kind) => classes.includes(kind)).map(ofClass),
  );
}

const ROWS_AT_ONCE = 4;
/** How far ahead of the view rows are drawn. */
const LOOK_AHEAD = '1200px';

/** A table that draws its rows as the user scrolls towards them: thousands at once would stall the page. */
function table<Row>(
  label: string,
  columns: readonly string[],
  rows: readonly Row[],
  create: (row: Row, at: number) => HTMLElement,
): HTMLElement {
  const head = make(
    'thead',
    {},
    make('tr', {}, ...columns.map((text) => make('th', { scope: 'col', text }))),
  );
  const body = make('tbody');
  const end = make('div');
  const box = scrollBox(label, make('table', { class: 'bulk-table' }, head, body), end);
  const watcher = new IntersectionObserver(
    (sightings) => {
      if (!sightings.at(-1)?.isIntersecting) return;
      const drawn = body.childElementCount;
      body.append(...rows.slice(drawn, drawn + ROWS_AT_ONCE).map((row, at) => create(row, drawn + at)));
      // Watching anew tells whether the end is still near.
      watcher.disconnect();
      if (body.childElementCount < rows.length) watcher.observe(end);
    },
    { root: box, rootMargin: LOOK_AHEAD },
  );
  watcher.observe(end);
  return box;
}

const cells = (...contents: Piece[]) => contents.map((content) => make('td', {}, content));

const partsCount = (details: SerialValidationDetails | null) =>
  datum(details?.rootKey ? `${details.partsFound}/${details.totalParts}` : 'N/A');

function resultRow(row: BulkValidationRow, at: number, inspect: () => void): HTMLElement {
  const { icon, label, color } = getSerialValidationClassPresentation(getValidationClassFromResult(row));
  const id = `bulk-row-${at}`;
  // The row takes the click; the button is the way to it by keyboard.
  const opener = make(
    'button',
    { type: 'button', class: 'row-opener' },
    make('span', { 'data-expand-icon': id, 'aria-hidden': 'true', text: '↗ ' }),
    datum(row.lineNumber),
    make('small', { text: 'Click-to-open modal' }),
  );
  const element = make(
    'tr',
    { title: 'Click to open modal details', data: { bulkRowId: id, resultIdx: String(at) } },
    ...cells(
      datum(at + 1),
      opener,
      marked(color, `${icon}\u00a0`, make('b', { text: label })),
      checkRows(row.details, { compact: true }),
      datum(row.details?.rootName || 'N/A'),
      partsCount(row.details),
      marked(ORANGE, ...findingsIn(errorCellOf(row))),
    ),
  );
  element.addEventListener('click', inspect);
  return element;
}

function missingPartsSummary(rows: readonly BulkValidationRow[]): Piece {
  const items = rows.flatMap(({ lineNumber, details }) =>
    details?.missingParts.length ? { lineNumber, details } : [],
  );
  if (!items.length) return null;
  const all = items.flatMap(({ details }) => details.missingParts.map(missingPartKey));
  const keys = sortedDistinctKeys(all);
  const caption = `Missing Part Serials (${keys.length} unique):`;
  const copy = async () =>
    (await copyToClipboard(keys.join('\n')))
      ? showSuccess('Copied to clipboard!')
      : showError('Failed to copy.');
  return callout(
    ORANGE,
    `⚠ Missing Parts Summary (${items.length} items, ${all.length} missing parts)`,
    make('p', { text: caption }),
    scrollBox(caption, make('code', { text: keys.join(', ') })),
    make('div', { class: 'actions' }, button('Copy All Missing Serials', copy)),
    table(
      'Missing Parts',
      ['Line', 'Root', 'Root Serial', 'Parts Found', 'Missing Parts'],
      items,
      missingRow,
    ),
  );
}

function missingRow({ lineNumber, details }: { lineNumber: number; details: SerialValidationDetails }) {
  const parts = details.missingParts.map((part) =>
    make('div', {
      text: `Part #${part.index}: ${part.rootSerial === null ? 'Serial' : 'Root'} ${missingPartKey(part)}`,
    }),
  );
  const { rootName, rootSerial } = details;
  return make(
    'tr',
    {},
    ...cells(
      datum(lineNumber),
      datum(rootName),
      datum(rootSerial ?? 'N/A'),
      partsCount(details),
      make('div', {}, ...parts),
    ),
  );
}
