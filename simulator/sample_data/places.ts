/*
 * Builds the sample game's maps, travel stations and item pools as plain rows. Maps come from
 * fixed lists and are the same at each call. Stations are spread in turn over the maps passed in,
 * while a random source picks their kind and place name. Pools are worked out from their position
 * alone.
 */
import type { Random } from './random';

const REGIONS = ['Fadefields', 'Carcadia Burn', 'Terminus Range', 'Dominion', 'Bounties'];
const PLACES =
  'Amber Bell Cinder Drift Echo Fallow Gale Harrow Ivory Juniper Kettle Lichen Marrow Nettle Ochre Pike'.split(
    ' ',
  );

interface SampleMap {
  map: string;
  map_key: string;
  mappath: string;
  display_name: string;
  world: string;
  category: string;
}

/** Maps of the game, with those of the two stations that the tools have buttons for. */
export function sampleMaps(): SampleMap[] {
  // Gives 2 + 16 + 7 = 25 maps. Order matters: position decides the region and which map has a
  // blank `map`, now `World_Drift_P` at 5.
  const names = [
    ['Tuba_P', 'Tuba'],
    ['Bespoke_VisionQuest', 'Vision Quest'],
    ...PLACES.map((name) => [`World_${name}_P`, `${name} Reach`]),
    ...PLACES.slice(0, 7).map((name) => [`Dungeon_${name}_P`, `${name} Vault`]),
  ];
  return names.map(([map, name], at) => ({
    // One map is known by its key only.
    map: at === 5 ? '' : map!,
    map_key: map!.toLowerCase(),
    mappath: `/Game/Maps/${map}/${map}`,
    display_name: name!,
    world: map!,
    category: REGIONS[at % REGIONS.length]!,
  }));
}

const STATION_KINDS = ['Fast Travel', 'Safehouse', 'Boss', 'Silo', 'Mission'];

/** Travel stations of these maps; some tell their map in other letter case, some only by their own id. */
export function sampleStations(random: Random, maps: readonly SampleMap[], count: number): object[] {
  const station = (id: string, world: string, name: string, category: string) => ({
    station: id,
    station_key: id.toLowerCase(),
    station_name: name,
    display_name: name,
    category,
    world,
  });
  const presets = [
    station('Tuba_P.BossFightExit', 'Tuba_P', 'Boss Fight Exit', 'Boss'),
    station(
      'Bespoke_VisionQuest.LT_DGN_VisionQuest_Start',
      'Bespoke_VisionQuest',
      'Vision Quest Start',
      'Mission',
    ),
  ];
  const rest = Array.from({ length: count - presets.length }, (_, at) => {
    const { world } = maps[at % maps.length]!;
    const kind = random.pick(STATION_KINDS);
    const name = `${random.pick(PLACES)} ${kind} ${Math.floor(at / maps.length) + 1}`;
    // Station 0 is upper-cased and 13 blank; 143 fits both tests and is upper-cased, as 11 is
    // tried first. The id keeps the map's own spelling.
    const told = at % 11 === 0 ? world.toUpperCase() : at % 13 === 0 ? '' : world;
    return station(`${world}.${kind.replace(' ', '')}_${at}`, told, name, kind);
  });
  return [...presets, ...rest];
}

const POOL_KINDS =
  'Assault Rifle|Pistol|SMG|Sniper|Shotgun|Heavy|Class Mod|Shield|Ordnance|Repkit|Ammo|Currency|Shiny|Keepsake'.split(
    '|',
  );
const POOL_GRADES = [
  'Common',
  'Uncommon',
  'Rare',
  'Epic',
  'Legendary',
  'Pearl',
  'All',
  'World Drop',
  'Vendor',
];

/** Item pools of the game; a few lack what most of them tell. */
export function sampleItemPools(count: number): object[] {
  return Array.from({ length: count }, (_, at) => {
    const category = POOL_KINDS[at % POOL_KINDS.length]!;
    const grade = POOL_GRADES[Math.floor(at / POOL_KINDS.length) % POOL_GRADES.length]!;
    // Kind turns fastest, then grade, then set, so no name comes twice: pool 15 is Pistol,
    // Uncommon, set 1, and pool 126 (14 kinds × 9 grades) begins set 2.
    const set = Math.floor(at / (POOL_KINDS.length * POOL_GRADES.length)) + 1;
    const name = `ItemPool_${category}_${grade}_${set}`.replaceAll(' ', '');
    // Spreading `false` adds nothing, so pool 7 lacks the `category` key itself.
    return {
      itempool: name,
      ...(at % 50 !== 7 && { category }),
      ...(at % 40 !== 5 && { display_name: `${grade} ${category}${set > 1 ? ` ${set}` : ''}` }),
      name,
    };
  });
}
