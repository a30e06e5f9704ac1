/** The figures of a part, each with the words that go around it. */
import { isRecord, isText, listOf, member } from '../../gamedata/merge/tables';
import type { GameDataRecord, TableItem } from '../../gamedata/record';
import {
  cellOf,
  constantOf,
  isDisplayValueDetermined,
  nameInReference,
  numberIn,
  type ResolvedAspectRef,
  resolveDirectDtRefsForDisplay,
  resolveRefsForDisplay,
} from './references';

/**
 * label and after bring their own spaces and punctuation, since the view puts nothing between them
 * and the values. An empty values list marks a figure that the part lacks.
 */
export interface Stat {
  readonly label: string;
  readonly values: readonly string[];
  /** Words that follow the value. */
  readonly after?: string;
  /** What the values are, where that gives them a colour. */
  readonly kind?: 'elements' | 'ammo';
}

type Part = Pick<TableItem, 'aspects' | 'item'>;

/** How a part fires and what it deals. With `isSimple`, figures that the data only point to are left out. */
export function firingStats(part: Part, data: GameDataRecord, isSimple: boolean): Stat[] {
  const aspects = part.aspects.filter(isRecord);
  const shotOf = (aspect: unknown) => member(member(aspect, 'augment'), 'shotmodifier');
  const behaviour = (name: string) => aspects.flatMap(({ behavior }) => member(behavior, name) ?? []);
  // Entries without a constant drop out before the unit is added, so the result is undefined
  // rather than a bare unit; a first constant of 3 with '/s' gives 3/s.
  const firstConstant = (values: readonly unknown[], unit: string) =>
    values.flatMap((value) => constantOf(value) ?? []).map((number) => number + unit)[0];
  const figure = (name: string) => {
    const text = figureOf(behaviour(name), data);
    return text && (!isSimple || isDisplayValueDetermined(text)) ? text : undefined;
  };

  // A damage type can stand on the aspect, in its behavior or in its shot modifier; repeats go
  // when the stats are built.
  const elements = aspects
    .flatMap((aspect) => [aspect, aspect.behavior, shotOf(aspect)])
    .map((source) => nameInReference(member(source, 'damagetype'), 'damagetype'));
  const ammo = behaviour('shotammocost').map((cost) => String(cost).trim());
  // The count may be a bare value or a record with a constant. Anything below 1 is passed over,
  // and the first that remains counts.
  const trigger = aspects
    .map((aspect) => member(shotOf(aspect), 'triggereveryxshots'))
    .map((count) => numberIn(member(count, 'constant') ?? count))
    .find((count) => count !== null && count >= 1);
  // A rate that also points to a table cell doesn't count, even with a constant next to it.
  const fireRates = behaviour('firerate').filter((rate) => !cellOf(rate));
  const [model] = listOf(member(part, 'gestaltpartnames') ?? part.item?.gestaltpartnames);

  // A missing or empty value gives an empty list, which the filter at the end drops. Ammo costs
  // are strings by now, so a cost of '0' still shows.
  const one = (label: string, value: unknown): Stat => ({ label, values: value ? [String(value)] : [] });
  const stats: Stat[] = [
    { label: 'Damage: ', values: [...new Set(elements)].filter(Boolean), kind: 'elements' },
    { ...one('Ammo/shot: ', ammo.find(Boolean)), kind: 'ammo' },
    { ...one('Every ', trigger), after: ' shots' },
    one('Fire rate: ', firstConstant(fireRates, '/s')),
    one('Charge: ', firstConstant(behaviour('chargetime'), 's')),
    one('Discharge: ', firstConstant(behaviour('dischargetime'), 's')),
    one('Damage: ', figure('damage')),
    one('Accuracy: ', figure('accuracy')),
    one('Spread: ', figure('spread')),
    one('Model: ', isText(model) && model.trim()),
  ];
  return stats.filter(({ values }) => values.length);
}

/** An attribute goes before a constant, and that before a cell of a table. */
function figureOf(values: readonly unknown[], data: GameDataRecord): string | undefined {
  const attributes = values.map((value) => member(value, 'attribute')).filter(isText);
  // An entry with both an attribute and a constant goes by its attribute alone.
  const others = values.filter((value) => !isText(member(value, 'attribute')));
  const cells = others.filter((value) => member(value, 'constant') === undefined);
  // Just the first of the joined list is used, so a constant wins over a cell even when the cell
  // comes earlier in the values.
  return [
    ...resolveRefsForDisplay(attributes, data),
    ...others.flatMap((value) => constantOf(value) ?? []).map(String),
    ...resolveDirectDtRefsForDisplay(
      cells.flatMap((value) => cellOf(value) ?? []),
      data,
    ),
  ][0];
}

const MOST_OTHER_STATS = 5;

/** The first few attributes that a part changes. */
export function otherStats(resolved: readonly ResolvedAspectRef[], isSimple: boolean): Stat[] {
  // Filtering comes before the cut, so figures left out in simple mode don't use up any of the
  // five places.
  return resolved
    .filter(({ displayValue }) => !isSimple || isDisplayValueDetermined(displayValue))
    .slice(0, MOST_OTHER_STATS)
    .map(({ label, context, displayValue }) => ({
      label: `${(label || context || 'Stat').replaceAll('_', ' ')}: `,
      values: [displayValue],
    }));
}
