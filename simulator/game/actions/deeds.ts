import { UVH_TIER_ACTIONS } from '../../../src/bridges/game_contract';
import type { Game } from '../game';
import { Job } from '../jobs';
import { CAPS, type Player, unlockRank } from '../players';
import {
  type Action,
  addressed,
  type ByAction,
  done,
  each,
  type Family,
  names,
  playersOf,
  Refusal,
  remembered,
  selectedPlayer,
  whole,
} from './table';

/** Commands that happen at once and leave nothing to read back, by what the game says about them. */
const DEEDS: ByAction<string> = {
  open_golden_chest: 'The golden chest is open.',
  close_golden_chest: 'The golden chest is closed.',
  spawn_golden_chest: 'A golden chest appeared.',
  open_bank: 'The bank is open.',
  open_firmware_transfer: 'The firmware transfer is open on the PC.',
  rewards_open_everyone: 'Everybody’s rewards are open.',
  reset_skills: 'The host’s skills are reset.',
  reset_gravity_default: 'Gravity is back to 1.0.',
  devperk_3: 'All enemies are dead.',
  party_reveal_start: 'Uncovering the map for the party.',
  party_reveal_abort: 'The map stays as it is.',
  load_character_late_join: 'The character picker is open on the host’s screen.',
  select_character_late_join: 'A level 1 character was created.',
  clear_external_log: 'The log is empty.',
};

/** Pranks on one player. */
const PRANKS: ByAction<string> = {
  chaos_launch: 'was launched',
  chaos_kill: 'is dead',
  chaos_ffyl: 'is down',
  chaos_invert_look: 'looks the other way round',
  chaos_lock_look: 'can’t look around',
  chaos_lock_move: 'can’t move',
  chaos_lock_both: 'can neither look nor move',
  chaos_unlock: 'is free again',
};

/** How long the black market stays closed after it was there, in milliseconds. */
const MARKET_REST = 60_000;
const UVH_STEP = 1500;

const stateOf = remembered(() => ({
  marketOpensAt: 0,
  uvh: undefined as Job | undefined,
  /** Whom the UVH run is for, and the tier at which it ends. */
  climbers: [] as Player[],
  top: 0,
}));

/** Why the black market can't come yet; empty when it can. */
function marketProblem(game: Game): string {
  const rest = Math.ceil((stateOf(game).marketOpensAt - game.clock.now()) / 1000);
  return rest > 0 ? `The black market is back in ${rest} s.` : '';
}

/** Has the UVH run go through its last tiers. */
function climb(game: Game, tiers: number): void {
  const state = stateOf(game);
  state.uvh = new Job(game.clock, tiers, UVH_STEP, (at) => {
    for (const player of state.climbers) unlockRank(player, 'uvhm', state.top - tiers + at + 1);
  });
}

const runUvh =
  (tiers: number): Action =>
  (game) => {
    const state = stateOf(game);
    state.uvh?.settle();
    if (state.uvh?.active) throw new Refusal('A UVH run is under way. Cancel it first.');
    Object.assign(state, { climbers: playersOf(game, 'all'), top: tiers });
    climb(game, tiers);
    return done(`UVH 1 to ${tiers} started for ${names(state.climbers)}.`);
  };

/** The UVH run as it is now. */
function uvhReply(game: Game) {
  const { uvh } = stateOf(game);
  if (!uvh) return done('No UVH run yet.');
  uvh.settle();
  const word = uvh.active ? 'running' : uvh.done === uvh.total ? 'finished' : 'paused';
  return done(`UVH ${word}: ${uvh.done} of ${uvh.total}.`);
}

const shinies =
  (scope: string): Action =>
  (game, payload) =>
    done(`Shinies delivered to ${names(playersOf(game, scope, payload))}.`);

/** Chests, vendors, pranks, and the ranks of the difficulties. */
export const deeds: Family = {
  menu: {
    open_golden_chest: 'Open Golden Chest',
    close_golden_chest: 'Close Golden Chest',
    open_bank: 'Open Bank',
    devperk_3: 'Kill All Enemies',
    spawn_black_market: 'Black Market',
    uvh_boost_all: 'UVH 1-7',
  },
  actions: {
    ...each(DEEDS, (message) => () => done(message)),
    ...each(PRANKS, (what) => (game) => done(`${selectedPlayer(game).name} ${what}.`)),
    shiny_selected: shinies('selected'),
    shiny_all: shinies('all'),
    shiny_nonhost: shinies('nonhost'),
    spawn_black_market(game) {
      const problem = marketProblem(game);
      if (problem) throw new Refusal(problem);
      stateOf(game).marketOpensAt = game.clock.now() + MARKET_REST;
      return done('The black market is here.');
    },
    black_market_status: (game) => done(marketProblem(game) || 'The black market can come.'),
    black_market_clear_cooldown(game) {
      stateOf(game).marketOpensAt = 0;
      return done('The black market can come again.');
    },
    mayhem_boost(game, payload) {
      const player = addressed(game, payload);
      unlockRank(player, 'mayhem', whole(payload.mayhem_rank, 1, CAPS.mayhem, CAPS.mayhem));
      return done(`${player.name}: Mayhem is unlocked up to rank ${player.unlocks.mayhem}.`);
    },
    ...Object.fromEntries(UVH_TIER_ACTIONS.map((action, at) => [action, runUvh(at + 1)])),
    uvh_boost_all: runUvh(7),
    uvh_boost_status: uvhReply,
    uvh_boost_cancel(game) {
      stateOf(game).uvh?.stop();
      return uvhReply(game);
    },
    uvh_boost_resume(game) {
      const { uvh } = stateOf(game);
      if (!uvh || uvh.active || uvh.done === uvh.total) throw new Refusal('There is no paused UVH run.');
      const rest = uvh.total - uvh.done;
      climb(game, rest);
      return done(`UVH goes on with ${rest} tier(s).`);
    },
  },
  status(game) {
    stateOf(game).uvh?.settle();
    return {};
  },
};
