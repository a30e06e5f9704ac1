import {
  type Action,
  done,
  type Family,
  hostPlayer,
  number,
  onOff,
  remembered,
  selectedPlayer,
} from './table';

const stateOf = remembered(() => ({
  cxp: { enabled: false, multiplier: 1000 },
  instant_drops: { enabled: false },
  instant_holds: { enabled: false },
  third_person: { enabled: false, hooks: true },
  fog_of_war: { enabled: false, materials: 12 },
  debug_cam: { enabled: false, speed: 1, distance: 0 },
  perks: { ammo: false, demigod: false },
}));

type Switch = 'instant_drops' | 'instant_holds' | 'third_person' | 'fog_of_war' | 'debug_cam';

/** Turns an effect on or off, or over when nothing is said; the reply carries its new state. */
const switched =
  (key: Switch, label: string, to?: boolean): Action =>
  (game) => {
    const state = stateOf(game)[key];
    state.enabled = to ?? !state.enabled;
    return done(`${label} ${onOff(state.enabled)}.`, { [key]: state });
  };

const perk =
  (key: 'ammo' | 'demigod', label: string): Action =>
  (game) => {
    const { perks } = stateOf(game);
    perks[key] = !perks[key];
    return done(`${label} ${onOff(perks[key])}.`);
  };

/** Effects that stay on until they are switched off, and settings of the host's own view. */
export const toggles: Family = {
  menu: {
    cxp_toggle: 'Combat XP',
    instant_drops_toggle: 'Instant Drops',
    instant_holds_toggle: 'Instant Holds',
    third_person_toggle: 'Third Person',
    fog_of_war_toggle: 'Toggle Fog',
    toggle_debug_cam: 'Debug Camera',
    debug_cam_set_speed: 'Camera Speed',
    debug_cam_set_distance: 'Camera Distance',
    devperk_5: 'Infinite Ammo',
    devperk_6: 'Demigod',
  },
  actions: {
    cxp_toggle(game, payload) {
      const state = stateOf(game);
      state.cxp = {
        enabled: !state.cxp.enabled,
        multiplier: number(payload.multiplier, 1, 1_000_000, 1000),
      };
      return done(`Combat XP ${onOff(state.cxp.enabled)}.`, { cxp: state.cxp });
    },
    instant_drops_toggle: switched('instant_drops', 'Instant drops'),
    instant_holds_toggle: switched('instant_holds', 'Instant holds'),
    third_person_toggle: switched('third_person', 'Third person'),
    fog_of_war_toggle: switched('fog_of_war', 'Hidden fog'),
    fog_of_war_on: switched('fog_of_war', 'Hidden fog', true),
    fog_of_war_off: switched('fog_of_war', 'Hidden fog', false),
    fog_of_war_clear: (game) => done(`The map is uncovered for ${selectedPlayer(game).name}.`),
    toggle_debug_cam: switched('debug_cam', 'Debug camera'),
    disable_debug_cam: switched('debug_cam', 'Debug camera', false),
    debug_cam_set_speed(game, payload) {
      const { debug_cam } = stateOf(game);
      debug_cam.speed = number(payload.debug_cam_speed, 0.05, 50, 1);
      return done(`Camera speed ${debug_cam.speed}.`, { debug_cam });
    },
    debug_cam_set_distance(game, payload) {
      const { debug_cam } = stateOf(game);
      debug_cam.distance = number(payload.debug_cam_distance, 0, 20_000);
      return done(`Camera distance ${debug_cam.distance}.`, { debug_cam });
    },
    debug_cam_copy_location(game) {
      const { x, y, z } = hostPlayer(game).position;
      return done('Camera location copied.', { text: `${x}, ${y}, ${z}` });
    },
    teleport_debug_cam: () => done('Moved to the camera.'),
    debug_cam_to_target: (game) => done(`The camera looks at ${selectedPlayer(game).name}.`),
    devperk_5: perk('ammo', 'Infinite ammo'),
    devperk_6: perk('demigod', 'Demigod'),
  },
  status(game) {
    const { perks: _unreadable, ...state } = stateOf(game);
    return state;
  },
};
