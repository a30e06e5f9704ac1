import { expect, it } from 'vitest';
import { readTravelPlaces } from '../../shared/game/travel';
import { readXyzBookmarks, stationsOn } from './travel_model';

it('ties stations to a map by their world in any letter case, or by their id', async () => {
  const { maps, stations } = await readTravelPlaces(async () => ({
    maps: [{ map_key: 'tuba', world: 'Tuba_P' }],
    stations: [
      { station: 'Tuba_P.Exit' },
      { station: 'Gate', world: 'tuba_p' },
      { station: 'Far', world: 'Other_P' },
    ],
  }));
  expect(stationsOn(maps[0]!, stations).map(({ station }) => station)).toEqual(['Tuba_P.Exit', 'Gate']);
});

it('reads saved positions in every form that the game has', () => {
  const list = [
    'Bare',
    { name: 'Zero', x: 0, y: 0, z: 0 },
    { label: 'Flat', x: 1, y: 2, xyz: '1 2 3' },
    { x: 1 },
  ];
  expect(readXyzBookmarks(list)).toEqual([
    { name: 'Bare', xyz: '' },
    { name: 'Zero', xyz: '0, 0, 0' },
    { name: 'Flat', xyz: '1 2 3' },
  ]);
});
