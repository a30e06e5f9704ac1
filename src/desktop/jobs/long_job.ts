import type { ActionId, Payload, StepJobKind, StepJobVerb } from '../../bridges/game_contract';
import { errorText } from '../../shared/text';
import { delay } from '../../shared/time';
import { report, withdrawWarnings } from '../shell/activity';
import { endsWithPage } from '../shell/page_losses';

/**
 * What the game answers about a long job: work that it keeps, and that the page drives forward one step a request.
 * A reply without `id` speaks for no job.
 */
export interface LongJobRecord {
  id?: string | number;
  state?: string;
  ok?: boolean;
  /** The command waits until the game has time for it. */
  queued?: boolean;
  message?: string;
  /** Steps done, and steps in all. */
  index?: number;
  total?: number;
  /** The user has closed it; the game may forget it now. */
  closed?: boolean;
  /** `placement` is there while the job moves players, its `stop_state` while it brings them back after a stop. */
  completion_context?: { placement?: { stop_state?: unknown } };
}

/** Sends a command and answers the game's record. Rejects when nobody knows what became of it. */
type BridgeCall = <Reply>(action: ActionId, payload?: Payload) => Promise<Reply>;

/** The states of a job that has halted and can still be mended or closed. */
export const HALTED = ['stopped', 'uncertain', 'interrupted'];
/** The states of a job that can still be driven to its end. */
export const UNFINISHED = ['running', 'uncertain', 'stopped'];
/** The page's own word for a job that was open when the game forgot it. */
export const GONE = 'gone';
const GONE_MESSAGE =
  'The game no longer knows this run: the game was restarted, or the run was closed elsewhere.';

const TITLES: Record<StepJobKind, string> = {
  mission: 'The mission run',
  mission_objective: 'The objective run',
  mission_practice: 'The replay setup',
  full_progress: 'The full game run',
};

const STEP_PAUSE = 50;
const RECOVERY_PAUSE = 1000;
const RECOVERY_READS = 15;
/** How often the game is asked to stop a job. Once more does no harm. */
const STOP_TRIES = 3;
/** Some games queue a question whenever it is asked. */
export const MOST_ASKED = 3;

/** The kinds of job that go on, even after a failure, until the players can move again. */
const MOVES_PLAYERS: readonly StepJobKind[] = ['mission', 'mission_objective'];

const hasId = (record: LongJobRecord | undefined) => (record?.id ?? '') !== '';

/** Whether a record speaks for a job in one of these states. */
export const isIn = (job: LongJobRecord | undefined, states: readonly string[]) =>
  hasId(job) && states.includes(job?.state ?? '');

/** Whether a job has yet to be finished or closed. */
export const isOpen = (job: LongJobRecord | undefined) => isIn(job, ['running', ...HALTED]) && !job?.closed;

/** Whether a record speaks for a job that runs. */
export const isRunning = (job: LongJobRecord | undefined) => isIn(job, ['running']);

/** Whether a stopped job is still bringing the players back. */
const isCleaningUp = (job: LongJobRecord | undefined) =>
  isRunning(job) && Boolean(job?.completion_context?.placement?.stop_state);

/** What the game says of its job; when that is not the open one that is held, the held one as gone. */
function goneOr<Job extends LongJobRecord>(status: Job, held: Job | undefined): Job {
  const speaks = hasId(status) ? Boolean(status.state) : status.ok === true && status.state === 'idle';
  if (!held || !speaks || status.id === held.id || !isOpen(held)) return status;
  return { ...held, ok: true, state: GONE, message: GONE_MESSAGE };
}

/** The one job of a kind that the game can hold, as the page follows it. */
export class JobTrack<Job extends LongJobRecord> {
  /** Only the game's word on a job replaces it, so an error never takes the way to stop a job from the user. */
  job: Job | undefined;
  /** The user wants no further step, but those that bring players back. */
  stopped = false;
  /** A start was pressed, and the game has yet to carry it out. */
  private starting: Promise<boolean | undefined> | undefined;
  private stepping: Promise<void> | undefined;

  constructor(
    private readonly kind: StepJobKind,
    private readonly call: BridgeCall,
    /** Shows a reply, and the controls as they now are. */
    private readonly report: (record: Job) => void,
    /** Waits until the game has carried out the commands that it had queued. */
    private readonly untilWorkedOff: () => Promise<unknown>,
  ) {}

  /** Holds the job that a reply speaks for, or none when the game has none; answers whether the reply said either. */
  accept(reply: Job): boolean {
    if (hasId(reply) && reply.state) this.job = reply;
    else if (reply.ok === true && reply.state === 'idle') this.job = undefined;
    else return false;
    // The last page may have left word that it can be continued.
    if (this.job && !isOpen(this.job)) withdrawWarnings(TITLES[this.kind]);
    return true;
  }

  /** Accepts a reply and shows it. */
  take(reply: Job): void {
    this.accept(reply);
    this.report(reply);
  }

  /** Whether a reply speaks for the job that is held. */
  isOwn(reply: Job): boolean {
    return hasId(reply) && Boolean(reply.state) && reply.id === this.job?.id;
  }

  /**
   * The game's word on its job of this kind, whichever that is. A paused one is asked again when it goes on; `tell` gets
   * what it says until then.
   */
  private async read(tell: typeof this.report = () => {}): Promise<Job> {
    for (let asked = 1; ; asked++) {
      const reply = await this.call<Job>(`${this.kind}_status`);
      if (!reply.queued || asked === MOST_ASKED) return reply;
      tell({ ...reply, state: 'uncertain' });
      await this.giveTime();
    }
  }

  /** Where the job stands. One that was open and that the game no longer has comes back as gone. */
  async status(tell = this.report): Promise<Job> {
    const held = this.job;
    return goneOr(await this.read(tell), held);
  }

  /** The job that the game has now, also when another window has closed the held one and started it. */
  async latest(): Promise<Job> {
    const held = this.job;
    const found = await this.read(this.report);
    const status = goneOr(found, held);
    if (status.state !== GONE || !hasId(found)) return status;
    this.tellGone(status);
    return found;
  }

  private request(verb: StepJobVerb, more: Payload = {}): Promise<Job> {
    return this.call(`${this.kind}_${verb}`, { job_id: this.job?.id, ...more });
  }

  /** Asks something of the job that is held. When the game refuses, the answer may be that the job is gone. */
  async send(verb: StepJobVerb, more: Payload = {}): Promise<Job> {
    const reply = await this.request(verb, more);
    if (reply.queued) {
      this.report({ ...reply, state: 'uncertain' });
      await this.giveTime();
      return this.read();
    }
    if (hasId(reply) || reply.ok === true) return reply;
    const status = await this.quietStatus();
    return status.state === GONE ? status : reply;
  }

  /**
   * Starts a job and answers whether the game confirmed one, or nothing when no start was sent. `order` finds out what it
   * is to do, if anything; `agreed` is sent along. It can be stopped from the press on.
   */
  start(action: ActionId, order: () => Promise<Payload | undefined>, agreed: Payload) {
    this.starting = order()
      .then((payload) =>
        payload && !this.stopped ? this.begin(action, { ...payload, ...agreed }) : undefined,
      )
      .finally(() => {
        this.starting = undefined;
      });
    return this.starting;
  }

  /**
   * A start is never sent again: when it is refused or its reply is lost, one reading of the status tells whether a job
   * runs even so.
   */
  private async begin(action: ActionId, payload: Payload): Promise<boolean> {
    const reply = await this.call<Job>(action, payload).catch(async (error) => {
      this.accept(await this.quietly(this.read()));
      throw error;
    });
    if (hasId(reply) && reply.state) {
      this.take(reply);
      return true;
    }
    const status = reply.queued ? await this.queuedStart(reply) : await this.quietly(this.read());
    if (reply.queued && status.id !== this.job?.id && hasId(status)) {
      this.take(status);
      return true;
    }
    const messages = new Set([reply.message, status.message].map((text) => text?.replace(/\.$/, '')));
    this.accept(status);
    this.report({
      ...status,
      ok: false,
      message: `${[...messages].filter(Boolean).join('. ') || 'No confirmed result'}.`,
    });
    return false;
  }

  /** The game's first word on a job that it has yet to start, or its last word on others when it starts none. */
  private async queuedStart(reply: Job): Promise<Job> {
    let status = reply;
    for (let read = 0; read < RECOVERY_READS; read++) {
      this.report({ ...reply, state: 'uncertain' });
      await this.giveTime();
      status = await this.quietly(this.read());
      if (hasId(status) && status.id !== this.job?.id) break;
    }
    return status;
  }

  /** Gives the game a moment. A paused one takes as long as its pause, and carries out nothing before. */
  private async giveTime(): Promise<void> {
    await delay(RECOVERY_PAUSE);
    await this.untilWorkedOff();
  }

  /** Steps the job while it runs. A second caller joins the first: no job is ever stepped by two loops. */
  advance(): Promise<void> {
    this.stepping ??= endsWithPage(
      () => this.progress(),
      () => this.stepAll(),
    ).finally(() => {
      this.stepping = undefined;
    });
    return this.stepping;
  }

  /** The game keeps the job, but takes no step by itself. */
  private progress(): string {
    const { index = 0, total = 0 } = this.job ?? {};
    return `${TITLES[this.kind]} stands at ${index} of ${total}. It can be continued under Missions.`;
  }

  /** Tells it on every page: the user may have left the job's own by now. */
  private tellGone({ index = 0, total = 0 }: Job): void {
    report(
      `${TITLES[this.kind]} was cut off at ${index} of ${total}. The game no longer knows it.`,
      'warning',
    );
  }

  /**
   * Stops the job. From the press on this page takes no further step, whatever becomes of the request; then the game has
   * to confirm it, and brings players back whom the job has moved. Rejects when it doesn't confirm it.
   */
  async stop(): Promise<void> {
    this.stopped = true;
    const message = 'No further step is taken. Waiting for the game to confirm the stop.';
    this.report({ ...(!this.starting && this.job), state: 'uncertain', message } as Job);
    if (this.starting) {
      // The game can't stop what it has not started yet.
      const answer = await this.starting.catch(() => false);
      // One that has only fallen silent may still start it.
      if (answer === false && !isRunning(this.job)) {
        const status = await this.read();
        if (!this.accept(status)) throw new Error(status.message || 'The game did not answer.');
      }
      if (!isRunning(this.job)) {
        // What the game has said of a job that it has already ended stays.
        if (!answer) this.report({ state: 'cancelled', message: 'Stopped. Nothing is running now.' } as Job);
        return;
      }
    }
    const reply = await this.confirmedStop();
    this.take(reply);
    if (!isCleaningUp(reply)) return;
    // The reply to a step that was on its way may be older than the stop.
    await this.stepping;
    const status = await this.quietStatus();
    if (this.isOwn(status)) this.take(status);
    await this.advance();
  }

  private async confirmedStop(): Promise<Job> {
    const before = this.job?.state;
    const isStopped = (reply: Job) => this.isOwn(reply) && (!isRunning(reply) || isCleaningUp(reply));
    for (let tries = 1; ; tries++) {
      const reply = await this.quietly(this.request('cancel'));
      if (isStopped(reply)) return reply;
      const status = await this.quietStatus();
      // One that has halted by itself is stopped to bring its players back. That it stands still tells nothing of them.
      if (isStopped(status) && (isCleaningUp(status) || status.state !== before)) return status;
      if (tries === STOP_TRIES)
        throw new Error(reply.message || status.message || 'The game did not answer.');
      await this.giveTime();
    }
  }

  private canStep(): boolean {
    const goesOn = this.job?.ok === true || (MOVES_PLAYERS.includes(this.kind) && isCleaningUp(this.job));
    return goesOn && isRunning(this.job) && (!this.stopped || isCleaningUp(this.job));
  }

  private async stepAll(): Promise<void> {
    while (this.canStep()) {
      await delay(STEP_PAUSE);
      if (!this.canStep()) return;
      const reply = await this.request('step').catch((error) => ({ message: errorText(error) }) as Job);
      // A stop was confirmed meanwhile, and this reply is older than that.
      if (!isRunning(this.job)) return;
      if (this.isOwn(reply)) this.take(reply);
      else if (!(await this.reconcile())) return;
    }
  }

  /** A step without an answer may have run. None follows until the game has said where the job stands. */
  private async reconcile(): Promise<boolean> {
    for (let read = 0; read < RECOVERY_READS && this.canStep(); read++) {
      this.remark("Waiting for the game bridge; keeping this run's progress.");
      await this.giveTime();
      const status = await this.quietStatus();
      if (this.isOwn(status)) {
        this.take(status);
        if (status.state === GONE) this.tellGone(status);
        return true;
      }
    }
    if (isRunning(this.job))
      this.remark(
        'Bridge status could not be recovered. This run is retained; use Continue run when the bridge is available.',
      );
    return false;
  }

  /** Shows the held job as one that nothing is known of just now. */
  private remark(message: string): void {
    if (this.job) this.report({ ...this.job, state: 'uncertain', message });
  }

  /** The status, or a record that says nothing. */
  private quietStatus(): Promise<Job> {
    return this.quietly(this.status(() => {}));
  }

  private quietly(reading: Promise<Job>): Promise<Job> {
    return reading.catch(() => ({}) as Job);
  }
}
