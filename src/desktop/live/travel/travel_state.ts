import type { TravelMap, TravelStation } from '../../../shared/game/travel';

/** The places of the data files, and the ids of those that were selected last in the lists. */
export const travelState = {
  travelMaps: [] as TravelMap[],
  travelStations: [] as TravelStation[],
  selectedMap: '',
  selectedStation: '',
  travelFavoriteSelectedKey: '',
};
