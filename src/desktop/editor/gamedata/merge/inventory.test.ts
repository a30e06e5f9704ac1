/*
 * Checks how inventories are read and joined: raw tables through `extractFromOriginalFormat`,
 * whole files through `mergeMultipleFiles`, and the cutting of inventory text by `inventoryTexts`.
 * Small builders make raw files out of entries, roots and part groups. The expected values pin
 * down which file or entry wins when several describe the same root or part.
 */
import { describe, expect, it } from 'vitest';
import { inventoryTexts } from '../load/inventory_text';
import type { Raw } from '../record';
import { extractFromOriginalFormat } from './inventory_extraction';
import { mergeMultipleFiles } from './merge';

/**
 * The first record has no `entries`, so each file built here also covers that case.
 */
const file = (...entries: Raw[]) => ({ inv: { records: [{}, { entries }] } });
/**
 * The index is text and has to come out as the number 7; `_scope: 'Root'` is what marks the value
 * as a root.
 */
const root = (fields: Raw = {}) => ({ serialindex: { index: '7', _scope: 'Root' }, ...fields });
/**
 * Parts lie beside the group's own fields in one object; the reader tells them apart by their
 * being records.
 */
const group = (depIndex: number, parts: Raw, depTableName = 'barrel') => ({
  depTableName,
  depTableId: 1,
  depIndex,
  ...parts,
});

describe('a raw inventory table', () => {
  const { roots, tables } = extractFromOriginalFormat(
    file(
      // Its parts come before it does.
      { weapon: null, __dep_entries: [group(0, { early: { serialindex: { index: '82' } } })] },
      {
        weapon: root(),
        __dep_entries: [
          { ...group(1, { a: { addtags: ['own'], serialindex: { index: '82 old' } }, b: {} }), addtags: [] },
          group(2, { c: { addtags: ['own'], serialindex: 0 } }),
          group(3, { d: { serialindex: { index: 0 } }, list: [], text: 'x' }),
        ],
      },
      { unknown: { name: 'no root' }, __dep_entries: [group(4, { lost: {} })] },
      { phantom: 0, __dep_entries: [group(5, { lost: {} })] },
      { weapon: root({ inv: 'JAK_SG', parttypes: [] }) },
    ),
  );

  // The last entry replaces the fields of the root but leaves the parts gathered before it.
  it('gives each root once, as its last entry has it, with all its parts', () => {
    expect(roots).toMatchObject([{ key: 'weapon', serialIndex: 7, inv: 'JAK_SG', parttypes: [] }]);
    // `early` keeps its index as text because it was listed in an entry without a root. In the
    // root's own entry '82 old' is cut to 82, a bare 0 counts as no number, and an index of 0
    // inside a record stays 0. The empty `addtags` of the first group overrules the `own` tag of
    // `a`, while `c` keeps its tag since its group has no list.
    expect(roots[0]!.depEntries.map(({ key, serialIndex, addtags }) => [key, serialIndex, addtags])).toEqual([
      ['early', '82', []],
      ['a', 82, []],
      ['b', null, []],
      ['c', null, ['own']],
      ['d', 0, []],
    ]);
    // The parts named `lost` are absent: `unknown` and `phantom` have values that are neither
    // roots nor null, so no root is set up for them.
    expect(tables.get('barrel')?.items).toHaveLength(5);
  });
});

it('merges the files of a game: the base game keeps its roots, add-ons add to them', () => {
  const part = (depIndex: number, index?: number) =>
    group(depIndex, { part: index ? { serialindex: index } : {} });
  // The add-on is passed first but merges second, as the order of `sourceFiles` below shows.
  const record = mergeMultipleFiles([
    {
      name: 'x/Ravor-Data-inv4.json',
      data: file({
        shield: root({ inv: 'LATER', parttypes: ['body'] }),
        __dep_entries: [
          part(5, 12),
          group(0, { other: {} }),
          group(1, { part: { serialindex: 13 } }, 'scope'),
        ],
      }),
    },
    {
      name: 'Ravor-Data-inv0.json',
      data: file({ shield: root({ inv: 'BASE' }), __dep_entries: [part(3)] }),
    },
  ]);
  expect(record.rootDefinitions).toMatchObject([
    {
      inv: 'BASE',
      parttypes: ['body'],
      data: { parttypes: ['body'] },
      sourceFiles: ['Ravor-Data-inv0.json', 'x/Ravor-Data-inv4.json'],
      depEntries: [
        // The later one has a number, the earlier had none.
        { key: 'part', depIndex: 5, serialIndex: 12 },
        { key: 'other' },
        { key: 'part', depTableName: 'scope' },
      ],
    },
  ]);
  expect(record.statistics).toMatchObject({ totalRootDefinitions: 1, totalSubItems: 3 });
  // The table keeps a part once for each `depIndex`, so `part` at 3 and at 5 both stay, and
  // `other` makes three. Among the root's entries the one at 5 has taken the place of the one at
  // 3.
  expect(record.subItemsByTable.get('barrel')?.items).toHaveLength(3);
});

it('reads organised files whose parts carry their key as `inv`, and passes over names that are no text', () => {
  const depEntries = [{ inv: 'part_a' }, { inv: 'part_b' }];
  const data = { rootDefinitions: [{ key: 'shield', itembasename: { text: 'Shield' }, depEntries }] };
  expect(mergeMultipleFiles([{ name: 'organised.json', data }]).rootDefinitions).toMatchObject([
    { itembasename: null, depEntries: [{ key: 'part_a' }, { key: 'part_b' }] },
  ]);
});

describe('the text of an inventory', () => {
  const long = 'x'.repeat(20_000);
  // The first entry holds an escaped quote, brackets and a comma inside a string, which must not
  // pass for the end of an entry, and a letter that takes two bytes. The two long strings make the
  // text big enough to be cut.
  const entries = [
    { a: { text: 'a "quote\\" ], } é' } },
    { b: [long, [1.5e3, true, null]] },
    { c: long },
    {},
  ];
  const text = JSON.stringify(
    { inv: { version: 2, records: [{ name: 'x', entries }, {}, { entries: [] }] } },
    null,
    1,
  );
  const pieces = (content: string) => [...inventoryTexts(new TextEncoder().encode(content))];

  it('is cut between its entries', () => {
    const cut = pieces(text);
    expect(cut).toHaveLength(2);
    // Each piece must parse by itself as a list of entries, and the lists joined in order must
    // give back all entries, the empty one included.
    expect(cut.flatMap((piece) => JSON.parse(piece))).toEqual(entries);
  });

  // Only an `inv` at the top level of an object counts, not one nested in another table or in a
  // list.
  it.each([
    ['another table', '{"ui_stat": {"inv": {"records": []}}}'],
    ['a list', '[{"inv": 1}]'],
  ])('is none in %s', (_, content) => expect(pieces(content)).toEqual([]));

  // The cuts fall in the closing brackets, in the middle of the long string of `c`, and right
  // after a member name.
  it.each([text.slice(0, -20), text.slice(0, 30_000), '{"inv"'])(
    'fails when it ends too early',
    (content) => {
      expect(() => pieces(content)).toThrow(SyntaxError);
    },
  );
});
