// @vitest-environment happy-dom
import { beforeAll, expect, it } from 'vitest';
import { make } from './elements';
import { keepCodesApart } from './pasted_codes';

/**
 * One field serves all cases, so `paste` must set its text and selection anew each time.
 */
const field = make('textarea');

/**
 * Leaves the caret behind the text, so that a line break and the code inserted next follow each
 * other.
 */
function insert(text: string): void {
  const { value, selectionStart: start, selectionEnd: end } = field;
  field.value = value.slice(0, start) + text + value.slice(end);
  field.setSelectionRange(start + text.length, start + text.length);
}

beforeAll(() => {
  keepCodesApart(field);
  // Stands in for the browser's command: it inserts at the field's selection, and its `true` lets
  // the listeners go on as after a success.
  document.execCommand = (_command, _ui, text = '') => {
    insert(text);
    return true;
  };
});

/** Puts a text in the place of what stands between the marks, as browsers do. */
function paste(box: string, data: string, event: Event): string {
  field.value = box.replace(/[«»]/g, '');
  field.setSelectionRange(box.indexOf('«'), box.indexOf('»') - 1);
  // A cancelled event means that the listener has inserted the text itself.
  if (field.dispatchEvent(event)) insert(data);
  return field.value;
}

const LINE = '7, 0, 1, 70| 2, 1234|| {12}|';

it.each([
  ['an empty box', '«»', '@Unew', '@Unew'],
  ['the end of the only line', '@Uone«»', '@Unew', '@Uone\n@Unew'],
  ['the middle of a code', '@Uo«»ne\n@Utwo', '@Unew', '@Uone\n@Unew\n@Utwo'],
  ['the start of a code', '@Uone\n«»@Utwo', '@Unew', '@Uone\n@Utwo\n@Unew'],
  ['an empty line', '@Uone\n«»\n@Utwo', '@Unew', '@Uone\n@Unew\n@Utwo'],
  ['a part of a code', '@U«on»e', '@Unew', '@Uone\n@Unew'],
  ['a line', '«@Uone»\n@Utwo', '@Unew', '@Unew\n@Utwo'],
  ['a line with its break, as by a triple click', '«@Uone\n»@Utwo', '@Unew', '@Unew\n@Utwo'],
  ['everything', '«@Uone\n@Utwo»', '@Unew', '@Unew'],
  ['a part of a line and the whole next one', '@U«one\n@Utwo»', '@Unew', '@Uone\n@Unew'],
  ['an item-code line', `7, 0,«» 1, 70| 2|`, LINE, `7, 0, 1, 70| 2|\n${LINE}`],
  ['a code, in backticks', '@Uo«»ne', '`@Unew`', '@Uone\n`@Unew`'],
  ['a code, several with a last line break', '@Uo«»ne\n@Utwo', '@Ua\n@Ub\n', '@Uone\n@Ua\n@Ub\n\n@Utwo'],
  ['a name, where a word stays a word', 'My «old» gun', 'new', 'My new gun'],
  ['a code, where a piece of one stays a piece', '@Uo«»ne', 'x@Uy', '@Uox@Uyne'],
])('pastes into %s', (_place, box, data, after) => {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text', data);
  expect(paste(box, data, new ClipboardEvent('paste', { clipboardData }))).toBe(after);
  // The same from the keyboard of a phone.
  const typed = new InputEvent('beforeinput', { data, inputType: 'insertText', cancelable: true });
  // This event has to be cancelable: otherwise `dispatchEvent` would return true despite
  // `preventDefault`, and the text would go in twice.
  expect(paste(box, data, typed)).toBe(after);
});
