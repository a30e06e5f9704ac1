/**
 * Manufacturers' items lean on a generic root, keyed by an item family such as "weapon" or "grenade_gadget".
 * The game data name the family in several places and not always alike, so each question reads its own
 * table of names; the answers differ on purpose.
 */
import { entriesOf, indexOf } from '../../gamedata/index';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { lowerTexts } from './classify';
import { isHeavyWeapon } from './slot_order';

/** What a text contains → the family that it then names; the first row that fits decides. */
type NameTable = readonly (readonly [contained: string, family: string])[];

const asWritten = (...families: string[]): NameTable => families.map((family) => [family, family]);

/** Families in the name of an item type, such as `weapon_sg`. */
const TYPE_NAMES = asWritten(
  'terminal_gadget',
  'turret_gadget',
  'heavy_weapon_gadget',
  'grenade_gadget',
  'repair_kit',
  'classmod',
  'enhancement',
  'shield',
  'grenade',
  'artifact',
  'weapon',
);

/** Families in the name of a root that states no base type. */
const ROOT_NAMES: NameTable = [
  ...asWritten('grenade_gadget', 'heavy_weapon_gadget', 'weapon', 'enhancement', 'shield'),
  ['repair', 'repair_kit'],
  ...asWritten('grenade', 'artifact'),
];

/** As above, where the root is sought whose parts an item shares. */
const PART_ROOT_NAMES: NameTable = [
  ...asWritten('grenade_gadget', 'heavy_weapon_gadget', 'weapon', 'enhancement', 'shield'),
  ['repkit', 'repair_kit'],
  ['repair', 'repair_kit'],
  ...asWritten('grenade', 'artifact'),
];

/** As above, where the root is sought whose slot counts an item shares. */
const COUNT_ROOT_NAMES: NameTable = [
  ...asWritten('weapon', 'enhancement', 'shield'),
  ['repair', 'repair_kit'],
  ...asWritten('grenade', 'artifact'),
];

/** Families that the end of a key names: `weapon` in `heavy_weapon_gadget`, `grenade_gadget` in `x_grenade_gadget_2`. */
const KEY_PATTERNS = [
  'weapon',
  'enhancement',
  'shield',
  'repair_kit',
  'grenade_gadget',
  'heavy_weapon_gadget',
  'turret_gadget',
  'terminal_gadget',
  'grenade',
  'artifact',
  'classmod',
].map((family) => ({ family, atEnd: new RegExp(`${family}\\w*$`) }));

const lookUp = (text: string, names: NameTable) => names.find(([name]) => text.includes(name))?.[1];

const nameOf = (root: RootDefinition) => (root.itembasename || root.key).toLowerCase();

/** The type in a base type text like `inv'Weapon_SG'`, in lower case. */
function baseTypeName(root: RootDefinition): string | undefined {
  return /inv'(\w+)/i.exec(root.basetype ?? '')?.[1]?.toLowerCase();
}

/** The family of an item type, in lower case; a type of no known family stands for itself. */
export function familyOfType(type: string): string {
  const lower = type.toLowerCase();
  return lookUp(lower, TYPE_NAMES) ?? lower;
}

const rootFamilies = new WeakMap<RootDefinition, string>();

/** The family of a root by its base type, else by its key. */
export function familyOfRoot(root: RootDefinition): string {
  return remembered(rootFamilies, root, () => familyOfType(baseTypeName(root) ?? root.key));
}

function familyAtEnd(text: string): string | undefined {
  return KEY_PATTERNS.find(({ atEnd }) => atEnd.test(text))?.family;
}

function gadgetOfKey(key: string): string | undefined {
  return ['terminal', 'turret'].find((kind) => key.includes(`${kind}_`) && !key.includes(`${kind}_gadget`));
}

/** The family that a root key names, if any. */
function familyOfKey(key: string): string | undefined {
  const gadget = gadgetOfKey(key);
  return gadget ? `${gadget}_gadget` : familyAtEnd(key);
}

/** The family that a base type names, if any. */
function familyOfBaseType(type: string | undefined): string | undefined {
  if (!type) return undefined;
  return ['terminal_gadget', 'turret_gadget'].find((gadget) => type.includes(gadget)) ?? familyAtEnd(type);
}

/** What kind of item a root says it is: its base type, else by its name. */
function itemTypeOf(root: RootDefinition): string {
  return baseTypeName(root) ?? lookUp(nameOf(root), ROOT_NAMES) ?? 'weapon';
}

/** The family whose generic root stands behind the composition rules of a root. */
export function ruleFamilyOf(root: RootDefinition): string {
  const key = root.key.toLowerCase();
  const itemType = itemTypeOf(root);
  const named = KEY_PATTERNS.find(({ family, atEnd }) =>
    key.includes(family) ? atEnd.test(key) : family === itemType,
  );
  const gadget = gadgetOfKey(key);
  const fromKey = gadget ? `${gadget}_gadget` : named?.family;
  return familyOfBaseType(baseTypeName(root)) ?? fromKey ?? familyOfType(itemType);
}

const WEAPON_SLOTS = ['body', 'barrel', 'magazine', 'scope', 'grip', 'foregrip', 'body_ele', 'secondary_ele'];

/** The family whose generic root holds further parts for a root's card; none for roots that are no gear. */
export function cardFamilyOf(root: RootDefinition): string | undefined {
  const { key, basetype } = lowerTexts(root);
  const named = !gadgetOfKey(key) && key.includes('repkit') ? 'repair_kit' : familyOfKey(key);
  if (named) return named;
  if (isHeavyWeapon(key, basetype)) return 'heavy_weapon_gadget';
  return WEAPON_SLOTS.some((slot) => entriesOf(root).slots.has(slot)) ? 'weapon' : undefined;
}

/** Families in the name of a root whose compositions are explained to the user. */
const PANEL_NAMES: NameTable = [
  ...asWritten('weapon', 'enhancement', 'shield'),
  ['repkit', 'repair_kit'],
  ['repair', 'repair_kit'],
  ...asWritten('grenade_gadget', 'turret_gadget'),
  ['terminal_', 'terminal_gadget'],
  ['turret_', 'turret_gadget'],
  ...asWritten('grenade', 'artifact'),
];

/** The item type that a root's base type states; all kinds of turrets are one type, and so are terminals. */
export function statedTypeOf(root: RootDefinition): string | undefined {
  const type = baseTypeName(root);
  return type && (lookUp(type, asWritten('terminal_gadget', 'turret_gadget')) ?? type);
}

/** The item type under which the rules panel seeks base compositions. */
export const panelTypeOf = (root: RootDefinition) =>
  statedTypeOf(root) ?? lookUp(nameOf(root), PANEL_NAMES) ?? 'weapon';

const PANEL_FAMILIES =
  'grenade_gadget heavy_weapon_gadget turret_gadget terminal_gadget enhancement classmod repair_kit shield'.split(
    ' ',
  );

/** The key of the generic root whose plain compositions the rules panel shows for a root without any. */
export function panelRootKeyOf(root: RootDefinition): string | undefined {
  const key = root.key.toLowerCase();
  const gadget = gadgetOfKey(key);
  if (gadget) return `${gadget}_gadget`;
  if (key.includes('repkit')) return 'repair_kit';
  return PANEL_FAMILIES.find((family) => key !== family && key.includes(family));
}

const firstRoots = new WeakMap<GameDataRecord, ReadonlyMap<string, RootDefinition>>();

/** The generic root of a family: the root keyed so, else the first whose base type belongs to it. */
export function genericRootOf(data: GameDataRecord, family: string): RootDefinition | null {
  return indexOf(data).root(family) ?? firstRootsOf(data).get(family) ?? null;
}

/** The first root of each family that a base type names. */
function firstRootsOf(data: GameDataRecord): ReadonlyMap<string, RootDefinition> {
  return remembered(firstRoots, data, () => {
    const byFamily = new Map<string, RootDefinition>();
    for (const root of data.rootDefinitions) {
      const type = baseTypeName(root);
      const family = type && (familyAtEnd(type) ?? type);
      if (family && !byFamily.has(family)) byFamily.set(family, root);
    }
    return byFamily;
  });
}

/** The generic root whose parts an item shares; the root itself when it is generic. */
export function getBaseGenericRootForPartLookup(
  data: GameDataRecord,
  root: RootDefinition,
): RootDefinition | null {
  const type =
    familyOfKey(root.key.toLowerCase()) ??
    baseTypeName(root) ??
    lookUp(nameOf(root), PART_ROOT_NAMES) ??
    'weapon';
  return indexOf(data).root(familyOfType(type)) ?? null;
}

/** The generic root whose slot counts an item shares; the root itself when it is generic. */
export function genericRootForCounts(data: GameDataRecord, root: RootDefinition): RootDefinition | null {
  const family =
    familyOfKey(root.key.toLowerCase()) ??
    familyOfBaseType(baseTypeName(root)) ??
    lookUp(nameOf(root), COUNT_ROOT_NAMES) ??
    'weapon';
  return genericRootOf(data, family);
}
