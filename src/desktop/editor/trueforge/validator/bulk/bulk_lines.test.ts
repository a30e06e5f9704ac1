/*
 * Checks the text side of the bulk validator: finding items in pasted text, putting a new line in
 * an item's place, and moving failed items down. The last test covers the order of missing part
 * keys.
 */
import { expect, test } from 'vitest';
import { extractSerialsFromInput, withFailsAtEnd, withItemReplaced } from './bulk_lines';
import { sortedDistinctKeys } from './bulk_rows';

const SERIAL = '@Ugr$ZCm/&tH!t{1gK#x';
const LINE = '9, 0, 1, 50|| {1}| "c", 70|';
/**
 * The break takes the place of the space before the first part, so joining the two lines has to
 * give LINE again.
 */
const BROKEN = LINE.replace(' {1}', '\n{1}');

test.each([
  [`  serial: '${SERIAL}'`, SERIAL, 'base85'],
  [`inputSerial = "${SERIAL}",`, SERIAL, 'base85'],
  [`serial: ${SERIAL} # my best gun`, SERIAL, 'base85'],
  [`serial: '${LINE}'`, LINE, 'deserialized'],
  [`serial: ${LINE}`, LINE, 'deserialized'],
  ['SERIAL: "JAK_SG", 0, 1, 50|| {1}|', '"JAK_SG", 0, 1, 50|| {1}|', 'deserialized'],
  [`${SERIAL}\r`, SERIAL, 'base85'],
  [LINE, LINE, 'deserialized'],
  [BROKEN, LINE, 'deserialized'],
])('finds the item of %s', async (line, serial, format) => {
  const text = `\n\nbackpack:\n  slot_0:\n${line}\n  serial: ''\n# a note`;
  expect(await extractSerialsFromInput(text)).toEqual([{ serial, lineNumber: 3, format }]);
});

test.each([
  ['in its place', `${LINE}\n${LINE}`, `${LINE}\nnew`],
  ['where the user has moved it', `${LINE}\n1, other`, 'new\n1, other'],
  ['behind its key, as a serial', `slot_0:\n  serial: '${SERIAL}'`, 'slot_0:\n  serial: new'],
  ['behind its name', `Vex: ${SERIAL}`, 'Vex: new'],
  ['that was broken over two lines', `note\nVex: ${BROKEN}\nnote`, 'note\nVex: new\n\nnote'],
  ['nowhere when it is gone', '1, one\n2, other', null],
])('replaces an item %s', (_, text, replaced) => {
  expect(withItemReplaced(text, 1, [SERIAL, LINE], 'new')).toBe(replaced);
});

test('sorts failed items below the others, around the lines that are none', () => {
  // Places 0 and 3 fail, 2 and 4 are valid; place 1, the note, is not listed and so must not move.
  const items = [0, 2, 3, 4].map((place, at) => ({ place, valid: at % 2 === 1 }));
  expect(withFailsAtEnd('bad1\nnote\ngood1\nbad2\ngood2', items)).toBe('good1\nnote\ngood2\nbad1\nbad2');
});

test('lists missing parts once, by their first number', () => {
  // "12:7" stays before "12:3" because only the first numbers are compared and ties keep their
  // order.
  expect(sortedDistinctKeys(['12:7', '5', '12:3', '5'])).toEqual(['5', '12:7', '12:3']);
});
