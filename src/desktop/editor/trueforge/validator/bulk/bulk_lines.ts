/** The text of the bulk validator: which of its lines are items, and what a run or a card's button makes of them. */
import { breather } from '../../../../../shared/time';
import { isBase85Format } from '../../../serial/serial_calls';

/** An item as it was pasted. */
export interface BulkSerialLine {
  readonly serial: string;
  /** Its line, counted from 1 at the first line that is not blank. */
  readonly lineNumber: number;
  readonly format: 'base85' | 'deserialized';
}

/** The entry of a save, `serial: '@Ug…'`, in any of its spellings: what stands before the value, and the rest. */
const SERIAL_ENTRY = /^(.*?serial\s*[:=]\s*)(.*)$/is;

/** A text in quotes, unless it is the key of an item type with which a line begins. */
const QUOTED = /^(['"])(.*?)\1(?!\s*,\s*\d)/;

function entryValue(rest: string): string {
  const value = (QUOTED.exec(rest)?.[2] ?? rest.replace(/^'/, '')).trim();
  // A serial has no blanks: what follows one is a note.
  return value.startsWith('@U') ? value.split(/\s/, 1)[0]! : value;
}

/** The item that a line holds; empty for structure, notes and blank lines. */
function serialOf(line: string): string {
  const text = line.trim();
  const rest = SERIAL_ENTRY.exec(text)?.[2];
  if (rest !== undefined) return entryValue(rest);
  return /^[@\d]|[|{]/.test(text) ? text : '';
}

const SHORTEST_SERIAL = 10;

/** How long a run works between two breaths, in ms. Shorter than usual: the first item of each kind takes several. */
export const SLICE = 5;

/** The items of a pasted list or of a piece of a save. A long text is read in slices. */
export async function extractSerialsFromInput(text: string): Promise<BulkSerialLine[]> {
  const found: BulkSerialLine[] = [];
  const breathe = breather(SLICE);
  for (const [at, line] of text.trim().split('\n').entries()) {
    const serial = serialOf(line);
    const isSerial = (serial.startsWith('@Ug') && serial.length >= SHORTEST_SERIAL) || isBase85Format(serial);
    if (serial) found.push({ serial, lineNumber: at + 1, format: isSerial ? 'base85' : 'deserialized' });
    await breathe();
  }
  return found;
}

/**
 * The text with a new line in the place of an item, which may stand there decoded or as its serial. Null when the
 * item is gone: the user may have edited the text since the run, so `place`, from 0, only says where to look first.
 */
export function withItemReplaced(
  text: string,
  place: number,
  forms: readonly string[],
  replacement: string,
): string | null {
  const lines = text.split('\n');
  const holdsItem = (line = '') => forms.includes(serialOf(line));
  const at = holdsItem(lines[place]) ? place : lines.findIndex(holdsItem);
  if (at < 0) return null;
  return lines.with(at, (SERIAL_ENTRY.exec(lines[at]!)?.[1] ?? '') + replacement).join('\n');
}

/** The text with its failed items below the others. Lines that are no items stay where they are. */
export function withFailsAtEnd(
  text: string,
  items: readonly { readonly place: number; readonly valid: boolean }[],
): string {
  const lines = text.split('\n');
  const moved = items.toSorted((a, b) => Number(b.valid) - Number(a.valid)).map(({ place }) => lines[place]!);
  for (const [at, { place }] of items.entries()) lines[place] = moved[at]!;
  return lines.join('\n');
}
