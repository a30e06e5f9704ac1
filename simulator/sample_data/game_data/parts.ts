/** A part or composition as a game file defines it, still without its number. */
export interface Part {
  readonly key: string;
  readonly definition: Definition;
}

export type Definition = Readonly<Record<string, unknown>>;

/** The parts of one slot. A number lets the part numbers go on from there; a list stands for one entry with several parts. */
export type SlotParts = readonly (Part | number | readonly Part[])[];

/**
 * A part in short: its key, then the tags that it adds (+), needs (?) and excludes (-),
 * as in `part_scope_01 +scoped ?barrel_02 -drum`.
 */
export function part(short: string, ...aspects: readonly Definition[]): Part {
  const [key = '', ...tags] = short.split(' ');
  const tagsAfter = (sign: string) => tags.filter((tag) => tag.startsWith(sign)).map((tag) => tag.slice(1));
  const lists = {
    addtags: tagsAfter('+'),
    dependencytags: tagsAfter('?'),
    exclusiontags: tagsAfter('-'),
    aspects,
  };
  return { key, definition: Object.fromEntries(Object.entries(lists).filter(([, list]) => list.length)) };
}

/** Parts that differ in their ending: `series('part_body', 'a b')`. */
export const series = (stem: string, endings: string, ...aspects: readonly Definition[]): Part[] =>
  endings.split(' ').map((ending) => part(`${stem}_${ending}`, ...aspects));

interface CompositionFacts {
  /** The composition that it is based on: `weapon.comp_05_legendary`. */
  readonly base?: string;
  readonly tags?: string;
  /** Slots with the parts they may take, their count, or both: `barrel part_a part_b 1..2, scope 0..1`. */
  readonly rules?: string;
  /** Tags with the number of parts that may add them. */
  readonly caps?: Readonly<Record<string, number>>;
  readonly excludedFromPool?: boolean;
}

/** The rarities that every kind of gear has, as the keys of compositions end. */
export const GRADES = ['01_common', '02_uncommon', '03_rare', '04_epic', '05_legendary'];

const RARITIES = ['', 'common', 'uncommon', 'rare', 'epic', 'legendary', 'pearlescent'];

/** A composition; its key tells its rarity. */
export function composition(key: string, facts: CompositionFacts = {}): Part {
  const { base, tags, rules, caps, excludedFromPool } = facts;
  const grade = Number(/comp_0(\d)/.exec(key)?.[1] ?? 0);
  return {
    key,
    definition: {
      ...(grade && { rarity: `inv_rarity'0${grade}_${RARITIES[grade]}'` }),
      ...(base && { basecomposition: `inv'${base}'` }),
      ...(tags && { basetags: tags.split(' ') }),
      ...(rules !== undefined && { parttypeselectionrules: { pairs: slotRules(rules) } }),
      ...(caps && {
        parttagselectionrules: Object.entries(caps).map(([tag, max]) => ({ tags: [tag], max: `${max}` })),
      }),
      ...(excludedFromPool && { bexcludefromglobalpool: 'true' }),
    },
  };
}

/** Game files write these rules as a list or as a record, and their bounds as numbers or as texts. */
function slotRules(rules: string): unknown {
  const pairs = rules.split(', ').filter(Boolean).map(slotRule);
  return pairs.length % 2 ? pairs : Object.fromEntries(pairs.entries());
}

function slotRule(rule: string): Definition {
  const [key, ...words] = rule.split(' ');
  const [min, max] = words.find((word) => word.includes('..'))?.split('..') ?? [];
  const parts = words.filter((word) => !word.includes('..')).map((name) => ({ part: name }));
  return {
    key,
    value: {
      ...(parts.length > 0 && { parts }),
      ...((min || max) && { partcount: { ...(min && { min }), ...(max && { max: Number(max) }) } }),
    },
  };
}
