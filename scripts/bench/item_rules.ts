/*
 * Times the rule sets and the validator on made-up game data, in Node without a browser. It builds
 * 240 weapons with the same slots, then lines of items that refer to their parts by serial index.
 * The order of the measurements matters: the index is timed before anything else touches the
 * record, then each rule set twice, then the checking of the lines. A second record of the same
 * make warms the code up, so that the measured one stays untouched until then.
 */
import { entriesOf, indexOf } from '../../src/desktop/editor/gamedata/index';
import { getSelectedCompRules } from '../../src/desktop/editor/trueforge/rules/comp_rules';
import { gameDataOf, SAMPLE, type ShortRoot } from '../../src/desktop/editor/trueforge/rules/fixture';
import { validateSerialCore } from '../../src/desktop/editor/trueforge/validator/validate_serial';
import type { Figure } from '../bench';

export const title = 'Item rules and the validator, 30,000 part entries';

/**
 * Each weapon has 118 parts and 8 compositions, which makes 240 × 126 = 30,240 entries. The number
 * also stands in the name of a figure in run.
 */
const ROOTS = 240;
const MAKERS = 'jak ted vla mal ord tor bor dad'.split(' ');

const times = <T>(count: number, make: (at: number) => T) =>
  Array.from({ length: count }, (_, at) => make(at));

/** Slots of a weapon with their number of parts; accessories come in equal numbers for each part that they fit. */
const SLOTS: readonly (readonly [slot: string, count: number, fits?: string])[] = [
  ['body', 3],
  ['body_acc', 9],
  ['barrel', 6],
  ['barrel_acc', 30, 'barrel'],
  ['magazine', 8],
  ['scope', 8],
  ['scope_acc', 24, 'scope'],
  ['grip', 12],
  ['foregrip', 12],
  ['underbarrel', 6],
];
/**
 * Used to spread accessories over the parts that they fit, and to keep picked numbers within a
 * slot.
 */
const countOf = new Map(SLOTS.map(([slot, count]) => [slot, count]));

/**
 * Accessory 7 of the 6 barrels becomes "part_barrel_acc_7 +barrel_acc_7 ?barrel_1", since 7 % 6 =
 * 1. That way 30 accessories give 5 to each barrel, and 24 give 3 to each scope.
 */
function partsOf(slot: string, count: number, fits?: string): string[] {
  return times(count, (at) => {
    const needs = fits ? ` ?${fits}_${at % countOf.get(fits)!}` : '';
    return `part_${slot}_${at} +${slot}_${at}${needs}`;
  });
}

/**
 * picksOf keeps within these ranges: it takes one body_acc, two barrel_acc and one scope_acc.
 */
const RULES = {
  body: '',
  body_acc: '0..3',
  barrel: '',
  barrel_acc: '0..4',
  magazine: '',
  scope: '',
  scope_acc: '0..2',
  grip: '',
  foregrip: '0..1',
  underbarrel: '0..1',
};
/**
 * The generic weapon and every made-up one have a composition for each of these; the latter name
 * the former as their base, so both have to be made from this list.
 */
const GRADES = ['01_common', '02_uncommon', '03_rare', '04_epic', '05_legendary'];

function weapon(place: number): ShortRoot {
  // Three unique weapons, each tied to the barrel of its own number; every weapon has at least
  // that many barrels.
  const unique = (name: number) => ({
    base: 'Weapon.comp_05_legendary',
    tags: [`uni_${name}`],
    rules: { barrel: `part_barrel_${name}` },
  });
  return {
    number: 1000 + place,
    type: 'Weapon_SG',
    maker: MAKERS[place % MAKERS.length]!,
    slots: SLOTS.map(([slot]) => slot).join(' '),
    compositions: Object.fromEntries([
      ...GRADES.map((grade) => [`comp_${grade}`, { base: `Weapon.comp_${grade}` }]),
      ...times(3, (name) => [`comp_05_legendary_${name}`, unique(name)]),
    ]),
    parts: Object.fromEntries(SLOTS.map(([slot, count, fits]) => [slot, partsOf(slot, count, fits)])),
  };
}

/**
 * The place is part of the key because the makers repeat after eight: places 1 and 9 are
 * "ted_sg_1" and "ted_sg_9".
 */
const weaponKey = (place: number) => `${MAKERS[place % MAKERS.length]}_sg_${place}`;

/** Every weapon leans on the generic one, as in the game. */
function largeRecord() {
  // Takes the place of the sample weapon's own compositions, while the rest of that weapon is
  // kept.
  const compositions = Object.fromEntries(GRADES.map((grade) => [`comp_${grade}`, { rules: RULES }]));
  return gameDataOf({
    ...SAMPLE,
    weapon: { ...SAMPLE.weapon!, compositions },
    ...Object.fromEntries(times(ROOTS, (place) => [weaponKey(place), weapon(place)])),
  });
}

type Large = ReturnType<typeof largeRecord>;

/** The keys of a sound weapon's parts; other numbers pick other parts. */
function picksOf(number: number): string[] {
  // Numbers past the end of a slot start again from its first part. Number 7 gives the rare
  // composition, barrel 1 with the accessories 1 and 7, which both need barrel_1, and scope 7 with
  // its accessory 7.
  const part = (slot: string, at: number) => `part_${slot}_${at % countOf.get(slot)!}`;
  const barrel = number % countOf.get('barrel')!;
  const scope = number % countOf.get('scope')!;
  return [
    `comp_${GRADES[number % GRADES.length]}`,
    part('body', number),
    part('body_acc', number),
    part('barrel', barrel),
    part('barrel_acc', barrel),
    part('barrel_acc', barrel + countOf.get('barrel')!),
    part('magazine', number >> 1),
    part('scope', scope),
    part('scope_acc', scope),
    part('grip', number >> 2),
  ];
}

/** The line of such a weapon. Every fourth one is out of order, every tenth lacks a part. */
function lineOf(data: Large, number: number): string {
  const root = indexOf(data).root(weaponKey(number % ROOTS))!;
  // Parts are written by their serial index. A key that the weapon lacks would throw here, so
  // picksOf and partsOf have to name parts alike.
  const tokens = picksOf(number).map((key) => `{${entriesOf(root).entry(key)!.serialIndex}}`);
  // Reversing comes first, so the missing part differs: number 10 loses its grip, while number 20
  // is turned round and loses its composition.
  if (number % 4 === 0) tokens.reverse();
  if (number % 10 === 0) tokens.pop();
  // The number itself is written into the line, which keeps all lines distinct even where the
  // picks repeat.
  return `${root.serialIndex}, 0, 1, 50| 2, ${number}|| ${tokens.join(' ')}|`;
}

/**
 * Only for synchronous work: a promise would not be waited for.
 */
function msOf(work: () => unknown): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

export async function run(): Promise<Figure[]> {
  // One record warms the code up, the other one is measured.
  const [warm, data] = [largeRecord(), largeRecord()];
  // 300 lines reach each of the 240 weapons at least once.
  for (const number of times(300, (at) => at)) validateSerialCore(warm, lineOf(warm, number));

  // Has to come before lineOf is used on this record, as that asks for the index too.
  const index = msOf(() => indexOf(data));
  // Counted from the end of the record, where largeRecord puts its weapons; place 0 is the last
  // root. The picks suit whichever weapon is there, because all have the same part keys.
  const rules = (place: number) =>
    msOf(() => getSelectedCompRules(data, data.rootDefinitions.at(-1 - place)!, picksOf(place)));
  const first = times(ROOTS, rules);
  // The same roots and picks once more, but in new arrays: only an answer remembered by content
  // can meet the far lower limit.
  const again = times(ROOTS, rules);

  // All lines are made beforehand, so that their making isn't part of the checks' time.
  const lines = times(1000, (number) => lineOf(data, number));
  const checks = lines.map((line) =>
    msOf(() => validateSerialCore(data, line, { includePartDetails: true })),
  );
  return [
    { name: 'index new game data', value: index, unit: 'ms' },
    { name: 'rule set, first time (mean of 240)', value: sum(first) / ROOTS, unit: 'ms', limit: 2 },
    { name: 'rule set, asked again', value: sum(again) / ROOTS, unit: 'ms', limit: 0.02 },
    { name: 'check 1,000 distinct lines', value: sum(checks), unit: 'ms', limit: 3000 },
    { name: 'slowest of them', value: Math.max(...checks), unit: 'ms', limit: 50 },
  ];
}
