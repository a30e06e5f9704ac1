/*
 * Sends raw rows through the real reader before stationsOn, so the fields they leave out are
 * filled in as in the app.
 */
import { expect, it } from 'vitest';
import { readTravelPlaces } from '../../shared/game/travel';
import { stationsOn } from './travel_model';

it('ties stations to a map by their world in any letter case, or by their id', async () => {
  const { maps, stations } = await readTravelPlaces(async () => ({
    maps: [{ map_key: 'tuba', world: 'Tuba_P' }],
    stations: [
      { station: 'Tuba_P.Exit' },
      { station: 'Gate', world: 'tuba_p' },
      { station: 'Far', world: 'Other_P' },
    ],
  }));
  // The first matches by the start of its id, Gate by its world alone.
  expect(stationsOn(maps[0]!, stations).map(({ station }) => station)).toEqual(['Tuba_P.Exit', 'Gate']);
});
