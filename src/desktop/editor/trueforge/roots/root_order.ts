/** How the builders list the item roots: by kind in the simple view, by manufacturer in the advanced one. */
import { groupBy } from '../../../../shared/group_by';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { categorizeRoot, extractManufacturer, lowerTexts, type RootCategory } from './classify';

interface RootView {
  readonly isSimple: boolean;
  /** Shows only roots of exactly this base type. */
  readonly baseType?: string;
}

/** A part of the list that opens at a click: it holds roots, or categories of them. */
export interface RootSection {
  readonly id: string;
  readonly title: string;
  readonly roots?: readonly RootDefinition[];
  readonly categories?: readonly RootGroup[];
}

interface RootGroup {
  readonly id: string;
  /** Names the group among all sections and groups. */
  readonly key: string;
  readonly title: string;
  readonly roots: readonly RootDefinition[];
}

/** The roots of a view in the order in which it lists them; a few stand in two places. */
export function getRootsInBuilderDisplayOrder(
  data: GameDataRecord | null,
  view: RootView,
): readonly RootDefinition[] {
  return rootSections(data, view).flatMap(
    ({ roots, categories }) => roots ?? categories?.flatMap((category) => category.roots) ?? [],
  );
}

/** The sections of a view, without empty ones. */
export function rootSections(data: GameDataRecord | null, view: RootView): readonly RootSection[] {
  const roots = rootsInView(data, view).map(describe);
  const sections = view.isSimple ? simpleSections(roots) : advancedSections(roots);
  return sections
    .map((section) => ({
      ...section,
      ...(section.categories && { categories: section.categories.filter((group) => group.roots.length) }),
    }))
    .filter(({ roots, categories }) => (roots ?? categories ?? []).length);
}

const HIDDEN_IN_SIMPLE_VIEW =
  /terminal_gadget|turret_gadget|splicearmlauncher|splicearm_launcher|invdef|^heavy_weapon_gadget$|^grenade_gadget$/;

/** The roots that a view shows, in data order. */
export function rootsInView(
  data: GameDataRecord | null,
  { isSimple, baseType }: RootView,
): readonly RootDefinition[] {
  const roots = (data?.rootDefinitions ?? []).filter((root) => !baseType || root.basetype === baseType);
  if (!isSimple) return roots;
  return roots.filter((root) => {
    const { key, inv } = lowerTexts(root);
    return !HIDDEN_IN_SIMPLE_VIEW.test(key) && !HIDDEN_IN_SIMPLE_VIEW.test(inv);
  });
}

type Group = 'hover drives' | 'class mods' | 'universal' | 'pickups' | 'regular';

interface Described {
  readonly root: RootDefinition;
  readonly key: string;
  readonly category: RootCategory;
  readonly maker: string;
  readonly group: Group;
}

/** The output asks for the order of all roots at every pick. */
const descriptions = new WeakMap<RootDefinition, Described>();

function describe(root: RootDefinition): Described {
  return remembered(descriptions, root, () => {
    const key = root.key.toLowerCase();
    const category = categorizeRoot(root);
    return { root, key, category, maker: extractManufacturer(root), group: groupOf(key, category) };
  });
}

function groupOf(key: string, category: RootCategory): Group {
  if (category === 'Hover Drive') return 'hover drives';
  if (key.startsWith('classmod_')) return 'class mods';
  if (category === 'Universal') return 'universal';
  const isPickup = /^currency_|^ammo|_pickup$/.test(key);
  return isPickup && key !== 'mission_pickup' && !key.includes('missiontemp') ? 'pickups' : 'regular';
}

const rootsOf = (described: readonly Described[]) => described.map(({ root }) => root);
const ofGroup = (roots: readonly Described[], group: Group) => roots.filter((root) => root.group === group);

type SimpleKind = 'heavyweapons' | 'grenades' | 'shields' | 'repkits' | 'enhancements' | 'weapons';

const SIMPLE_SECTIONS: readonly (readonly [SimpleKind, title: string])[] = [
  ['shields', 'Shields'],
  ['grenades', 'Grenades'],
  ['heavyweapons', 'Heavy Weapons'],
  ['repkits', 'Repkits'],
  ['enhancements', 'Enhancements'],
];
const WEAPON_TYPES = ['SMG', 'Assault Rifle', 'Pistol', 'Sniper', 'Shotgun', 'Other'] as const;
const KINDS_OF_CATEGORIES: Partial<Record<RootCategory, SimpleKind>> = {
  Shield: 'shields',
  Repkit: 'repkits',
  Enhancement: 'enhancements',
  Weapon: 'weapons',
};

function simpleSections(roots: readonly Described[]): RootSection[] {
  const gear = [...ofGroup(roots, 'regular'), ...ofGroup(roots, 'universal')];
  const kinds = groupBy(gear, simpleKind);
  const weapons = groupBy(
    (kinds.get('weapons') ?? []).filter(({ maker }) => maker !== 'Unknown'),
    ({ root }) => getWeaponType(root),
  );
  return [
    { id: 'classmods', title: 'ClassMods', roots: rootsOf(ofGroup(roots, 'class mods')) },
    ...SIMPLE_SECTIONS.map(([id, title]) => ({ id, title, roots: rootsOf(kinds.get(id) ?? []) })),
    ...WEAPON_TYPES.map((type, place) => ({
      id: `weapons-${place}`,
      title: type,
      roots: rootsOf(weapons.get(type) ?? []),
    })),
  ];
}

function simpleKind({ root, category }: Described): SimpleKind | undefined {
  const texts = Object.values(lowerTexts(root));
  const mentions = (word: string) => texts.some((text) => text.includes(word));
  if (mentions('heavy_weapon_gadget')) return 'heavyweapons';
  if (mentions('grenade_gadget')) return 'grenades';
  return KINDS_OF_CATEGORIES[category];
}

/** The kind of a weapon root; the first test that holds decides. */
function getWeaponType(root: RootDefinition): (typeof WEAPON_TYPES)[number] {
  const { key, inv, basetype } = lowerTexts(root);
  const name = (root.itembasename ?? '').toLowerCase();
  if (/weapon_sr|sniper/.test(basetype) || inv.includes('sr')) return 'Sniper';
  if (/weapon_sg|shotgun/.test(basetype) || inv.includes('sg')) return 'Shotgun';
  // Some data call submachine guns SMG, others SM: `mal_sm`.
  if (/weapon_sm|submachine/.test(basetype) || [inv, key, name].some((text) => /smg|_sm(?:_|$)/.test(text)))
    return 'SMG';
  if (/weapon_ps|pistol/.test(basetype) || inv.includes('ps')) return 'Pistol';
  if (/weapon_ar|assault/.test(basetype) || inv.includes('ar')) return 'Assault Rifle';
  return 'Other';
}

const CATEGORIES: readonly RootCategory[] = [
  'Ordnance',
  'Shield',
  'Repkit',
  'Class Mod',
  'Def',
  'Enhancement',
  'Weapon',
  'Ammo Types',
  'InvDef',
  'Other',
];

function advancedSections(roots: readonly Described[]): RootSection[] {
  const makers = groupBy(ofGroup(roots, 'regular'), ({ maker }) => maker);
  const unknown = makers.get('Unknown') ?? [];
  makers.delete('Unknown');
  // Definitions that are no items by themselves are all listed here, also those of known makers.
  const others = [
    ...unknown.filter(({ category }) => category !== 'Weapon'),
    ...roots.filter((root) => root.category === 'InvDef' && !unknown.includes(root)),
  ];
  return [
    { id: 'classmods', title: 'ClassMods', roots: rootsOf(ofGroup(roots, 'class mods')) },
    { id: 'universal', title: 'Universal', roots: rootsOf(ofGroup(roots, 'universal')) },
    { id: 'groundpickups', title: 'Ground Pickups', categories: pickupGroups(ofGroup(roots, 'pickups')) },
    ...[...makers]
      .sort(([a], [b]) => a.toLowerCase().localeCompare(b.toLowerCase()))
      .map(([maker, made], place) => ({
        id: `${place}`,
        title: maker,
        categories: byCategory(made, `man-${place}`),
      })),
    {
      id: 'unknownweapons',
      title: 'Unknown Weapons',
      roots: rootsOf(unknown.filter(({ category }) => category === 'Weapon')),
    },
    { id: 'unknown', title: 'Unknown', categories: byCategory(others, 'unknown') },
    { id: 'hoverdrive', title: 'Hover Drive', categories: hoverDriveGroups(ofGroup(roots, 'hover drives')) },
  ];
}

function byCategory(roots: readonly Described[], section: string): RootGroup[] {
  return CATEGORIES.map((title, place) => ({
    id: `${place}`,
    key: `${section}-cat-${place}`,
    title,
    roots: rootsOf(roots.filter(({ category }) => category === title)),
  }));
}

function pickupGroups(roots: readonly Described[]): RootGroup[] {
  const kinds = groupBy(roots, ({ key }) =>
    key.startsWith('currency_') ? 'Currency' : key.startsWith('ammo') ? 'Ammo' : 'Pickups',
  );
  return (['Currency', 'Ammo', 'Pickups'] as const).map((title) => {
    const id = title.toLowerCase();
    return { id, key: `groundpickups-${id}`, title, roots: rootsOf(kinds.get(title) ?? []) };
  });
}

function hoverDriveGroups(roots: readonly Described[]): RootGroup[] {
  const isUnknown = (maker: string) => Number(maker === 'Unknown');
  return [...groupBy(roots, ({ maker }) => maker)]
    .sort(([a], [b]) => isUnknown(a) - isUnknown(b) || a.localeCompare(b))
    .map(([title, made], place) => ({
      id: `${place}`,
      key: `hoverdrive-${place}`,
      title,
      roots: rootsOf(made),
    }));
}
