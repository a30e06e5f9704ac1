import { leadingInt } from '../../../../shared/text';
import { indexOf } from '../../gamedata/index';
import { isRecord } from '../../gamedata/merge/tables';
import { baseOf, type Composition, compositionFact, compositionOn } from './composition';
import type { Item } from './item';
import type { TagCap } from './model';
import { lowerTags } from './tags';

/** How many parts may add certain tags: the composition's caps over those of the ones that it is based on. */
export function tagCapsOf(item: Item): TagCap[] {
  const { composition, genericRoot, root } = item;
  const caps = capsAlongChain(item, composition);
  if (caps.length || !genericRoot || genericRoot === root) return caps;
  return capsAlongChain(item, find(item, composition.key, genericRoot.key));
}

function capsAlongChain(item: Item, composition: Composition | undefined): TagCap[] {
  const chain = new Map<string, Composition>();
  for (let link = composition; link && !chain.has(link.key); ) {
    chain.set(link.key, link);
    const base = baseOf(link);
    link = base ? find(item, base.compKey, base.rootKey ?? '') : undefined;
  }
  const caps = [...chain.values()].reverse().flatMap(ownCaps);
  return [...new Map(caps.map((cap) => [cap.tags[0], cap])).values()];
}

function find({ data, root, genericRoot }: Item, compKey: string, rootKey: string): Composition | undefined {
  const index = indexOf(data);
  return (
    compositionOn(index.root(rootKey), compKey) ??
    compositionOn(genericRoot, compKey) ??
    compositionOn(root, compKey) ??
    index.tableComposition(compKey)
  );
}

function ownCaps(composition: Composition): TagCap[] {
  const rules = compositionFact(composition, 'parttagselectionrules');
  if (!Array.isArray(rules)) return [];
  return rules.filter(isRecord).flatMap(({ tags, max: written }) => {
    const max = leadingInt(written, Number.NaN);
    if (Number.isNaN(max)) return [];
    return lowerTags(tags).map((tag): TagCap => ({ tags: [tag], max, sourceComp: composition.key }));
  });
}
