import { expect, test } from 'vitest';
import { pastedItem, readPastedItems } from './pasted_items';

const LINE = '6, 0, 1, 12| 2, 1358|| {3} {8}| "c", 70|';
const KEYS = '"JAK_SG", 0, 1, 12|| {3} "part_a" {8}| "c", "Mat01"|';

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
  ['lines with a type, a part and a skin in quotes', `${KEYS}\n"${KEYS}", // mine`, [KEYS, KEYS]],
  [
    'codes as chats quote them',
    `\`@UgAAA\` \`@UgBBB\`\`\nVex: \`${LINE}\`\n\`\`\`@UgCCC\n@UgDDD\`\`\``,
    ['@UgAAA', '@UgBBB`', LINE, '@UgCCC', '@UgDDD'],
  ],
  ['nothing', '259 , 0, 1, 50|', []],
])('a pasted list: %s', (_name, text, items) => {
  expect(readPastedItems(text)).toEqual(items);
});

const WHOLE = '@Ugb-(GfC)wpA_O=9jIfFkXpFD{8e?dHMhcnu00';
const LONG = '@Ugb-tDfC+{XA;19$22qSaGXpfD253x)=LTp@iAUT3jVbY18K5yGo=^icro>ZdfX0+~N)6DM5>J%@8hL^Z(8ObC;sX';
const KEYED = '"JAK_SG", 0, 1, 50| 2, 7|| {1}|';

test.each([
  ["'@UgAAA'", '@UgAAA'],
  ["slot_0:\n  serial: '@UgAAA' # mine\n  flags: 1", '@UgAAA'],
  ['{ "serial": "@UgAAA", "flags": 1 }', '@UgAAA'],
  [`serial: '@UgAAA'\nserial: "@UgBBB"`, '@UgAAA\n@UgBBB'],
  [`'${KEYED}'`, KEYED],
  [KEYED, KEYED],
  ...[' Hellwalker', '\nfor @Mike 50', ' @UgAA{A', ' // mine'].map((behind) => [KEYED + behind, KEYED]),
  [`${KEYED}\n@UgAAA`, `${KEYED}\n@UgAAA`],
  ...['', 'Vex: ', 'Hellwalker\n', '```\n'].map((before) => [
    `${before}${KEYED}\n{2}|\nmy "best"`,
    `${KEYED} {2}|`,
  ]),
  ...[64, 76].map((width) => [LONG.replace(RegExp(`.{${width}}`, 'g'), '$&\n'), LONG]),
  ...['Hellwalker', 'Vex_build', '(modded)', '@Mike'].flatMap((below) => [
    [`${WHOLE}\n${below}`, WHOLE],
    [`\`${WHOLE}\`\n${below}`, WHOLE],
  ]),
  ['@UgAA{A Hellwalker', '@UgAA{A'],
  ...['Hellwalker', 'HellWalker', 'x2', 'Enjoy!', '50', '---', '\nBBB{C'].map((below) => [
    `@UgAA{A\n${below}`,
    '@UgAA{A',
  ]),
  ['Vex: @UgAA{A mine', '@UgAA{A'],
  ['1. @UgAA{A', '@UgAA{A'],
  ['Vex:"@UgAA{A",', '@UgAA{A'],
  [`Vex: '9, 0, 1, 50|| {1}|'`, '9, 0, 1, 50|| {1}|'],
  ['Vex: @UgAA{A @UgBBB', '@UgAA{A\n@UgBBB'],
  ['```\n@UgAA{A\n```', '@UgAA{A'],
  ['`@UgAA{A`\n`@UgBBB`', '@UgAA{A\n@UgBBB'],
  [`Vex 2: ${KEYED.replace('"JAK_SG"', '9')}`, KEYED.replace('"JAK_SG"', '9')],
  ['hello', 'hello'],
])('%j holds %j', (text, item) => {
  expect(pastedItem(text)).toBe(item);
});
