/**
 * Slots of the backpack that somebody has typed or pasted into the text become slots like the others, whatever their
 * indentation and quotes. One in the column of "backpack:" would else end the backpack and take all that follow into
 * itself.
 */
import { type Block, columnOf, writtenValue } from './blocks';
import type { SaveOutline } from './outline';
import { EMPTY_VALUE, type Splice } from './splices';

const SLOT = /^(["']?)slot[_ ]*\d+\1 *:(?=\s|$)/i;
const MEMBER = /^(["']?)(serial|flags|state_flags)\1 *:/;
const KEY = /^(?:'[^']*'|"[^"]*"|[^\s#'"[{-][^:]*) *:(?=\s|$)/;
/** What follows a key whose value goes on below: a record or list, a text of several lines, or open brackets. */
const OPEN_VALUE = /^\s*(?:!\S*\s*)?(?:[|>][-+\d]*|[[{][^\]}]*)?\s*(?:#.*)?$/;
const SERIAL_VALUE = /^(\s*)(['"]*)(@?Ug[^\s'"]{3,})(['"]*)\s*(?:\s#.*)?$/;

interface Line {
  readonly start: number;
  /** How many blanks and tabs come first. */
  readonly column: number;
  /** What follows them. */
  readonly text: string;
  readonly hasTabs: boolean;
}

/** Puts such slots right. What is right already stays, and so does every line that is no part of a slot. */
export function repairSlots({ text, sections: { backpack } }: SaveOutline): Splice[] {
  const value = backpack ? writtenValue(text, backpack) : '';
  if (!backpack || !EMPTY_VALUE.test(value)) return [];
  const lines = linesBelow(text, backpack);
  const slots = lines.filter(isSlot);
  if (!slots.length) return [];
  const emptied = value ? [{ from: backpack.valueStart - 1, to: backpack.valueEnd, insert: '' }] : [];
  const end = lines.findLastIndex(isSlot);
  return [
    ...emptied,
    // Behind the last slot, a key in an outer column may belong to what surrounds the backpack.
    ...repairLines(lines, usualColumn(slots, backpack), (at) => (at > end ? columnOf(backpack) : -1)),
  ];
}

const isSlot = (line: Line) => SLOT.test(line.text);

/** The lines up to the next section. Their indentation alone does not tell, for it may be what is wrong. */
function linesBelow(text: string, backpack: Block): Line[] {
  const lines: Line[] = [];
  for (let start = backpack.bodyStart; start < text.length; ) {
    const end = text.indexOf('\n', start) + 1 || text.length;
    const written = text.slice(start, end).trimEnd();
    const column = written.search(/\S/);
    const line = {
      start,
      column,
      text: written.slice(column),
      hasTabs: written.lastIndexOf('\t', column) >= 0,
    };
    start = end;
    if (column < 0) continue;
    const isOutside = column <= columnOf(backpack) && /^[^#].*:/.test(line.text);
    if (/^["']?unknown_items/i.test(line.text) || (isOutside && !isSlot(line) && !MEMBER.test(line.text)))
      break;
    lines.push(line);
  }
  return lines;
}

/** The column of most slots. */
function usualColumn(slots: readonly Line[], backpack: Block): number {
  const counts = new Map<number, number>();
  for (const { column } of slots)
    if (column > columnOf(backpack)) counts.set(column, (counts.get(column) ?? 0) + 1);
  return [...counts].reduce(
    (most, each) => (each[1] > most[1] ? each : most),
    [columnOf(backpack) + 2, 0],
  )[0];
}

function repairLines(
  lines: readonly Line[],
  slotColumn: number,
  outerColumn: (at: number) => number,
): Splice[] {
  let slot: { column: number; firstKey?: Line } | undefined;
  /** A key of that slot, whose lines go where it goes. */
  let holder: { column: number; shift: number } | undefined;
  return lines.flatMap((line, at) => {
    const { column, text } = line;
    if (holder && (column > holder.column || (column === holder.column && text[0] === '-')))
      return indent(line, column + holder.shift);
    holder = undefined;
    if (isSlot(line)) {
      slot = { column };
      return indent(line, slotColumn);
    }
    if (!slot || text[0] === '#') return [];
    const isMember = MEMBER.test(text);
    const isOutside =
      slot.firstKey && slot.firstKey.column !== column && column <= outerColumn(at) && !line.hasTabs;
    if (isOutside || (column <= slot.column && !isMember)) {
      slot = undefined;
      return [];
    }
    slot.firstKey ??= line;
    const key = KEY.exec(text)?.[0];
    if (!isMember && !key) return indent(line, column + slotColumn - slot.column);
    const isInPlace = slot.column === slotColumn && slot.firstKey.column > slotColumn;
    const target = isInPlace ? slot.firstKey.column : slotColumn + 2;
    if (!isMember && OPEN_VALUE.test(text.slice(key!.length))) holder = { column, shift: target - column };
    return [...indent(line, target), ...(isMember ? correctValue(line) : [])];
  });
}

function indent({ start, column, hasTabs }: Line, target: number): Splice[] {
  const head = start + column;
  if (hasTabs) return [{ from: start, to: head, insert: ' '.repeat(target) }];
  // The line keeps its beginning, by which its item is known.
  if (target > column) return [{ from: head, to: head, insert: ' '.repeat(target - column) }];
  return target < column ? [{ from: head - column + target, to: head, insert: '' }] : [];
}

/** A serial begins with a sign that no text without quotes may begin with. */
function correctValue({ start, column, text }: Line): Splice[] {
  const colon = text.indexOf(':') + 1;
  const from = start + column + colon;
  const value = text.slice(colon);
  const blank = /^\S/.test(value) ? [{ from, to: from, insert: ' ' }] : [];
  const [, blanks = '', opening = '', serial = '', closing = ''] = SERIAL_VALUE.exec(value) ?? [];
  const isCorrect = opening === closing && (opening.length === 1 || (!opening && serial[0] !== '@'));
  if (!text.includes('serial') || !serial || isCorrect) return blank;
  const [first, last] = [from + blanks.length, from + blanks.length + opening.length + serial.length];
  // Two edits leave a cursor between them where it is.
  return [
    ...blank,
    { from: first, to: first + opening.length, insert: "'" },
    { from: last, to: last + closing.length, insert: "'" },
  ];
}
