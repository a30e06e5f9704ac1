/** Items as users paste them: bare, in quotes, behind a name, or with the key that they have in a save. */
import { NAME_BEFORE } from '../../save/inventory/adding/pasted_items';
import { holdsSeveralItems } from '../../serial/serial_calls';

/** The entry of a save, `serial: '@Ug…'`, in any of its spellings: what stands before the value, and the rest. */
export const SERIAL_ENTRY = /^(.*?serial["']?\s*[:=]\s*)(.*)$/is;

/** A text in quotes, unless it is the key of an item type with which a line begins. */
const QUOTED = /^(['"])(.*?)\1(?!\s*,\s*\d)/;

function entryValue(rest: string): string {
  return withoutNote((QUOTED.exec(rest)?.[2] ?? rest.replace(/^'/, '')).trim());
}

/** A serial has no blanks: what follows one is a note. Nor does it end with a mark of the sentence around it. */
const withoutNote = (item: string) =>
  item.startsWith('@U') ? item.split(/\s/, 1)[0]!.replace(/[.,:'"]+$/, '') : item;

/** The item that a line holds; empty for structure, notes and blank lines. */
export function itemOfLine(line: string): string {
  const text = line.trim();
  const rest = SERIAL_ENTRY.exec(text)?.[2];
  if (rest !== undefined) return entryValue(rest);
  const quoted = QUOTED.exec(text)?.[2]?.trim() ?? '';
  if (/^@U|\|/.test(quoted)) return quoted;
  const named = text.replace(NAME_BEFORE, '');
  if (named !== text && !holdsSeveralItems(named)) return entryValue(named);
  return /^[@\d]|[|{]/.test(text) ? text : '';
}

/** The beginning of an item that stands alone, which may be broken over several lines. */
const BARE = /^(@|\d+\s*,|"[^"|]+"\s*,\s*\d)/;

/** Pasted text without what stands around its items in a save. Text without an item comes back as it is. */
export function pastedItem(text: string): string {
  const items = BARE.test(text) ? [] : text.split('\n').map(itemOfLine).filter(Boolean);
  return items.join('\n') || text;
}
