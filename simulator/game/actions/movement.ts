import { MOVEMENT_FIELDS } from '../../../src/shared/game/movement';
import type { Game } from '../game';
import type { Player } from '../players';
import {
  type Action,
  addressed,
  type ByAction,
  done,
  each,
  type Family,
  hostPlayer,
  names,
  number,
  ofEachPlayer,
  onOff,
  type Payload,
  playersOf,
  Refusal,
  remembered,
  whole,
} from './table';

/** Settings that differ from the usual ones, by the names that commands give them. */
type Settings = Record<string, number>;

const PRESETS: ByAction<{ label: string; settings: Settings }> = {
  movement_preset_fast: { label: 'Fast', settings: { movement_speed_scale: 2 } },
  movement_preset_veryfast: { label: 'Very fast', settings: { movement_speed_scale: 4 } },
  movement_preset_moon: { label: 'Moon', settings: { movement_gravity_scale: 0.17 } },
  movement_preset_wallwalk: {
    label: 'Wall walk',
    settings: { movement_floor_angle: 89.9, movement_floor_z: 0 },
  },
  movement_preset_fastglide: { label: 'Fast glide', settings: { movement_glide_speed: 4000 } },
};

/** What is on or off for the whole session. */
const SWITCHES: ByAction<string> = {
  movement_players_only: 'Players only',
  movement_toggle_no_target: 'No target',
  movement_super_dash_toggle: 'Dash hotkey',
  movement_kestu_super_dash_toggle: 'Long dash hotkey',
};

/** What is on or off for each player. */
const FLIGHT: ByAction<string> = { movement_toggle_noclip: 'Noclip', movement_toggle_force_fly: 'Force fly' };

/** How far a dash goes, in centimetres. */
const DASHES: ByAction<number> = { movement_super_dash: 1000, movement_kestu_super_dash: 3000 };

const stateOf = remembered(() => ({
  jumpers: new Set<Player>(),
  on: new Set<string>(),
  time: 1,
}));

/** How a player moves. */
export const movementOf = ofEachPlayer(() => ({ settings: {} as Settings, flight: new Set<string>() }));

function tune(players: Player[], settings: Settings, message: string) {
  for (const player of players) Object.assign(movementOf(player).settings, settings);
  return done(`${message} for ${names(players)}.`);
}

function settingsIn(payload: Payload): Settings {
  const numbers = MOVEMENT_FIELDS.map(({ payload: name, min, max, text }) => [
    name,
    number(payload[name], min, max, Number(text)),
  ]);
  return { ...Object.fromEntries(numbers), ...(payload.movement_zero_vault_on_apply === true && FREE_VAULT) };
}

const FREE_VAULT = { vault_cost: 0 };

const flySpeed = ({ fly_speed }: Payload) => ({ fly_speed: number(fly_speed, 100, 20_000, 2400) });

const toggleFlight =
  (label: string): Action =>
  (game, payload) => {
    const players = playersOf(game, payload.movement_scope, payload);
    const on = !players.every((player) => movementOf(player).flight.has(label));
    for (const player of players) movementOf(player).flight[on ? 'add' : 'delete'](label);
    return tune(players, flySpeed(payload), `${label} ${onOff(on)}`);
  };

function jump(game: Game, players: Player[], enabled: boolean) {
  const { jumpers } = stateOf(game);
  for (const player of players) jumpers[enabled ? 'add' : 'delete'](player);
  return done(`Infinite jump ${onOff(enabled)} for ${names(players)}.`, { enabled, ...jumpReport(game) });
}

function jumpReport(game: Game) {
  const jumpers = game.party.filter((player) => stateOf(game).jumpers.has(player));
  const enabled_local = game.host !== undefined && jumpers.includes(game.host);
  return { infinite_jump: { enabled_local, count: jumpers.length } };
}

const scopeOf = (game: Game, payload: Payload) => playersOf(game, payload.movement_scope ?? 'all', payload);

/** Whose movement a command tunes: without a scope, as phones send it, the player's whom it addresses. */
const tunedBy = (game: Game, payload: Payload) =>
  payload.movement_scope ? scopeOf(game, payload) : [addressed(game, payload)];

const selected =
  (enabled?: boolean): Action =>
  (game, payload) => {
    const player = addressed(game, { target_player: payload.infinite_jump_target ?? payload.target_player });
    return jump(game, [player], enabled ?? !stateOf(game).jumpers.has(player));
  };

function setTime(game: Game, factor: number) {
  stateOf(game).time = factor;
  return done(`Time runs at ${factor}.`);
}

function move(players: Player[], to: Player) {
  for (const player of players) player.position = { ...to.position };
  return done(`${names(players)} moved to ${to.name}.`);
}

/** How characters move, and moving them. */
export const movement: Family = {
  menu: {
    movement_apply_all: 'Apply Movement',
    movement_reset_all: 'Reset Movement',
    ...Object.fromEntries(Object.entries(PRESETS).map(([id, { label }]) => [id, label])),
    ...SWITCHES,
    ...FLIGHT,
    movement_infinite_jump_toggle: 'Infinite Jump',
    movement_super_dash: 'Super Dash',
    movement_set_time: 'Set Time',
    movement_reset_time: 'Reset Time',
  },
  actions: {
    movement_apply_all(game, payload) {
      return tune(tunedBy(game, payload), settingsIn(payload), 'Movement settings are applied');
    },
    movement_reset_all(game, payload) {
      const players = tunedBy(game, payload);
      for (const player of players) movementOf(player).settings = {};
      return done(`Movement is as usual for ${names(players)}.`);
    },
    ...each(
      PRESETS,
      ({ label, settings }) =>
        (game, payload) =>
          tune(tunedBy(game, payload), settings, `${label} movement`),
    ),
    ...each(FLIGHT, toggleFlight),
    ...each(SWITCHES, (label) => (game) => {
      const { on } = stateOf(game);
      if (!on.delete(label)) on.add(label);
      return done(`${label} ${onOff(on.has(label))}.`);
    }),
    ...each(DASHES, (distance) => (game) => {
      hostPlayer(game).position.x += distance;
      return done('Dashed.');
    }),
    movement_zero_vault: (game) => tune(playersOf(game, 'all'), FREE_VAULT, 'Vault power costs nothing'),
    movement_apply_fly_speed(game, payload) {
      const speed = flySpeed(payload);
      return tune(playersOf(game, payload.movement_scope, payload), speed, `Flying speed ${speed.fly_speed}`);
    },
    movement_set_time: (game, payload) => setTime(game, number(payload.movement_time_dilation, 0.01, 64, 1)),
    movement_reset_time: (game) => setTime(game, 1),
    movement_infinite_jump_toggle(game, payload) {
      const players = scopeOf(game, payload);
      return jump(game, players, !players.every((player) => stateOf(game).jumpers.has(player)));
    },
    movement_infinite_jump_all_on: (game) => jump(game, playersOf(game, 'all'), true),
    movement_infinite_jump_all_off: (game) => jump(game, playersOf(game, 'all'), false),
    movement_infinite_jump_selected_on: selected(true),
    movement_infinite_jump_selected_off: selected(false),
    movement_infinite_jump_toggle_selected: selected(),
    movement_teleport_to_slot(game, payload) {
      const slot = whole(payload.slot, 0, 3);
      const to = game.party.find(({ index }) => index === slot);
      if (!to) throw new Refusal(`Nobody is in slot ${slot + 1}.`);
      return move([addressed(game, payload)], to);
    },
    movement_teleport_selected_to_me: (game, payload) => move([addressed(game, payload)], hostPlayer(game)),
    movement_teleport_me_to_selected: (game, payload) => move([hostPlayer(game)], addressed(game, payload)),
    movement_teleport_all_to_me: (game) => move(playersOf(game, 'others'), hostPlayer(game)),
  },
  status: jumpReport,
};
