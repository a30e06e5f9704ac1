import { CLASS_MOD_SLOTS, classMod, genericClassMod } from './class_mods';
import { damageType, named, statLines } from './effects';
import { baseOf, GENERIC_GEAR, gear } from './gear';
import { CLASS_MODS, ITEM_TYPES, isWeapon, MAKERS } from './item_types';
import { composition, type Definition, type Part, part, type SlotParts, series } from './parts';
import { tableOf } from './table';
import { GENERIC_WEAPON_SLOTS, genericWeapon, weapon, weaponSlots } from './weapons';

/** An entry of an inventory table: a root with its parts, or more parts for a root of another entry. */
export interface Root {
  readonly key: string;
  readonly root?: Definition;
  readonly slots?: Readonly<Record<string, SlotParts>>;
}

/** The roots that each chunk of the game brings. */
export function inventoryRoots(): Record<'inv0' | 'inv4' | 'inv6', Root[]> {
  return {
    inv0: [...genericRoots(), ...makerRoots(), ...CLASS_MODS.slice(0, 4).map(classModRoot), ...otherRoots()],
    inv4: [...CLASS_MODS.slice(4).map(classModRoot), ...ADD_ON_4],
    inv6: ADD_ON_6,
  };
}

interface RootFacts {
  readonly id?: number | string;
  readonly type?: string;
  readonly maker?: string;
  readonly parttypes?: string;
}

function rootOf(key: string, { id, type, maker, parttypes }: RootFacts, slots: Root['slots'] = {}): Root {
  const root = {
    serialindex: {
      status: 'Active',
      ...(id !== undefined && { index: id }),
      _category: 'inv_type',
      _scope: 'Root',
    },
    inv: key.toUpperCase(),
    itembasename: key,
    ...(type && { basetype: `inv'${type}'` }),
    ...(maker && { manufacturer: `manufacturer'${MAKERS[maker]}'` }),
    ...(parttypes && { parttypes: parttypes.split(' ') }),
  };
  return { key, root, slots };
}

function genericRoots(): Root[] {
  return [
    rootOf('weapon', { id: 1, type: 'Weapon', parttypes: GENERIC_WEAPON_SLOTS }, genericWeapon()),
    rootOf('classmod', { id: '234', type: 'ClassMod', parttypes: CLASS_MOD_SLOTS }, genericClassMod()),
    ...Object.entries(GENERIC_GEAR).map(([key, { id, type, slots, parts }]) =>
      rootOf(key, { id, type, parttypes: slots }, parts),
    ),
    rootOf('turret_gadget', { id: 249, type: 'turret_gadget' }, gadgetParts('turret')),
    rootOf('terminal_gadget', { id: 250, type: 'terminal_gadget' }, gadgetParts('terminal')),
  ];
}

/** Only some roots list their slots; the others take them from a generic root. */
function makerRoots(): Root[] {
  const places = new Map<string, number>();
  return ITEM_TYPES.map((type) => {
    const { id, key, kind, maker } = type;
    const group = isWeapon(type) ? 'weapon' : kind;
    const place = places.get(group) ?? 0;
    places.set(group, place + 1);
    if (!isWeapon(type)) return rootOf(key, { id, maker, type: baseOf(type, place) }, gear(type, place));
    const facts = { id, maker, type: `Weapon_${kind.toUpperCase()}`, parttypes: weaponSlots(type) };
    return rootOf(key, facts, weapon(type, place));
  });
}

const classModRoot = (mod: (typeof CLASS_MODS)[number]): Root =>
  rootOf(mod.key, { id: mod.id, type: 'ClassMod', parttypes: CLASS_MOD_SLOTS }, classMod(mod));

const gadgetParts = (kind: string): Record<string, SlotParts> => ({
  inv_comp: [
    composition('comp_01_common', { rules: 'body 1..1' }),
    composition('comp_05_legendary', { rules: 'body 1..1' }),
  ],
  body: series(`part_${kind}`, 'small large', damageType('Normal')),
});

/** Gadgets of single manufacturers, and things that are no equipment but stand in the same tables. */
function otherRoots(): Root[] {
  const terminals = {
    jak: 'combat',
    dad: 'combat',
    tor: 'combat',
    mal: 'healing',
    ord: 'healing',
    ted: 'barrier',
  };
  const gadgets = [
    ...Object.entries(terminals).map(
      ([maker, use]) => [maker, `terminal_${use}`, 'terminal_gadget'] as const,
    ),
    ...['ord', 'vla', 'bor'].map((maker) => [maker, 'turret_gadget', 'turret_gadget'] as const),
  ];
  const ids = [262, 276, 280, 288, 294, 295, 297, 301, 302];
  return [
    ...gadgets.map(([maker, name, type], at) =>
      rootOf(
        `${maker}_${name}`,
        { id: ids[at], type, maker },
        {
          inv_comp: [
            composition('comp_01_common', { base: `${type}.comp_01_common` }),
            composition('comp_05_legendary', { base: `${type}.comp_05_legendary` }),
          ],
          body: series('part_body', 'a b c'),
        },
      ),
    ),
    // Nobody made this one.
    rootOf(
      'mission_blaster',
      { id: 330, type: 'Weapon_PS' },
      { body: [part('part_body')], barrel: [part('part_barrel_01')] },
    ),
    rootOf(
      'jak_hover_drive',
      { id: 331, type: 'hover_drive', maker: 'jak' },
      { body: series('part_drive', '01 02 03') },
    ),
    rootOf('ammo_pistol', { id: 0 }),
    rootOf('currency_cash', {}),
    rootOf('eridium_pickup', { id: 333 }),
    rootOf('def_weapon_rack', { id: 334 }),
    rootOf('invdef_quest_parcel', { id: 335 }),
    // Its parts come first; what it is follows later.
    { key: 'vla_splicearm', slots: { body: series('part_splice', 'a b') } },
    rootOf(
      'vla_splicearm',
      { id: 336, type: 'Weapon', maker: 'vla' },
      {
        // One entry of a list may define several parts.
        barrel: [series('part_splice_barrel', '01 02')],
      },
    ),
  ];
}

const addOn = (slug: string, barrel: string): Record<string, SlotParts> => ({
  inv_comp: [
    110,
    composition(`comp_05_legendary_${slug}`, {
      base: 'weapon.comp_05_legendary',
      tags: `uni_${slug}`,
      rules: `barrel ${barrel}_${slug} 1..1`,
      excludedFromPool: true,
    }),
  ],
  barrel: [part(`${barrel}_${slug} +unique ?uni_${slug}`, named(slug), statLines(`${slug}_text`))],
});

/** Add-ons bring parts for roots of the base game, and slots for one that lists none there. */
const ADD_ON_4: readonly Root[] = [
  rootOf('jak_sg', { id: 18 }, addOn('shardenfreude', 'part_barrel_02')),
  rootOf('vla_hw', { id: 289, parttypes: 'inv_comp body body_acc barrel barrel_acc body_ele firmware' }),
];
const ADD_ON_6: Root[] = [{ key: 'vla_sr', slots: addOn('verce', 'part_barrel') }];

/** Writes the roots of each chunk as the inventory table of a game file. */
export function inventoryTables(chunks: Readonly<Record<string, readonly Root[]>>): Record<string, object> {
  const tableIds = new Map<string, number>();
  return Object.fromEntries(
    Object.entries(chunks).map(([key, roots]) => [
      key,
      tableOf(
        'inv',
        roots.map((root) => entryOf(root, tableIds)),
      ),
    ]),
  );
}

function entryOf({ key, root, slots = {} }: Root, tableIds: Map<string, number>): Definition {
  let number = 0;
  const numbered = (depTableName: string, { key: name, definition }: Part) => {
    number++;
    // Game files write numbers in both ways.
    const index = depTableName.toLowerCase() === 'inv_comp' ? number : String(number);
    return [
      name,
      { serialindex: { status: 'Active', index, _category: depTableName, _scope: 'Sub' }, ...definition },
    ];
  };
  const groups = Object.entries(slots).flatMap(([depTableName, parts]) => {
    const depTableId = tableIds.get(depTableName) ?? tableIds.size + 1;
    tableIds.set(depTableName, depTableId);
    return parts.flatMap((entry, depIndex) => {
      if (typeof entry === 'number') {
        number = entry - 1;
        return [];
      }
      const together = Array.isArray(entry) ? entry : [entry];
      return [
        {
          depTableName,
          depTableId,
          depIndex,
          ...Object.fromEntries(together.map((one) => numbered(depTableName, one))),
        },
      ];
    });
  });
  return { [key]: root ?? null, ...(groups.length > 0 && { __dep_entries: groups }) };
}
