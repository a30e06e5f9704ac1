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
  onOff,
  type Payload,
  playersOf,
  Refusal,
  remembered,
  whole,
} from './table';

const PRESETS: ByAction<string> = {
  movement_preset_fast: 'Fast',
  movement_preset_veryfast: 'Very fast',
  movement_preset_moon: 'Moon',
  movement_preset_wallwalk: 'Wall walk',
  movement_preset_fastglide: 'Fast glide',
};

const SWITCHES: ByAction<string> = {
  movement_players_only: 'Players only',
  movement_toggle_no_target: 'No target',
  movement_toggle_noclip: 'Noclip',
  movement_toggle_force_fly: 'Force fly',
  movement_super_dash_toggle: 'Dash hotkey',
  movement_kestu_super_dash_toggle: 'Long dash hotkey',
};

const DEEDS: ByAction<string> = {
  movement_zero_vault: 'Vault power costs nothing.',
  movement_super_dash: 'Dashed.',
  movement_kestu_super_dash: 'Dashed far.',
};

const stateOf = remembered(() => ({
  jumpers: new Set<Player>(),
  on: new Set<string>(),
  time: 1,
}));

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

const selected =
  (enabled?: boolean): Action =>
  (game, payload) => {
    const player = addressed(game, { target_player: payload.infinite_jump_target ?? payload.target_player });
    return jump(game, [player], enabled ?? !stateOf(game).jumpers.has(player));
  };

function setTime(game: Game, factor: number) {
  stateOf(game).time = factor;
  return done(`Time runs at ${factor}.`, { time_dilation: factor });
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
    ...PRESETS,
    ...SWITCHES,
    movement_infinite_jump_toggle: 'Infinite Jump',
    movement_super_dash: 'Super Dash',
    movement_set_time: 'Set Time',
    movement_reset_time: 'Reset Time',
  },
  actions: {
    movement_apply_all(game, payload) {
      const players = payload.movement_scope ? scopeOf(game, payload) : [addressed(game, payload)];
      return done(`Movement settings are applied for ${names(players)}.`);
    },
    movement_reset_all: (game, payload) => done(`Movement is as usual for ${names(scopeOf(game, payload))}.`),
    ...each(
      PRESETS,
      (label) => (game, payload) => done(`${label} movement for ${names(scopeOf(game, payload))}.`),
    ),
    ...each(SWITCHES, (label) => (game) => {
      const { on } = stateOf(game);
      if (!on.delete(label)) on.add(label);
      return done(`${label} ${onOff(on.has(label))}.`);
    }),
    ...each(DEEDS, (message) => () => done(message)),
    movement_apply_fly_speed: (_game, payload) =>
      done(`Flying speed ${number(payload.fly_speed, 100, 20_000, 2400)}.`),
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
