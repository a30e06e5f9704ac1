import { entriesOf, indexOf, partNumber } from '../../src/desktop/editor/gamedata/index';
import { normalizeDepTableName } from '../../src/desktop/editor/gamedata/lookup/slot_name';
import type { DepEntry, RootDefinition } from '../../src/desktop/editor/gamedata/record';
import { getPartSelectionOrderFromRoot } from '../../src/desktop/editor/trueforge/roots/slot_order';
import { countRuleOf } from '../../src/desktop/editor/trueforge/rules/allowed_parts';
import { getSelectedCompRules } from '../../src/desktop/editor/trueforge/rules/comp_rules';
import type { TagCap } from '../../src/desktop/editor/trueforge/rules/model';
import { getDependencyQualifiedDepEntriesForSlot } from '../../src/desktop/editor/trueforge/rules/slot_options';
import { lowerTags } from '../../src/desktop/editor/trueforge/rules/tags';
import { sampleRecord } from './game_data/record_fixture';
import { Random } from './random';

/** Items of one type and rarity come in this many forms. */
const FORMS = 4;
/** Of the items that may have an element, so many do. */
const ELEMENTAL_SHARE = 0.75;
const known = new Map<string, readonly string[]>();

/**
 * The parts of an item that the sample game could drop, its composition first, as its code names them:
 * "12", or "243:9" for part 9 of another type.
 */
export function sampleParts(random: Random, type: number, grade: number): readonly string[] {
  const form = random.whole(1, FORMS);
  const name = `${type} ${grade} ${form}`;
  const parts = known.get(name) ?? buildItem(new Random(type * 100 + grade * 10 + form), type, grade);
  known.set(name, parts);
  return parts;
}

function buildItem(random: Random, type: number, grade: number): string[] {
  const data = sampleRecord();
  const root = indexOf(data).rootByNumber(type)!;
  const compositions = entriesOf(root).slots.get('inv_comp')!;
  // Few types have pearlescent items.
  const fitting = [grade, 5]
    .map((wanted) => compositions.filter(({ key }) => key.startsWith(`comp_0${wanted}`)))
    .find((found) => found.length)!;
  const composition = random.pick(fitting);
  const parts = [composition];
  const tags = new Set(lowerTags(composition.basetags));
  const rules = getSelectedCompRules(data, root, [composition.key])!;
  const counted = [...rules.partCounts.keys()].map(normalizeDepTableName);
  for (const slot of new Set([...getPartSelectionOrderFromRoot(root, data), ...counted])) {
    if (slot === 'inv_comp') continue;
    // Slots whose parts need others before them look optional as long as only the composition is chosen.
    const { min = 0, displayMin = 0, max = 0 } = countRuleOf(rules, slot) ?? {};
    const elemental = slot === 'body_ele' && max && random.chance(ELEMENTAL_SHARE);
    const needed = Math.max(min, displayMin ?? 0, elemental ? 1 : 0);
    for (let count = 0; count < needed; count++) {
      const options = getDependencyQualifiedDepEntriesForSlot(data, root, rules, slot, tags).filter(
        (option) => !parts.includes(option) && rules.partTagMaxRules.every((cap) => fits(cap, parts, option)),
      );
      if (!options.length) break;
      const part = random.pick(options);
      parts.push(part);
      for (const tag of lowerTags(part.addtags)) tags.add(tag);
    }
  }
  return parts.map((part) => nameOf(part, root));
}

function fits({ tags: [tag], max }: TagCap, parts: readonly DepEntry[], option: DepEntry): boolean {
  const adds = ({ addtags }: DepEntry) => lowerTags(addtags).includes(tag);
  return !adds(option) || parts.filter(adds).length < max;
}

function nameOf(part: DepEntry, root: RootDefinition): string {
  const type = part.rootKey === root.key ? '' : `${part.rootSerialIndex}:`;
  return `${type}${partNumber(part)}`;
}
