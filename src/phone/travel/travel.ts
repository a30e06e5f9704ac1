/*
 * Fills two searchable lists, maps and stations, from the bundled data files and sends the game to
 * the entry chosen in them. Lists, buttons and command payloads meet in state.travel: a tap writes
 * the choice there, and the others read it back. Choosing a map also redraws the stations, which
 * are filtered by it. Loading replaces the places first and then draws both lists, and typing in a
 * search field runs the same drawing functions.
 */
import { byId, fieldText } from '../../shared/dom/elements';
import { listen } from '../../shared/dom/events';
import { pageFields } from '../../shared/dom/form_fields';
import { type LineKind, setLine, setText } from '../../shared/dom/status_text';
import {
  MOST_MAPS,
  mapLabel,
  readTravelPlaces,
  stationName,
  type TravelMap,
  type TravelStation,
} from '../../shared/game/travel';
import { errorText } from '../../shared/text';
import { readBundledJson } from '../codes/bundled_files';
import { currentTarget } from '../connection/targets';
import { choiceList } from '../frame/choice_list';
import { enableOnlyWith, setLiveEnabled } from '../frame/live_controls';
import { addCommands } from '../live/commands';
import { state } from '../state';
import { findMaps, findStations, stationsOn, travelMapKey, travelWorldKey } from './travel_model';

/**
 * Limits the rows drawn, not the search: the first 300 matches are kept after all stations were
 * filtered.
 */
const MOST_STATIONS = 300;

const say = (text: string, kind?: LineKind) => setLine(byId('travelStatus'), text, kind);
/**
 * An empty category is dropped, so no separator is left dangling after the label.
 */
const mapText = (map: TravelMap) => [mapLabel(map), map.category].filter(Boolean).join(' · ');
const stationText = (station: TravelStation) =>
  [stationName(station), station.world].filter(Boolean).join(' · ');

const mapList = choiceList<TravelMap>('travelMapRows', {
  label: mapText,
  // Compares keys, not objects, because a reload can put new map objects in the list while
  // selectedMap is still an old one.
  isSelected(map) {
    const { selectedMap } = state.travel;
    return selectedMap !== undefined && travelMapKey(map) === travelMapKey(selectedMap);
  },
  tap(map) {
    state.travel.selectedMap = map;
    // Must come before the two calls below, which read it. Otherwise the station button would stay
    // enabled for a station of the earlier map.
    state.travel.selectedStation = undefined;
    renderTravelStations();
    setLiveEnabled();
    say(`Map: ${mapText(map)}`);
  },
});

const stationList = choiceList<TravelStation>('travelStationRows', {
  label: stationText,
  isSelected: ({ station }) => station === state.travel.selectedStation?.station,
  tap(station) {
    state.travel.selectedStation = station;
    setLiveEnabled();
    say(`Station: ${stationText(station)}`);
  },
});

/**
 * Each row ties a button and its command to one choice. chosen is a function, so the state is read
 * at the time of use and not at wiring.
 */
const JOURNEYS = [
  {
    action: 'travel_to_map',
    button: 'travelMapGo',
    field: 'travel_map',
    chosen: () => state.travel.selectedMap?.map,
    unchosen: 'Select a travel map first.',
  },
  {
    action: 'travel_to_station',
    button: 'travelStationGo',
    field: 'travel_station',
    chosen: () => state.travel.selectedStation?.station,
    unchosen: 'Select a travel station first.',
  },
] as const;

/** Binds the lists of maps and stations, and travelling to what is chosen in them. */
export function wireTravel(): void {
  for (const { action, button, field, chosen, unchosen } of JOURNEYS) {
    enableOnlyWith(button, () => Boolean(chosen()));
    addCommands([action], {
      payload() {
        // Checked again while the payload is built, so no command leaves with an empty
        // destination, whatever state the button was in.
        if (!chosen()) throw new Error(unchosen);
        return { [field]: chosen(), target_player: currentTarget() };
      },
    });
  }
  listen('input', { travelMapSearch: renderTravelMaps, travelStationSearch: renderTravelStations });
  listen('change', { travelShowAllStations: renderTravelStations });
}

/** Reads the maps and stations anew. When that fails, it answers false, and the lists keep what they have. */
export async function loadTravelCatalog(): Promise<boolean> {
  try {
    // The read is awaited before anything is assigned, so a failure leaves the state untouched.
    const { maps, stations } = Object.assign(state.travel, await readTravelPlaces(readBundledJson));
    say(`${maps.length} maps · ${stations.length} stations`);
    renderTravelMaps();
    renderTravelStations();
    return true;
  } catch (error) {
    say(`Travel catalog unavailable: ${errorText(error)}`, 'bad');
    return false;
  }
}

function renderTravelMaps(): void {
  const { maps } = state.travel;
  const shown = findMaps(maps, fieldText('travelMapSearch')).slice(0, MOST_MAPS);
  void mapList.draw(shown, shown.length ? '' : 'No maps match.');
  setText(byId('travelMapSummary'), `${shown.length} maps shown · ${maps.length} total`);
}

function renderTravelStations(): void {
  const { stations, selectedMap: map } = state.travel;
  // The tick wins over a chosen map. A map with an empty world key is treated as no map, since
  // every station id starts with an empty string and stationsOn would return them all.
  if (pageFields.ticked('travelShowAllStations')) drawStations(stations);
  else if (map && travelWorldKey(map)) drawStations(stationsOn(map, stations), map);
  else {
    void stationList.draw([], 'Select a map to filter stations, or enable Show all travel stations.');
    setText(byId('travelStationSummary'), 'Select a map to filter stations.');
  }
}

/**
 * The map only changes the summary; the caller has already filtered by it. The summary counts rows
 * after the cut, so 420 matches read as 300 shown.
 */
function drawStations(stations: readonly TravelStation[], map?: TravelMap): void {
  const shown = findStations(stations, fieldText('travelStationSearch')).slice(0, MOST_STATIONS);
  void stationList.draw(shown, shown.length ? '' : 'No stations match.');
  setText(
    byId('travelStationSummary'),
    map ? `${shown.length} stations shown for ${mapLabel(map)}` : `${shown.length} stations shown (all maps)`,
  );
}
