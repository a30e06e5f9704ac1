/**
 * An item is put together slot by slot, the composition first, and its code lists the parts in that order.
 * Where a root names no slots, those of a related root or a fixed list stand for them.
 */
import { indexOf } from '../../gamedata/index';
import { normalizeDepTableName, partTypesOf } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';

/** What the slot orders read of a root; a bare key and base type will do. */
type SlotRoot = Pick<RootDefinition, 'key'> &
  Partial<Pick<RootDefinition, 'basetype' | 'parttypes' | 'data'>>;

/** The order in which a root's own data name its slots, the composition first. */
export function getCanonicalPartTypeOrder(root: SlotRoot | null | undefined): string[] {
  const slots = new Set(['inv_comp']);
  for (const name of root ? partTypesOf(root) : []) slots.add(normalizeDepTableName(name));
  slots.delete('unknown');
  return [...slots];
}

/** Slot key → its place in the root's canonical order. */
export function buildCanonicalPartTypeMap(root: SlotRoot | null | undefined): Map<string, number> {
  return new Map(getCanonicalPartTypeOrder(root).map((slot, rank) => [slot, rank]));
}

type RootTest = (key: string, basetype: string) => boolean;

/** Whether a root is a heavy weapon, by its key and base type in lower case. */
export const isHeavyWeapon: RootTest = (key, basetype) =>
  key.endsWith('_hw') || basetype.includes('heavy_weapon');

/** The generic root whose slots a root has that names none itself; the first test that holds decides. */
const GENERIC_ROOTS: readonly (readonly [genericKey: string, test: (key: string) => boolean])[] = [
  ['classmod', (key) => /^classmod(?:_|$)/.test(key)],
  ['enhancement', (key) => key === 'enhancement' || key.endsWith('_enhancement')],
  ['repair_kit', (key) => key.startsWith('repair_kit') || key.includes('repkit')],
  ['grenade_gadget', (key) => key.includes('grenade_gadget')],
  ['weapon', (key) => /^weapon(?:_|$)/.test(key)],
];

const words = (text: string) => text.split(' ');

export const ELEMENT_SLOTS: readonly string[] = ['body_ele', 'secondary_ele'];
export const PEARL_SLOTS: readonly string[] = ['pearl_elem', 'pearl_stat'];

/** Where a slot stands in an order of slots; those that it lacks come after all others. */
export const rankIn = (order: readonly string[], slot: string) =>
  order.includes(slot) ? order.indexOf(slot) : order.length;

/** The slots of gear whose roots name none, the composition aside. */
export const SHIELD_SLOTS: readonly string[] = words(
  'body element primary_augment secondary_augment firmware endgame unique pearl_elem pearl_stat',
);
export const REPAIR_KIT_SLOTS: readonly string[] = words(
  'body payload element primary_augment secondary_augment augment_element_resist augment_element_immunity ' +
    'augment_element_nova augment_element_splat firmware endgame',
);
export const GRENADE_SLOTS: readonly string[] = words(
  'body element payload stat_augment payload_augment firmware endgame pearl_elem pearl_stat',
);

/** Slots of roots for which the game data name none at all; the first test that holds decides. */
const FIXED_ORDERS: readonly (readonly [test: RootTest, slots: readonly string[]])[] = [
  [
    (key, basetype) =>
      key === 'shield' ||
      key.endsWith('_shield') ||
      /energy_shield|armor_shield/.test(key) ||
      /energy_shield|armor_shield/.test(basetype),
    ['inv_comp', ...SHIELD_SLOTS],
  ],
  [(key) => /repair|repkit/.test(key), ['inv_comp', ...REPAIR_KIT_SLOTS]],
  [
    isHeavyWeapon,
    words('inv_comp body body_acc body_ele barrel barrel_acc firmware endgame pearl_elem pearl_stat'),
  ],
  [
    () => true,
    words(
      'inv_comp body body_acc body_ele barrel barrel_acc magazine magazine_ted_thrown scope scope_acc grip ' +
        'foregrip secondary_ele pearl_elem pearl_stat',
    ),
  ],
];

/**
 * The order in which a root's slots are laid out and filled: its own, else that of a related root,
 * else a fixed one. Without game data only the first and the last are left.
 */
export function getPartSelectionOrderFromRoot(
  root: SlotRoot,
  data: GameDataRecord | null,
): readonly string[] {
  if (partTypesOf(root).length) return getCanonicalPartTypeOrder(root);
  const key = root.key.toLowerCase();
  const basetype = (root.basetype ?? '').toLowerCase();
  const related = data && relatedRoot(data, key, basetype);
  if (related) return getCanonicalPartTypeOrder(related);
  return FIXED_ORDERS.find(([test]) => test(key, basetype))![1];
}

function relatedRoot(data: GameDataRecord, key: string, basetype: string): RootDefinition | undefined {
  const genericKey = GENERIC_ROOTS.find(([, test]) => test(key))?.[0];
  const generic = genericKey && indexOf(data).root(genericKey);
  if (generic && partTypesOf(generic).length) return generic;
  if (!isHeavyWeapon(key, basetype)) return undefined;
  return data.rootDefinitions.find(
    (root) =>
      partTypesOf(root).length > 0 &&
      isHeavyWeapon(root.key.toLowerCase(), (root.basetype ?? '').toLowerCase()),
  );
}
