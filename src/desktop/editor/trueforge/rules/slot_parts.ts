/**
 * Which parts each slot of an item may take. Rules name them; where the composition itself names none, the parts of
 * related roots join in.
 */
import { groupBy } from '../../../../shared/group_by';
import { entriesOf, indexOf } from '../../gamedata/index';
import type { RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { GRENADE_SLOTS, SHIELD_SLOTS } from '../roots/slot_order';
import { type Item, isGrenade, isRepairKit, otherRoot } from './item';
import type { ConstraintSource, SlotConstraint, SlotRules } from './model';
import type { RuleSets } from './rule_sets';
import { slotKeyOf } from './slot_rule';

type Parts = Pick<SlotRules, 'slotConstraints' | 'allowedParts'>;

/** The parts that rules name for their slots; for each slot the last rule that names any decides. */
export function partsOfRules(item: Item, { generic, inherited, effective }: RuleSets): Parts {
  // A repair kit's generic rules count only for slots that its own rules speak of.
  const spokenOf = new Set([...effective, ...inherited].map(({ name }) => name));
  const isOpen = isRepairKit(item) && spokenOf.size > 0;
  const slotConstraints = new Map<string, SlotConstraint>();
  const layers = [
    ['base_generic', isOpen ? generic.filter(({ name }) => spokenOf.has(name)) : generic],
    ['basecomposition', inherited],
    ['current_comp', effective],
  ] as const;
  for (const [source, rules] of layers) {
    for (const { name, slot, parts } of rules) {
      if (!parts.length) continue;
      slotConstraints.set(slot, {
        slotName: name,
        normalizedSlot: slot,
        allowedParts: new Set(parts),
        source,
        inherited: source !== 'current_comp',
        singletonLocked: parts.length === 1,
      });
    }
  }
  const unconstrained = generic.filter(({ slot, parts }) => parts.length && !slotConstraints.has(slot));
  return {
    slotConstraints,
    allowedParts: new Map([
      ...unconstrained.map(({ slot, parts }) => [slot, new Set(parts)] as const),
      ...[...slotConstraints.values()].map(({ slotName, allowedParts }) => [slotName, allowedParts] as const),
    ]),
  };
}

/** Roots whose parts an item may take wherever its composition does not choose for itself. */
interface Lineage {
  readonly source: ConstraintSource;
  readonly roots: (item: Item) => readonly (RootDefinition | null | undefined)[];
  /** Slots filled from these roots even when no rule speaks of them. */
  readonly slots?: readonly string[];
}

const REPAIR_KITS: Lineage = {
  source: 'repkit_root_parts',
  roots: (item) => [item.root, item.genericRoot, otherRoot(item, 'repair_kit')],
};

/** Makers' codes stand for weapons here, whatever else of theirs they name. */
const WEAPON_KEYS = /weapon|_hw$|vla|dah|jak|mal|hyperion|atl|ted|ord|bor|grenade|heavy|turret|terminal/;

const LINEAGES: readonly Lineage[] = [
  {
    source: 'weapon_root_parts',
    roots: ({ root, rootKey, genericRoot }) => (WEAPON_KEYS.test(rootKey) ? [root, genericRoot] : []),
  },
  {
    source: 'heavy_weapon_weapon_lineage',
    roots: ({ data, rootKey, family }) => {
      const isHeavy = family === 'heavy_weapon_gadget' || rootKey.endsWith('_hw');
      const heavyWeapon = isHeavy && indexOf(data).root('heavy_weapon_gadget');
      const isWeapon = heavyWeapon && /inv'\s*weapon\s*'/i.test(heavyWeapon.basetype ?? '');
      return isWeapon ? [indexOf(data).root('weapon')] : [];
    },
    slots: ['body_ele', 'secondary_ele', 'pearl_elem'],
  },
  {
    source: 'grenade_gadget_root_parts',
    roots: (item) => (isGrenade(item) ? [otherRoot(item, 'grenade_gadget')] : []),
    slots: GRENADE_SLOTS,
  },
  {
    source: 'shield_type_root_parts',
    roots: (item) =>
      item.rootKey.includes('shield') ? [item.root, shieldTypeRoot(item), otherRoot(item, 'shield')] : [],
    slots: SHIELD_SLOTS,
  },
];

const SHIELD_TYPE_NUMBERS = new Map([
  ['energy_shield', [248, 238]],
  ['armor_shield', [237]],
]);

function shieldTypeRoot({ data, base }: Item): RootDefinition | undefined {
  const type = base?.rootKey ?? '';
  const numbers = SHIELD_TYPE_NUMBERS.get(type);
  if (!numbers) return undefined;
  return (
    indexOf(data).root(type) ??
    data.rootDefinitions.find(({ key }) => key.toLowerCase().includes(type)) ??
    data.rootDefinitions.find(({ serialIndex }) => numbers.includes(Number(serialIndex)))
  );
}

/** Adds the parts of related roots to all slots that the composition does not restrict itself. */
export function partsOfRelatedRoots(item: Item, _: RuleSets, found: SlotRules): Parts {
  const counted = new Set([...found.partCounts.keys()].map(slotKeyOf));
  const slotConstraints = new Map(found.slotConstraints);
  const allowedParts = new Map(found.allowedParts);
  const isRepairKitVariant = isRepairKit(item) && item.genericRoot !== item.root;
  // Without this, an item about which nothing is stated would take any part of the game.
  const takesAllOwnParts = isRepairKitVariant || (!counted.size && !slotConstraints.size);

  for (const lineage of isRepairKitVariant ? [REPAIR_KITS] : LINEAGES) {
    for (const related of lineage.roots(item)) {
      for (const { name, slot, keys } of related ? partTables(related) : []) {
        const constraint = slotConstraints.get(slot);
        if (constraint?.source === 'current_comp') continue;
        const isOpen = constraint || counted.has(slot) || lineage.slots?.includes(name.toLowerCase());
        if (!isOpen && !(takesAllOwnParts && related === item.root)) continue;
        const parts = new Set([...(constraint?.allowedParts ?? allowedParts.get(name) ?? []), ...keys]);
        allowedParts.set(name, parts);
        if (!isOpen) continue;
        slotConstraints.set(slot, {
          slotName: name,
          normalizedSlot: slot,
          source: found.partCounts.has(name) ? 'repkit_root_parts' : lineage.source,
          inherited: false,
          singletonLocked: false,
          ...constraint,
          allowedParts: parts,
        });
      }
    }
  }
  return { slotConstraints, allowedParts };
}

interface PartTable {
  /** As written. */
  readonly name: string;
  readonly slot: string;
  readonly keys: readonly string[];
}

const tablesOfRoots = new WeakMap<RootDefinition, readonly PartTable[]>();

/** A root's parts by table, compositions left out. */
function partTables(root: RootDefinition): readonly PartTable[] {
  return remembered(tablesOfRoots, root, () =>
    [...entriesOf(root).slots]
      .filter(([slot]) => slot !== 'inv_comp' && slot !== 'unknown')
      .flatMap(([slot, entries]) => {
        const keyed = entries.filter(({ key }) => key);
        const tables = groupBy(keyed, ({ depTableName }) => depTableName);
        return [...tables].map(([name, parts]) => ({ name, slot, keys: parts.map(({ key }) => key) }));
      }),
  );
}
