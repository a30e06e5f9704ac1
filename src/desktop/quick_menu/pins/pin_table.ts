/*
 * Lists which controls of the page can be pinned and how the values of each are gathered. Each
 * entry in PIN_SOURCES joins a selector, a way to get the command from a control's data attributes
 * and a reader for its values. Unless an entry brings its own reader, the values come from
 * COMMAND_VALUES by command name, so buttons for the same command share one. The readers are
 * functions throughout, which lets a pin take what the fields hold when it is made, not when the
 * table was built.
 */
import type { ActionId, Payload } from '../../../bridges/game_contract';
import { currencyPayload, levelPayload } from '../../boosts/boost_buttons';
import { inventoryPayload } from '../../live/capacity/capacity';
import { debugCamDistancePayload, debugCamSpeedPayload } from '../../live/debug_camera';
import { GROUND_LOOT_ACTIONS } from '../../live/loot/ground_loot';
import { rarityPayload } from '../../live/loot/rarity';
import { movementActionPayload } from '../../live/movement/movement';
import { serialActionByMode } from '../../players/scopes';
import { getValue } from '../../shell/form';
import { state } from '../../state';
import {
  catalogueValues,
  filteredPoolsValues,
  itemPoolValues,
  type PinValues,
  serialBoxValues,
  spawnerValues,
  travelValues,
} from './pin_values';

/**
 * Gets the command's name, so that one reader can serve several commands.
 */
type Values = (action: string) => PinValues;

/**
 * Turns a function that gives a bare payload into a reader, which then suggests no label.
 */
const payloadOf =
  (read: (action: string) => Payload): Values =>
  (action) => ({ payload: read(action) });
/**
 * Puts a fixed label on a reader's values, replacing one that the reader gives. Without a reader
 * the result is the label alone, with no payload.
 */
const labelled =
  (label: string, values?: Values): Values =>
  (action) => ({ ...values?.(action), label });
/**
 * Makes one table entry per command, all with the same reader, to be spread into COMMAND_VALUES.
 */
const forAll = (actions: readonly ActionId[], values: Values) =>
  Object.fromEntries(actions.map((action) => [action, values]));

/**
 * Sends the selected player under both names. It is a function so that the selection is looked up
 * at the time of the pin.
 */
const jumpTarget = () => ({
  target_player: state.selectedTarget,
  infinite_jump_target: state.selectedTarget,
});

/** The commands whose values stand in one place of the page, wherever they are pinned from. */
const COMMAND_VALUES: Readonly<Record<string, Values>> = {
  give_currency: payloadOf(currencyPayload),
  set_level: payloadOf(levelPayload),
  ...forAll(
    ['set_backpack_bank_selected', 'set_backpack_bank_all'],
    payloadOf(() => inventoryPayload()),
  ),
  ...forAll(
    ['give_serial_local', 'give_serial_selected', 'give_serial_all', 'give_serial_nonhost'],
    serialBoxValues,
  ),
  ...forAll(
    ['movement_apply_all', 'movement_set_time', 'movement_infinite_jump_toggle'],
    payloadOf(movementActionPayload),
  ),
  ...forAll(
    [
      'movement_infinite_jump_selected_on',
      'movement_infinite_jump_selected_off',
      'movement_infinite_jump_toggle_selected',
    ],
    payloadOf(jumpTarget),
  ),
  rarity_apply: payloadOf(rarityPayload),
  spawn_itempool: itemPoolValues,
  // These readers take a kind where a Values function is handed the command's name, so each is
  // wrapped to fix the kind. Travelling to a map and to a station thus read separately, as do the
  // two spawners.
  travel_to_map: () => travelValues('map'),
  travel_to_station: () => travelValues('station'),
  dev_spawner_spawnai: () => spawnerValues('ai'),
  dev_spawner_spawn: () => spawnerValues('actor'),
  dev_spawner_lostloot: labelled('Spawn Lost Loot', () => spawnerValues('actor')),
  dev_spawner_activate_last: labelled('Activate Last Spawn'),
  dev_spawner_clear: labelled('Clear Spawned Actors'),
};

/**
 * A command without an entry gives an empty object, so it can still be pinned, just without values
 * or a suggested label.
 */
const commandValues: Values = (action) => COMMAND_VALUES[action]?.(action) ?? {};

/** What the page's controls give for a command now; nothing for one that takes no values. */
export const quickMenuPayloadFromCurrentControls = (action: string): Payload =>
  commandValues(action).payload ?? {};

/** Controls that get a "+ QM". */
interface PinSource {
  /**
   * Must end in a simple selector, since the installer appends a :not() to it to skip finished
   * controls.
   */
  selector: string;
  /** The command of a control; empty when it gets no pin. */
  action(marks: DOMStringMap): string | undefined;
  /**
   * Called when the pin button is pressed, whereas the command is determined when that button is
   * installed.
   */
  values: Values;
}

/**
 * One control, found by its id, with a fixed command. The command needn't be unique: the two kick
 * buttons share one, and the three speed buttons share another with a different fixed speed each.
 */
const control = (id: string, action: ActionId, values = commandValues): PinSource => ({
  selector: `#${id}`,
  action: () => action,
  values,
});
/**
 * All controls with a data attribute, which is written with dashes here but read in camel case
 * from the marks: 'movement-action' selects [data-movement-action], and its value arrives as
 * movementAction.
 */
const marked = (mark: string, action: PinSource['action'], values = commandValues): PinSource => ({
  selector: `[data-${mark}]`,
  action,
  values,
});

/**
 * Takes the first field that isn't empty, in the order given, or an empty name when all are.
 * Saving looks at the typed name before the list and going looks at the list first, so with "Camp"
 * typed and "Vault" chosen a save pins "Camp" and a go pins "Vault".
 */
const bookmarkName = (...fields: string[]) =>
  payloadOf(() => ({ bookmark_name: fields.map((id) => getValue(id)).find(Boolean) ?? '' }));

/**
 * Ground loot commands get the movement payload directly, without a look into COMMAND_VALUES; the
 * other commands on movement buttons use the table as usual.
 */
const movementValues: Values = (action) =>
  GROUND_LOOT_ACTIONS.includes(action) ? { payload: movementActionPayload(action) } : commandValues(action);

/** Everything that can be pinned. A control that two lines name takes the first. */
export const PIN_SOURCES: readonly PinSource[] = [
  control('instantDropsToggleBtn', 'instant_drops_toggle'),
  control('instantHoldsToggleBtn', 'instant_holds_toggle'),
  control('thirdPersonToggleBtn', 'third_person_toggle'),
  marked(
    'action',
    ({ action }) => action,
    () => ({}),
  ),
  control('debugCamSpeedApplyBtn', 'debug_cam_set_speed', payloadOf(debugCamSpeedPayload)),
  control('debugCamDistanceApplyBtn', 'debug_cam_set_distance', payloadOf(debugCamDistancePayload)),
  control('debugCamCopyLocBtn', 'debug_cam_copy_location'),
  ...[1, 5, 10].map((speed) =>
    control(
      `debugCamSpeed${speed}xBtn`,
      'debug_cam_set_speed',
      payloadOf(() => ({ debug_cam_speed: speed })),
    ),
  ),
  marked('movement-action', ({ movementAction }) => movementAction, movementValues),
  marked('rarity-action', ({ rarityAction }) => rarityAction),
  marked('boost-serial-mode', ({ boostSerialMode = '' }) => serialActionByMode(boostSerialMode)),
  marked('bl4-send-mode', ({ bl4SendMode = '' }) => serialActionByMode(bl4SendMode), catalogueValues),
  control('giveCurrencyBtn', 'give_currency'),
  control('setLevelBtn', 'set_level'),
  control('setInventorySelectedBtn', 'set_backpack_bank_selected'),
  control('setInventoryAllBtn', 'set_backpack_bank_all'),
  control('kickTargetBtn', 'kick_player'),
  control('devKickTargetBtn', 'kick_player'),
  control('spawnItempoolBtn', 'spawn_itempool'),
  control('spawnItempoolAllBtn', 'spawn_itempool_all', filteredPoolsValues),
  control('travelMapBtn', 'travel_to_map'),
  control('travelStationBtn', 'travel_to_station'),
  marked('dev-spawner-action', ({ devSpawnerAction: action = '' }) =>
    action in COMMAND_VALUES ? action : '',
  ),
  control('hoardStartBtn', 'hoard_start'),
  control('hoardStopBtn', 'hoard_stop'),
  control('hoardClearBtn', 'hoard_clear'),
  control('hoardHarvestBtn', 'hoard_harvest'),
  control(
    'locationBookmarkSaveBtn',
    'location_bookmark_save',
    bookmarkName('locationBookmarkName', 'locationBookmarkList'),
  ),
  control(
    'locationBookmarkGoBtn',
    'location_bookmark_go',
    bookmarkName('locationBookmarkList', 'locationBookmarkName'),
  ),
];
