import { searchIn } from '../../shared/game/data_rows';
import type { TravelMap, TravelStation } from '../../shared/game/travel';
import { fieldsOf, listOf } from '../../shared/loose_data';
import { textOf } from '../../shared/text';

/** A position that the game has saved under a name. `xyz` is empty when the game doesn't tell it. */
interface XyzBookmark {
  name: string;
  xyz: string;
}

/** The places of the data files, and those that are chosen. */
export const travelState = {
  maps: [] as TravelMap[],
  stations: [] as TravelStation[],
  selectedMap: undefined as TravelMap | undefined,
  selectedStation: undefined as TravelStation | undefined,
};

export const findMaps = searchIn<TravelMap>('display_name', 'map', 'category');
export const findStations = searchIn<TravelStation>(
  'display_name',
  'station',
  'world',
  'category',
  'station_name',
);

/** What tells a map from the others, also after the data file was read anew. */
export const travelMapKey = (map: TravelMap) => map.map || map.map_key;

/** What ties stations to a map. */
export const travelWorldKey = (map: TravelMap) => (map.map || map.world).toLowerCase();

/** The stations of a map. Some name no world; their id begins with that of their map. */
export function stationsOn(map: TravelMap, stations: readonly TravelStation[]): TravelStation[] {
  const key = travelWorldKey(map);
  return stations.filter(
    ({ world, station }) => world.toLowerCase() === key || station.toLowerCase().startsWith(key),
  );
}

/** The saved positions in a list of the game, which holds bare names or records. */
export function readXyzBookmarks(list: unknown): XyzBookmark[] {
  return listOf(list)
    .map((entry) => {
      if (typeof entry === 'string') return { name: entry.trim(), xyz: '' };
      const { name, label, x, y, z, xyz, position } = fieldsOf(entry);
      const axes = [x, y, z].map(textOf);
      return {
        name: textOf(name) || textOf(label),
        xyz: axes.every(Boolean) ? axes.join(', ') : textOf(xyz) || textOf(position),
      };
    })
    .filter(({ name }) => name);
}
