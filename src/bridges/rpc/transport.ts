import type { LineKind } from '../../shared/dom/status_text';
import { NotSent, wasNotSent } from '../../shared/outcome';
import { randomUuid } from '../../shared/platform/bytes';
import { errorText } from '../../shared/text';
import { delay } from '../../shared/time';
import { fetchTransfer, PART_BYTES, upload } from './parts';
import type { CallRecord, Exchange, JobRecord, Operation, ReplyRecord, Send } from './wire';

const GATHER_MS = 40;
const BUSY_POLL_MS = 1500;
const IDLE_POLL_MS = 10_000;
const RELAY_GAP_MS = 1250;
const MOST_CALLS = 12;
/** Of polled jobs, and of acknowledged ones, in one exchange. */
const MOST_IDS = 24;

const NO_GATEWAY = 'Connect to the desktop Mobile Gateway or Remote connection to use Windows tools.';
/** Why a call that was meant for one PC goes no further. */
export const OTHER_PC = 'The phone’s connection has changed.';

/** What the transport needs of the phone. */
export interface PhoneLink {
  /** Names this phone to the PC. */
  client: string;
  post(
    exchange: Exchange,
  ): Promise<{ ok: boolean; status?: number; data: { message?: string; reply?: ReplyRecord } }>;
  isRelay(): boolean;
  /** Whether the tools are in sight, and so want events even while no call is pending. */
  isOpen(): boolean;
  show(status: string, kind?: LineKind): void;
}

interface Task {
  record: CallRecord;
  /** Only a started call is asked about, and no call is ever sent twice. */
  stage: 'queued' | 'sending' | 'started';
  resolve(value: unknown): void;
  reject(error: Error): void;
}

type Timer = ReturnType<typeof setTimeout>;

/** Makes a line in which work waits for all earlier work, however that ends. */
function waitingLine(): <T>(work: () => Promise<T>) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const result = last.then(work);
    // The line keeps no result: some are whole files.
    last = result.then(ignore, ignore);
    return result;
  };
}

const ignore = () => {};
const encode = ({ record }: Task) => new TextEncoder().encode(JSON.stringify(record));

/**
 * Carries calls of the desktop tools on a phone to the PC, where each runs as a job, and brings back their
 * results and the host's events. Nothing is sent again after a failure: the PC may have done the work.
 */
export class DesktopTransport {
  private readonly pending = new Map<string, Task>();
  private readonly acknowledged = new Set<string>();
  private readonly listeners = new Map<string, Set<(payload: unknown) => void>>();
  private readonly exchangeInTurn = waitingLine();
  private readonly requestInTurn = waitingLine();
  private cursor = 0;
  private lastRelayExchange = Number.NEGATIVE_INFINITY;
  private flushWaits = false;
  private busyPollPlanned = false;
  private flushTimer: Timer | undefined;
  private pollTimer: Timer | undefined;

  constructor(private readonly link: PhoneLink) {}

  /** Runs a method on the PC and answers its result. Calls that follow each other closely travel together. */
  call(method: string, args: readonly unknown[] = []): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const record = { id: randomUuid(), method, args };
      this.pending.set(record.id, { record, stage: 'queued', resolve, reject });
      this.scheduleFlush();
    });
  }

  /** Subscribes to a channel of host events, and answers what ends the subscription. */
  on(channel: string, callback: (payload: unknown) => void): () => void {
    const listeners = this.listeners.get(channel) ?? new Set();
    this.listeners.set(channel, listeners.add(callback));
    return () => void listeners.delete(callback);
  }

  /** Greets a PC. What belonged to another one is dropped: its calls, its listeners and the place in its events. */
  async begin(): Promise<void> {
    this.fail([...this.pending.values()], OTHER_PC);
    this.listeners.clear();
    this.cursor = 0;
    this.link.show('Connecting to Windows companion…');
    await this.request({ op: 'begin' }).then(
      (reply) => this.receive(reply),
      (error) => this.fail([], error),
    );
  }

  /** Plans the next question to the PC: soon while calls are pending, rarely for events alone, else never. */
  schedulePoll(): void {
    // A steady flow of other replies must not put off the question about running jobs for good.
    if (this.busyPollPlanned && this.tasksAt('started').length) return;
    clearTimeout(this.pollTimer);
    this.busyPollPlanned = this.pending.size > 0;
    if (!this.pending.size && !this.link.isOpen()) return;
    this.pollTimer = setTimeout(() => this.poll(), this.pending.size ? BUSY_POLL_MS : IDLE_POLL_MS);
  }

  private readonly transport: Send = (operation) =>
    this.exchangeInTurn(async () => {
      await this.spareRelay();
      if (this.link.isRelay()) this.lastRelayExchange = performance.now();
      const ack = [...this.acknowledged].slice(0, MOST_IDS);
      const { client } = this.link;
      const { ok, status, data } = await this.link.post({ ...operation, client, cursor: this.cursor, ack });
      // The game's own port has no such route, and its word for that tells the user nothing.
      const problem = (status !== 404 && data.message) || NO_GATEWAY;
      if (!ok) throw refusesRequest(status) ? new NotSent(problem) : new Error(problem);
      for (const id of ack) this.acknowledged.delete(id);
      return data.reply;
    });

  private async spareRelay(): Promise<void> {
    const wait = this.lastRelayExchange + RELAY_GAP_MS - performance.now();
    if (wait > 0 && this.link.isRelay()) await delay(wait);
  }

  /** An exchange together with the fetching of its reply, where that comes in parts. */
  private readonly request: Send = (operation: Operation) =>
    this.requestInTurn(async () => {
      const reply = await this.transport(operation);
      if (!reply?.transfer) return reply;
      this.link.show('Syncing PC data…');
      return fetchTransfer(this.transport, reply.transfer, (done) =>
        this.link.show(`Syncing PC data ${done}%`),
      ).catch((error) => {
        // Whatever kept the reply back, the PC has had the request.
        throw new Error(errorText(error));
      });
    });

  private receive(reply: ReplyRecord | undefined): void {
    if (reply) {
      for (const { channel, payload } of reply.events ?? []) this.deliver(channel, payload);
      this.cursor = reply.cursor ?? this.cursor;
      for (const job of reply.jobs ?? []) this.settle(job);
      const remote = this.link.isRelay();
      this.link.show(
        remote ? 'Connected remotely · AFK runs independently' : 'Connected to Windows companion',
        'ok',
      );
    }
    this.schedulePoll();
  }

  private deliver(channel: string, payload: unknown): void {
    for (const callback of [...(this.listeners.get(channel) ?? [])]) {
      try {
        callback(payload);
      } catch (error) {
        console.warn('[QELT] a subscriber of', channel, 'failed:', error);
      }
    }
  }

  private settle({ id, state, value, message }: JobRecord): void {
    const task = this.pending.get(id);
    if (!task || state === 'running') return;
    this.pending.delete(id);
    this.acknowledged.add(id);
    if (state === 'done') task.resolve(value);
    else task.reject(new Error(message || 'Desktop tool failed'));
  }

  private fail(tasks: readonly Task[], error: unknown): void {
    const message = errorText(error);
    for (const { record, stage, reject } of tasks) {
      const unsent = stage === 'queued' || (stage === 'sending' && wasNotSent(error));
      this.pending.delete(record.id);
      reject(unsent ? new NotSent(message) : new Error(message));
    }
    this.link.show(message, 'bad');
  }

  private tasksAt(stage: Task['stage']): Task[] {
    return [...this.pending.values()].filter((task) => task.stage === stage);
  }

  private scheduleFlush(): void {
    clearTimeout(this.flushTimer);
    this.flushTimer = setTimeout(() => this.flush(), GATHER_MS);
  }

  private async flush(): Promise<void> {
    if (this.flushWaits) return;
    // The batch is made up only when it can leave, so that on a slow line all that waits travels together.
    this.flushWaits = true;
    await this.requestInTurn(() => this.spareRelay());
    this.flushWaits = false;
    const [first, ...others] = this.tasksAt('queued').slice(0, MOST_CALLS);
    if (!first) return;
    const batch = [first];
    try {
      const bytes = encode(first);
      batch.push(...fitting(others, PART_BYTES - bytes.length));
      for (const task of batch) task.stage = 'sending';
      const reply = await (bytes.length > PART_BYTES
        ? this.startLarge(first.record.id, bytes)
        : this.request({ op: 'start', calls: batch.map(({ record }) => record) }));
      for (const task of batch) task.stage = 'started';
      this.receive(reply);
    } catch (error) {
      this.fail(batch, error);
    }
    if (this.tasksAt('queued').length) this.scheduleFlush();
  }

  private async startLarge(id: string, bytes: Uint8Array<ArrayBuffer>): Promise<ReplyRecord | undefined> {
    this.link.show('Sending file to Windows companion…');
    // The PC starts nothing before it has heard the last word.
    await upload(this.transport, id, bytes).catch((error) => {
      throw new NotSent(errorText(error));
    });
    return this.request({ op: 'uploadedStart', id });
  }

  private async poll(): Promise<void> {
    this.busyPollPlanned = false;
    const tasks = this.tasksAt('started').slice(0, MOST_IDS);
    try {
      this.receive(await this.request({ op: 'poll', ids: tasks.map(({ record }) => record.id) }));
    } catch (error) {
      this.fail(tasks, error);
      this.schedulePoll();
    }
  }
}

/** Whether an HTTP status says that the request itself was turned down, so that nothing came of it. */
const refusesRequest = (status = 0) => status >= 400 && status < 500 && status !== 408;

/** The first calls that fit into so many bytes. No later one overtakes one that doesn't. */
function fitting(tasks: readonly Task[], bytes: number): Task[] {
  let room = bytes;
  const end = tasks.findIndex((task) => {
    if (room >= 0) room -= encode(task).length;
    return room < 0;
  });
  return end < 0 ? [...tasks] : tasks.slice(0, end);
}
