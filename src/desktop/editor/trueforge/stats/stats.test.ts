// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { GameDataRecord, Raw } from '../../gamedata/record';
import { sampleData, sampleRoot } from '../rules/fixture';
import { richText } from './rich_text';
import { partStatLines } from './stat_view';
import { resolveUiStatPrimaryPlaceholders } from './ui_stats';

const TABLE = 'Weapon_SG_Magazine_Init';
const cell = (rowname: string, columnname = '') => ({
  datatablevalue: { datatable: `gbx_ue_data_table'${TABLE}'`, rowname, columnname },
});

/**
 * Names in the cells differ in case from those in the table on purpose: 'DRUM' and
 * 'ReloadTime_Value' must still find 2.4. The row 'Gone' doesn't exist, so 'lost' has no figure to
 * resolve to.
 */
const data: GameDataRecord = {
  ...sampleData,
  datatableValues: new Map([
    [TABLE, new Map([['Drum', new Map(Object.entries({ reloadtime_value: 2.4, maxloadedammo_value: 6 }))]])],
  ]),
  attributeByKey: new Map<string, Raw>(
    Object.entries({
      plain: { value: { constant: '0.125' } },
      tiny: { value: { scalar: { constant: 0.0025 } } },
      loss: { value: { constant: -0.12999 } },
      in_cell: { value: { level: cell('DRUM', 'ReloadTime_Value') } },
      lost: { value: { ...cell('Gone', 'x'), level: { constant: 3 } } },
    }),
  ),
  uiStatByKey: new Map([
    ['boom', { descriptionText: 'Loud', redtext: '[flavor]Boom.[/flavor]', primaryText: 'Explodes' }],
  ]),
};

/**
 * Each value changes the same attribute, so the label is 'Mag Size' throughout and repeated
 * figures can be seen to merge.
 */
const effects = (...values: Raw[]) => ({
  attributeeffects: values.map((modifiervalue) => ({
    attributetomodify: "attribute'Mag_Size'",
    modifiervalue,
  })),
});
/**
 * Two ways to fail: damage names an attribute whose table row is missing, spread one that the data
 * don't have. Simple mode hides the first but keeps the dash of the second.
 */
const lost = { behavior: { damage: { attribute: "attribute'Lost'" }, spread: { attribute: 'nobody' } } };

// In the effects case the constants 2 and '2' come out as one 'Mag Size: 2', and the cell without
// a column lists the figures of its row. In the last case "ui_stat'Boom'" and 'boom' are one key,
// so its texts appear once, and 'gone' adds nothing.
test.each<[Raw[], boolean, string[]]>([
  [
    [{ damagetype: "damagetype'Fire'", behavior: { damagetype: 'Fire', firerate: { constant: 3 } } }],
    true,
    ['Damage: Fire | Fire rate: 3/s'],
  ],
  [
    [{ behavior: { firerate: { constant: 3, ...cell('Drum') }, accuracy: { attribute: "'IN_CELL'" } } }],
    true,
    ['Accuracy: 2.4'],
  ],
  [[lost], false, [`Damage: (${TABLE}→Gone) | Spread: —`]],
  [[lost], true, ['Spread: —']],
  [
    [effects({ constant: 2, attribute: "attribute'None'" }, { constant: '2' }, cell('Drum'))],
    true,
    ['Mag Size: 2 | Mag Size: Reload: 2.4, Max ammo: 6'],
  ],
  [
    [{ structtype: 'UIStatAspect', uistatstoinclude: ["ui_stat'Boom'", 'boom', 'gone'] }],
    true,
    ['Description: Loud', 'Effect: Explodes', 'Red text: Boom.'],
  ],
])('the stats of part %#', (aspects, isSimple, lines) => {
  // Everything but the aspects comes from the sample entry, which must bring no model name, or a
  // 'Model: ' figure would join the expected lines.
  const part = { ...sampleRoot('jak_sg').depEntries[0]!, aspects };
  expect(partStatLines(part, data, isSimple).map(({ textContent }) => textContent)).toEqual(lines);
});

// Percentages round to one decimal and lose a trailing zero: -0.12999 becomes -13.0 and then -13%.
// The plus sign goes before positive numbers alone.
test.each([
  ['plain', true, '+12.5%'],
  ['tiny', true, '+0.3%'],
  ['loss', true, '-13%'],
  ['in_cell', false, '+2.4'],
  ['lost', false, '—'],
])(
  'the attribute %s (as a percentage: %s) fills a placeholder with %s',
  (attributedef, bdisplayaspercentage, text) => {
    const specs = new Map([['0', { attributedef, bdisplayaspercentage, bdisplayplussign: true }]]);
    expect(resolveUiStatPrimaryPlaceholders('{0} and {1}', specs, data)).toBe(`${text} and {1}`);
  },
);

// The second case shows that a colour inside a colour stays as text and that markup in a game text
// is escaped; the third, that an opening tag without its partner stays too.
test.each([
  ['a[NEWLINE][glyph]Left_Mouse[/glyph] [fire_icon][ted_icon]', 'a<br>[Left Mouse] Tediore'],
  [
    '[Secondary]<b>[fire]x[/fire][/secondary]',
    '<span style="color: #64b5f6;">&lt;b&gt;[fire]x[/fire]</span>',
  ],
  ['[nowrap]a [primary]b [odd]', '[nowrap]a [primary]b [odd]'],
])('the game text %s', (text, markup) => {
  const holder = document.createElement('div');
  holder.append(richText(text));
  expect(holder.innerHTML).toBe(markup);
});
