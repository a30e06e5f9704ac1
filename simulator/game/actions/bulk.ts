import type { BulkJob } from '../../../src/bridges/game_contract';
import { CATEGORIES, CHALLENGES } from '../challenge_catalogue';
import type { Game } from '../game';
import { Job } from '../jobs';
import { dropLoot } from './ground_loot';
import { anchorPlayer } from './spawner';
import {
  type Action,
  done,
  type Family,
  list,
  playersOf,
  Refusal,
  type Reply,
  remembered,
  text,
  whole,
} from './table';

const EVERYTHING = 'All non-UVHM';

type Kind = 'challenges' | 'pools';

interface Run {
  what: string;
  players: number;
  job: Job;
}

const stateOf = remembered(() => ({
  challenges: undefined as Run | undefined,
  pools: undefined as Run | undefined,
}));

/** How a run goes, as the pages read it from the status and from replies. */
function progress(run: Run | undefined): BulkJob {
  if (!run) return { active: false };
  const { job, what, players } = run;
  job.settle();
  const state = job.active ? 'running' : job.done === job.total ? 'finished' : 'cancelled';
  return {
    active: job.active,
    message: `${what}: ${state}, ${job.done} of ${job.total}.`,
    steps_total: job.total,
    steps_done: job.done,
    percent: Math.round((100 * job.done) / job.total),
    ok_count: job.done,
    failed_count: 0,
    players,
  };
}

function start(game: Game, kind: Kind, what: string, steps: string[], each: (step: string) => void) {
  const state = stateOf(game);
  state[kind]?.job.settle();
  if (state[kind]?.job.active) throw new Refusal(`${what}: another run is under way. Cancel it first.`);
  if (!steps.length) throw new Refusal(`${what}: nothing to do.`);
  const players = playersOf(game, 'all').length;
  const job = new Job(game.clock, steps.length, 250, (at) => each(steps[at]!));
  state[kind] = { what, players, job };
  return report(state[kind]);
}

const report = (run: Run | undefined): Reply => ({ ...done('Nothing runs.'), ...progress(run) });

const cancel =
  (kind: Kind): Action =>
  (game) => {
    const run = stateOf(game)[kind];
    run?.job.stop();
    return report(run);
  };

function completeChallenges(game: Game, ids: string[]): Reply {
  const { party } = game;
  return start(game, 'challenges', 'Challenges', ids, (id) => {
    for (const { unlocks } of party) unlocks.challenges.add(id);
  });
}

const ofCategory = (category: string) =>
  CHALLENGES.filter((challenge) => !category || category === EVERYTHING || challenge.category === category);

/** Long runs over many things: challenges and item pools. */
export const bulk: Family = {
  menu: { spawn_itempool_all: 'Spawn Item Pools' },
  actions: {
    challenge_catalog_list(_game, payload) {
      const search = text(payload.search).toLowerCase();
      const entries = ofCategory(text(payload.category))
        .filter(({ id }) => id.toLowerCase().includes(search))
        .map(({ id, amount }) => ({ id, amount }));
      return done(`${entries.length} challenge(s).`, {
        entries,
        count: entries.length,
        categories: [EVERYTHING, ...CATEGORIES],
      });
    },
    complete_challenges(game, payload) {
      const wanted = list(payload.challenge_ids).map(String);
      const single = text(payload.challenge_id);
      if (!wanted.length && single) wanted.push(single);
      const known = ofCategory(text(payload.category)).map(({ id }) => id);
      return completeChallenges(game, wanted.length ? known.filter((id) => wanted.includes(id)) : known);
    },
    complete_challenges_all: (game) =>
      completeChallenges(
        game,
        CHALLENGES.map(({ id }) => id),
      ),
    complete_challenges_status: (game) => report(stateOf(game).challenges),
    complete_challenges_cancel: cancel('challenges'),
    spawn_itempool_all(game, payload) {
      const pools = list(payload.itempool_names).map(String).slice(0, 200);
      const { position } = anchorPlayer(game, payload);
      return start(game, 'pools', 'Item pools', pools, (pool) => {
        dropLoot(game, position, whole(payload.itempool_count, 1, 100, 1));
        game.sdkLog.push(`Item pool spawned: ${pool}`);
      });
    },
    spawn_itempool_cancel: cancel('pools'),
  },
  status(game) {
    const { challenges, pools } = stateOf(game);
    const told = (run: Run | undefined) => {
      run?.job.settle();
      return run?.job.reported;
    };
    return {
      ...(told(challenges) && { challenge_bulk: progress(challenges) }),
      ...(told(pools) && { itempool_bulk: progress(pools) }),
    };
  },
};
