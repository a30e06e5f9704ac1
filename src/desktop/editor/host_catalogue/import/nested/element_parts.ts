/** The parts that stand in where an export lists no elements, in the form of an export's entries. */

type Row = readonly [number: number, name: string, code: string];

const entry = ([number, name, code]: Row) => ({ id: `1:${number}`, name, spawn_code: `Weapon.${code}` });

/** Numbered parts whose codes spell out their elements: "Cryo/Fire" is `cryo_fire`. */
function elements(first: number, names: string, prefix: string, suffix = '') {
  return names.split(/, */).map((name, at) => {
    return entry([first + at, name, `${prefix}${name.toLowerCase().replace(/[/ ]/, '_')}${suffix}`]);
  });
}

export const primaryElements = () => elements(10, 'Corrosive, Cryo, Fire, Radiation, Shock', 'part_');

export const maliwanSecondaryElements = () =>
  elements(
    23,
    'Cryo/Fire, Cryo/Corrosive, Corrosive/Shock, Corrosive/Radiation, Corrosive/Fire, Corrosive/Cryo',
    'part_secondary_elem_',
    '_mal',
  );

const PEARL_OVERRIDES: readonly Row[] = [
  [55, 'Kinetic Override', 'pearl_normal'],
  [56, 'Shock Override', 'pearl_shock'],
  [57, 'Radiation Override', 'pearl_radiation'],
  [58, 'Corrosive Override', 'pearl_corrosive'],
  [59, 'Cryo Override', 'pearl_cryo'],
  [60, 'Incendiary Override', 'pearl_fire'],
];

export const licensedUnderbarrelElements = () => [
  ...elements(
    15,
    'Cryo/Shock, Fire/Shock, Radiation/Shock, Corrosive/Shock, Cryo/Radiation, Fire/Radiation, Cryo/Fire, ' +
      'Corrosive/Radiation',
    'part_licensed_underbarrel_',
  ),
  ...elements(
    29,
    'Shock/Radiation, Fire Radiation, Cryo/Radiation, Corrosive/Radiation, ' +
      'Radiation/Corrosive, Shock/Corrosive, Fire/Corrosive, Cryo/Corrosive, ' +
      'Radiation/Cryo, Shock/Cryo, Fire/Cryo, Corrosive/Cryo, ' +
      'Radiation/Fire, Cryo/Fire, Shock/Fire, Corrosive/Fire, ' +
      'Radiation/Shock, Cryo/Shock, Corrosive/Shock',
    'part_secondary_elem_',
  ),
  ...elements(49, 'Fire/Shock', 'part_secondary_elem_'),
  ...PEARL_OVERRIDES.map(entry),
];

const PEARL_STATS: readonly Row[] = [
  [51, 'Pearl Damage', 'pearl_damage'],
  [52, 'Pearl Reload', 'pearl_reload'],
  [53, 'Pearl Fire Rate', 'pearl_firerate'],
  [54, 'Pearl Handling', 'pearl_handling'],
];

export const universalStatModifiers = () => PEARL_STATS.map(entry);

const RESISTANCES = [
  [21, 'PLACEHOLDER', 'resistance', 'Included when no Elemental Resistance is used'],
  [22, 'Corrosive', 'corrosive', '15% Resist'],
  [23, 'Cryo', 'cryo', '15% Resist'],
  [24, 'Fire', 'fire', '15% Resist'],
  [25, 'Radiation', 'radiation', '15% Resist'],
  [26, 'Shock', 'shock', '15% Resist'],
] as const;

/** The elemental resistances of shields. */
export const resistanceParts = () =>
  RESISTANCES.map(([number, name, code, stats]) => {
    return { id: `246:${number}`, name, model_name: name, spawn_code: `Shield.part_${code}`, stats };
  });
