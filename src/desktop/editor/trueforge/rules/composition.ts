import { entriesOf, indexOf } from '../../gamedata/index';
import { isRecord } from '../../gamedata/merge/tables';
import type { GameDataRecord, RootDefinition, TableItem } from '../../gamedata/record';
import { lowerTags } from './tags';

/**
 * A composition as its root lists it, or as the composition table does when no root has it.
 * Read its facts through the functions here: tables keep them one level deeper than roots.
 */
export type Composition = TableItem;

type Fact = 'basetags' | 'rarity' | 'basecomposition' | 'parttypeselectionrules' | 'parttagselectionrules';

/** A fact of a composition: its own field, else that of its raw record, else of that record's own one. */
export function compositionFact(composition: Composition, fact: Fact): unknown {
  let level: unknown = composition;
  for (let depth = 0; depth < 3 && isRecord(level); depth++) {
    if (level[fact]) return level[fact];
    level = level.item;
  }
  return undefined;
}

function factText(composition: Composition, fact: Fact): string {
  const value = compositionFact(composition, fact);
  return typeof value === 'string' ? value : '';
}

/** The reference to the composition on which this one is based; empty when it has none. */
export function baseReferenceOf(composition: Composition): string {
  return factText(composition, 'basecomposition');
}

/** `uncommon` contains `common`, so it has to come first. */
const GRADES = ['legendary', 'epic', 'rare', 'uncommon', 'common'];

/** The tags that a composition itself puts into play: its base tags and those of its rarity. */
export function compositionTags(composition: Composition): string[] {
  const rarity = factText(composition, 'rarity').toLowerCase();
  const grade = GRADES.find((tag) => rarity.includes(tag));
  return [
    ...lowerTags(compositionFact(composition, 'basetags')),
    ...(/\bpearlescent\b/.test(rarity) ? ['pearlescent'] : []),
    ...(grade ? [grade] : []),
  ];
}

export interface BaseReference {
  /** Key of the root that has the composition, in lower case; none when the text names only the composition. */
  readonly rootKey: string | null;
  readonly compKey: string;
}

/**
 * What a composition is based on, read from `inv'root.comp_key'`. With `loose`, a text of another form still gives
 * what follows its first dot.
 */
export function baseOf(composition: Composition, { loose = false } = {}): BaseReference | null {
  const text = baseReferenceOf(composition);
  const full = /inv'([^']*)\.([^'.]+)'/i.exec(text);
  if (full) return { rootKey: full[1]!.toLowerCase(), compKey: full[2]! };
  const dot = text.indexOf('.');
  const compKey = loose && dot >= 0 ? text.slice(dot + 1).replace(/'$/, '') : '';
  return compKey ? { rootKey: null, compKey } : null;
}

/** The composition of exactly this key on a root. */
export function compositionOn(root: RootDefinition | null | undefined, key: string): Composition | undefined {
  const entry = root ? entriesOf(root).entry(key, 'inv_comp') : undefined;
  return entry?.key === key ? entry : undefined;
}

/** The composition of this key as seen from a root: its own, else the first of any root, else the table's. */
export function findComposition(
  data: GameDataRecord,
  root: RootDefinition,
  key: string,
): Composition | undefined {
  const index = indexOf(data);
  return compositionOn(root, key) ?? index.composition(key)?.entry ?? index.tableComposition(key);
}

/** Which key of a selection is the item's composition; the earlier pick wins among equals. */
export function resolveSelectedCompKeyFromSelection(
  data: GameDataRecord,
  root: RootDefinition,
  keys: readonly string[],
): string | null {
  const index = indexOf(data);
  const tests: readonly ((key: string) => unknown)[] = [
    (key) => compositionOn(root, key),
    (key) => index.composition(key),
    (key) => index.tableComposition(key),
    (key) => /^comp_\d/i.test(key),
    (key) => /^base_comp_/i.test(key),
    (key) => /comp_/i.test(key),
  ];
  for (const test of tests) {
    const found = keys.find(test);
    if (found !== undefined) return found;
  }
  return null;
}
