import {
  type Action,
  done,
  type Family,
  names,
  number,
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

const forPlayers =
  (run: (payload: Payload) => string): Action =>
  (game, payload) => {
    const players = playersOf(game, payload.scope, payload);
    return done(`${run(payload)} for ${names(players)}.`);
  };

/** Damage, ammunition and vehicles. */
export const combat: Family = {
  menu: { combat_tuning_reapply: 'Reapply Combat Settings', vehicle_preset_apply: 'Vehicle Preset' },
  actions: {
    combat_tuning_apply(game, payload) {
      const players = playersOf(game, payload.scope, payload);
      tuningOf(game).applied = tuning(payload);
      return done(`Combat settings are applied for ${names(players)}.`, { combat: tuningOf(game).applied });
    },
    combat_tuning_reapply: (game) =>
      done('The last combat settings are applied again.', { combat: tuningOf(game).applied }),
    combat_tuning_reset: forPlayers(() => 'The usual combat settings are back'),
    vehicle_catalog: () => done(`${VEHICLES.length} vehicles.`, { catalog: VEHICLES, presets: PRESETS }),
    vehicle_preset_apply: forPlayers(({ vehicle_preset }) => {
      if (!PRESETS.includes(text(vehicle_preset))) throw new Refusal('Unknown vehicle preset.');
      return `Vehicles handle as “${vehicle_preset}”`;
    }),
    vehicle_spawn: forPlayers(({ vehicle_id }) => {
      const vehicle = VEHICLES.find(({ id }) => id === vehicle_id);
      if (!vehicle) throw new Refusal('Choose a vehicle first.');
      return `${vehicle.label} appeared`;
    }),
  },
  status: () => ({ vehicle_catalog: VEHICLES, vehicle_presets: PRESETS }),
};
