import { expect, test } from 'vitest';
import { readPastedItems } from './pasted_items';

const LINE = '6, 0, 1, 12| 2, 1358|| {3} {8}| "c", 70|';

test.each([
  [
    'objects decide alone',
    `[{ code: '@UgA\`b' }, { code: '${LINE}' }, { code: "x" }]\n@UgOther`,
    ['@UgA`b', LINE],
  ],
  ['an object over several lines', `{ code: '' },\n{ code: \`\n  @UgAAA\n\` }`, ['@UgAAA']],
  ['a skin in double quotes', `code: ${JSON.stringify(LINE)}`, [LINE]],
  ['YAML before bare lines', `@UgOther\n  - serial: '@UgAAA/x' # mine\n    serial: @UgA|B`, ['@UgAAA/x']],
  [
    'lines, twice the same',
    `# @UgNote\n@UgAAA'\r\n@UgAAA\n@UgAA\n${LINE} @UgCCC`,
    ['@UgAAA', '@UgAAA', LINE],
  ],
  [
    'several in a line',
    `@UgAAA @UgBBB,\n'@UgCCC','@UgA|B'\t@UgDDD`,
    ['@UgAAA', '@UgBBB', '@UgCCC', '@UgDDD'],
  ],
  ['items with their names', `1. @UgAAA\nVex 2: ${LINE}\nZed:'@UgBBB'`, ['@UgAAA', LINE, '@UgBBB']],
  ['an item-code line with its serial', `${LINE}@UgAAA`, [LINE]],
  ['several item-code lines in one', `${LINE} ${LINE}`, [LINE, LINE]],
  ['nothing', '259 , 0, 1, 50|', []],
])('a pasted list: %s', (_name, text, items) => {
  expect(readPastedItems(text)).toEqual(items);
});
