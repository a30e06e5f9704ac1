import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { recent, remembered } from '../../gamedata/remembered';
import { type Composition, findComposition, resolveSelectedCompKeyFromSelection } from './composition';
import { type Item, itemOf } from './item';
import type { CompRules, SlotRules } from './model';
import { type RuleSets, ruleSetsOf } from './rule_sets';
import { forcedParts, pearlCounts, settledCounts } from './settled_counts';
import { effectiveCounts, genericCounts, inheritedCounts, uncountedSlots } from './slot_counts';
import { partsOfRelatedRoots, partsOfRules } from './slot_parts';
import { tagCapsOf } from './tag_caps';
import { buildTagPool } from './tag_pool';

/**
 * How the rules of an item come about. Each step reads what the steps before it found and answers with
 * what it changes; nothing else passes between them. These depend on the composition alone.
 */
const COMPOSITION_STEPS: readonly ((
  item: Item,
  ruleSets: RuleSets,
  found: SlotRules,
) => Partial<SlotRules>)[] = [
  inheritedCounts,
  genericCounts,
  uncountedSlots,
  effectiveCounts,
  partsOfRules,
  partsOfRelatedRoots,
];

/** And these also on the tags that the picked parts put into play. */
const SELECTION_STEPS: readonly ((item: Item, found: CompRules) => Partial<CompRules>)[] = [
  pearlCounts,
  settledCounts,
  forcedParts,
];

type CompositionRules = Omit<CompRules, 'tagPool'> & { readonly item: Item };

interface Memory {
  readonly compositions: Map<string, CompositionRules>;
  readonly selections: Map<string, CompRules | null>;
}

const memories = new WeakMap<GameDataRecord, Memory>();
const REMEMBERED_COMPOSITIONS = 300;
const REMEMBERED_SELECTIONS = 2000;

/**
 * The rules for an item of this root with these picks, in the order in which they were picked;
 * null when no composition is among them. Asking again for the same costs nothing.
 */
export function getSelectedCompRules(
  data: GameDataRecord,
  root: RootDefinition,
  selection: Iterable<string>,
): CompRules | null {
  const picks = [...selection];
  const { compositions, selections } = remembered(memories, data, () => ({
    compositions: new Map(),
    selections: new Map(),
  }));
  return recent(selections, memoryKey(root, picks), REMEMBERED_SELECTIONS, () => {
    const compKey = resolveSelectedCompKeyFromSelection(data, root, picks);
    const composition = compKey && findComposition(data, root, compKey);
    if (!composition) return null;
    const { item, ...rules } = recent(compositions, memoryKey(root, [compKey]), REMEMBERED_COMPOSITIONS, () =>
      rulesOfComposition(data, root, composition),
    );
    let found: CompRules = { ...rules, tagPool: buildTagPool(item, picks) };
    for (const step of SELECTION_STEPS) found = { ...found, ...step(item, found) };
    return found;
  });
}

const memoryKey = (root: RootDefinition, keys: readonly string[]) => `${root.key}\n${keys.join('\n')}`;

function rulesOfComposition(
  data: GameDataRecord,
  root: RootDefinition,
  composition: Composition,
): CompositionRules {
  const item = itemOf(data, root, composition);
  const ruleSets = ruleSetsOf(item);
  let found: SlotRules = { partCounts: new Map(), slotConstraints: new Map(), allowedParts: new Map() };
  for (const step of COMPOSITION_STEPS) found = { ...found, ...step(item, ruleSets, found) };
  return {
    ...found,
    forcedParts: new Map(),
    partTagMaxRules: tagCapsOf(item),
    compKey: composition.key,
    compEntry: composition,
    item,
  };
}
