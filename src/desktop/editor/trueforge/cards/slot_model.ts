/**
 * A maker's root lists only the parts that are its own. The others live on the roots of its lineage: the generic
 * root of its family, the generic weapon, the shield types. The slot model gathers them all for one card.
 */
import { groupBy } from '../../../../shared/group_by';
import { indexOf } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { plainKeyOf } from '../modded/part_refs';
import { cardFamilyOf } from '../roots/families';
import {
  ELEMENT_SLOTS,
  getCanonicalPartTypeOrder,
  getPartSelectionOrderFromRoot,
  PEARL_SLOTS,
  rankIn,
  SHIELD_SLOTS,
} from '../roots/slots';
import { countRuleOf, getAllowedPartsForTable, slotValue } from '../rules/allowed_parts';
import { getSelectedCompRules } from '../rules/comp_rules';
import { baseOf } from '../rules/composition';
import type { CompRules } from '../rules/model';
import { resolveBaseCompRulesEntryOnGenericRoot } from '../rules/slot_counts';
import { slotRulesOf } from '../rules/slot_rule';

/** An item as it stands in a builder. */
export interface Draft {
  readonly data: GameDataRecord;
  readonly root: RootDefinition;
  /** The keys picked on the root, in the order of picking. */
  readonly picks: readonly string[];
  /** Whether it stands in the Modded builder, which offers more and refuses nothing. */
  readonly isModded: boolean;
  readonly isSimple: boolean;
}

export interface SlotModel extends Draft {
  /** The picks as the builder holds them, where one may also name its root; `picks` are the parts' own keys. */
  readonly heldPicks: readonly string[];
  /** Null until a composition is picked. */
  readonly rules: CompRules | null;
  /** Table name as written → its parts, the root's own first. */
  readonly tables: ReadonlyMap<string, readonly DepEntry[]>;
  /** Slot keys in the order in which the item is put together. */
  readonly order: readonly string[];
}

type Ruled = Omit<SlotModel, 'tables'>;

/** A root of the lineage, and for each of its tables whether all parts are taken or only those that the rules allow. */
type Loan = readonly [lender: RootDefinition | undefined, terms: (table: string) => Terms];
type Terms = 'all' | 'allowed' | false;

const isAmong = (table: string, ...lists: (readonly string[])[]) =>
  lists.some((slots) => slots.includes(table.toLowerCase()));

/** The numbers of the roots that some data key otherwise. */
const LINEAGE_NUMBERS: Readonly<Record<string, readonly number[]>> = {
  weapon: [1],
  heavy_weapon_gadget: [244],
  energy_shield: [248, 238],
  armor_shield: [237],
};
const SHIELD_TYPES = ['energy_shield', 'armor_shield'];

function lineageRoot(data: GameDataRecord, key: string): RootDefinition | undefined {
  const index = indexOf(data);
  const isVariant = (root: RootDefinition) => root.key.toLowerCase().includes(key);
  return (
    index.root(key) ??
    (SHIELD_TYPES.includes(key) ? data.rootDefinitions.find(isVariant) : undefined) ??
    LINEAGE_NUMBERS[key]?.map(index.rootByNumber).find(Boolean)
  );
}

function fromGenericRoot(item: Ruled): Loan[] {
  const { data, root, rules, isModded } = item;
  const family = cardFamilyOf(root);
  const generic = family && lineageRoot(data, family);
  if (!generic) return [];
  const wholeSlots = [
    ...baseCompositionSlots(generic, rules),
    ...(family === 'classmod' || isModded ? getCanonicalPartTypeOrder(generic) : []),
  ];
  const isWanted = (table: string) =>
    isAmong(table, ELEMENT_SLOTS, PEARL_SLOTS) || isCounted(item, table) || isListed(item, table);
  return [[generic, (table) => (isAmong(table, wholeSlots) ? 'all' : isWanted(table) && 'allowed')]];
}

const isCounted = ({ rules }: Ruled, table: string) => Boolean(rules && countRuleOf(rules, table));
const isListed = ({ rules }: Ruled, table: string) => getAllowedPartsForTable(rules, table) !== null;

function baseCompositionSlots(generic: RootDefinition, rules: CompRules | null): string[] {
  if (!rules) return [];
  const key = baseOf(rules.compEntry, { loose: true })?.compKey ?? /^comp_\d+_\w*/.exec(rules.compKey)?.[0];
  const base = key && resolveBaseCompRulesEntryOnGenericRoot(generic, key);
  return ((base && slotRulesOf(base)) || []).map(({ name }) => name.toLowerCase());
}

/** The elemental and pearlescent parts of heavy weapons live on the generic weapon. */
function fromWeaponForHeavy({ data, root }: Ruled): Loan[] {
  const { root: rootOf } = indexOf(data);
  const isWeapon = /inv'\s*weapon\s*'/i.test(rootOf('heavy_weapon_gadget')?.basetype ?? '');
  if (!isWeapon || cardFamilyOf(root) !== 'heavy_weapon_gadget') return [];
  return [[rootOf('weapon'), (table) => isAmong(table, ELEMENT_SLOTS, PEARL_SLOTS) && 'allowed']];
}

function fromShieldType(item: Ruled): Loan[] {
  const type = item.rules && baseOf(item.rules.compEntry)?.rootKey;
  if (!type || !SHIELD_TYPES.includes(type)) return [];
  const isWhole = (table: string) => isAmong(table, SHIELD_SLOTS, ELEMENT_SLOTS) || isCounted(item, table);
  return [
    [lineageRoot(item.data, type), (table) => (isWhole(table) ? 'all' : isListed(item, table) && 'allowed')],
  ];
}

function fromAllShields({ data, root, isModded }: Ruled): Loan[] {
  if (!isModded || !root.key.toLowerCase().includes('shield')) return [];
  return [...SHIELD_TYPES, 'shield'].map((key) => [
    lineageRoot(data, key),
    (table) => isAmong(table, SHIELD_SLOTS, ELEMENT_SLOTS) && 'all',
  ]);
}

function pearlsFromWeapon({ data, order }: Ruled): Loan[] {
  if (!order.some((slot) => isAmong(slot, PEARL_SLOTS))) return [];
  return [[indexOf(data).root('weapon'), (table) => isAmong(table, PEARL_SLOTS) && 'all']];
}

const LOANS = [fromGenericRoot, fromWeaponForHeavy, fromShieldType, fromAllShields, pearlsFromWeapon];

const ownTables = new WeakMap<RootDefinition, ReadonlyMap<string, readonly DepEntry[]>>();

const tablesOf = (root: RootDefinition) =>
  remembered(ownTables, root, () =>
    groupBy(
      root.depEntries.filter(({ depTableName }) => depTableName),
      ({ depTableName }) => depTableName,
    ),
  );

function allowedAmong(parts: readonly DepEntry[], rules: CompRules | null, table: string) {
  const allowed = getAllowedPartsForTable(rules, table);
  if (!allowed) return parts;
  const keys = new Set([...allowed].map((key) => key.toLowerCase()));
  return parts.filter((part) =>
    [part.key, slotValue(part, table)].some((key) => keys.has(key.toLowerCase())),
  );
}

/** The slots of an item with all parts that could fill them. */
export function buildSlotModel(draft: Draft): SlotModel {
  const { data, root, picks: heldPicks } = draft;
  const picks = heldPicks.map(plainKeyOf);
  const rules = getSelectedCompRules(data, root, picks);
  const item = { ...draft, picks, heldPicks, rules, order: getPartSelectionOrderFromRoot(root, data) };
  const tables = new Map(tablesOf(root));
  for (const [lender, termsOf] of LOANS.flatMap((loans) => loans(item))) {
    for (const [table, parts] of lender ? tablesOf(lender) : []) {
      const terms = table !== 'inv_comp' && termsOf(table);
      const lent = terms === 'allowed' ? allowedAmong(parts, rules, table) : terms ? parts : [];
      if (lent.length) tables.set(table, [...new Set([...(tables.get(table) ?? []), ...lent])]);
    }
  }
  const filled = new Set([...tables.keys()].map(normalizeDepTableName));
  for (const slot of item.order) if (!filled.has(slot)) tables.set(slot, []);
  return { ...item, tables };
}

/**
 * The tables that a card lists, in order. Tables outside the root's order are left out, and in the simple view the
 * endgame slot, unless the item can't do without them or a part of them is picked.
 */
export function shownTables(model: SlotModel, needed: ReadonlyMap<string, number>): string[] {
  const { tables, order, picks, isSimple } = model;
  const place = (table: string) => order.indexOf(normalizeDepTableName(table));
  const isUsual = (table: string) => place(table) >= 0 && !(isSimple && order[place(table)] === 'endgame');
  const isInUse = (table: string) =>
    needed.has(normalizeDepTableName(table)) || tables.get(table)?.some(({ key }) => picks.includes(key));
  const rank = (table: string) => rankIn(order, normalizeDepTableName(table));
  return [...tables.keys()]
    .filter((table) => isUsual(table) || isInUse(table))
    .sort((a, b) => rank(a) - rank(b));
}
