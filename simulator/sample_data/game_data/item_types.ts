interface TypeOf<Kind> {
  readonly id: number;
  /** The root's key, such as `jak_sg`. */
  readonly key: string;
  readonly kind: Kind;
  /** The manufacturer's code, such as `jak`. */
  readonly maker: string;
}

const WEAPON_KINDS = ['ps', 'sm', 'ar', 'sg', 'sr'] as const;
export type WeaponKind = (typeof WEAPON_KINDS)[number];
export type GearKind = 'shield' | 'repkit' | 'grenade_gadget' | 'hw' | 'enhancement';
export type ItemKind = WeaponKind | GearKind;

export type WeaponType = TypeOf<WeaponKind>;
export type GearType = TypeOf<GearKind>;
/** The item types of the sample game: what the first number of an item code stands for. */
type ItemType = WeaponType | GearType;

export const isWeapon = (type: ItemType): type is WeaponType =>
  WEAPON_KINDS.some((kind) => kind === type.kind);

/** Manufacturers by their code, under the names that game files refer to. */
export const MAKERS: Readonly<Record<string, string>> = {
  atl: 'Atlas',
  bor: 'Borg',
  cov: 'COV',
  dad: 'Daedalus',
  hyp: 'HYP',
  jak: 'JAK',
  mal: 'MAL',
  ord: 'Order',
  ted: 'TED',
  tor: 'TOR',
  vla: 'VLA',
};

const GEAR_MAKERS = 'dad jak mal ord bor ted tor vla';

/** Each kind with the ids of its types, a range or one by one, and their manufacturers in that order. */
const KINDS: readonly [kind: ItemKind, ids: string, makers: string][] = [
  ['ps', '2 3 4 5 6', 'dad jak ord ted tor'],
  ['sm', '7 8 9 10', 'dad mal bor vla'],
  ['ar', '11 12 13 14 15 16', 'dad jak ord vla ted tor'],
  ['sg', '17 18 19 20 21 22', 'dad jak mal bor ted tor'],
  ['sr', '23 24 25 26 27', 'jak mal ord bor vla'],
  ['repkit', '261 265 266 269 274 277 285 290', GEAR_MAKERS],
  ['grenade_gadget', '263 267 270 272 278 291 298 311', GEAR_MAKERS],
  ['hw', '273 275 282 289', 'mal bor tor vla'],
  ['enhancement', '264 268 271 281 284 286 292 296 299 303 310', `atl cov hyp ${GEAR_MAKERS}`],
  ['shield', '279 283 287 293 300 306 312 321', GEAR_MAKERS],
];

export const ITEM_TYPES: readonly ItemType[] = KINDS.flatMap(([kind, ids, makers]) => {
  const codes = makers.split(' ');
  return ids
    .split(' ')
    .map((id, at) => ({ id: Number(id), key: `${codes[at]}_${kind}`, kind, maker: codes[at]! }));
});

export interface ClassMod {
  readonly id: number;
  readonly key: string;
  /** The character's skill trees, as the skill files name them. */
  readonly trees: string;
  readonly title: string;
}

/** Two of them come with an add-on. */
export const CLASS_MODS: readonly ClassMod[] = [
  { id: 254, key: 'classmod_dark_siren', trees: 'dark_siren_skill_trees', title: 'Dark Siren' },
  { id: 255, key: 'classmod_paladin', trees: 'paladin_skill_trees', title: 'Paladin' },
  { id: 256, key: 'classmod_exo_soldier', trees: 'exo_skill_trees', title: 'Exo Soldier' },
  { id: 259, key: 'classmod_gravitar', trees: 'gravitar_skill_trees', title: 'Gravitar' },
  { id: 402, key: 'classmod_corpohacker', trees: 'corpohacker_skill_trees', title: 'Corpo Hacker' },
  { id: 404, key: 'classmod_robodealer', trees: 'robodealer_skill_trees', title: 'Robodealer' },
];
