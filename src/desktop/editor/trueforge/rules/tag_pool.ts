import { indexOf } from '../../gamedata/index';
import { getBaseGenericRootForPartLookup } from '../roots/families';
import { compositionTags, findComposition } from './composition';
import type { Item } from './item';
import { findPartDepEntryForRootContext } from './part_lookup';
import { lowerTags } from './tags';

const MAX_PASSES = 11;

/** The tags that a composition and the parts picked with it put into play. */
export function buildTagPool(item: Item, selection: readonly string[]): Set<string> {
  const { data, root, composition, base } = item;
  const sources = [
    composition,
    indexOf(data).tableComposition(composition.key),
    base && findComposition(data, root, base.compKey),
  ];
  const pool = new Set(sources.flatMap((source) => (source ? compositionTags(source) : [])));
  addPartTags(pool, pickedParts(item, selection));
  return pool;
}

function pickedParts({ data, root, composition }: Item, selection: readonly string[]) {
  const genericRoot = getBaseGenericRootForPartLookup(data, root);
  return selection
    .filter((key) => key !== composition.key)
    .map((key) => findPartDepEntryForRootContext(data, root, key, genericRoot))
    .filter((entry) => entry !== null)
    .map((entry) => {
      const adds = lowerTags(entry.addtags);
      return {
        adds,
        needs: lowerTags(entry.dependencytags),
        excludes: lowerTags(entry.exclusiontags).filter((tag) => !adds.includes(tag)),
      };
    });
}

/** Parts may stand before those they depend on, so the picks are gone through until nothing new comes. */
function addPartTags(pool: Set<string>, parts: ReturnType<typeof pickedParts>): void {
  for (let pass = 0, before = -1; pass < MAX_PASSES && pool.size > before; pass++) {
    before = pool.size;
    for (const { adds, needs, excludes } of parts) {
      if (excludes.some((tag) => pool.has(tag))) continue;
      if (needs.length && !needs.some((tag) => pool.has(tag))) continue;
      for (const tag of adds) pool.add(tag);
    }
  }
}
