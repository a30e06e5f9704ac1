import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { pageFields } from '../../../shared/dom/form_fields';
import { onPress } from '../../../shared/dom/press';
import { type Choice, fillListBox } from '../../../shared/dom/select';
import { setLine } from '../../../shared/dom/status_text';
import { MOST_MAPS, mapLabel, readTravelPlaces } from '../../../shared/game/travel';
import { errorText } from '../../../shared/text';
import { refuse } from '../../boosts/scoped_run';
import { runAction } from '../../shell/actions';
import { getValue } from '../../shell/form';
import { loadResourceJson } from '../../shell/resources';
import { state } from '../../state';
import { findMaps, findStations, type PlaceKind, stationLabel } from './travel_model';

const TRAVEL_PRESET_TUBA_STATION = 'Tuba_P.BossFightExit';
const TRAVEL_PRESET_DEV_STATION = 'Bespoke_VisionQuest.LT_DGN_VisionQuest_Start';
const MOST_STATIONS = 350;

const UNCHOSEN = { map: 'Select a map first.', station: 'Select a travel station first.' };

/** The id of the map or station that is selected in its list; empty for none, as while a search finds nothing. */
export const selectedPlace = (kind: PlaceKind) =>
  getValue(kind === 'map' ? 'travelMapList' : 'travelStationList');

/** What the lists call a map or station, and the map on which a station lies; nothing when they don't know it. */
export function knownPlace(kind: PlaceKind, id: string): { label: string; world: string } | undefined {
  if (kind === 'map') {
    const map = state.travelMaps.find((each) => (each.map || each.map_key) === id);
    return map && { label: mapLabel(map), world: '' };
  }
  const station = state.travelStations.find((each) => (each.station || each.station_name) === id);
  return station && { label: stationLabel(station), world: station.world };
}

/** Travels to a map or a station. */
export async function travelTo(kind: PlaceKind, id: string): Promise<void> {
  const output = byId('travelOutput');
  if (id) await runAction(`travel_to_${kind}`, { [`travel_${kind}`]: id }, output);
  else refuse(UNCHOSEN[kind], output);
}

/** Reads the maps and stations and lists them. Answers whether that worked. */
export async function loadTravelResources(): Promise<boolean> {
  try {
    const { maps, stations } = await readTravelPlaces(loadResourceJson);
    state.travelMaps = maps;
    state.travelStations = stations;
    renderMaps();
    return true;
  } catch (error) {
    setLine(byId('travelMapSummary'), `Travel resources failed to load: ${errorText(error)}`, 'bad');
    setLine(byId('travelStationSummary'), 'Travel stations unavailable.', 'bad');
    return false;
  }
}

/** What the user has chosen by hand. While a search hides it, another entry is selected. */
const chosen: Record<PlaceKind, string> = { map: '', station: '' };

/**
 * Fills a list and answers what is selected: the first of the wanted entries that is listed, else the first of all. While
 * a search finds nothing, it is the last one, to which the list returns.
 */
function fillAndSelect(id: string, choices: readonly Choice[], ...wanted: string[]): string {
  const list = byId<HTMLSelectElement>(id);
  fillListBox(list, choices);
  const places = wanted.map((one) => choices.findIndex(({ value }) => one && value === one));
  list.selectedIndex = places.find((at) => at >= 0) ?? 0;
  return list.value || wanted.at(-1)!;
}

const shownMaps = () => findMaps(state.travelMaps, getValue('travelMapSearch'));

function renderMaps(): void {
  const choices = shownMaps()
    .slice(0, MOST_MAPS)
    .map((map) => ({ value: map.map, label: mapLabel(map) }));
  selectMap(fillAndSelect('travelMapList', choices, chosen.map, state.selectedMap));
}

function selectMap(id: string): void {
  if (id !== state.selectedMap) state.selectedStation = '';
  state.selectedMap = id;
  const shown = shownMaps().length;
  const text = `${shown} shown / ${state.travelMaps.length} maps | selected: ${selectedPlace('map') || 'none'}`;
  setLine(byId('travelMapSummary'), text, shown ? 'ok' : 'warning');
  renderStations();
}

const showsAllStations = () => pageFields.ticked('travelShowAllStations');

function shownStations() {
  const { travelStations: stations, selectedMap } = state;
  const onMap =
    showsAllStations() || !selectedMap ? stations : stations.filter(({ world }) => world === selectedMap);
  return findStations(onMap, getValue('travelStationSearch'));
}

function renderStations(): void {
  const choices = shownStations()
    .slice(0, MOST_STATIONS)
    .map((station) => ({ value: station.station, label: `${stationLabel(station)} | ${station.station}` }));
  selectStation(fillAndSelect('travelStationList', choices, chosen.station, state.selectedStation));
}

function selectStation(id: string): void {
  state.selectedStation = id;
  const shown = shownStations().length;
  setLine(
    byId('travelStationSummary'),
    `${shown} shown for ${showsAllStations() ? 'all maps' : state.selectedMap || 'selected map'} | selected: ${selectedPlace('station') || 'none'}`,
    shown ? 'ok' : 'warning',
  );
}

/** Binds the lists of maps and stations, and the buttons that travel. */
export function wireTravel(): void {
  listen('input', { travelMapSearch: renderMaps, travelStationSearch: renderStations });
  listen('change', {
    travelShowAllStations: renderStations,
    travelMapList() {
      Object.assign(chosen, { map: getValue('travelMapList'), station: '' });
      selectMap(chosen.map);
    },
    travelStationList() {
      chosen.station = getValue('travelStationList');
      selectStation(chosen.station);
    },
  });
  onPress(byId('travelMapBtn'), () => travelTo('map', selectedPlace('map')));
  onPress(byId('travelStationBtn'), () => travelTo('station', selectedPlace('station')));
  onPress(byId('travelPresetTubaBtn'), () => travelTo('station', TRAVEL_PRESET_TUBA_STATION));
  onPress(byId('travelPresetDevMapBtn'), () => travelTo('station', TRAVEL_PRESET_DEV_STATION));
}
