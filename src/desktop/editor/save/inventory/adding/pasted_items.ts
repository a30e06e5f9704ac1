import { codeFieldsIn } from '../../../serial/code_fields';
import { isSaveSerial } from '../../text/item_edits';

const LINE_HEAD = /^\d+,\s*\d+,\s*\d+,\s*\d+\|/;

/** What stands before an item on its line, such as its name or its number in a list. */
export const NAME_BEFORE = /^(?!#|\/\/)[^@|]*?[\s:](?=['"]?(?:@Ug|\d+,\s*\d+,\s*\d+,\s*\d+\|))/;

/** Where the next item-code line begins that was pasted behind another one. */
const NEXT_LINE = /(?<=\|)\s+(?=\d+,\s*\d+,\s*\d+,\s*\d+\|)/;

/** Whether a text is meant as a serial, sound or not. Any other is taken for an item-code line. */
export const looksLikeSerial = (text: string) => text.startsWith('@Ug');

/** The serials in a line, one or several with blanks or commas between them. */
const serialsIn = (line: string) => line.split(/[\s,'"]+/).filter(isSaveSerial);

/** The serial that a text begins with, without its closing quote. */
function leadingSerial(text: string): string[] {
  const serial = /^\S*/.exec(text)![0].replace(/['"]+$/, '');
  return isSaveSerial(serial) ? [serial] : [];
}

const codeValues = (text: string) =>
  codeFieldsIn(text).filter((code) => looksLikeSerial(code) || LINE_HEAD.test(code));

const serialValues = (text: string) =>
  [...text.matchAll(/serial:\s*['"]?(@Ug\S*)/g)].flatMap(([, value]) => leadingSerial(value!));

const bareLines = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => !/^(#|\/\/)/.test(line))
    .map((line) => line.replace(NAME_BEFORE, ''))
    .flatMap((line) =>
      LINE_HEAD.test(line) ? line.split('@')[0]!.trim().split(NEXT_LINE) : serialsIn(line),
    );

/** The serials and item-code lines in a pasted text, in its order. The first form that is found decides alone. */
export function readPastedItems(text: string): string[] {
  for (const read of [codeValues, serialValues, bareLines]) {
    const items = read(text);
    if (items.length > 0) return items;
  }
  return [];
}
