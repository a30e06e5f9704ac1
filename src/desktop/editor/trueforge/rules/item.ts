import { indexOf } from '../../gamedata/index';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { genericRootOf, ruleFamilyOf } from '../roots/families';
import { type BaseReference, baseOf, type Composition } from './composition';

/** A composition on a root, and what stands behind both. */
export interface Item {
  readonly data: GameDataRecord;
  readonly root: RootDefinition;
  /** The root's key in lower case. */
  readonly rootKey: string;
  readonly composition: Composition;
  /** What the composition is based on. */
  readonly base: BaseReference | null;
  readonly family: string;
  /** The family's generic root, which may be the root itself. */
  readonly genericRoot: RootDefinition | null;
}

/** Gathers what the rules ask of an item again and again. */
export function itemOf(data: GameDataRecord, root: RootDefinition, composition: Composition): Item {
  const family = ruleFamilyOf(root);
  return {
    data,
    root,
    rootKey: root.key.toLowerCase(),
    composition,
    base: baseOf(composition, { loose: true }),
    family,
    genericRoot: genericRootOf(data, family),
  };
}

export const isRepairKit = ({ family, rootKey }: Item) =>
  family === 'repair_kit' || /repair|repkit/.test(rootKey);

export const isGrenade = ({ rootKey }: Item) => rootKey.includes('grenade_gadget');

/** The root keyed so, when it is another one than the item's. */
export function otherRoot({ data, root }: Item, key: string): RootDefinition | undefined {
  const found = indexOf(data).root(key);
  return found === root ? undefined : found;
}
