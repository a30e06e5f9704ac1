/** The compositions that set the part counts of a root's plain grades, for the rules panel. */
import { entriesOf, indexOf } from '../../gamedata/index';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { panelRootKeyOf, panelTypeOf, statedTypeOf } from '../roots/families';
import { baseOf, type Composition, findComposition } from '../rules/composition';
import { type SlotRule, slotRulesOf } from '../rules/slot_rule';

export interface GradeRules {
  readonly compKey: string;
  readonly rules: readonly SlotRule[];
}

const GRADES = ['01_common', '02_uncommon', '03_rare', '04_epic', '05_legendary'];

const compositionsOf = (root: RootDefinition | undefined) =>
  (root && entriesOf(root).slots.get('inv_comp')) ?? [];

const isPlain = ({ key }: Composition) => GRADES.some((grade) => key === `comp_${grade}`);

/** `base_comp_03_rare`, or the same with as many words between as the item type has. */
function isBaseOf(type: string, { key }: Composition): boolean {
  const between = key.split('_').length - 'base_comp_03_rare'.split('_').length;
  const isGraded = key.startsWith('base_comp_') && GRADES.some((grade) => key.endsWith(`_${grade}`));
  return isGraded && (between === 0 || between === type.split('_').length);
}

type RulesOf = (composition: Composition) => readonly SlotRule[] | null;

/** The first composition of each key that states rules. */
function stating(compositions: readonly Composition[], rulesOf: RulesOf = slotRulesOf): GradeRules[] {
  const found = new Map<string, GradeRules>();
  for (const composition of compositions) {
    const rules = rulesOf(composition);
    if (rules && !found.has(composition.key)) found.set(composition.key, { compKey: composition.key, rules });
  }
  return [...found.values()];
}

/** The rules of the root's plain grades, else of its base compositions, else of what its generic root or its type has. */
function findRules(data: GameDataRecord, root: RootDefinition): GradeRules[] {
  const type = panelTypeOf(root);
  const bases = (compositions: readonly Composition[]) =>
    compositions.filter((entry) => isBaseOf(type, entry));
  const ownOrInherited: RulesOf = (composition) => {
    const rules = slotRulesOf(composition);
    const base = baseOf(composition, { loose: true });
    if (rules || !base) return rules;
    const baseRoot = indexOf(data).root(base.rootKey ?? '') ?? root;
    return slotRulesOf(findComposition(data, baseRoot, base.compKey));
  };
  const plain = stating(compositionsOf(root).filter(isPlain), ownOrInherited);
  const own = plain.length ? plain : stating(bases(compositionsOf(root)));
  if (own.length) return own;

  const generic = compositionsOf(indexOf(data).root(panelRootKeyOf(root) ?? '')).filter(isPlain);
  const kin = data.rootDefinitions.filter(
    (other) => (statedTypeOf(other) ?? type) === type || other.key.toLowerCase() === type,
  );
  return stating([
    ...(stating(generic).length ? generic : bases(kin.flatMap(compositionsOf))),
    ...bases(data.subItemsByTable.get('inv_comp')?.items ?? []),
  ]);
}

/** From common to legendary; those of special item types last. */
export function gradeRulesOf(data: GameDataRecord, root: RootDefinition): GradeRules[] {
  const rank = ({ compKey }: GradeRules) =>
    Number(/^(?:base_)?comp_0(\d)/.exec(compKey)?.[1] ?? GRADES.length + 1);
  return findRules(data, root).sort((a, b) => rank(a) - rank(b));
}

/** The bounds of a slot as the data write them; empty where they write none. */
export function partCountText({ min, max }: SlotRule['count']): string {
  if (min === null) return max === null ? '' : `Part Count: Max: ${max}`;
  if (max === null) return `Part Count: Min: ${min}`;
  if (min !== max) return `Part Count: ${min} - ${max}`;
  return `Part Count: ${min}${min === 0 ? ' (Disabled)' : ''}`;
}
