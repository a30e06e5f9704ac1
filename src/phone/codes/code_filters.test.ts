/*
 * Runs the code filters over four small rows, prepared with `normalizeCode` and `completeRow`. One
 * test checks what each filter finds, the other that the choices offered agree with what the
 * filters accept.
 */
import { expect, it } from 'vitest';
import { normalizeCode } from '../../shared/game/catalogue_rows';
import { type CodeFilters, codeTest, completeRow, filterChoices } from './code_filters';

const ROWS = [
  { name: 'Bell', listing: 'Modded', type: 'Shield', category: 'Order', rarity: 'Pearl', creator: 'Ann' },
  {
    name: 'Guardian',
    type: 'Paladin',
    category: 'Class Mods',
    rarity: 'Epic',
    creator: 'ann',
    tags: 'modded',
  },
  { name: 'Bark', type: 'Pistol', category: 'Jakobs', human: '3, 0, 1, 60| 2, 9|| {77}|', dlc: ['A', 'B'] },
  { name: 'Odd', type: 'Pistol', human: '3, 0, 1, -60| 2, 9|| {77}|', classification: 'Modded', dlc: 'A' },
].map((entry, at) => normalizeCode({ serial: `@Ug${at}`, ...entry }, at === 3 ? 'Lootlemon' : 'RYX')!);
// The level filter needs this step: it takes 60 from the line of Bark, but nothing from that of
// Odd, whose fourth number is -60 and does not match.
ROWS.forEach(completeRow);

const NONE: CodeFilters = {
  search: '',
  listing: '',
  creator: '',
  source: '',
  type: '',
  manufacturer: '',
  rarity: '',
  dlc: '',
  level: '',
};

// A listing is found by several marks and in any case: Bell has it as its listing, Guardian as a
// tag, Odd as its classification. A creator must match exactly, so `Ann` does not find the `ann`
// of Guardian.
it.each<[Partial<CodeFilters>, string]>([
  [{}, 'Bell Guardian Bark Odd'],
  [{ search: ' ORDER ' }, 'Bell'],
  [{ listing: 'Modded' }, 'Bell Guardian Odd'],
  [{ listing: 'Lootlemon' }, 'Odd'],
  [{ creator: 'Ann' }, 'Bell'],
  [{ source: 'RYX', type: 'Pistol' }, 'Bark'],
  [{ type: 'Amon' }, 'Guardian'],
  [{ manufacturer: 'Jakobs' }, 'Bark'],
  [{ rarity: 'Pearlescent' }, 'Bell'],
  [{ dlc: 'Mixed DLC' }, 'Bark'],
  [{ level: '60' }, 'Bark'],
  [{ level: '60', rarity: 'Epic' }, ''],
])('finds by %j: %s', (wanted, names) => {
  const found = ROWS.filter(codeTest({ ...NONE, ...wanted }));
  expect(found.map(({ name }) => name).join(' ')).toBe(names);
});

it('offers in the filters only what finds something', () => {
  const choices = filterChoices(ROWS);
  expect(choices).toMatchObject({
    type: ['Class Mods', 'Paladin', 'Pistol', 'Shield'],
    manufacturer: ['Classmod', 'Jakobs', 'Order'],
    dlc: ['A', 'Mixed DLC'],
    level: ['60'],
  });
  // Tries each offered value as the only filter, including those of creator, source and rarity,
  // which the lists above leave out.
  for (const [filter, values] of Object.entries(choices))
    for (const value of values) expect(ROWS.some(codeTest({ ...NONE, [filter]: value })), value).toBe(true);
});
