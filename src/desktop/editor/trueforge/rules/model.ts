import type { Composition } from './composition';

/** What the slots of an item take. */
export interface SlotRules {
  /** Slot name → how many parts it takes. One slot may stand here under two spellings: the exact name counts, else the first. */
  readonly partCounts: ReadonlyMap<string, CountRule>;
  /** Slot key → the parts of a slot that a rule or a related root restricts. */
  readonly slotConstraints: ReadonlyMap<string, SlotConstraint>;
  /** Slot name → the parts that it may take; names as the data write them. Constraints go before it. */
  readonly allowedParts: ReadonlyMap<string, ReadonlySet<string>>;
}

/** What an item may and must consist of, for one composition and the parts picked with it. Read-only for everybody. */
export interface CompRules extends SlotRules {
  /** Slots that need a part → the parts of which they must take one. */
  readonly forcedParts: ReadonlyMap<string, ReadonlySet<string>>;
  readonly partTagMaxRules: readonly TagCap[];
  /** The tags in play, in lower case. */
  readonly tagPool: ReadonlySet<string>;
  readonly compKey: string;
  readonly compEntry: Composition;
}

/** How many parts a slot takes. */
export interface CountRule {
  /** The bounds that hold; 0..0 closes the slot. */
  readonly min: number;
  readonly max: number;
  /** The bounds as the data write them; null where they write none. */
  readonly displayMin: number | null;
  readonly displayMax: number | null;
  readonly isExplicit: boolean;
  readonly hasExplicitMin: boolean;
  readonly hasExplicitMax: boolean;
  /** Where the rule comes from. */
  readonly countSource: string;
}

export interface SlotConstraint {
  readonly slotName: string;
  readonly normalizedSlot: string;
  readonly allowedParts: ReadonlySet<string>;
  readonly source: ConstraintSource;
  readonly inherited: boolean;
  /** Whether a rule names exactly one part for the slot. */
  readonly singletonLocked: boolean;
}

export type ConstraintSource =
  | 'base_generic'
  | 'basecomposition'
  | 'current_comp'
  | 'repkit_root_parts'
  | 'weapon_root_parts'
  | 'heavy_weapon_weapon_lineage'
  | 'grenade_gadget_root_parts'
  | 'shield_type_root_parts';

/** At most `max` parts of an item may add the tag. */
export interface TagCap {
  /** One tag, in lower case. */
  readonly tags: readonly [string];
  readonly max: number;
  /** The composition that sets the cap. */
  readonly sourceComp: string;
}
