import type { LineKind } from '../../shared/dom/status_text';
import { NotSent, wasNotSent } from '../../shared/outcome';
import { randomUuid } from '../../shared/platform/bytes';
import { errorText } from '../../shared/text';
import { type CallKind, GAME_MARGIN, kindOfCall } from '../desktop_contract';
import { Departures } from './departures';
import { fetchTransfer, PART_BYTES, upload } from './parts';
import type { CallRecord, Exchange, JobRecord, Operation, ReplyRecord, Send, TransferRecord } from './wire';

const GATHER_MS = 40;
const BUSY_POLL_MS = 1500;
const IDLE_POLL_MS = 10_000;
const MOST_CALLS = 12;
/** Of polled jobs, and of acknowledged ones, in one exchange. */
const MOST_IDS = 24;

const NO_GATEWAY = 'Connect to the desktop Mobile Gateway or Remote connection to use Windows tools.';
/** Why a call that was meant for one PC goes no further. */
export const OTHER_PC = 'The phone’s connection has changed.';
const TOO_LATE = 'The PC could not be reached in time, so nothing was sent. Try again.';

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
  kind: CallKind;
  /** Only a started call is asked about, and no call is ever sent twice. An arriving one may be in a long reply. */
  stage: 'queued' | 'sending' | 'started' | 'arriving';
  resolve(value: unknown): void;
  reject(error: Error): void;
}

/** What the transport keeps of one PC. With the next it begins anew, and whatever still runs for this one ends. */
const meetPc = () => ({
  /** The place in the PC's events up to which they were heard. */
  cursor: 0,
  polling: false,
  /** A batch waits until it may leave. */
  leaving: false,
  /** The kinds of calls that are on their way. Further ones of these kinds wait, so that none overtakes another. */
  sending: new Set<CallKind>(),
});

type Pc = ReturnType<typeof meetPc>;

const isForGame = ({ method }: CallRecord) => method === 'bridgeRequest';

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
const isUrgent = ({ kind }: Task) => kind !== 'reading';
const encode = ({ record }: Task) => new TextEncoder().encode(JSON.stringify(record));

/**
 * Carries calls of the desktop tools on a phone to the PC, where each runs as a job, and brings back their
 * results and the host's events. Nothing is sent again after a failure: the PC may have done the work.
 *
 * On a slow line an exchange takes seconds and a file minutes. So changes, readings, polls and the parts
 * of files go out side by side, of each kind one at a time, and whatever waits is chosen only when it can leave.
 */
export class DesktopTransport {
  private readonly pending = new Map<string, Task>();
  private readonly acknowledged = new Set<string>();
  private readonly listeners = new Map<string, Set<(payload: unknown) => void>>();
  /** The files and long replies that are under way, with what the user reads of each. */
  private readonly carried = new Map<string, string>();
  private readonly departures = new Departures(() => this.link.isRelay());
  private readonly partInTurn = waitingLine();
  private pc = meetPc();
  private busyPollPlanned = false;
  private flushTimer: ReturnType<typeof setTimeout> | undefined;
  private pollTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly link: PhoneLink) {}

  /** Runs a method on the PC and answers its result. Calls that follow each other closely travel together. */
  call(method: string, args: readonly unknown[] = []): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const record = { id: randomUuid(), method, args };
      const kind = kindOfCall(method, args[0]);
      const task: Task = { record, kind, stage: 'queued', resolve, reject };
      this.pending.set(record.id, task);
      this.scheduleFlush();
      // The page would give up before the game's answer could be here, and nothing may happen after that.
      const isWaiting = () => this.tasksAt('queued').includes(task);
      if (isForGame(record)) setTimeout(() => isWaiting() && this.fail([task], TOO_LATE), GAME_MARGIN);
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
    const pc = meetPc();
    this.pc = pc;
    this.fail([...this.pending.values()], OTHER_PC);
    this.listeners.clear();
    this.carried.clear();
    this.link.show('Connecting to Windows companion…');
    await this.departures.turn();
    await this.ask(pc, { op: 'begin' }, []);
  }

  /** Plans the next question to the PC: soon while it works on calls, rarely for events alone, else never. */
  schedulePoll(): void {
    const busy = this.tasksAt('started').length > 0;
    // A steady flow of other replies must not put off the question about running jobs for good.
    if (this.pc.polling || (busy && this.busyPollPlanned)) return;
    clearTimeout(this.pollTimer);
    this.busyPollPlanned = busy;
    if (!this.pending.size && !this.link.isOpen()) return;
    this.pollTimer = setTimeout(() => this.poll(this.pc), busy ? BUSY_POLL_MS : IDLE_POLL_MS);
  }

  private async poll(pc: Pc): Promise<void> {
    this.busyPollPlanned = false;
    pc.polling = true;
    await this.departures.turn(() => false);
    const tasks = this.tasksAt('started').slice(0, MOST_IDS);
    await this.ask(pc, { op: 'poll', ids: tasks.map(({ record }) => record.id) }, tasks);
    pc.polling = false;
    this.schedulePoll();
  }

  private async exchange(pc: Pc, operation: Operation): Promise<ReplyRecord | undefined> {
    if (pc !== this.pc) throw new NotSent(OTHER_PC);
    const ack = [...this.acknowledged].slice(0, MOST_IDS);
    const { client } = this.link;
    const { ok, status, data } = await this.link.post({ ...operation, client, cursor: pc.cursor, ack });
    // The game's own port has no such route, and its word for that tells the user nothing.
    const problem = (status !== 404 && data.message) || NO_GATEWAY;
    if (!ok) throw refusesRequest(status) ? new NotSent(problem) : new Error(problem);
    for (const id of ack) this.acknowledged.delete(id);
    return data.reply;
  }

  /** Sends an operation about some calls and takes in the reply. One that comes in parts is not waited for. */
  private async ask(pc: Pc, operation: Operation, tasks: readonly Task[]): Promise<void> {
    const { cursor } = pc;
    try {
      const reply = await this.exchange(pc, operation);
      for (const task of tasks) task.stage = reply?.transfer ? 'arriving' : 'started';
      if (reply?.transfer) void this.fetch(pc, reply.transfer, tasks, cursor);
      else this.receive(pc, reply, cursor);
    } catch (error) {
      if (pc === this.pc) this.fail(tasks, error);
    }
  }

  private async fetch(
    pc: Pc,
    transfer: TransferRecord,
    tasks: readonly Task[],
    cursor: number,
  ): Promise<void> {
    const { id } = transfer;
    this.carry(id, 'Syncing PC data…');
    this.schedulePoll();
    try {
      const reply = await fetchTransfer(this.partsOf(pc), transfer, (done) =>
        this.carry(id, `Syncing PC data ${done}%`),
      ).finally(() => this.carried.delete(id));
      for (const task of tasks) task.stage = 'started';
      this.receive(pc, reply, cursor);
    } catch (error) {
      // Whatever kept the reply back, the PC has had the request.
      if (pc === this.pc) this.fail(tasks, new Error(errorText(error)));
    }
  }

  /** Sends what belongs to uploads and downloads. */
  private readonly partsOf =
    (pc: Pc): Send =>
    (operation) => {
      const work = async () => {
        await this.departures.turn(() => false);
        return this.exchange(pc, operation);
      };
      // Nothing waits for a release, so the next file need not either.
      return operation.op === 'release' ? work() : this.partInTurn(work);
    };

  private carry(id: string, status: string): void {
    this.carried.set(id, status);
    this.link.show(status);
  }

  /** `cursor` is the place in the events at which the reply was asked for. */
  private receive(pc: Pc, reply: ReplyRecord | undefined, cursor: number): void {
    if (pc !== this.pc) return;
    if (reply) {
      // Another reply that was under way at the same time may have brought the events already.
      if (cursor === pc.cursor) {
        for (const { channel, payload } of reply.events ?? []) this.deliver(channel, payload);
        pc.cursor = reply.cursor ?? cursor;
      }
      for (const job of reply.jobs ?? []) this.settle(job);
      this.showConnected();
    }
    this.schedulePoll();
  }

  private showConnected(): void {
    const [underWay] = [...this.carried.values()].reverse();
    if (underWay) this.link.show(underWay);
    else if (this.link.isRelay()) this.link.show('Connected remotely · AFK runs independently', 'ok');
    else this.link.show('Connected to Windows companion', 'ok');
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
    this.schedulePoll();
  }

  private tasksAt(stage: Task['stage']): Task[] {
    return [...this.pending.values()].filter((task) => task.stage === stage);
  }

  private scheduleFlush(): void {
    clearTimeout(this.flushTimer);
    this.flushTimer = setTimeout(() => this.flush(this.pc), GATHER_MS);
  }

  private async flush(pc: Pc): Promise<void> {
    const ready = () => {
      const free = this.tasksAt('queued').filter(({ kind }) => !pc.sending.has(kind));
      const urgent = free.filter(isUrgent);
      // What is read from the PC may be a whole file, and all answers of a batch come together.
      return urgent.length ? urgent : free;
    };
    if (pc.leaving || !ready().length) return;
    pc.leaving = true;
    await this.departures.turn(() => ready().some(isUrgent));
    pc.leaving = false;
    if (pc !== this.pc) return;
    // The batch is made up only now, so that on a slow line all that waits travels together.
    const [first, ...others] = ready().slice(0, MOST_CALLS);
    if (!first) return;
    const bytes = encode(first);
    const batch = [first, ...fitting(others, PART_BYTES - bytes.length)];
    for (const task of batch) task.stage = 'sending';
    if (bytes.length > PART_BYTES) void this.startLarge(pc, first, bytes);
    else await this.start(pc, batch);
    if (this.tasksAt('queued').length) this.scheduleFlush();
  }

  private async start(pc: Pc, batch: readonly Task[]): Promise<void> {
    const kinds = batch.map(({ kind }) => kind);
    for (const kind of kinds) pc.sending.add(kind);
    if (this.tasksAt('queued').length) this.scheduleFlush();
    await this.ask(pc, { op: 'start', calls: batch.map(({ record }) => record) }, batch);
    for (const kind of kinds) pc.sending.delete(kind);
  }

  private async startLarge(pc: Pc, task: Task, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
    const { id } = task.record;
    this.carry(id, 'Sending file to Windows companion…');
    try {
      await upload(this.partsOf(pc), id, bytes).finally(() => this.carried.delete(id));
    } catch (error) {
      // The PC starts nothing before it has heard the last word.
      if (pc === this.pc) this.fail([task], new NotSent(errorText(error)));
      return;
    }
    await this.departures.turn();
    await this.ask(pc, { op: 'uploadedStart', id }, [task]);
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
