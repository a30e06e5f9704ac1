import { fieldsOf } from '../loose_data';
import { readRows } from './data_rows';

const MAP_FIELDS = ['map', 'map_key', 'mappath', 'world', 'display_name', 'category'] as const;
const STATION_FIELDS = [
  'station',
  'station_key',
  'station_name',
  'world',
  'display_name',
  'category',
] as const;

/** A map of the game; `map` is its id. */
export type TravelMap = Record<(typeof MAP_FIELDS)[number], string>;

/** A place on a map to which players can travel; `station` is its id, `world` that of its map. */
export type TravelStation = Record<(typeof STATION_FIELDS)[number], string>;

/** Lists show no more maps than this; the search finds the others. */
export const MOST_MAPS = 250;

/** Reads both data files, with the page's own way to get at one. Rejects unless both can be read. */
export async function readTravelPlaces(
  readFile: (name: string) => Promise<unknown>,
): Promise<{ maps: TravelMap[]; stations: TravelStation[] }> {
  const [maps, stations] = await Promise.all([
    readFile('travelmaps_flat.json'),
    readFile('travelstations.json'),
  ]);
  return {
    maps: readRows(fieldsOf(maps).maps, MAP_FIELDS),
    stations: readRows(fieldsOf(stations).stations, STATION_FIELDS),
  };
}

/** What users call a map. */
export const mapLabel = (map: TravelMap) => map.display_name || map.map || 'Unknown map';

/** What users call a station. */
export const stationName = (station: TravelStation) =>
  station.display_name || station.station_name || station.station || 'Unknown station';
