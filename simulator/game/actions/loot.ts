import type { Game } from '../game';
import { dropLoot } from './ground_loot';
import { anchorPlayer } from './spawner';
import {
  type Action,
  done,
  type Family,
  hostPlayer,
  number,
  onOff,
  Refusal,
  remembered,
  selectedPlayer,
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
  /** The map on which every drop happens: travelling ends that. */
  sureDropsOn: '',
}));

const setWeights =
  (message: string, weightOf: (rarity: string) => number): Action =>
  (game) => {
    const state = stateOf(game);
    state.weights = weights(weightOf);
    state.revision++;
    return done(message);
  };

function dropRateReport(game: Game) {
  const state = stateOf(game);
  if (state.sureDropsOn !== game.map) state.sureDropsOn = '';
  return { drop_rate: { active: state.sureDropsOn !== '', conflict: false, last_error: '' } };
}

const dropRate =
  (active: boolean): Action =>
  (game) => {
    stateOf(game).sureDropsOn = active ? game.map : '';
    return done(`100% drop rate ${onOff(active)}.`, dropRateReport(game));
  };

/** Drops items near a player. The phone and the desktop name the same fields differently. */
const spawnPool: Action = (game, payload) => {
  const pool = text(payload.itempool_name);
  if (!pool) throw new Refusal('Which item pool?');
  const player = anchorPlayer(game, payload);
  const count = whole(payload.itempool_count ?? payload.count, 1, 100, 1);
  dropLoot(game, player.position, count);
  return done(`${count} × ${pool} dropped near ${player.name}.`);
};

/** How often rarities drop, and dropping them. */
export const loot: Family = {
  menu: {
    devperk_7: 'Spawn Legendary/Epic Loot',
    drop_all_shinies: 'Drop All Shinies',
    rarity_apply: 'Apply Rarity Weights',
    rarity_reset: 'Reset Rarity Weights',
    rarity_only_legendary: 'Only Legendary',
    rarity_only_pearlescent: 'Only Pearlescent',
    drop_rate_on: '100% Drop Rate On',
    drop_rate_off: '100% Drop Rate Off',
    spawn_itempool: 'Spawn Item Pool',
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
      dropLoot(game, hostPlayer(game).position, 40);
      return done('All shinies dropped.');
    },
    devperk_7(game) {
      dropLoot(game, selectedPlayer(game).position, 10);
      return done('Legendary and epic loot dropped.');
    },
  },
  status(game) {
    const { weights: rarity_weights, revision: rarity_revision } = stateOf(game);
    return { rarity_weights, rarity_revision, ...dropRateReport(game) };
  },
};
