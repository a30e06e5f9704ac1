import { indexOf } from '../../gamedata/index';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';

/** The texts by which a root is told apart; roots of other sources may lack some of them. */
type RootTexts = Pick<RootDefinition, 'key'> &
  Partial<Pick<RootDefinition, 'inv' | 'basetype' | 'manufacturer' | 'itembasename'>>;

export type RootCategory =
  | 'Class Mod'
  | 'Def'
  | 'InvDef'
  | 'Ammo Types'
  | 'Universal'
  | 'Hover Drive'
  | 'Ordnance'
  | 'Shield'
  | 'Repkit'
  | 'Enhancement'
  | 'Weapon'
  | 'Other';

/** A root's key, inv and basetype in lower case. */
interface LowerTexts {
  readonly key: string;
  readonly inv: string;
  readonly basetype: string;
}

/** The texts that the tests on roots read, in lower case; missing ones are empty. */
export function lowerTexts(root: RootTexts): LowerTexts {
  return {
    key: root.key.toLowerCase(),
    inv: (root.inv ?? '').toLowerCase(),
    basetype: (root.basetype ?? '').toLowerCase(),
  };
}

const GENERIC_ITEMS = new Set([
  'classmod',
  'enhancement',
  'repair_kit',
  'shield',
  'armor_shield',
  'energy_shield',
  'grenade_gadget',
  'terminal_gadget',
  'turret_gadget',
  'heavy_weapon_gadget',
]);

const containsAny = (text: string, parts: readonly string[]) => parts.some((part) => text.includes(part));
const startsWithAny = (text: string, parts: readonly string[]) => parts.some((part) => text.startsWith(part));
const anywhere = (texts: LowerTexts, ...parts: string[]) =>
  containsAny(texts.key, parts) || containsAny(texts.inv, parts) || containsAny(texts.basetype, parts);

type RootTest<T> = readonly [result: T, test: (texts: LowerTexts) => boolean];

/** The first test that holds decides. */
const CATEGORY_TESTS: readonly RootTest<RootCategory>[] = [
  ['Class Mod', ({ key }) => key.startsWith('classmod_')],
  ['Def', ({ key }) => key.startsWith('def_')],
  ['InvDef', ({ key }) => key.startsWith('invdef_')],
  ['Ammo Types', ({ key }) => key.startsWith('ammo')],
  ['Universal', ({ key, inv }) => GENERIC_ITEMS.has(key) || GENERIC_ITEMS.has(inv)],
  ['Hover Drive', (texts) => anywhere(texts, 'hover_drive', 'hoverdrive')],
  [
    'Ordnance',
    (texts) => anywhere(texts, 'turret', 'terminal', 'hw', 'grenade') || texts.basetype.includes('heavy'),
  ],
  ['Shield', (texts) => anywhere(texts, 'shield')],
  [
    'Repkit',
    ({ key, inv, basetype }) =>
      basetype.includes('repair') || key.includes('repkit') || containsAny(inv, ['repkit', 'repair']),
  ],
  ['Class Mod', (texts) => anywhere(texts, 'class_mod')],
  ['Enhancement', (texts) => anywhere(texts, 'enhancement')],
  [
    'Other',
    ({ key }) =>
      startsWithAny(key, ['inventorydef_', 'inv_contractitem_', 'pickup_devicepart_', 'pickup_explosive_']),
  ],
  [
    'Weapon',
    ({ basetype, inv }) =>
      containsAny(basetype, ['weapon', 'shotgun', 'submachine', 'pistol', 'assault', 'sniper']) ||
      containsAny(inv, ['sg', 'smg', 'ps', 'ar', 'sr']),
  ],
];

/** The category under which the builders list a root. */
export function categorizeRoot(root: RootTexts): RootCategory {
  return firstResult(CATEGORY_TESTS, lowerTexts(root)) ?? 'Other';
}

function firstResult<T>(tests: readonly RootTest<T>[], texts: LowerTexts): T | undefined {
  return tests.find(([, test]) => test(texts))?.[0];
}

/** Manufacturers by the name in `manufacturer'Name'`; other names are shown as they are. */
export const MANUFACTURERS: ReadonlyMap<string, string> = new Map([
  ['borg', 'Ripper'],
  ['mal', 'Maliwan'],
  ['malefactor', 'Maliwan'],
  ['hyp', 'Hyperion'],
  ['ted', 'Tediore'],
  ['tor', 'Torgue'],
  ['vla', 'Vladof'],
  ['jak', 'Jakobs'],
  ['atla', 'Atlas'],
  ['atlas', 'Atlas'],
  ['cov', 'CoV'],
]);

/** Manufacturers by the code with which root keys begin, and that a text without that form contains. */
export const MANUFACTURER_CODES: ReadonlyMap<string, string> = new Map([
  ['bor', 'Ripper'],
  ['dad', 'Daedalus'],
  ['mal', 'Maliwan'],
  ['cov', 'CoV'],
  ['hyp', 'Hyperion'],
  ['ted', 'Tediore'],
  ['tor', 'Torgue'],
  ['vla', 'Vladof'],
  ['jak', 'Jakobs'],
  ['atla', 'Atlas'],
]);

/** The display name of a root's manufacturer; "Unknown" when it has none. */
export function extractManufacturer(root: Partial<Pick<RootDefinition, 'manufacturer'>>): string {
  const text = root.manufacturer;
  if (!text) return 'Unknown';
  const name = /manufacturer'([^']+)'/.exec(text)?.[1];
  if (name) return MANUFACTURERS.get(name.toLowerCase()) ?? capitalised(name);
  // Daedalus may also be named in full, which does not hold its code.
  const lower = text.toLowerCase().replace('daedalus', 'dad');
  return [...MANUFACTURER_CODES].find(([code]) => lower.includes(code))?.[1] ?? capitalised(text);
}

function capitalised(name: string): string {
  return name.charAt(0).toUpperCase() + name.slice(1).toLowerCase();
}

/** Whether the code ends the key or stands before an underscore. */
const hasSegmentEnd = (key: string, code: string) => key.endsWith(code) || key.includes(`${code}_`);

const WEAPON_PREFIX =
  /^(?:mal|jak|ted|tor|hyp|vla|cov|bor|atla|ord|daf|daedalus|tediore|vladof|malefactor|ripper)_/;

/** The first test that holds decides. */
const TYPE_TESTS: readonly RootTest<string>[] = [
  ['Grenade', ({ key }) => key.includes('grenade_gadget')],
  ['Heavy Weapon', ({ key }) => key.includes('heavy_weapon_gadget')],
  ['Turret', ({ key }) => key.includes('turret_gadget')],
  ['Terminal', ({ key }) => key.includes('terminal_gadget')],
  ['Repkit', ({ key }) => containsAny(key, ['repair_kit', 'repkit'])],
  ['Shield', ({ key }) => key.includes('shield') && !key.includes('repair')],
  ['Class Mod', ({ key }) => key.includes('classmod')],
  ['Enhancement', ({ key }) => key.includes('enhancement')],
  ['Artifact', ({ key }) => key.includes('artifact')],
  [
    'Shotgun',
    ({ key, basetype }) => containsAny(basetype, ['weapon_sg', 'shotgun']) || hasSegmentEnd(key, '_sg'),
  ],
  [
    'SMG',
    ({ key, basetype }) =>
      containsAny(basetype, ['weapon_smg', 'submachine']) ||
      hasSegmentEnd(key, '_sm') ||
      key.includes('_smg'),
  ],
  [
    'Pistol',
    ({ key, basetype }) => containsAny(basetype, ['weapon_ps', 'pistol']) || hasSegmentEnd(key, '_ps'),
  ],
  [
    'Assault Rifle',
    ({ key, basetype }) => containsAny(basetype, ['weapon_ar', 'assault']) || hasSegmentEnd(key, '_ar'),
  ],
  [
    'Sniper',
    ({ key, basetype }) => containsAny(basetype, ['weapon_sr', 'sniper']) || hasSegmentEnd(key, '_sr'),
  ],
  ['Heavy Weapon', ({ key, basetype }) => basetype.includes('heavy') || key.includes('_hw')],
  ['Weapon', ({ key, basetype }) => basetype.includes('weapon') || WEAPON_PREFIX.test(key)],
];

const UNTOLD_CATEGORIES: readonly RootCategory[] = ['Universal', 'Other', 'Def', 'InvDef'];

/** What kind of item a root is, as the save editor shows it; empty when that cannot be told. */
export function inferSaveEditorItemTypeDisplay(root: RootTexts | null | undefined): string {
  if (!root) return '';
  const type = firstResult(TYPE_TESTS, lowerTexts(root));
  if (type) return type;
  const category = categorizeRoot(root);
  return UNTOLD_CATEGORIES.includes(category) ? '' : category;
}

/** Manufacturer and kind of the item with this root key; empty texts where they are not known. */
export function getSaveEditorManufacturerTypeFromRootKey(
  data: GameDataRecord | null,
  rootKey: string,
): { manufacturer: string; type: string } {
  const key = rootKey.trim();
  const root = key && data ? indexOf(data).root(key) : undefined;
  if (!root) return { manufacturer: '', type: '' };
  const manufacturer = extractManufacturer(root);
  return {
    manufacturer: manufacturer === 'Unknown' ? '' : manufacturer,
    type: inferSaveEditorItemTypeDisplay(root),
  };
}
