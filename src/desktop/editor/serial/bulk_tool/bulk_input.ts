/** Finds serials and item-code lines in pasted text. */
import { codeFieldsIn } from '../code_fields';

const LINE_HEADER = /^\d+,\s*\d+,\s*\d+,\s*\d+\|/;
const SERIAL = /^@Ug[A-Za-z\d+/=!$%&*@()[\]{}~^_<>?#;`-]{7,}$/;

/** Whether an entry is a serial; all others are item-code lines. */
export const isSerialEntry = (entry: string) => entry.startsWith('@Ug');

/** The serial with which a text begins, without a closing quote; none when it is too short or has stray characters. */
function leadingSerial(text: string): string[] {
  const serial = text.split(/\s/, 1)[0]!.replace(/['"]+$/, '');
  return SERIAL.test(serial) ? [serial] : [];
}

/** Records like `{ code: '@Ug…' }`. */
const objectForm = (text: string) =>
  codeFieldsIn(text).filter((value) => isSerialEntry(value) || LINE_HEADER.test(value));

/** The entries of a save. */
const serialFields = (text: string) =>
  [...text.matchAll(/serial:\s*['"]?(@Ug\S*)/g)].flatMap(([, value]) => leadingSerial(value!));

const lineByLine = (text: string) =>
  text.split('\n').flatMap((written) => {
    const line = written.trim();
    return LINE_HEADER.test(line) ? [line.split('@', 1)[0]!.trim()] : leadingSerial(line);
  });

/** The entries of the first form in which the text has any, in their order. */
export function parseBulkInput(text: string): string[] {
  for (const form of [objectForm, serialFields, lineByLine]) {
    const entries = form(text);
    if (entries.length) return entries;
  }
  return [];
}
