/** The text of the bulk validator: which of its lines are items, and what a run or a card's button makes of them. */
import { breather } from '../../../../../shared/time';
import { itemOfLine, leadOf, wholeLines } from '../../../serial/pasted_items';
import { isBase85Format } from '../../../serial/serial_calls';

/** An item as it was pasted. */
export interface BulkSerialLine {
  readonly serial: string;
  /** Its line, counted from 1 at the first line that is not blank. */
  readonly lineNumber: number;
  readonly format: 'base85' | 'deserialized';
}

const SHORTEST_SERIAL = 10;

/** How long a run works between two breaths, in ms. Shorter than usual: the first item of each kind takes several. */
export const SLICE = 5;

/** The items of a pasted list or of a piece of a save. A long text is read in slices. */
export async function extractSerialsFromInput(text: string): Promise<BulkSerialLine[]> {
  const found: BulkSerialLine[] = [];
  const breathe = breather(SLICE);
  for (const [at, line] of wholeLines(text.trim()).entries()) {
    const serial = itemOfLine(line);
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
  const lines = wholeLines(text);
  const holdsItem = (line = '') => forms.includes(itemOfLine(line));
  const at = holdsItem(lines[place]) ? place : lines.findIndex(holdsItem);
  if (at < 0) return null;
  return lines.with(at, leadOf(lines[at]!) + replacement).join('\n');
}

/** The text with its failed items below the others. Lines that are no items stay where they are. */
export function withFailsAtEnd(
  text: string,
  items: readonly { readonly place: number; readonly valid: boolean }[],
): string {
  const lines = wholeLines(text);
  const moved = items.toSorted((a, b) => Number(b.valid) - Number(a.valid)).map(({ place }) => lines[place]!);
  for (const [at, { place }] of items.entries()) lines[place] = moved[at]!;
  return lines.join('\n');
}
