import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { partNumber } from '../../gamedata/index';
import type { RootDefinition } from '../../gamedata/record';
import { type LoadedItem, moddedItemOf } from '../handoff/picks_of_line';
import { sampleData, sampleRoot } from '../rules/fixture';
import { builtLine } from '../text/built_line';
import {
  addParts,
  clearSlot,
  edited,
  type LineEdit,
  type Lines,
  MI_MODDED_MAX_PICKED_LINES,
  moveLine,
  removeLine,
  setQuantity,
} from './line_edits';
import { MI_CROSS_TABLE } from './part_lines';

const FIELDS = { level: '50', seed: '7', firmwareLock: false, buyback: false, skin: null };

/** Lines from and to `slot/key*quantity`. */
const linesOf = (text: string): Lines =>
  text.split(' ').map((word) => {
    const [tableName = '', partKey = '', qty = 1] = word.split(/[/*]/);
    return { tableName, partKey, qty: Number(qty) };
  });
const textOf = (lines: Lines) =>
  lines.map(({ tableName, partKey, qty }) => `${tableName}/${partKey}${qty > 1 ? `*${qty}` : ''}`).join(' ');

test.each<[string, string, (lines: Lines) => LineEdit, string]>([
  ['a part goes to its slot', 'barrel/b', () => addParts('body', ['a'], 2), 'body/a*2 barrel/b'],
  ['the last part again', 'body/a*98', () => addParts('body', ['a', 'b'], 3), 'body/a*99 body/b*3'],
  ['a composition replaces', 'inv_comp/a body/b', () => addParts('inv_comp', ['c'], 5), 'inv_comp/c body/b'],
  [
    'neighbours join without loss',
    'body/a*60 body/b body/a*60',
    (l) => removeLine(l[1]!),
    'body/a*99 body/a*21',
  ],
  ['a typed 0', 'body/a*4', (l) => setQuantity(l[0]!, '0'), 'body/a'],
  ['a typed 150', 'body/a', (l) => setQuantity(l[0]!, '150'), 'body/a*99'],
  ['a move down', 'body/a body/b body/c', (l) => moveLine(l[0]!, l[1]!, false), 'body/b body/a body/c'],
  [
    'a drop among compositions',
    'inv_comp/a body/b*4',
    (l) => moveLine(l[1]!, l[0]!, true),
    'inv_comp/b inv_comp/a',
  ],
  ['lines without a card stay', 'body/a endgame/e odd/x', () => clearSlot('body'), 'endgame/e odd/x'],
  [
    'a part from the whole catalogue counts beside its like in a slot',
    'body/part_body',
    () => addParts(MI_CROSS_TABLE, ['part_body'], 1),
    `body/part_body ${MI_CROSS_TABLE}/part_body`,
  ],
  [
    'foreign parts come last',
    `${MI_CROSS_TABLE}/x`,
    () => addParts('odd', ['y'], 1),
    `odd/y ${MI_CROSS_TABLE}/x`,
  ],
])('%s', (_, before, editOf, after) => {
  const lines = linesOf(before);
  expect(textOf(edited(sampleData, sampleRoot('jak_sg'), lines, editOf(lines)))).toBe(after);
});

test('a full slot takes no further line, but more of its last part', () => {
  const keys = Array.from({ length: MI_MODDED_MAX_PICKED_LINES }, (_, at) => `p${at}`);
  const full = addParts('body', keys, 1)([]);
  const after = addParts('body', ['p2047', 'new'], 1)(full);
  expect([after.length, textOf(after.slice(-1))]).toEqual([2048, 'body/p2047*2']);
});

/** The tokens of a line one by one, each with its root's number. */
function partsIn(line: string, type: number | null): string[] {
  return [...line.split('||')[1]!.matchAll(/\{(?:(\d+):)?\[?([\d ]+)\]?\}|"\w+"/g)]
    .flatMap(([word, owner = type, numbers]) => numbers?.split(' ').map((part) => `${owner}:${part}`) ?? word)
    .sort();
}

test('generated items keep their parts, when left alone and when another line is changed', () => {
  const data = sampleRecord();
  const roots = data.rootDefinitions.filter((root) => root.serialIndex !== null && root.depEntries.length);
  let state = 1;
  const random = (below: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % below;
  };
  const anyOf = <T>(list: readonly T[]) => list[random(list.length)]!;
  const numberIn = (root: RootDefinition) => partNumber(anyOf(root.depEntries)) ?? 1;
  const tokenKinds: ((root: RootDefinition, other: RootDefinition) => string)[] = [
    (root) => `{${numberIn(root)}}`,
    (root) => `{${numberIn(root)}} `.repeat(anyOf([2, 3, 7, 99, 100, 230])).trim(),
    (root) => {
      // On a class mod, neighbouring numbers are the tiers of a passive.
      const first = numberIn(root);
      return [0, 1, 2, 0, 1].map((step) => `{${first + step}}`).join(' ');
    },
    (_, other) => `{${other.serialIndex}:${numberIn(other)}}`,
    (_, other) => `{${other.serialIndex}:[${numberIn(other)} 9000 ${numberIn(other)}]}`,
    () => anyOf(['{9999}', '{999:1}', '"no_such_part"']),
  ];
  for (const root of [...roots, ...roots]) {
    const tokens = Array.from({ length: 1 + random(12) }, () => anyOf(tokenKinds)(root, anyOf(roots)));
    const given = `${root.serialIndex}, 0, 1, 50| 2, 7|| {${numberIn(root)}} ${tokens.join(' ')}|`;
    const { lines = [] } = moddedItemOf(data, given) as LoadedItem;
    for (const held of [lines, edited(data, root, lines, clearSlot('no_such_slot'))]) {
      const written = builtLine(data, root, { keys: [], lines: held, isModded: true }, FIELDS);
      expect(partsIn(written, root.serialIndex), given).toEqual(partsIn(given, root.serialIndex));
    }
  }
});
