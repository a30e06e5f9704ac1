import { randomUUID } from 'node:crypto';
import { type Action, done, type Payload, Refusal, type Reply, text } from './actions/table';
import type { Game } from './game';

interface Step {
  /** Does this step's part of the work; answers what happened. */
  run: () => string;
}

interface Options {
  /** Stopping takes a few more steps, in which the players get back to where they were. */
  movesPlayers?: boolean;
  /** The state that ends a job whose steps are all done. */
  end?: 'finished' | 'completed';
  /** The state of a job that the user stops; a cancelled one can't go on. */
  stop?: 'stopped' | 'cancelled';
  /** What this kind of job reports beside its progress. */
  details?: () => Payload;
}

/** How many steps the players take back to their places. */
const WAY_BACK = 2;

/** Long work that a page drives forward, one step a request. */
export class StepJob {
  readonly id = randomUUID();
  state = 'running';
  index = 0;
  private wayBack = 0;
  private message = 'Started.';

  constructor(
    private readonly steps: readonly Step[],
    private readonly options: Options = {},
  ) {
    if (!steps.length) this.finish();
  }

  step(): void {
    if (this.state !== 'running') return;
    if (this.wayBack > 0) {
      if (--this.wayBack === 0) this.end('stopped', 'Stopped. Everybody is back in place.');
      return;
    }
    this.message = this.steps[this.index++]!.run();
    if (this.index === this.steps.length) this.finish();
  }

  stop(): void {
    if (this.state !== 'running') return;
    if (!this.options.movesPlayers)
      this.end(this.options.stop ?? 'stopped', 'Stopped. Changes already made are kept.');
    else {
      this.wayBack ||= WAY_BACK;
      this.message = 'Bringing everybody back.';
    }
  }

  resume(): void {
    if (this.state !== 'stopped') throw new Refusal('This run can’t go on.');
    this.end('running', 'The run goes on.');
  }

  report(): Reply {
    const { movesPlayers, details } = this.options;
    return {
      ...done(this.message),
      id: this.id,
      state: this.state,
      index: this.index,
      total: this.steps.length,
      verified_count: this.index,
      ...(movesPlayers &&
        this.state === 'running' && {
          completion_context: { placement: this.wayBack ? { stop_state: 'restoring' } : {} },
        }),
      ...details?.(),
    };
  }

  private finish(): void {
    this.end(this.options.end ?? 'finished', 'All steps are done.');
  }

  private end(state: string, message: string): void {
    this.state = state;
    this.message = message;
  }
}

/** The place of the one job of a kind that a game can hold. */
export interface JobSlot {
  job?: StepJob;
}

/** The actions that every kind of long job has, except its start. */
export function jobActions(kind: string, slotOf: (game: Game) => JobSlot): Record<string, Action> {
  const held = (game: Game, { job_id }: Payload) => {
    const { job } = slotOf(game);
    if (job?.id !== job_id || !job) throw new Refusal('The game does not know this run.');
    return job;
  };
  const close = (game: Game): Reply => {
    slotOf(game).job = undefined;
    return { ...done('The run is closed.'), state: 'idle', closed: true };
  };
  const change =
    (how: (job: StepJob) => void): Action =>
    (game, payload) => {
      const job = held(game, payload);
      how(job);
      return job.report();
    };
  return {
    [`${kind}_status`]: (game) => slotOf(game).job?.report() ?? { ...done('Nothing runs.'), state: 'idle' },
    [`${kind}_step`]: async (game, payload) => {
      const job = held(game, payload);
      await game.clock.wait(200);
      job.step();
      return job.report();
    },
    [`${kind}_cancel`]: change((job) => job.stop()),
    [`${kind}_resume`]: change((job) => job.resume()),
    [`${kind}_recover`]: (game, payload) => {
      const job = held(game, payload);
      if (text(payload.mode) === 'close') return close(game);
      job.resume();
      return job.report();
    },
    [`${kind}_close`]: (game, payload) => {
      held(game, payload);
      return close(game);
    },
  };
}

/** Starts a job in its slot, unless one is under way there. */
export function startJob(slot: JobSlot, job: StepJob): Reply {
  if (slot.job?.state === 'running')
    throw new Refusal('Another run of this kind is under way. Stop it first.');
  slot.job = job;
  return job.report();
}

/** Changes that the whole lobby gets need a word of consent. */
export function checkConsent({ acknowledge_shared_progress }: Payload): void {
  if (acknowledge_shared_progress !== true)
    throw new Refusal('Allow changes to shared lobby progress first.');
}
