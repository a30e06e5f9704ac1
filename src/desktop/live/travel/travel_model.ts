import type { TravelFavorites } from '../../../bridges/desktop_contract';
import { searchIn } from '../../../shared/game/data_rows';
import { stationName, type TravelMap, type TravelStation } from '../../../shared/game/travel';
import { fieldsOf } from '../../../shared/loose_data';
import { withChanges } from '../../../shared/records';
import { lowerText, oneLine, textOf } from '../../../shared/text';

export type PlaceKind = 'map' | 'station';

/** The favourites by their keys. */
export type Favorites = TravelFavorites['favorites'];

type Meta = Record<'label' | 'note', string>;

const LONGEST: Record<keyof Meta, number> = { label: 160, note: 320 };

export const findMaps = searchIn<TravelMap>('display_name', 'map', 'map_key', 'mappath');
export const findStations = searchIn<TravelStation>(
  'category',
  'display_name',
  'station',
  'station_key',
  'station_name',
  'world',
);

/** A station as the desktop tools list it: "[Boss] Boss Fight Exit". */
export const stationLabel = (station: TravelStation) =>
  `[${station.category || 'Station'}] ${stationName(station)}`;

export const travelFavoriteKey = (kind: PlaceKind, id: string) => `${kind}:${id}`;

/** A favourite as the list shows it, and where it leads. */
export interface FavoriteRow {
  key: string;
  kind: PlaceKind;
  id: string;
  title: string;
  note: string;
  meta: string;
}

/** The favourites in the order of their titles. The file may have been edited by hand. */
export function favoriteRows(favorites: Favorites): FavoriteRow[] {
  return Object.entries(favorites)
    .map(([key, stored]): FavoriteRow => {
      const entry = fieldsOf(stored);
      const kind = lowerText(entry.kind) === 'station' ? 'station' : 'map';
      const [id, note] = [textOf(entry.id), textOf(entry.note)];
      const meta = [kind, kind === 'station' && textOf(entry.world), id, note].filter(Boolean).join(' · ');
      return { key, kind, id, title: textOf(entry.label) || id || key, note, meta };
    })
    .sort((a, b) => lowerText(a.title).localeCompare(lowerText(b.title)));
}

/** The favourites with what the user changed in one's label and note, which were `shown` before. */
export function withLabelAndNote(
  favorites: Favorites,
  key: string,
  { shown, typed, now }: { shown: Meta; typed: Meta; now: Date },
): Favorites {
  const entry = favorites[key];
  if (!entry) throw new Error('Select a travel favorite before editing it.');
  const tidy = (field: keyof Meta) => oneLine(typed[field]).slice(0, LONGEST[field]);
  const wanted = { label: tidy('label') || entry.id, note: tidy('note') };
  return {
    ...favorites,
    [key]: { ...withChanges(entry, shown, wanted), updated_at: now.toISOString() },
  };
}
