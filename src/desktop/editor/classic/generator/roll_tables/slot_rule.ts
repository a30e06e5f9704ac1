/** A number of the game, given by up to three sources. Only `constant` has a meaning here. */
export interface GameValueRecord {
  readonly constant?: string;
  readonly datatablevalue?: { readonly datatable: string };
  readonly attribute?: string;
}

/** Which parts a slot may take, and how many. The bounds hold however many parts are listed. */
export interface PartSlotRule {
  readonly parts: readonly string[];
  readonly min: number;
  readonly max: number;
  readonly additionalpartchance?: GameValueRecord;
}

/** The slots of one composition: an item of one maker, kind and rarity. */
export type PartSelectionEntry = Readonly<Record<string, PartSlotRule>>;

/** Compositions by their keys. */
export type Compositions = Readonly<Record<string, PartSelectionEntry>>;

/** The rarities with which the keys of compositions end. */
export const RARITIES = ['common', 'uncommon', 'rare', 'epic', 'legendary'] as const;

/** A value that the game writes out. */
export const constant = (value: number) => ({ constant: value.toFixed(6) });

/** A value that an attribute of the game supplies. */
export const attribute = (name: string) => ({ attribute: `attribute'${name}'` });

/** The game's way to say that no data table supplies a value. */
export const NO_TABLE = { datatablevalue: { datatable: "gbx_ue_data_table'none'" } };

/** The names that stand in a text, parted by blanks, each between a prefix and a suffix. */
export function names(prefix: string, stems: string, suffix = ''): string[] {
  return stems.split(/\s+/).map((stem) => `${prefix}${stem}${suffix}`);
}

/** A list of which only the length is known, and at most a few names. The rest are made up, and say so. */
export function standIns(length: number, known: readonly string[] = [], prefix = 'part_'): string[] {
  return Array.from({ length }, (_, at) => known[at] ?? `${prefix}stand_in_${at + 1}`);
}

/** A slot with its bounds. */
export const slot = (min: number, max: number, parts: readonly string[] = []): PartSlotRule => ({
  parts,
  min,
  max,
});

/** A slot for one part at most. */
export const optional = (...parts: string[]) => slot(0, 1, parts);

/** A slot that takes nothing. */
export const CLOSED = slot(0, 0);

/** A slot with the chance of one more part. */
export function withChance(
  rule: PartSlotRule,
  additionalpartchance: GameValueRecord = constant(0),
): PartSlotRule {
  return { ...rule, additionalpartchance };
}

/** The compositions of one root, from its entries in the order of the rarities. */
export function byRarity(root: string, entries: readonly PartSelectionEntry[]): Compositions {
  return Object.fromEntries(entries.map((entry, at) => [`${root}_${RARITIES[at]}`, entry]));
}
