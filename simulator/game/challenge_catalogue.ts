/** The kinds of challenge, as the game lists them. */
export const CATEGORIES = [
  'Story challenge flags',
  'Activities',
  'Collectibles',
  'Loot',
  'Combat',
  'Enemies',
  'Elemental',
  'Economy',
  'Character',
];

/** All challenges outside UVHM. */
export const CHALLENGES = CATEGORIES.flatMap((category, at) =>
  Array.from({ length: 4 + at }, (_, number) => ({
    id: `Challenge_${category.replace(/\W+/g, '')}_${String(number + 1).padStart(2, '0')}`,
    category,
    amount: number % 3 ? 1 : 5 * (at + 1),
  })),
);
