/** Items as users paste them: bare, in quotes, with their names, as records, or with the key that they have in a save. */
import { isSaveSerial } from '../save/text/item_edits';
import { isWhole } from './base85';
import { codeFieldsIn } from './code_fields';

/** How an item-code line begins. Its type may be a key in quotes. */
const HEAD = String.raw`(?:\d+|"[^"|]+"),\s*\d+,\s*\d+,\s*\d+\|`;
const BEGINS_LINE = new RegExp(`^${HEAD}`);

/** What stands before an item on its line, such as its name or its number in a list. */
const NAME_BEFORE = new RegExp(String.raw`^(?!#|//)[^@|]*?[\s:](?=['"\`]*(?:@Ug|${HEAD}))`);

/** Where the next item-code line begins that was pasted behind another one. */
const NEXT_LINE = new RegExp(String.raw`(?<=\|)\s+(?=${HEAD})`);

/** The entry of a save, `serial: '@Ug…'`, in any of its spellings, as far as its value. */
const SERIAL_KEY = /^.*?serial["']?\s*[:=]\s*/i;

/** A text in quotes. The type, parts and skin of an item-code line may be quoted too: the line itself ends at a bar. */
const QUOTED = /^(['"])([^|]*?|.*?[|}])\1(?!\w|\s*,\s*\d)/;

/** Whether a text is meant as a serial, sound or not. Any other is taken for an item-code line. */
export const looksLikeSerial = (text: string) => text.startsWith('@Ug');

/** What stands before the item on its line. */
export const leadOf = (line: string) => (SERIAL_KEY.exec(line) ?? NAME_BEFORE.exec(line))?.[0] ?? '';

const valueIn = (line: string) => line.slice(leadOf(line).length).trim();
const unquoted = (text: string) => QUOTED.exec(text)?.[2]?.trim() ?? text;

/** An item-code line up to its last bar, unless more follows than its name and its serial. */
function withoutName(line: string): string {
  const end = line.lastIndexOf('|') + 1;
  const goesOn = /^\s*[{"]/.test(line.slice(end));
  return line.slice(0, end).includes('||') && !goesOn ? line.slice(0, end) : line;
}

/** A serial without the backticks in which chats show codes. One at its end alone is its own. */
const withoutTicks = (serial: string) => serial.replace(/^(`+)(.*)\1$/, '$2').replace(/^`+|```$/g, '');

/** The items in a piece of text. A serial ends at a blank: what follows is its name, a note or the next one. */
function itemsIn(text: string): string[] {
  const line = unquoted(text.replaceAll('`', ''));
  return BEGINS_LINE.test(line)
    ? line.split('@')[0]!.trim().split(NEXT_LINE).map(withoutName)
    : text
        .split(/[\s,'"]+/)
        .map(withoutTicks)
        .filter(isSaveSerial);
}

const isNote = (line: string) => /^\s*(#|\/\/)/.test(line);

const itemsOf = (lines: readonly string[]) =>
  lines.filter((line) => !isNote(line)).flatMap((line) => itemsIn(valueIn(line.trim())));

/** The widths at which mails break their lines. */
const MAIL_WIDTHS = [64, 72, 76, 78, 80];

/** What stands before each line of a quoted mail. */
const MAIL_QUOTE = /^[\s>]*\s/;

/** Whether the serial that ends a full line goes on in the next one, where a note may stand as well. */
function serialGoesOn(begun: string, next: string, isNextFull: boolean): boolean {
  if (/\s|^`*@Ug/.test(next)) return false;
  const lastItem = (line: string) => itemsOf([line]).at(-1) ?? '';
  const [alone, both] = [lastItem(begun), lastItem(begun + next)];
  if (!looksLikeSerial(alone) || !begun.endsWith(alone) || !both.startsWith(alone)) return false;
  return isNextFull || !isWhole(alone) || (!/^\w+$/.test(next) && isWhole(both));
}

const HOLDS_HEAD = /["\d](?:\s*,\s*\d+){3}\s*\|/;

/** Whether an item-code line goes on below: with anything until a bar has closed its parts, then only up to another bar. */
function partsGoOn(begun: string, next: string): boolean {
  const isPiece = /^[{"\d][^@|]*(\||$)/.test(next) && !HOLDS_HEAD.test(next);
  const isClosed = /\|\|[^|]+\|/.test(begun);
  return HOLDS_HEAD.test(begun) && isPiece && (!isClosed || /\S\|/.test(next));
}

/** The lines of a text. An item that was broken over several stands whole on the first, and the others are blank. */
export function wholeLines(text: string): string[] {
  const lines = text.split('\n').map((line) => line.trimEnd());
  const bare = lines.map((line) => line.replace(MAIL_QUOTE, ''));
  const width = bare.reduce((longest, { length }) => Math.max(longest, length), 0);
  const isFull = (at: number) => MAIL_WIDTHS.includes(width) && bare[at]?.length === width;
  let first = 0;
  for (const [at, line] of bare.entries()) {
    const begun = lines[first]!;
    const isRest = isFull(at - 1) && serialGoesOn(begun, line, isFull(at));
    if (isRest || partsGoOn(begun, line)) {
      lines[first] = begun + (isRest ? '' : ' ') + line;
      lines[at] = '';
    } else if (line) first = at;
  }
  return lines;
}

/** The serials and item-code lines in a pasted text, in its order. The first form that is found decides alone. */
export function readPastedItems(text: string): string[] {
  const lines = wholeLines(text);
  const records = codeFieldsIn(text).filter((code) => looksLikeSerial(code) || BEGINS_LINE.test(code));
  const entries = () => itemsOf(lines.filter((line) => SERIAL_KEY.test(line)));
  return [() => records, entries, () => itemsOf(lines)].reduce<string[]>(
    (found, read) => (found.length ? found : read()),
    [],
  );
}

/** The item that a line of a list holds, sound or not; empty for structure, notes and blank lines. */
export function itemOfLine(line: string): string {
  const value = unquoted(valueIn(line.trim()));
  const isCode = SERIAL_KEY.test(line) || /^[@\d]|[|{]/.test(value);
  return itemsOf([line]).join(' ') || (isCode ? value : '');
}

/** The item in a pasted text, or several, each on a line. Text without an item comes back as it is. */
export const pastedItem = (text: string) => readPastedItems(text).join('\n') || text;
