import type { Game } from '../game';
import type { Player, Position } from '../players';
import {
  type Action,
  addressed,
  type ByAction,
  done,
  each,
  type Family,
  hostPlayer,
  type Payload,
  Refusal,
  remembered,
  text,
  whole,
} from './table';

const AUTOCLEAR = 45_000;
const ANCHORS = ['local', 'selected', 'party', 'npc_nearest'];

const keptOf = remembered(() => ({
  actors: [] as string[],
  aggro: 'passive',
  clearsAt: 0,
  anchor: 'local',
}));

/** What is spawned now: the game clears actors away by itself a while after the last spawn. */
function stateOf(game: Game) {
  const state = keptOf(game);
  if (state.clearsAt <= game.clock.now()) state.actors = [];
  return state;
}

/** Near whom actors and loot appear: the player whom the command names, else the one whom the anchor means. */
export function anchorPlayer(game: Game, payload: Payload): Player {
  const isNamed = text(payload.target_player) !== '' || keptOf(game).anchor === 'selected';
  return isNamed ? addressed(game, payload) : hostPlayer(game);
}

/** Runs a console command of the spawning mod, which reports into the log of the game-side mod. */
function command(game: Game, line: string, outcome: string): { command: string } {
  game.sdkLog.push(`> ${line}`, outcome);
  return { command: line };
}

const spawn =
  (nameOf: (payload: Payload) => unknown, countOf: (payload: Payload) => unknown, verb: string): Action =>
  (game, payload) => {
    const name = text(nameOf(payload));
    if (!name) throw new Refusal('Which actor?');
    const count = whole(countOf(payload), 1, 12, 1);
    const { x, y, z } = (payload.world_xyz as Position | undefined) ?? anchorPlayer(game, payload).position;
    const line = `${verb} ${name} ${count}`;
    if (game.faults.strike('spawner.none')) {
      const fields = command(game, line, `No live template found for ${name}. Spawned 0 actors.`);
      return done(`Sent: ${line}`, {
        ...fields,
        accepted: true,
        resolved: false,
        spawned_count: 0,
        alive_count: 0,
      });
    }
    const state = stateOf(game);
    state.actors.push(...Array<string>(count).fill(name));
    state.aggro = text(payload.aggro_mode) || state.aggro;
    state.clearsAt = game.clock.now() + AUTOCLEAR;
    const unverified = game.faults.strike('spawner.unverified') !== undefined;
    return done(`Sent: ${line}`, {
      ...command(
        game,
        line,
        unverified ? `${verb} accepted.` : `${verb} complete: spawned ${count} actor(s) at ${x}, ${y}, ${z}.`,
      ),
      accepted: true,
      resolved: true,
      spawned_count: unverified ? 0 : count,
      alive_count: unverified ? 0 : state.actors.length,
      verification_status: unverified ? 'queued_unverified' : 'verified',
      warnings: [],
    });
  };

/** Commands that look something up and report it in the log. */
const LOOKUPS: ByAction<[line: string, outcome: string]> = {
  dev_spawner_targets: ['TLH_targets', 'Target scan returned 6/20 matches.'],
  dev_spawner_probeai: ['TLH_probeai', 'Probe: 1 live template.'],
  dev_spawner_cache: ['TLH_cache', 'Cached 1 template.'],
  dev_spawner_cache_status: ['TLH_cache_status', 'The cache holds 14 templates.'],
  dev_spawner_spawnerdiag: ['TLH_diag', 'source_counts=(3, 5, 8)'],
  dev_spawner_activate_last: ['TLH_activate_last', 'Activated.'],
  dev_spawner_scriptdump: ['TLH_scriptdump', 'Script states: Active, ActiveIdle_Anim.'],
  dev_spawner_logo_options: ['TLH_logo_options', 'Actors for logos: barrel, crate, cone.'],
  dev_spawner_anchor_info: ['TLH_anchor', 'The anchor is the host.'],
};

const lookUp =
  ([line, outcome]: [string, string]): Action =>
  (game, payload) => {
    const subject = text(payload.dev_ai_name) || text(payload.dev_actor_name);
    return done(outcome, command(game, `${line} ${subject}`.trim(), outcome));
  };

/** Enemies and objects that appear at a command. */
export const spawner: Family = {
  menu: {
    dev_spawner_spawnai: 'Spawn Actor',
    dev_spawner_spawn: 'Spawn Template',
    dev_spawner_lostloot: 'Spawn Lost Loot',
    dev_spawner_activate_last: 'Activate Last Spawn',
    dev_spawner_clear: 'Clear Spawned Actors',
  },
  actions: {
    dev_spawner_spawnai: spawn(
      ({ dev_ai_name, dev_actor_name }) => dev_ai_name || dev_actor_name,
      ({ dev_ai_count, dev_actor_count }) => dev_ai_count ?? dev_actor_count,
      'TLH_spawnai',
    ),
    dev_spawner_spawn: spawn(
      ({ dev_actor_name }) => dev_actor_name,
      ({ dev_actor_count }) => dev_actor_count,
      'TLH_spawn',
    ),
    dev_spawner_lostloot: spawn(
      () => 'LostLootMachine',
      () => 1,
      'TLH_lostloot',
    ),
    dev_spawner_barrel_logo: spawn(
      ({ dev_logo_actor }) => dev_logo_actor,
      ({ dev_logo_text }) => text(dev_logo_text).length,
      'TLH_logo',
    ),
    ...each(LOOKUPS, lookUp),
    dev_spawner_status(game) {
      const { actors, aggro } = stateOf(game);
      return done(`${actors.length} spawned actor(s), ${aggro}.`);
    },
    dev_spawner_set_anchor(game, payload) {
      const anchor = text(payload.spawn_anchor ?? payload.anchor);
      const state = stateOf(game);
      state.anchor = ANCHORS.includes(anchor) ? anchor : 'local';
      return done(`Spawns appear near: ${state.anchor}.`, { spawn_anchor: state.anchor });
    },
    dev_spawner_set_aggro(game, payload) {
      const state = stateOf(game);
      state.aggro = text(payload.aggro_mode ?? payload.mode) || 'passive';
      return done(`Aggro mode: ${state.aggro}.`);
    },
    dev_spawner_reaggro: (game) =>
      done(`${stateOf(game).actors.length} actor(s) are ${stateOf(game).aggro}.`),
    dev_spawner_clear(game) {
      const state = stateOf(game);
      const count = state.actors.length;
      Object.assign(state, { actors: [], clearsAt: 0 });
      return done(`${count} actor(s) removed.`);
    },
  },
  status(game) {
    const { clearsAt, anchor } = stateOf(game);
    const left = (clearsAt - game.clock.now()) / 1000;
    return {
      spawn_anchor: anchor,
      mvr_autoclear: left > 0 ? { armed: true, seconds_remaining: left } : { armed: false },
    };
  },
};
