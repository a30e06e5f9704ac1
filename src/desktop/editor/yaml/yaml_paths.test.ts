import { expect, it } from 'vitest';
import { parseYaml, writeYaml, type YamlRecord } from './yaml_document';
import { copyInto, ensureList, ensureRecord, namesOf, numberAt, setAt, textAt, valueAt } from './yaml_paths';

const read = (text: string) => parseYaml(text) as YamlRecord;

it.each([
  ['00123', 123, '00123'],
  ['1234E567', undefined, '1234E567'],
  ['1234E5', 123_400_000, '1234E5'],
  ['9007199254740993', 2 ** 53, '9007199254740993'],
  ["'12'", undefined, '12'],
  ['[]', undefined, undefined],
])('reads %s as the number %s and the text %s', (text, number, words) => {
  const save = read(`ids: [${text}]`);
  expect([numberAt(save, ['ids', 0]), textAt(save, ['ids', 0])]).toEqual([number, words]);
});

it('takes names from files as names, never as the language’s own', () => {
  const save = read('list: [1]\nids: {10: a, 9: b}');
  for (const path of [['constructor'], ['__proto__'], ['list', 'length']])
    expect(valueAt(save, path)).toBeUndefined();
  setAt(save, ['__proto__', 'polluted'], true);
  expect({}).not.toHaveProperty('polluted');
  expect(writeYaml(save)).toContain('__proto__:\n  polluted: true');
  expect(namesOf(ensureRecord(save, ['ids']))).toEqual(['10', '9']);
});

it('makes what is missing or empty on a way, and never replaces something else', () => {
  const save = read('pips: !tags\nname: Vex');
  ensureList(save, ['pips', 'list']).push('a');
  expect(() => setAt(save, ['name', 'first'], 'V')).toThrow('"name" holds something unexpected.');
  expect(writeYaml(save)).toBe('pips: !tags\n  list:\n  - a\nname: Vex\n');
});

it('copies a record that was built anew with the tag and spellings of its place', () => {
  const save = read('item: !tag\n  id: 007');
  save.item = { ...(save.item as YamlRecord) };
  const other = read('cash: 1');
  copyInto(other, ['item'], save, ['item']);
  expect(writeYaml(other)).toBe('cash: 1\nitem: !tag\n  id: 007\n');
});

it.each([Number.NaN, Infinity, new Map([['a', 1]]), new Date(0), () => 1])('refuses to write %s', (cash) => {
  expect(() => writeYaml({ cash })).toThrow('"cash" cannot be written');
});
