import type { Random } from './random';

const TRIBES = 'Ripper Order Thresher Creep Pangolin Rabisk Cat Manglers Synth Splice Auger Dredge'.split(
  ' ',
);
const ROLES =
  'Badass Bruiser Brute Burner Caller Charger Digger Elite Gunner Hunter Lancer Leaper Runt Scout Shielder Sniper Spitter Warden'.split(
    ' ',
  );
const OBJECTS = 'Barrel Chest Crate Door Lamp Locker Switch Terminal Vending Zipline'.split(' ');
const BOSSES = 'Grandmother Loom|Captain Sorrow|The Tall Clerk|Vesper Nine|Old Harrowgate|Queen of Ash'.split(
  '|',
);

/** The actors that the game can place into the world, as its debug menu lists them. */
export function sampleActors(random: Random, count: number): object {
  const bosses = BOSSES.map((name, at) => ({
    key: `Char_Boss_${name.replaceAll(' ', '')}`,
    name,
    at,
  }));
  const characters = Array.from({ length: Math.ceil(count * 0.7) - bosses.length }, (_, at) => {
    const tribe = TRIBES[at % TRIBES.length]!;
    const role = ROLES[Math.floor(at / TRIBES.length) % ROLES.length]!;
    const set = Math.floor(at / (TRIBES.length * ROLES.length));
    return {
      key: `Char_${tribe}_${role}${set ? `_${set}` : ''}`,
      name: `${tribe} ${role}${set ? ` ${set}` : ''}`,
    };
  });
  const others = [
    'Char_NPC_Vendor',
    'Char_TargetDummy',
    'Char_Loot_Goblin',
    'Char_TurretedBrute',
    'AI_Bandit',
    'char_ai',
  ];
  const objects = Array.from(
    { length: count - bosses.length - characters.length - others.length },
    (_, at) => ({
      key: `IO_${OBJECTS[at % OBJECTS.length]}_${Math.floor(at / OBJECTS.length)}`,
      kind: OBJECTS[at % OBJECTS.length]!,
    }),
  );
  const enemies = [...bosses, ...characters].map(({ key }) => key);
  const all = [...enemies, ...others, ...objects.map(({ key }) => key)];

  return {
    source: 'sample data',
    actor_count: all.length,
    categories: {
      All: all,
      Characters: [...enemies, ...others],
      'Interactive Objects': objects.map(({ key }) => key),
      ...Object.fromEntries(
        ['Ripper', 'Order'].map((tribe) => [tribe, enemies.filter((key) => key.includes(`_${tribe}_`))]),
      ),
    },
    display_names: Object.fromEntries(
      [...bosses, ...characters].filter(() => random.chance(0.8)).map(({ key, name }) => [key, name]),
    ),
    // The reference list is made by hand: some labels say nothing, some speak of another actor.
    favorites: {
      ...Object.fromEntries(bosses.map(({ key, name }) => [key, name])),
      [characters[0]!.key]: '???',
      [characters[1]!.key]: 'char_x',
      [characters[2]!.key]: characters[2]!.key,
      [characters[3]!.key]: 'Somebody Else',
      Char_TargetDummy: 'Target Dummy',
    },
    actor_metadata: Object.fromEntries([
      ...bosses.map(({ key, name, at }) => [
        key,
        {
          reference_display_name: name,
          is_boss: true,
          is_true_boss: at < 3,
          dedicated_drop: at % 2 ? { weapon: 'Midnight Ledger', shield: 'Velvet Bell' } : 'Brass Argument',
          itempool_lists: [`ItemPoolList_${key}`],
        },
      ]),
      ...characters.slice(0, 30).map(({ key, name }) => [
        key,
        {
          reference_display_name: name,
          ai_path: `/Game/AI/${key}`,
          ai_category: 'Enemy',
          source_file: 'sample data',
        },
      ]),
    ]),
    spawn_metadata: Object.fromEntries(
      objects.slice(0, 30).map(({ key, kind }) => [
        key,
        {
          label: kind,
          source_category: 'Interactive',
          browser_category: kind,
          command: `spawn ${key}`,
          source: 'sample data',
        },
      ]),
    ),
  };
}
