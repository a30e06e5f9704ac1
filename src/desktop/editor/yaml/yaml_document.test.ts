import { describe, expect, it } from 'vitest';
import { parseYaml, writeYaml } from './yaml_document';

/** A document in the writer's own layout, with everything that is easily lost. */
const SAVE = `state:
  char_name: !tags "\\xC4nne"
  class: Char_DarkSiren
  guid: 00123456789012345678901234567890
  seed: 9007199254740993
  playtime: 1.0
  code: 007
  digits: '0123'
  ids:
    10: ten
    9: nine
  inventory: !tags
    backpack: {}
    slots:
    - serial: '@Ugb>1LfC)wpA_O=90(p!;GXu2'
      flags: 1e2
    - !<a b>
      serial: ''
    - - .5
      - -0
  note: |
    first: line

    last line
  nothing:
  lists: !<odd tag> []
`;

describe('a document', () => {
  it('comes back as it was', () => {
    expect(writeYaml(parseYaml(SAVE))).toBe(SAVE);
  });

  it('changes only where it was changed', () => {
    // biome-ignore lint/suspicious/noExplicitAny: the record is the test's own
    const save = parseYaml(SAVE) as any;
    save.state.code += 1;
    save.state.char_name = 'Anne';
    save.state.inventory = { ...save.state.inventory, backpack: { slot_0: { serial: '@Ug{' } } };
    save.state.inventory.slots.shift();
    delete save.state.note;
    save.state.ids['8'] = 'eight';
    const changed = SAVE.replace('code: 007', 'code: 8')
      .replace('"\\xC4nne"', 'Anne')
      .replace(' {}', "\n      slot_0:\n        serial: '@Ug{'")
      .replace(/ {4}- serial: '@.*\n.*\n/, '')
      .replace(/ {2}note:[\s\S]*last line\n/, '')
      .replace('nine\n', 'nine\n    8: eight\n');
    expect(writeYaml(save)).toBe(changed);
  });
});

it.each([
  ['12', 12],
  ['-0x', '-0x'],
  ['0x1F', 31],
  ['18446744073709551615', 18446744073709551615n],
  ['1.50', 1.5],
  ['-.inf', -Infinity],
  ['~', null],
  ['True', true],
  ['yes', 'yes'],
  ['"12"', '12'],
  ['!tags 12', 12],
  ["'it''s'", "it's"],
  ['>-\n  a\n  b', 'a b'],
  ['{"a": [1, b]}', { a: [1, 'b'] }],
  ['', null],
])('reads %s', (text, value) => {
  expect(parseYaml(text)).toEqual(value);
});

it('writes new values so that they are read as the same', () => {
  const texts = [
    '',
    ' ',
    'a b',
    'a: b',
    'a #b',
    '- a',
    '@Ug',
    "it's",
    '12',
    '1e5',
    '0x1',
    '1:30',
    '2024-01-01',
    'no',
    'null',
    '~',
    '.inf',
    '|',
    '\ta',
    'a\n',
    'a\n\nb\n\n',
    ' a\nb',
    'a\r\nb',
    '\n',
    'a\u0085\u2028\ufeff',
    '😀',
    '\ud800',
    '__proto__',
    'x'.repeat(300),
  ];
  const value = {
    texts,
    names: Object.fromEntries(texts.map((text, at) => [text, at])),
    others: [0, -1.5, 1e21, 10n ** 20n, true, null, [], {}, [[]], [{ a: [1] }]],
  };
  expect(parseYaml(writeYaml(value))).toEqual(value);
  expect(parseYaml(writeYaml([value]))).toEqual([value]);
});

it.each([
  'a: 1\na: 2',
  'a: [',
  'a: &x 1\nb: *x',
  '? [a]\n: 1',
  'a: 1\n---\nb: 1',
  'a: b: c',
  '\tx: 1\n y: 2',
])('refuses %j', (text) => {
  expect(() => parseYaml(text)).toThrow();
});
