import type { Payload } from '../../../bridges/game_contract';
import { pageFields } from '../../../shared/dom/form_fields';
import { itemPoolId } from '../../../shared/game/item_pools';
import { bl4ValidSerialEntries } from '../../items/catalogue/catalogue_model';
import { bl4SelectedEntries } from '../../items/catalogue/catalogue_rows';
import { expandAndLogCopies } from '../../items/delivery/delivery';
import { MOST_COPIES } from '../../items/delivery/delivery_text';
import { bookmarkSerialLinesForEntries } from '../../items/saved/saved_model';
import { savedDeliveryEntries } from '../../items/saved/saved_selection';
import { filteredItemPoolNames, selectedItemPoolNames } from '../../live/item_pools/pool_list';
import { itemPoolKnobPayload } from '../../live/item_pools/pool_spawning';
import { knownPlace, selectedPlace } from '../../live/travel/travel';
import type { PlaceKind } from '../../live/travel/travel_model';
import { boolFromSelect, getInt, getValue } from '../../shell/form';
import { knownActors } from '../../spawning/actors/actor_store';
import { devSpawnerPayload } from '../../spawning/spawner/form';
import { actorToSpawn } from '../../spawning/spawner/selected_actor';
import { state } from '../../state';

/** What a command is pinned with: the values of its controls at this moment, and a label to suggest. */
export interface PinValues {
  payload?: Payload;
  label?: string;
}

/** A screen that delivers items: what the log calls it, and the ids of its fields. */
interface SerialForm {
  name: string;
  copies: string;
  level: string;
}

function serialPayload(text: string, override: boolean, form: SerialForm): Payload {
  const cap = state.gameParameters.item_level_cap;
  return {
    serial_text: expandAndLogCopies(text, getInt(form.copies, 1, MOST_COPIES, 1), form.name),
    serial_override_level: override,
    serial_level: getInt(form.level, 1, cap, cap),
  };
}

const itemsLabel = (items: readonly { name?: string }[], one: string, several: string) =>
  items.length > 1 ? `${items.length} ${several}` : items[0]?.name || one;

/** The items in the box of "Give Items by Serial". */
export function serialBoxValues(): PinValues {
  const form = { name: 'Serial Rewards', copies: 'boostSerialCopies', level: 'boostSerialLevel' };
  return { payload: serialPayload(getValue('boostSerialText'), boolFromSelect('boostSerialOverride'), form) };
}

/** The selected Saved Items. */
export function savedItemsValues(): PinValues {
  const entries = savedDeliveryEntries();
  const text = bookmarkSerialLinesForEntries(entries).join('\n');
  const form = {
    name: 'Serial Bookmarks',
    copies: 'bookmarkSerialCopies',
    level: 'bookmarkDeliveryLevel',
  };
  return {
    payload: serialPayload(text, pageFields.ticked('bookmarkOverrideLevel'), form),
    label: itemsLabel(entries, 'Bookmark Serial', 'Bookmarks'),
  };
}

/** The selected codes of the catalogue. */
export function catalogueValues(): PinValues {
  const rows = bl4ValidSerialEntries(bl4SelectedEntries());
  const text = rows.map(({ serial }) => serial?.trim()).join('\n');
  const form = { name: 'BL4 Codes', copies: 'bl4SerialCopies', level: 'bl4DeliveryLevel' };
  return {
    payload: serialPayload(text, boolFromSelect('bl4OverrideLevel'), form),
    label: itemsLabel(rows, 'BL4 Code', 'BL4 Codes'),
  };
}

/** The first of the selected item pools. */
export function itemPoolValues(): PinValues {
  const [id = ''] = selectedItemPoolNames();
  const pool = state.itemPools.find((each) => itemPoolId(each) === id);
  return {
    payload: { itempool_name: id, ...itemPoolKnobPayload() },
    label: id ? pool?.display_name || pool?.name || id : 'Spawn Item Pool',
  };
}

/** All listed item pools. */
export function filteredPoolsValues(): PinValues {
  const ids = filteredItemPoolNames();
  return {
    payload: { itempool_names: ids, ...itemPoolKnobPayload() },
    label: `All filtered (${ids.length})`,
  };
}

/** The selected map or station. */
export function travelValues(kind: PlaceKind): PinValues {
  const id = selectedPlace(kind);
  const unchosen = kind === 'map' ? 'Travel Map' : 'Travel Station';
  return { payload: { [`travel_${kind}`]: id }, label: id ? (knownPlace(kind, id)?.label ?? id) : unchosen };
}

const PLACEMENT = ['count', 'distance', 'spacing', 'scale', 'z_offset'];

/** The fields of the spawner's form that a pin carries, by the word that their names begin with. */
const SPAWNER_FIELDS = {
  ai: [...PLACEMENT, 'load', 'direct_only'],
  actor: [
    ...PLACEMENT,
    'class',
    'delay',
    'enable_states',
    'disable_states',
    'no_activate',
    'include_non_generated',
  ],
};

/** The actor that the spawner's buttons spawn, as an AI or as a template, with its placement. */
export function spawnerValues(kind: keyof typeof SPAWNER_FIELDS): PinValues {
  const actor = actorToSpawn();
  const form = devSpawnerPayload();
  const fields = SPAWNER_FIELDS[kind].map((field) => `dev_${kind}_${field}`);
  const unchosen = kind === 'ai' ? 'Spawn Actor' : 'Spawn Template';
  return {
    payload: {
      [`dev_${kind}_name`]: actor,
      ...Object.fromEntries(fields.map((field) => [field, form[field]])),
    },
    label: actor ? knownActors().actor(actor).displayName || actor : unchosen,
  };
}
