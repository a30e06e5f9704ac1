/*
 * Feeds pasted texts to the reader and checks which items come out, in which order. The rows cover
 * records with code fields, save entries, bare items among names and notes, and items that a mail
 * broke over several lines. Each row runs through both functions, so the list and the joined text
 * can't drift apart.
 */
import { expect, test } from 'vitest';
import { pastedItem, readPastedItems } from './pasted_items';

const SHIELD = '@Ugb?FzfC(lLA;1Ap#&L{569Y6>253yV$H>G7';
const KIT = '@Ugb?#+fC)wpA_O=9D!GUeXlj5a$N-Hg_n4aa00';
/** The backtick at its end is its own. */
const TICKED = '@Ugb+e%fC)wpA_O=9BCv`PXl#H+&;X6N0h$s6G@}M+0Zn`';
/** Whole serials that are as wide as a mail's line. */
const WIDE_64 = '@Ugb+e)fC)wpA_O=9iIt2IXkvht255v0(1;kIF)~0?Y=CCa0L`cYnsWm*@(7vu00';
const WIDE_72 = '@Ugb>1LfC<J2A_O=9#D$6xXl8(x254n~M$iC_r~#UA12mQfXbKI`j2NJqGC*@=facf$t(1um';
/**
 * With 90 and 115 characters, this one and the next exceed the widest mail width of 80, so each of
 * the tested widths breaks them.
 */
const LONG = '@Ugb-tDfC+{XA;19$22qSaGXpfD253x)=LTp@iAUT3jVbY18K5yGo=^icro>ZdfX0+~N)6DM5>J%@8hL^Z(8ObC;sX';
const LONGEST =
  '@Ugb?CvfC+{VA_O=9j0uVnXl#I%253YK(3BXU88JX}W+F)6I0cZt@VEcY-}ak+mv8xvzw_7s>fiJmeur=W?Y{n({f6I#lCS@jzumY0?%(View%NT;sX';

const LINE = '6, 0, 1, 12| 2, 1358|| {3} {8}| "c", 70|';
/**
 * Type, part and skin have quotes of their own. An outer pair is told apart because a closing
 * quote may not be followed by a comma and a number, as the one behind JAK_SG is.
 */
const KEYED = '"JAK_SG", 0, 1, 12|| {3} "part_a" {8}| "c", "Mat01"|';

/** A text as a mail carries it, which breaks a long word at its width. */
const mailed = (text: string, width: number) => text.replace(RegExp(`.{${width}}(?=.)`, 'g'), '$&\n');

// The first form that yields items wins: a serial below code records is ignored. A full line of 72
// may run on, yet a whole serial doesn't swallow a next line of mere word characters. Where LONG
// stands unbroken, the widest line has 90 characters, which is no mail width, so no serial is
// joined. In the last row "2x" stays out, as closed parts take only pieces that end in another
// bar.
test.each<[text: string, items: string[]]>([
  // In a form of its own, which decides alone.
  [`[{ code: '${TICKED}' }, { code: '${LINE}' }, { code: "x" }]\n${SHIELD}`, [TICKED, LINE]],
  [`{ code: '' },\n{ code: \`\n  ${SHIELD}\n\` }`, [SHIELD]],
  [`code: ${JSON.stringify(LINE)}`, [LINE]],
  [`${KIT}\nslot_0:\n  serial: '${SHIELD}' # mine\n  flags: 1\n  serial: @UgA|B`, [SHIELD]],
  [`{ "serial": "${SHIELD}", "flags": 1 }\n{ "serial": "${KIT}" }`, [SHIELD, KIT]],

  // Bare, in quotes or backticks, with names and notes.
  [`# ${KIT}\n// ${KIT}\n${SHIELD}'\r\n${SHIELD}\n@UgAA\n${LINE} ${KIT}`, [SHIELD, SHIELD, LINE]],
  [`${SHIELD} ${KIT},\n'${SHIELD}','@UgA|B'\t${KIT}`, [SHIELD, KIT, SHIELD, KIT]],
  [`1. ${SHIELD} mine\nVex 2: ${LINE}\nZed:"${KIT}",`, [SHIELD, LINE, KIT]],
  [`${LINE}${SHIELD}`, [LINE]],
  [`${LINE} ${LINE}`, [LINE, LINE]],
  [`${KEYED} Hellwalker\n"${KEYED}", // mine\n${KIT}`, [KEYED, KEYED, KIT]],
  [
    `\`${SHIELD}\` \`${TICKED}\`\nVex: \`${LINE}\`\n\`\`\`${KIT}\n${SHIELD}\`\`\``,
    [SHIELD, TICKED, LINE, KIT, SHIELD],
  ],
  ['259 , 0, 1, 50|', []],
  ['hello', []],

  // Above a note.
  ...['Hellwalker', 'x2', '50', 'Vex_build', '\nabc{d'].map((note): [string, string[]] => [
    `${WIDE_72}\n${note}\n${KIT}`,
    [WIDE_72, KIT],
  ]),
  ...['(modded)', 'God-roll', '2026-05-01', 'for @Mike 50', '---'].map((note): [string, string[]] => [
    `${LONG}\n${note}\n\`${WIDE_64}\`\n${note}\n${LINE}\n${note}`,
    [LONG, WIDE_64, LINE],
  ]),

  // Broken by a mail.
  ...[64, 72, 76, 78, 80].flatMap((width): [string, string[]][] => [
    [mailed(LONG, width), [LONG]],
    [mailed(`Hi,\n\nHellwalker: ${LONG}\n${LONGEST}\nVex\n\n${KIT}`, width), [LONG, LONGEST, KIT]],
    [mailed(`${LONGEST}\n${LONG}`, width).replace(/^/gm, '> ').replaceAll('\n', ' \r\n'), [LONGEST, LONG]],
  ]),
  [`Vex: ${LINE}\n${LINE}`.replaceAll(' {8}', '\n{8}').replaceAll(' 70', '\n70'), [LINE, LINE]],
  [`${KEYED}\n"my best" 50\n${KEYED}`.replaceAll(' "part_a" ', '\n"part_a"\n'), [KEYED, KEYED]],
  ['9, 0, 1, 50|| {9:[1\n2\n3]}|\n2x', ['9, 0, 1, 50|| {9:[1 2 3]}|']],
])('%j holds %j', (text, items) => {
  expect(readPastedItems(text)).toEqual(items);
  // Without items the text itself comes back, as for 'hello'.
  expect(pastedItem(text)).toBe(items.join('\n') || text);
});
