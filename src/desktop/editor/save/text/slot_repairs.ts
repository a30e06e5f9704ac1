/**
 * Slots of the backpack that somebody has typed or pasted into the text become slots like the others, whatever their
 * indentation and quotes. One in the column of "backpack:" would else end the backpack and take all that follow into
 * itself.
 */
import { changedStretch } from '../../yaml/changed_stretch';
import type { Splice } from '../../yaml/splices';
import { type Block, columnOf, writtenValue } from './blocks';
import type { SaveOutline } from './outline';
import { EMPTY_VALUE } from './splices';

const SLOT = /^(["']?)slot[_ ]*\d+\1 *:(?=\s|$)/i;
const MEMBER = /^(["']?)(serial|flags|state_flags)\1 *:/;
const KEY = /^(?:'[^']*'|"[^"]*"|[^\s#'"[{-][^:]*) *:(?=\s|$)/;
/** What follows a key whose value goes on below: a record or list, a text of several lines, or open brackets or quotes. */
const OPEN_VALUE = /^\s*(?:!\S*\s*)?(?:[|>][-+\d]*|[[{][^\]}]*|'[^']*|"[^"]*)?(?:\s+#.*|\s*)$/;
const SERIAL_VALUE = /^(\s*)(['"]*)(@?Ug[^\s'"]{3,})(['"]*)\s*(?:\s#.*)?$/;

interface Line {
  readonly start: number;
  /** How many blanks and tabs come first. */
  readonly column: number;
  /** What follows them. */
  readonly text: string;
  readonly hasTabs: boolean;
  /** Whether somebody has written it since the slots were last put in order. */
  readonly isNew: boolean;
}

/** A line together with what its place depends on. Without a slot and a holder, it stays where it is. */
interface Place {
  readonly line: Line;
  /** The first line of its slot. */
  readonly slot?: Line;
  /** Stands in the column of all keys of the slot, if they are in order. */
  readonly firstKey?: Line;
  /** The key whose value goes on in this line. */
  readonly holder?: Place;
}

/**
 * Puts such slots right. What is right already stays, and so does every line that is no part of a slot. The text that
 * was there before helps to tell these apart. Somebody may still type at the `cursor`, so his line keeps its value: a
 * quote behind the cursor would get into whatever he writes next.
 */
export function repairSlots(
  { text, sections: { backpack } }: SaveOutline,
  before: string,
  cursor?: number,
): Splice[] {
  const value = backpack ? writtenValue(text, backpack) : '';
  if (!backpack || !EMPTY_VALUE.test(value)) return [];
  const places = placesOf(linesBelow(text, backpack, before), columnOf(backpack));
  const slots = places.flatMap(({ line, slot }) => (line === slot ? line : []));
  if (!slots.length) return [];
  const emptied = value ? [{ from: backpack.valueStart - 1, to: backpack.valueEnd, insert: '' }] : [];
  const slotColumn = usualColumn(slots, backpack);
  const typedIn = cursor === undefined ? undefined : text.lastIndexOf('\n', cursor - 1) + 1;
  return [
    ...emptied,
    ...places.flatMap((place) => {
      const { line, slot } = place;
      const column = columnFor(place, slotColumn);
      // Tabs may belong to a text of several lines.
      if (!slot && column === line.column) return [];
      const isComplete = slot && isMember(line) && line.start !== typedIn;
      return [...indent(line, column), ...(isComplete ? correctValue(line) : [])];
    }),
  ];
}

const isSlot = (line: Line) => SLOT.test(line.text);
const isMember = (line: Line) => MEMBER.test(line.text);

/** Whether the value of a line's key goes on below it. */
function isOpen({ text }: Line): boolean {
  const key = KEY.exec(text)?.[0];
  return key !== undefined && OPEN_VALUE.test(text.slice(key.length));
}

/** Whether a key that stands too far out is part of a slot: an item's usual ones are, and others that are new. */
const isStray = (line: Line, firstKey: Line | undefined) =>
  isMember(line) || (line.isNew && line.column === firstKey?.column && !isOpen(line));

/** The lines up to the next section. Their indentation alone does not tell, for it may be what is wrong. */
function linesBelow(text: string, backpack: Block, before: string): Line[] {
  const lines: Line[] = [];
  const change = changedStretch(before, text);
  const changeEnd = change.from + change.insert.length;
  let firstKey: Line | undefined;
  for (let start = backpack.bodyStart; start < text.length; ) {
    const end = text.indexOf('\n', start) + 1 || text.length;
    const written = text.slice(start, end).trimEnd();
    const column = written.search(/\S/);
    const line = {
      start,
      column,
      text: written.slice(column),
      hasTabs: written.lastIndexOf('\t', column) >= 0,
      isNew: end > change.from && start < changeEnd,
    };
    start = end;
    if (column < 0) continue;
    const isOutside = column <= columnOf(backpack) && /^[^#].*:/.test(line.text);
    if (/^["']?unknown_items/i.test(line.text)) break;
    if (isSlot(line)) firstKey = undefined;
    else if (isOutside && !isStray(line, firstKey)) break;
    else if (line.text[0] !== '#') firstKey ??= line;
    lines.push(line);
  }
  return lines;
}

/** Finds the slots, and what belongs to each. */
function placesOf(lines: readonly Line[], backpackColumn: number): Place[] {
  const lastSlot = lines.findLastIndex(isSlot);
  let slot: Line | undefined;
  let firstKey: Line | undefined;
  let holder: Place | undefined;
  return lines.map((line, at) => {
    const { column, text, hasTabs } = line;
    if (holder && isValueOf(holder.line, line)) return { line, holder };
    holder = undefined;
    if (isSlot(line)) {
      slot = line;
      firstKey = undefined;
      return { line, slot };
    }
    if (text[0] === '#') return { line };
    // Behind the last slot, a key in an outer column may belong to what surrounds the backpack.
    const isOutside =
      at > lastSlot && firstKey && firstKey.column !== column && column <= backpackColumn && !hasTabs;
    if (slot && (isOutside || (column <= slot.column && !isStray(line, firstKey)))) slot = undefined;
    firstKey ??= line;
    const place: Place = slot ? { line, slot, firstKey } : { line };
    if (isOpen(line)) holder = place;
    return place;
  });
}

/** Whether a line goes on with the value of a key. An item's own keys hold no others. */
const isValueOf = (key: Line, line: Line) =>
  (line.column > key.column || (line.column === key.column && line.text[0] === '-')) &&
  !(isMember(key) && isMember(line));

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

/** Where a line is to begin. */
function columnFor({ line, slot, firstKey, holder }: Place, slotColumn: number): number {
  if (holder) return line.column + columnFor(holder, slotColumn) - holder.line.column;
  if (!slot) return line.column;
  if (!firstKey) return slotColumn;
  if (!isMember(line) && !KEY.test(line.text)) return line.column + slotColumn - slot.column;
  const isInPlace = slot.column === slotColumn && firstKey.column > slotColumn;
  return isInPlace ? firstKey.column : slotColumn + 2;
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
