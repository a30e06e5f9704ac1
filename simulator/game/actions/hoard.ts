import type { Game } from '../game';
import { Job } from '../jobs';
import type { Position } from '../players';
import {
  type Action,
  done,
  type Family,
  hostPlayer,
  list,
  type Payload,
  Refusal,
  type Reply,
  remembered,
  text,
  whole,
} from './table';

/** An enemy lives so many milliseconds. */
const LIFETIME = 700;

interface Hoard {
  /** How many enemies each wave has. */
  waves: number[];
  arena: string;
  points: Position[];
  run?: Job;
}

const hoardOf = remembered((): Hoard => ({ waves: [], arena: 'here', points: [] }));

function enemies(wave: unknown): number {
  const { entries, count } = (wave ?? {}) as Payload;
  const counts = Array.isArray(entries) ? entries.map((entry) => (entry as Payload | null)?.count) : [count];
  return counts.reduce((sum: number, each) => sum + whole(each, 1, 60, 1), 0);
}

/** How the run goes: enemies fall one after another, and a wave follows when the last one is dead. */
function report(game: Game, message?: string): Reply {
  const { waves, arena, points, run } = hoardOf(game);
  run?.settle();
  let fallen = run?.done ?? 0;
  let wave = 0;
  while (wave < waves.length - 1 && fallen >= waves[wave]!) fallen -= waves[wave++]!;
  const alive = run?.active ? waves[wave]! - fallen : 0;
  const complete = run !== undefined && !run.active && run.done === run.total;
  const state = run?.active
    ? `Wave ${wave + 1} of ${waves.length}, ${alive} alive.`
    : complete
      ? 'All waves are defeated.'
      : 'No hoard runs.';
  return done(message ?? state, {
    running: run?.active ?? false,
    complete,
    wave_index: wave,
    wave_total: waves.length,
    alive,
    arena_station: arena,
    harvested_points: points,
  });
}

function harvest(hoard: Hoard, { x, y, z }: Position): void {
  hoard.points = [0, 1, 2, 3, 4, 5].map((at) => ({
    x: x + 400 * (at % 3),
    y: y + 600 * Math.floor(at / 3),
    z,
  }));
}

const stop =
  (message: string): Action =>
  (game) => {
    const { run } = hoardOf(game);
    run?.stop();
    return report(game, message);
  };

/** Waves of enemies that follow each other. */
export const hoard: Family = {
  menu: {
    hoard_start: 'Start Hoard',
    hoard_stop: 'Stop Hoard',
    hoard_clear: 'Clear Hoard',
    hoard_harvest: 'Harvest Spawn Points',
  },
  actions: {
    hoard_set_plan(game, payload) {
      const waves = list(payload.waves).map(enemies);
      if (!waves.length) throw new Refusal('The plan has no waves.');
      if (report(game).running) throw new Refusal('Stop the running hoard first.');
      const points = list(payload.harvested_points) as Position[];
      Object.assign(hoardOf(game), {
        waves,
        arena: text(payload.arena_station) || 'here',
        points: points.slice(0, 8),
        run: undefined,
      });
      return report(game, `The plan has ${waves.length} wave(s).`);
    },
    hoard_harvest(game) {
      harvest(hoardOf(game), hostPlayer(game).position);
      return report(game, `${hoardOf(game).points.length} spawn points found.`);
    },
    hoard_start(game) {
      const hoard = hoardOf(game);
      if (!hoard.waves.length) throw new Refusal('Set a plan first.');
      const empty = hoard.waves.indexOf(0);
      if (empty >= 0) throw new Refusal(`Wave ${empty + 1} has no enemies.`);
      if (report(game).running) throw new Refusal('A hoard is already running.');
      if (!hoard.points.length && game.host) harvest(hoard, game.host.position);
      const total = hoard.waves.reduce((sum, count) => sum + count, 0);
      hoard.run = new Job(game.clock, total, LIFETIME);
      return report(game);
    },
    hoard_stop: stop('The hoard is stopped.'),
    hoard_clear: stop('The hoard is stopped and its enemies are gone.'),
    hoard_status: (game) => report(game),
  },
};
