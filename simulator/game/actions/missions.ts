import type { AfkLobbyConfig } from '../../../src/shared/game/afk_lobby';
import type { Game } from '../game';
import { serveGuest } from '../guest_boosts';
import { type Mission, missionCatalogue } from '../mission_catalogue';
import { checkConsent, type JobSlot, jobActions, StepJob, startJob } from '../step_job';
import {
  type Action,
  done,
  type Family,
  list,
  onOff,
  type Payload,
  Refusal,
  remembered,
  text,
} from './table';

const CATEGORIES: Record<string, string[]> = {
  story: ['Story'],
  sides: ['Side mission', 'Activity'],
  dlc: ['DLC'],
  all: ['Story', 'Side mission', 'Activity', 'DLC'],
};

/** Work that is no mission: what one step of it is about, and how many there are. */
const REPAIRS: Record<string, [unit: string, count: number]> = {
  challenge_credit: ['credits', 4],
  map_locations: ['locations', 12],
  travel_stations: ['stations', 9],
  travel_requirements: ['requirements', 3],
};

const OBJECTIVES = ['Reach the camp', 'Defeat the foreman', 'Report back'];

const stateOf = remembered(() => ({
  missions: missionCatalogue(),
  mission: {} as JobSlot,
  objective: {} as JobSlot,
  practice: {} as JobSlot,
  full: {} as JobSlot,
  /** How many objectives of a mission are done. */
  progress: new Map<string, number>(),
  lastAdvanced: undefined as Mission | undefined,
  dialogueSkip: false,
}));

const repairOf = (scope: string) => (Object.hasOwn(REPAIRS, scope) ? REPAIRS[scope] : undefined);

function selection(game: Game, { scope, missions }: Payload): Mission[] {
  const all = stateOf(game).missions;
  const kind = text(scope);
  if (kind === 'current')
    return all.filter(({ state, category }) => state === 'active' && category !== 'Bounty');
  if (kind === 'bounty') return all.filter(({ category }) => category === 'Bounty');
  if (Object.hasOwn(CATEGORIES, kind))
    return all.filter(({ category }) => CATEGORIES[kind]!.includes(category));
  const names = list(missions);
  return all.filter(({ name }) => names.includes(name));
}

/** The one mission that an objective or a replay is about. */
function single(game: Game, payload: Payload): Mission {
  const [mission, another] = selection(game, payload);
  if (!mission || another) throw new Refusal('Choose one mission first.');
  return mission;
}

/** A mission is done; in its campaign the next one can be played now. */
function complete(missions: readonly Mission[], mission: Mission): void {
  mission.state = 'completed';
  const next = missions[missions.indexOf(mission) + 1];
  if (next?.state === 'locked' && next.category === mission.category)
    next.state = mission.category === 'Story' ? 'active' : 'available';
}

const preview: Action = (game, payload) => {
  const scope = text(payload.scope);
  const repair = repairOf(scope);
  const missions = repair
    ? [{ name: scope, title: `${repair[1]} ${repair[0]}`, state: 'available', category: 'Map' }]
    : selection(game, payload).map((mission) => ({
        ...mission,
        // A whole category is completed as far as it is open; only a mission that is named is done again.
        resets_host_completion: mission.state === 'completed' && !Object.hasOwn(CATEGORIES, scope),
      }));
  return done(`${missions.length} mission(s).`, {
    missions,
    scope,
    selection_scope: scope,
    max_batch: 500,
    excluded_total: missions.filter((mission) => 'excluded' in mission && mission.excluded).length,
  });
};

const start: Action = (game, payload) => {
  checkConsent(payload);
  const state = stateOf(game);
  const [unit, count] = repairOf(text(payload.scope)) ??
    repairOf(text(list(payload.missions)[0])) ?? ['missions', 0];
  if (count) {
    const steps = Array.from({ length: count }, (_, at) => ({
      run: () => `${at + 1} of ${count} ${unit} done.`,
    }));
    return startJob(state.mission, new StepJob(steps, { details: () => ({ unit, phase: 'complete' }) }));
  }
  const reopens = payload.mode === 'reopen' || payload.mode === 'reset_completed';
  const chosen = (
    payload.mode === 'reset_completed' ? state.missions : selection(game, { ...payload, scope: 'named' })
  ).filter((mission) =>
    mission.state === 'completed' ? payload.reset_completed === true : payload.mode !== 'reset_completed',
  );
  const able = chosen.filter((mission) => mission.state !== 'unavailable' && !mission.blocked_reason);
  const steps = able.map((mission) => ({
    run() {
      state.progress.delete(mission.name);
      if (payload.mode === 'reset_completed')
        mission.state = mission === state.missions[0] ? 'active' : 'locked';
      else if (reopens) mission.state = 'active';
      else complete(state.missions, mission);
      return `${mission.title} is ${reopens ? 'open again' : 'complete'}.`;
    },
  }));
  const rest = () => able.slice(state.mission.job?.index ?? 0);
  const details = () => ({
    unit,
    phase: 'complete',
    pending: [...rest(), ...chosen.filter((mission) => mission.state === 'unavailable')],
    deferred: chosen
      .filter(({ blocked_reason }) => blocked_reason)
      .map(({ title, blocked_reason: reason }) => ({ title, reason, blocking_players: ['Ana'] })),
  });
  return startJob(state.mission, new StepJob(steps, { movesPlayers: true, details }));
};

function advanceObjective(game: Game, payload: Payload, mission: Mission | undefined, by: 1 | -1) {
  checkConsent(payload);
  if (!mission) throw new Refusal('No objective was advanced yet.');
  const state = stateOf(game);
  const step = (message: string) => ({ run: () => message });
  const change = {
    run() {
      const from = Number(payload.objective_token ?? state.progress.get(mission.name) ?? 0);
      const reached = Math.max(0, from + by);
      state.progress.set(mission.name, reached);
      if (reached >= OBJECTIVES.length) complete(state.missions, mission);
      else mission.state = 'active';
      state.lastAdvanced = mission;
      return by > 0 ? `${mission.title}: one objective further.` : `${mission.title}: one objective back.`;
    },
  };
  const details = () => ({
    coordinated: true,
    mission: mission.name,
    restart_supported: true,
    replay_supported: true,
  });
  return startJob(
    state.objective,
    new StepJob([step('Preparing the area.'), change], { movesPlayers: true, details }),
  );
}

/** Where the host stands in a mission: 0 is its beginning, then comes each objective. */
export interface MissionPoint {
  mission: string;
  checkpoint: number;
}

/** Where the host stands in the tracked mission; nowhere without one. */
export function trackedPoint(game: Game): MissionPoint | undefined {
  const [tracked] = selection(game, { scope: 'current' });
  return (
    tracked && { mission: tracked.name, checkpoint: (stateOf(game).progress.get(tracked.name) ?? 0) + 1 }
  );
}

/** Makes a mission playable from a point on. Answers what takes that back. */
export function replayFrom(game: Game, point: MissionPoint): () => void {
  const state = stateOf(game);
  const before = structuredClone({ missions: state.missions, progress: state.progress });
  const mission = state.missions.find(({ name }) => name === point.mission);
  // A campaign has one mission in progress, and those after it wait for it.
  const story = mission?.category === 'Story' ? selection(game, { scope: 'story' }) : [];
  for (const [at, other] of story.entries())
    other.state = at < story.indexOf(mission!) ? 'completed' : 'locked';
  if (mission) mission.state = 'active';
  state.progress.set(point.mission, Math.max(0, point.checkpoint - 1));
  return () => Object.assign(state, before);
}

const forEverybody = (boosts: AfkLobbyConfig) => (game: Game) => {
  for (const player of game.party) serveGuest(player, boosts);
};

/** The stages of a run through the whole game, with what they change of the things that this game keeps. */
const STAGES: [stage: string, apply?: (game: Game) => void][] = [
  [
    'Missions',
    (game) => {
      for (const mission of stateOf(game).missions)
        if (mission.state !== 'unavailable' && !mission.blocked_reason && !mission.excluded)
          mission.state = 'completed';
    },
  ],
  ['Discoveries'],
  ['Travel'],
  ['Levels', forEverybody({ level: true, spec: true })],
  ['Currencies', forEverybody({ cash: true, eridium: true, keys: true })],
  ['SDU points', forEverybody({ sdu: true })],
  ['Vault cards', forEverybody({ vault_levels: true })],
  ['Challenges', forEverybody({ challenges: true, uvhm: true })],
];

const fullProgress = (game: Game) => ({
  players: game.party.map(({ name }) => name),
  available_content: ['Vault of the Damned'],
  skipped: [{ title: 'A Zane To Kill For', reason: 'Ana does not own this content' }],
  coverage: [],
  limits: ['Progress counts once each player has saved.'],
});

/** Missions, their objectives, replays, and taking the lobby through the whole game. */
export const missions: Family = {
  recent: true,
  actions: {
    ...jobActions('mission', (game) => stateOf(game).mission),
    ...jobActions('mission_objective', (game) => stateOf(game).objective),
    ...jobActions('mission_practice', (game) => stateOf(game).practice),
    ...jobActions('full_progress', (game) => stateOf(game).full),
    mission_preview: preview,
    mission_start: start,
    mission_dlc_status: () =>
      done('Content of the lobby.', {
        packs: [
          { title: 'Vault of the Damned', allowed: true, reason: '' },
          { title: 'A Zane To Kill For', allowed: false, reason: 'Ana does not own this content' },
        ],
      }),
    mission_objective_preview(game, payload) {
      const mission = single(game, payload);
      const from = stateOf(game).progress.get(mission.name) ?? 0;
      return done(`${mission.title}: ${OBJECTIVES.length - from} objective(s) left.`, {
        preview_id: mission.name,
        objectives: OBJECTIVES.slice(from).map((title, at) => ({ token: String(from + at), title })),
      });
    },
    mission_objective_complete: (game, payload) =>
      advanceObjective(
        game,
        payload,
        stateOf(game).missions.find(({ name }) => name === payload.preview_id),
        1,
      ),
    mission_objective_replay: (game, payload) =>
      advanceObjective(game, payload, stateOf(game).lastAdvanced, -1),
    mission_practice_preview(game, payload) {
      const { name, title, blocked_reason } = single(game, payload);
      return done(`${title}: choose where to begin.`, {
        preview_id: name,
        mission: name,
        choices: ['Beginning', ...OBJECTIVES].map((step, index) => ({
          index,
          title: step,
          beginning: index === 0,
          anchor: {
            map: 'World_P',
            objective: step.toLowerCase().replaceAll(' ', '_'),
            recorded: index === 2,
          },
          blocked_reason: blocked_reason ?? (index === 3 ? 'Completion location is not resolved' : ''),
          save_backed_supported: index < 3 && !blocked_reason,
          save_backed_reason: blocked_reason ?? '',
        })),
      });
    },
    mission_practice_start(game, payload) {
      checkConsent(payload);
      const { missions, practice } = stateOf(game);
      const mission = missions.find(({ name }) => name === payload.preview_id);
      if (!mission) throw new Refusal('Choose one mission first.');
      const reset = () => {
        replayFrom(game, { mission: mission.name, checkpoint: Number(payload.checkpoint) });
        return 'Resetting the mission.';
      };
      const steps = [reset, () => 'Travelling there.', () => 'Preparing the area.'].map((run) => ({ run }));
      return startJob(practice, new StepJob(steps, { end: 'completed', stop: 'cancelled' }));
    },
    full_progress_preview: (game) =>
      done('Everybody in the lobby can take part.', { allowed: true, blockers: [], ...fullProgress(game) }),
    full_progress_start(game, payload) {
      checkConsent(payload);
      const slot = stateOf(game).full;
      const results: object[] = [];
      const steps = STAGES.map(([stage, apply]) => ({
        run() {
          apply?.(game);
          results.push({
            stage,
            state: 'finished',
            message: 'Applied for everybody.',
            details: [],
            skipped: 0,
          });
          return `${stage}: done.`;
        },
      }));
      if (payload.replace_other_progress === true) slot.job = undefined;
      return startJob(
        slot,
        new StepJob(steps, { details: () => ({ ...fullProgress(game), results: [...results] }) }),
      );
    },
    quick_menu_action(game, payload) {
      const state = stateOf(game);
      const action = text(payload.action);
      if (!['dialogue_skip_toggle', 'dialogue_skip_status'].includes(action))
        throw new Refusal(`Unknown quick menu action: ${action}`);
      if (action === 'dialogue_skip_toggle') state.dialogueSkip = !state.dialogueSkip;
      return done(`Dialogue skip is ${onOff(state.dialogueSkip)}.`, { enabled: state.dialogueSkip });
    },
  },
};
