/** Items as users paste them: bare, in quotes, with their names, as records, or with the key that they have in a save. */
import { isSaveSerial } from '../save/text/item_edits';
import { isWhole } from './base85';
import { codeFieldsIn } from './code_fields';
import { holdsSeveralItems } from './serial_calls';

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
  const goesOn = /^\s*[{"]|\n.*@Ug/s.test(line.slice(end));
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

/** The serials and item-code lines in a pasted text, in its order. The first form that is found decides alone. */
export function readPastedItems(text: string): string[] {
  const lines = text.split('\n');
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

/** The beginning of an item-code line that stands alone, which may be broken over several lines. */
const BARE_LINE = /^\s*(\d+\s*,|"[^"|]+"\s*,\s*\d)/;

/** A serial at the end of a line. It may go on below, unless backticks close it. */
const OPEN_SERIAL = /@Ug\S*[^`\s]$|(?<!`)@Ug\S+$/;

/** What stands below a serial and is hardly its rest: nothing, a word, a level, somebody's name, or a rule like ```. */
const HARDLY_REST = /^(@?[a-z]*\d*!*$|(\W)\2+$)/i;

/** Mails break lines, and no earlier than after so many signs. Most serials are shorter: what stands below is a note. */
const NARROWEST = 60;

/** Whether a line is the rest of a serial that was broken at a width. */
function isRest(line: string, begun: string, width: number): boolean {
  if (width < NARROWEST || !isSaveSerial(begun + line) || /^`*@Ug/.test(line)) return false;
  // Only the last line is shorter, and mostly the serial is whole either with it or without it.
  const isWholeAlone = isWhole(begun);
  const isTold = line.length < width && isWholeAlone !== isWhole(begun + line);
  return isTold ? !isWholeAlone : !HARDLY_REST.test(line);
}

/** A text with its serials whole that were broken over several lines. */
function withWholeSerials(text: string): string {
  const lines: string[] = [];
  let width = 0;
  for (const line of text.split('\n').map((each) => each.trim())) {
    const begun = OPEN_SERIAL.exec(lines.at(-1) ?? '')?.[0];
    if (begun && isRest(line, begun, width)) lines.push(lines.pop() + line);
    else {
      lines.push(line);
      width = line.length;
    }
  }
  return lines.join('\n');
}

/** An item-code line without what follows it, and whole if it was broken over several lines. */
function wholeLine(text: string): string {
  const line = withoutName(text);
  return holdsSeveralItems(line) ? line : line.replace(/\s*\n\s*/g, ' ');
}

/** The item in a pasted text, or several, each on a line. Text without an item comes back as it is. */
export function pastedItem(text: string): string {
  if (BARE_LINE.test(text)) return wholeLine(text);
  const items = readPastedItems(withWholeSerials(text));
  const line = text.replace(NAME_BEFORE, '');
  return items.length === 1 && BEGINS_LINE.test(line) ? wholeLine(line) : items.join('\n') || text;
}
