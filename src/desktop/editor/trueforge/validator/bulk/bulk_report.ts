/** What a bulk run shows: its counts, a row for each item, and the parts that the game data lack. */
import { copyToClipboard } from '../../../../../shared/dom/clipboard';
import { datum, make, type Piece } from '../../../../../shared/dom/elements';
import { showError, showSuccess } from '../../builder/messages';
import { button, callout, checkRows, findingsIn, marked, scrollBox, toned } from '../card/pieces';
import { getValidationClassFromResult, isJudged } from '../item_results';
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
  const isChecked = rows.some(isJudged);
  // A row can lack a valid verdict simply because it was not judged. Only a judged failure gives
  // the cross and the red tone; otherwise a report that is not clean gets a question mark and
  // orange.
  const hasInvalid = rows.some((row) => !row.valid && isJudged(row));
  const mark = isClean ? '✓ ' : hasInvalid ? '✗ ' : '? ';
  const heading = isChecked ? 'Validation Complete' : 'Nothing was checked';
  const report = make(
    'div',
    { class: 'result-card' },
    make('h3', {}, marked(isClean ? GREEN : ORANGE, mark, make('span', { text: heading }))),
    counts(rows),
    table('Validation Complete', rows, RESULT_COLUMNS, (row, at, cells) =>
      resultRow(cells, at, () => inspect(row)),
    ),
    missingPartsSummary(rows),
  );
  return toned(report, isClean ? GREEN : hasInvalid ? RED : ORANGE);
}

function counts(rows: readonly BulkValidationRow[]): HTMLElement {
  const cell = (count: number, color: string, caption: string) =>
    make('div', {}, marked(color, datum(count)), make('span', { text: caption }));
  const valid = rows.filter((row) => row.valid).length;
  // Invalid items are the judged ones less the valid ones: with 10 rows, 8 judged and 5 valid, it
  // shows 3, and the 2 unjudged rows count only in the total. This relies on valid rows being
  // judged as well.
  const judged = rows.filter(isJudged).length;
  const classes = rows.map(getValidationClassFromResult);
  const ofClass = (wanted: (typeof classes)[number]) => {
    const { color, label } = getSerialValidationClassPresentation(wanted);
    return cell(classes.filter((other) => other === wanted).length, color, label);
  };
  // The four verdict classes are shown even with a count of zero, while the two kinds for unjudged
  // items appear only when some row has them.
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

/**
 * The size of one drawing step; steps follow one another until the end of the table is out of
 * range or no rows are left.
 */
const ROWS_AT_ONCE = 4;
/** How far ahead of the view rows are drawn. */
const LOOK_AHEAD = '1200px';

/** A column's heading, and what stands below it for a row. */
type Column<Row> = readonly [heading: string, cell: (row: Row, at: number) => Piece];

/** A table that draws its rows as the user scrolls towards them: thousands at once would stall the page. */
function table<Row>(
  label: string,
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  create: (row: Row, at: number, cells: HTMLElement[]) => HTMLElement,
): HTMLElement {
  const head = make(
    'thead',
    {},
    make('tr', {}, ...columns.map(([text]) => make('th', { scope: 'col', text }))),
  );
  // Cells are made only when their row is drawn, so rows that the user never gets near cost
  // nothing. The position is that in the whole list, not in the step.
  const draw = (row: Row, at: number) =>
    create(
      row,
      at,
      columns.map(([, cell]) => make('td', {}, cell(row, at))),
    );
  const body = make('tbody');
  // An empty element behind the table. While it lies within the look-ahead distance of the box's
  // view, more rows are needed.
  const end = make('div');
  const box = scrollBox(label, make('table', { class: 'bulk-table' }, head, body), end);
  const watcher = new IntersectionObserver(
    (sightings) => {
      // Several sightings may arrive in one call; only the last tells where the end is now.
      if (!sightings.at(-1)?.isIntersecting) return;
      // The body itself keeps count of the drawn rows, so nothing else may add or remove children
      // there. With 10 rows, the steps draw 0 to 3, 4 to 7, then 8 and 9.
      const drawn = body.childElementCount;
      body.append(...rows.slice(drawn, drawn + ROWS_AT_ONCE).map((row, at) => draw(row, drawn + at)));
      // Watching anew tells whether the end is still near.
      watcher.disconnect();
      // Once the last row is drawn, the observer stays disconnected.
      if (body.childElementCount < rows.length) watcher.observe(end);
    },
    { root: box, rootMargin: LOOK_AHEAD },
  );
  // The observer answers later, so the table is returned with an empty body and gets its first
  // rows when its end is near the view.
  watcher.observe(end);
  return box;
}

/**
 * Without a known root the counts would mean nothing, so N/A stands in their place.
 */
const partsCount = (details: SerialValidationDetails | null) =>
  datum(details?.rootKey ? `${details.partsFound}/${details.totalParts}` : 'N/A');

/**
 * The row and the icon in its opener carry the same id, so both must be made from the same
 * position.
 */
const rowId = (at: number) => `bulk-row-${at}`;

/** The row takes the click; this button is the way to it by keyboard. */
const opener = ({ lineNumber }: BulkValidationRow, at: number) =>
  make(
    'button',
    { type: 'button', class: 'row-opener' },
    make('span', { 'data-expand-icon': rowId(at), 'aria-hidden': 'true', text: '↗ ' }),
    datum(lineNumber),
    make('small', { text: 'Click-to-open modal' }),
  );

function status(row: BulkValidationRow): HTMLElement {
  const { icon, label, color } = getSerialValidationClassPresentation(getValidationClassFromResult(row));
  // The no-break space keeps the icon on one line with its label.
  return marked(color, `${icon}\u00a0`, make('b', { text: label }));
}

/**
 * The first column numbers the rows from 1, while the second gives the line in the pasted text;
 * they differ as soon as the text has lines that are no items.
 */
const RESULT_COLUMNS: readonly Column<BulkValidationRow>[] = [
  ['#', (_, at) => datum(at + 1)],
  ['Line', opener],
  ['Status', status],
  ['Checks', ({ details }) => checkRows(details, { compact: true })],
  ['Root', ({ details }) => datum(details?.rootName || 'N/A')],
  ['Parts', ({ details }) => partsCount(details)],
  ['Error', (row) => marked(ORANGE, ...findingsIn(errorCellOf(row)))],
];

function resultRow(cells: readonly HTMLElement[], at: number, inspect: () => void): HTMLElement {
  const data = { bulkRowId: rowId(at), resultIdx: String(at) };
  const element = make('tr', { title: 'Click to open modal details', data }, ...cells);
  // The opener has no listener of its own: its click, also when made by keyboard, bubbles up to
  // the row and is handled here once.
  element.addEventListener('click', inspect);
  return element;
}

function missingPartsSummary(rows: readonly BulkValidationRow[]): Piece {
  // Keeps only rows that lack parts; the new objects also assure the columns below that the
  // details are not null.
  const items = rows.flatMap(({ lineNumber, details }) =>
    details?.missingParts.length ? { lineNumber, details } : [],
  );
  if (!items.length) return null;
  // This list keeps repeats and the next one does not: if one item lacks "5" and "12:7" and
  // another lacks "5", the summary says 3 missing parts and 2 unique.
  const all = items.flatMap(({ details }) => details.missingParts.map(missingPartKey));
  const keys = sortedDistinctKeys(all);
  const caption = `Missing Part Serials (${keys.length} unique):`;
  // The keys are copied one to a line, though the box shows them separated by commas.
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
    table('Missing Parts', items, MISSING_COLUMNS, (_row, _at, cells) => make('tr', {}, ...cells)),
  );
}

interface IncompleteItem {
  readonly lineNumber: number;
  readonly details: SerialValidationDetails;
}

/**
 * Only a root serial that is null or undefined becomes N/A; a serial of 0 would still be shown.
 */
const MISSING_COLUMNS: readonly Column<IncompleteItem>[] = [
  ['Line', ({ lineNumber }) => datum(lineNumber)],
  ['Root', ({ details }) => datum(details.rootName)],
  ['Root Serial', ({ details }) => datum(details.rootSerial ?? 'N/A')],
  ['Parts Found', ({ details }) => partsCount(details)],
  ['Missing Parts', ({ details }) => make('div', {}, ...details.missingParts.map(missingPart))],
];

/**
 * A part of the item's own type reads like "Part #3: Serial 5", one of another type like "Part #3:
 * Root 12:7".
 */
const missingPart = (part: SerialValidationDetails['missingParts'][number]) =>
  make('div', {
    text: `Part #${part.index}: ${part.rootSerial === null ? 'Serial' : 'Root'} ${missingPartKey(part)}`,
  });
