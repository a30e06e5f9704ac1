import type { Player } from '../players';
import {
  done,
  type Family,
  names,
  number,
  ofEachPlayer,
  type Payload,
  playersOf,
  Refusal,
  remembered,
  text,
} from './table';

const VEHICLES = [
  {
    id: 'Veh_Digirunner',
    label: 'Digirunner',
    category: 'Ground',
    unlock: '',
    verified: true,
    unreleased: false,
  },
  {
    id: 'Veh_Hover_Order',
    label: 'Order hover',
    category: 'Hover',
    unlock: 'Story',
    verified: true,
    unreleased: false,
  },
  {
    id: 'Veh_Prototype',
    label: 'Prototype',
    category: 'Ground',
    unlock: '',
    verified: false,
    unreleased: true,
  },
];
const PRESETS = ['boost', 'crawl', 'floaty', 'orbit', 'heavy', 'drift'];

const DEFAULTS = {
  damage_dealt: 1,
  damage_taken: 1,
  ammo_regen: 0,
  repair_kit_max: 3,
  repair_kit_cooldown: 20,
};

const tuningOf = remembered(() => ({ applied: { ...DEFAULTS } }));

function tuning(payload: Payload): typeof DEFAULTS {
  const entries = Object.entries(DEFAULTS).map(([field, usual]) => [
    field,
    number(payload[field], 0, 1_000_000, usual),
  ]);
  return Object.fromEntries(entries) as typeof DEFAULTS;
}

/** How a player fights and drives. */
export const combatOf = ofEachPlayer(() => ({ tuning: DEFAULTS, vehicle: '', handling: '' }));

function change(players: Player[], news: Partial<ReturnType<typeof combatOf>>, message: string) {
  for (const player of players) Object.assign(combatOf(player), news);
  return done(`${message} for ${names(players)}.`);
}

/** Damage, ammunition and vehicles. */
export const combat: Family = {
  menu: { combat_tuning_reapply: 'Reapply Combat Settings', vehicle_preset_apply: 'Vehicle Preset' },
  actions: {
    combat_tuning_apply(game, payload) {
      const players = playersOf(game, payload.scope, payload);
      tuningOf(game).applied = tuning(payload);
      return change(players, { tuning: tuningOf(game).applied }, 'Combat settings are applied');
    },
    combat_tuning_reapply: (game) =>
      change(
        playersOf(game, 'local'),
        { tuning: tuningOf(game).applied },
        'The last combat settings are applied again',
      ),
    combat_tuning_reset: (game, payload) =>
      change(
        playersOf(game, payload.scope, payload),
        { tuning: DEFAULTS },
        'The usual combat settings are back',
      ),
    vehicle_catalog: () => done(`${VEHICLES.length} vehicles.`, { catalog: VEHICLES, presets: PRESETS }),
    vehicle_preset_apply(game, payload) {
      const handling = text(payload.vehicle_preset);
      if (!PRESETS.includes(handling)) throw new Refusal('Unknown vehicle preset.');
      return change(
        playersOf(game, payload.scope, payload),
        { handling },
        `Vehicles handle as “${handling}”`,
      );
    },
    vehicle_spawn(game, payload) {
      const vehicle = VEHICLES.find(({ id }) => id === payload.vehicle_id);
      if (!vehicle) throw new Refusal('Choose a vehicle first.');
      return change(
        playersOf(game, payload.scope, payload),
        { vehicle: vehicle.id },
        `${vehicle.label} appeared`,
      );
    },
  },
  status: () => ({ vehicle_catalog: VEHICLES, vehicle_presets: PRESETS }),
};
