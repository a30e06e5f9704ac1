import { searchIn } from '../../shared/game/data_rows';
import type { TravelMap, TravelStation } from '../../shared/game/travel';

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
