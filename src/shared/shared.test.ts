// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { make } from './dom/elements';
import { reconcile } from './dom/list';
import { fillSelect } from './dom/select';
import { setLine } from './dom/status_text';
import { playerLabel, playerValue, resolveTargetValue, targetName } from './players';
import { findSerials, isSerial } from './serial_text';
import {
  compactKey,
  leadingInt,
  leadingNumber,
  pretty,
  prettyStart,
  readDecimal,
  readWhole,
  wholeTextNumber,
} from './text';

it.each<[string, number | undefined, number, number]>([
  ['1.000.000', 1_000_000, 1_000_000, 1_000_000],
  ['1,000,000', 1_000_000, 1_000_000, 1_000_000],
  ["-12'345", -12_345, -12_345, -12_345],
  ['1\u202f234\u202f567', 1_234_567, 1_234_567, 1_234_567],
  ['9.999', 9999, 9.999, 9999],
  ['9,999', 9999, 9.999, 9999],
  ['1,5', undefined, 1.5, 1.5],
  ['-0.125', undefined, -0.125, -0.125],
  ['1.234,5', undefined, 1234.5, 1234.5],
  ['1,234.5', undefined, 1234.5, 1234.5],
  ['1.000,000', undefined, 1000, 1000],
  ['4,815,1620', 48_151_620, 48_151_620, 48_151_620],
  ['4,815,16', 481_516, 481_516, 481_516],
  ['4.8150', 48_150, 4.815, 4.815],
  ['4,,162', 4162, 4162, 4162],
  ['12 5', 125, 125, 125],
  ['12,50', undefined, 12.5, 12.5],
  ['007', 7, 7, 7],
])('reads "%s" as the user means it: whole, decimal, and where thousands are usual', (text, ...numbers) => {
  expect([readWhole(text), readDecimal(text), readDecimal(text, true)]).toEqual(numbers);
});

it.each(['', 'abc', '12abc', '0x10', '1e1', '1.234,5.6', '.', '--1'])('finds no number in "%s"', (text) => {
  expect([readWhole(text), readDecimal(text), readDecimal(text, true)]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

it.each([
  ['text '.repeat(9)],
  [{ a: [1, 2, [], {}, ['x', 'y']], b: { c: 'long text', d: null, e: undefined } }],
  [[[[[[]]]], 1, 2, 3, 4, 5, 6, 7, 8, 9]],
])('writes out the beginning of a record as it stands in the whole', (value) => {
  const whole = pretty(value);
  for (let length = 0; length <= whole.length + 1; length++)
    expect(prettyStart(value, length)).toBe(whole.slice(0, length));
});

it('reads numbers in three ways', () => {
  const readings = ['3.9', '12abc', '1e3', '-5', '2.5x', '.5', '', 'abc', ' 7 '].map((text) => [
    leadingInt(text, -1),
    leadingNumber(text, -1),
    wholeTextNumber(text, -1),
  ]);
  expect(readings).toEqual([
    [3, 3.9, 3.9],
    [12, 12, -1],
    [1, 1000, 1000],
    [-5, -5, -5],
    [2, 2.5, -1],
    [-1, 0.5, 0.5],
    [-1, -1, -1],
    [-1, -1, -1],
    [7, 7, 7],
  ]);
  expect(compactKey('  Hello, World!! ')).toBe('hello_world');
});

it('addresses players by slot and name', () => {
  expect([{ index: 0, name: 'Amy' }, { index: 2 }, { index: '', name: 'Amy' }].map(playerValue)).toEqual([
    '0|Amy',
    '2',
    'Amy',
  ]);
  expect([playerLabel({ index: 1 }), playerLabel({})]).toEqual(['1 | Unknown player', 'Unknown player']);
  expect(['2|Ann|B', '12', 'Ann', 'x|Ann'].map(targetName)).toEqual(['Ann|B', '', 'Ann', 'Ann']);
});

it('finds the player a stored value means', () => {
  const party = [
    { index: 0, name: 'Sam' },
    { index: 1, name: 'Sam' },
    { index: 2, name: 'Ana' },
  ];
  const resolved = ['1|Sam', '7|Ana', 'ana', '2', '3', '9|Zed', '4|Sam', ''].map((value) =>
    resolveTargetValue(value, party),
  );
  expect(resolved).toEqual(['1|Sam', '2|Ana', '2|Ana', '2|Ana', '', '', '', '']);
});

it('finds serials with all their signs', () => {
  const serial = '@Ugb>1LfC<JDA_O=90(p!;GXu2r/~l';
  expect(findSerials(`a ${serial}| "${serial}", x`)).toEqual([serial, serial]);
  expect([serial, ` ${serial} `, '@U', `${serial} x`, '@U a'].map(isSerial)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});

it('keeps the value of a list while its options change', () => {
  const select = make('select');
  fillSelect(select, [
    { value: '', label: 'Choose' },
    { value: '0|Amy', label: '0 | Amy', data: true },
  ]);
  select.value = '0|Amy';
  const amy = select.selectedOptions[0];
  expect(
    fillSelect(select, [
      { value: '1|Ben', label: '1 | Ben' },
      { value: '0|Amy', label: '0 | Amy' },
    ]),
  ).toBe('0|Amy');
  expect(select.selectedOptions[0]).toBe(amy);
  expect(fillSelect(select, [{ value: '1|Ben', label: '1 | Ben' }])).toBe('1|Ben');
});

it('reuses the nodes of a list by key', () => {
  const list = make('ul');
  const draw = (items: string[]) =>
    reconcile(list, items, { key: (item) => item, create: (item) => make('li', { text: item }) });
  draw(['a', 'b', 'c']);
  const nodes = new Map([...list.children].map((node) => [node.textContent, node]));
  draw(['c', 'd', 'a']);
  expect([...list.children].map((node) => node.textContent)).toEqual(['c', 'd', 'a']);
  expect(list.children[0]).toBe(nodes.get('c'));
  expect(list.children[2]).toBe(nodes.get('a'));
});

it('marks a line with one state and leaves a translated text alone', () => {
  const line = make('p');
  setLine(line, 'Saved.', 'ok');
  line.textContent = 'Gespeichert.';
  setLine(line, 'Saved.', 'warning');
  expect([line.textContent, line.className]).toEqual(['Gespeichert.', 'warning']);
  setLine(line, 'Saved.');
  expect(line.className).toBe('');
});
