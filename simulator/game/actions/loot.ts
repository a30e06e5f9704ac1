import {
  type Action,
  addressed,
  done,
  type Family,
  number,
  onOff,
  type Payload,
  Refusal,
  remembered,
  text,
  whole,
} from './table';

const RARITIES = ['common', 'uncommon', 'rare', 'epic', 'legendary', 'pearlescent'] as const;
type Weights = Record<(typeof RARITIES)[number], number>;

const weights = (weightOf: (rarity: string) => number) =>
  Object.fromEntries(RARITIES.map((rarity) => [rarity, weightOf(rarity)])) as Weights;

const stateOf = remembered(() => ({
  weights: weights(() => 1),
  /** What was applied last, for a command that names no weights. */
  applied: weights(() => 1),
  revision: 1,
  dropRate: { active: false, conflict: false, last_error: '' },
  /** Items that lie on the ground. */
  ground: 24,
}));

const setWeights =
  (message: string, weightOf: (rarity: string) => number): Action =>
  (game) => {
    const state = stateOf(game);
    state.weights = weights(weightOf);
    state.revision++;
    return done(message);
  };

const dropRate =
  (active: boolean): Action =>
  (game) => {
    stateOf(game).dropRate.active = active;
    return done(`100% drop rate ${onOff(active)}.`, { drop_rate: stateOf(game).dropRate });
  };

function lootArea({ loot_radius_m, loot_unlimited, loot_scope }: Payload): string {
  const radius = whole(loot_radius_m, 0, 500);
  const where = loot_unlimited === true || !radius ? 'the whole map' : `${radius} m`;
  return `within ${where} of ${text(loot_scope) || 'local'}`;
}

/** Drops items near a player. The phone and the desktop name the same fields differently. */
const spawnPool: Action = (game, payload) => {
  const pool = text(payload.itempool_name);
  if (!pool) throw new Refusal('Which item pool?');
  const player = addressed(game, payload);
  const count = whole(payload.itempool_count ?? payload.count, 1, 100, 1);
  stateOf(game).ground += count;
  return done(`${count} × ${pool} dropped near ${player.name}.`);
};

/** How often rarities drop, and what lies on the ground. */
export const loot: Family = {
  menu: {
    rarity_apply: 'Apply Rarity Weights',
    rarity_reset: 'Reset Rarity Weights',
    rarity_only_legendary: 'Only Legendary',
    rarity_only_pearlescent: 'Only Pearlescent',
    drop_rate_on: '100% Drop Rate On',
    drop_rate_off: '100% Drop Rate Off',
    spawn_itempool: 'Spawn Item Pool',
    movement_pull_ground_loot: 'Pull Loot Here',
    movement_hide_ground_loot: 'Hide Ground Loot',
    movement_delete_ground_items: 'Delete Ground Items',
  },
  actions: {
    rarity_reset: setWeights('All rarities drop as usual.', () => 1),
    rarity_only_legendary: setWeights('Only legendary items drop.', (r) => Number(r === 'legendary')),
    rarity_only_pearlescent: setWeights('Only pearlescent items drop.', (r) => Number(r === 'pearlescent')),
    rarity_apply(game, payload) {
      const state = stateOf(game);
      if (RARITIES.some((rarity) => `rarity_${rarity}_percent` in payload))
        state.applied = weights((rarity) => number(payload[`rarity_${rarity}_percent`], 0, 100, 100) / 100);
      state.weights = state.applied;
      state.revision++;
      return done('The rarity weights are applied.');
    },
    drop_rate_on: dropRate(true),
    drop_rate_off: dropRate(false),
    spawn_itempool: spawnPool,
    drop_all_shinies(game) {
      stateOf(game).ground += 40;
      return done('All shinies dropped.');
    },
    devperk_7(game) {
      stateOf(game).ground += 10;
      return done('Legendary and epic loot dropped.');
    },
    movement_pull_ground_loot: (game, payload) =>
      done(`${stateOf(game).ground} item(s) ${lootArea(payload)} were pulled.`),
    movement_hide_ground_loot: (game, payload) =>
      done(`${stateOf(game).ground} item(s) ${lootArea(payload)} are hidden.`),
    movement_delete_ground_items(game, payload) {
      const state = stateOf(game);
      const count = state.ground;
      state.ground = 0;
      return done(`${count} item(s) ${lootArea(payload)} were deleted.`);
    },
  },
  status(game) {
    const { weights: rarity_weights, revision: rarity_revision, dropRate: drop_rate } = stateOf(game);
    return { rarity_weights, rarity_revision, drop_rate };
  },
};
