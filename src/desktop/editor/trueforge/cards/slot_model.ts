/**
 * The root of a maker's pistols lists only their own parts; those that they share with other items stand on generic
 * roots, such as `weapon`. The slot model gathers both, so that a card can offer all that would fit.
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
} from '../roots/slot_order';
import { countRuleOf, getAllowedPartsForTable, slotValue } from '../rules/allowed_parts';
import { getSelectedCompRules } from '../rules/comp_rules';
import { baseOf } from '../rules/composition';
import type { CompRules } from '../rules/model';
import { resolveBaseCompRulesEntryOnGenericRoot } from '../rules/slot_counts';
import { slotRulesOf } from '../rules/slot_rule';
import { resolvePartEntryForSerialOutput } from '../text/part_tokens';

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

type WithoutTables = Omit<SlotModel, 'tables'>;

/** A generic root, and which parts the item takes of each of its tables: all, those that the rules allow, or none. */
interface Source {
  readonly root: RootDefinition | undefined;
  readonly taken: (table: string) => 'all' | 'allowed' | false;
}

const isAmong = (table: string, ...lists: (readonly string[])[]) =>
  lists.some((slots) => slots.includes(table.toLowerCase()));

/** The numbers of the roots that some data key otherwise. */
const GENERIC_NUMBERS: Readonly<Record<string, readonly number[]>> = {
  weapon: [1],
  heavy_weapon_gadget: [244],
  energy_shield: [248, 238],
  armor_shield: [237],
};
const SHIELD_TYPES = ['energy_shield', 'armor_shield'];

function genericRoot(data: GameDataRecord, key: string): RootDefinition | undefined {
  const index = indexOf(data);
  const isVariant = (root: RootDefinition) => root.key.toLowerCase().includes(key);
  return (
    index.root(key) ??
    (SHIELD_TYPES.includes(key) ? data.rootDefinitions.find(isVariant) : undefined) ??
    GENERIC_NUMBERS[key]?.map(index.rootByNumber).find(Boolean)
  );
}

function fromGenericRoot(item: WithoutTables): Source[] {
  const { data, root, rules, isModded } = item;
  const family = cardFamilyOf(root);
  const generic = family && genericRoot(data, family);
  if (!generic) return [];
  const wholeSlots = [
    ...baseCompositionSlots(generic, rules),
    ...(family === 'classmod' || isModded ? getCanonicalPartTypeOrder(generic) : []),
  ];
  const isWanted = (table: string) =>
    isAmong(table, ELEMENT_SLOTS, PEARL_SLOTS) || isCounted(item, table) || isListed(item, table);
  return [
    { root: generic, taken: (table) => (isAmong(table, wholeSlots) ? 'all' : isWanted(table) && 'allowed') },
  ];
}

const isCounted = ({ rules }: WithoutTables, table: string) => Boolean(rules && countRuleOf(rules, table));
const isListed = ({ rules }: WithoutTables, table: string) => getAllowedPartsForTable(rules, table) !== null;

function baseCompositionSlots(generic: RootDefinition, rules: CompRules | null): string[] {
  if (!rules) return [];
  const key = baseOf(rules.compEntry, { loose: true })?.compKey ?? /^comp_\d+_\w*/.exec(rules.compKey)?.[0];
  const base = key && resolveBaseCompRulesEntryOnGenericRoot(generic, key);
  return ((base && slotRulesOf(base)) || []).map(({ name }) => name.toLowerCase());
}

/** The elemental and pearlescent parts of heavy weapons live on the generic weapon. */
function fromWeaponForHeavy({ data, root }: WithoutTables): Source[] {
  const { root: rootOf } = indexOf(data);
  const isWeapon = /inv'\s*weapon\s*'/i.test(rootOf('heavy_weapon_gadget')?.basetype ?? '');
  if (!isWeapon || cardFamilyOf(root) !== 'heavy_weapon_gadget') return [];
  return [
    { root: rootOf('weapon'), taken: (table) => isAmong(table, ELEMENT_SLOTS, PEARL_SLOTS) && 'allowed' },
  ];
}

function fromShieldType(item: WithoutTables): Source[] {
  const type = item.rules && baseOf(item.rules.compEntry)?.rootKey;
  if (!type || !SHIELD_TYPES.includes(type)) return [];
  const isWhole = (table: string) => isAmong(table, SHIELD_SLOTS, ELEMENT_SLOTS) || isCounted(item, table);
  return [
    {
      root: genericRoot(item.data, type),
      taken: (table) => (isWhole(table) ? 'all' : isListed(item, table) && 'allowed'),
    },
  ];
}

function fromAllShields({ data, root, isModded }: WithoutTables): Source[] {
  if (!isModded || !root.key.toLowerCase().includes('shield')) return [];
  return [...SHIELD_TYPES, 'shield'].map((key) => ({
    root: genericRoot(data, key),
    taken: (table) => isAmong(table, SHIELD_SLOTS, ELEMENT_SLOTS) && 'all',
  }));
}

function pearlsFromWeapon({ data, order }: WithoutTables): Source[] {
  if (!order.some((slot) => isAmong(slot, PEARL_SLOTS))) return [];
  return [{ root: indexOf(data).root('weapon'), taken: (table) => isAmong(table, PEARL_SLOTS) && 'all' }];
}

/** Where the parts of an item come from, besides its own root. */
const SOURCES = [fromGenericRoot, fromWeaponForHeavy, fromShieldType, fromAllShields, pearlsFromWeapon];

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

/** A picked part keeps its place, also when no composition brings its slot any more. Else it could not be taken back. */
function keepListed(tables: Map<string, readonly DepEntry[]>, picked: DepEntry | null): void {
  if (!picked?.depTableName) return;
  const slot = normalizeDepTableName(picked.depTableName);
  const ofSlot = [...tables].filter(([table]) => normalizeDepTableName(table) === slot);
  if (ofSlot.some(([, parts]) => parts.some(({ key }) => key === picked.key))) return;
  const [table, parts] = ofSlot[0] ?? [picked.depTableName, []];
  tables.set(table, [...parts, picked]);
}

/** The slots of an item with all parts that could fill them. */
export function buildSlotModel(draft: Draft): SlotModel {
  const { data, root, picks: heldPicks } = draft;
  const picks = heldPicks.map(plainKeyOf);
  const rules = getSelectedCompRules(data, root, picks);
  const item = { ...draft, picks, heldPicks, rules, order: getPartSelectionOrderFromRoot(root, data) };
  const tables = new Map(tablesOf(root));
  for (const { root: generic, taken } of SOURCES.flatMap((sourcesOf) => sourcesOf(item))) {
    for (const [table, parts] of generic ? tablesOf(generic) : []) {
      const which = table !== 'inv_comp' && taken(table);
      const added = which === 'allowed' ? allowedAmong(parts, rules, table) : which ? parts : [];
      if (added.length) tables.set(table, [...new Set([...(tables.get(table) ?? []), ...added])]);
    }
  }
  for (const key of heldPicks) keepListed(tables, resolvePartEntryForSerialOutput(data, root, key));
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
