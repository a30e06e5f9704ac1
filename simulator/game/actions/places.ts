import type { Position } from '../players';
import { addressed, done, type Family, hostPlayer, Refusal, remembered, text } from './table';

interface Bookmark extends Position {
  name: string;
}

const bookmarksOf = remembered((): Bookmark[] => [
  { name: 'Camp', x: 1200, y: -800, z: 96 },
  { name: 'Vault door', x: -54_310, y: 18_204, z: 2750 },
]);

/** Who moves: the host, unless a command names another player, who must be in the party. */
const traveller: typeof addressed = (game, payload) =>
  text(payload.target_player) ? addressed(game, payload) : hostPlayer(game);

function bookmarkName(payload: Record<string, unknown>): string {
  const name = text(payload.bookmark_name);
  if (!name) throw new Refusal('The bookmark needs a name.');
  return name;
}

/** Where the players are: saved positions, maps and stations. */
export const places: Family = {
  menu: {
    location_bookmark_save: 'Save Bookmark',
    location_bookmark_go: 'Go to Bookmark',
    travel_to_map: 'Travel to Map',
    travel_to_station: 'Travel to Station',
  },
  actions: {
    location_bookmark_list: (game) =>
      done(`${bookmarksOf(game).length} bookmark(s).`, { bookmarks: bookmarksOf(game) }),
    location_bookmark_save(game, payload) {
      const name = bookmarkName(payload);
      const bookmarks = bookmarksOf(game);
      const { position } = traveller(game, payload);
      const known = bookmarks.find((bookmark) => bookmark.name === name);
      if (known) Object.assign(known, position);
      else bookmarks.push({ name, ...position });
      return done(`Saved “${name}”.`, { bookmarks });
    },
    location_bookmark_go(game, payload) {
      const name = bookmarkName(payload);
      const bookmark = bookmarksOf(game).find((entry) => entry.name === name);
      if (!bookmark) throw new Refusal(`There is no bookmark “${name}”.`, { bookmarks: bookmarksOf(game) });
      const { x, y, z } = bookmark;
      traveller(game, payload).position = { x, y, z };
      return done(`Moved to “${name}”.`, { bookmarks: bookmarksOf(game) });
    },
    location_bookmark_delete(game, payload) {
      const name = bookmarkName(payload);
      const bookmarks = bookmarksOf(game);
      const at = bookmarks.findIndex((entry) => entry.name === name);
      if (at < 0) throw new Refusal(`There is no bookmark “${name}”.`, { bookmarks });
      bookmarks.splice(at, 1);
      return done(`Deleted “${name}”.`, { bookmarks });
    },
    travel_to_map(game, payload) {
      traveller(game, payload);
      const map = text(payload.travel_map);
      if (!map) throw new Refusal('Which map?');
      game.map = map;
      return done(`Travelling to ${map}.`);
    },
    travel_to_station(game, payload) {
      traveller(game, payload);
      const station = text(payload.travel_station);
      if (!station) throw new Refusal('Which station?');
      game.map = station.split('.')[0]!;
      return done(`Travelling to ${station}.`);
    },
  },
  status: (game) => ({ location_bookmarks: bookmarksOf(game) }),
};
