import { OVERTAKEN } from '../../shared/document_store';
import type { LineKind } from '../../shared/dom/status_text';
import { fieldsOf } from '../../shared/loose_data';
import { NotSent, wasNotSent } from '../../shared/outcome';
import { randomUuid } from '../../shared/platform/bytes';
import { sameData } from '../../shared/records';
import { errorText } from '../../shared/text';
import { afterPause } from '../../shared/time';
import { GAME_MARGIN, kindOfCall } from '../desktop_contract';
import {
  goesInParts,
  isUrgent,
  longestWay,
  nextBatch,
  type PendingCall,
  readerOf,
  readsWhole,
} from './calls';
import { Departures } from './departures';
import { fetchTransfer, upload } from './parts';
import type { Exchange, JobRecord, Operation, ReplyRecord, Send, TransferRecord } from './wire';

const GATHER_MS = 40;
const BUSY_POLL_MS = 1500;
const IDLE_POLL_MS = 10_000;
/** Of polled jobs, and of acknowledged ones, in one exchange. */
const MOST_IDS = 24;

const NO_GATEWAY = 'Connect to the desktop Mobile Gateway or Remote connection to use Windows tools.';
/** Why a call that was meant for one PC goes no further. */
export const OTHER_PC = 'The phone’s connection has changed.';
/** Why an order was dropped that has waited for too long. */
export const TOO_LATE = 'The PC could not be reached in time, so nothing was sent. Try again.';
/** A part of a file that takes longer, or the order that follows the last one, has waited while the phone slept. */
const LONGEST_PART = 120_000;

/** What the transport needs of the phone. */
export interface PhoneLink {
  /** Names this phone to the PC. */
  client: string;
  /** After `longestMs` the exchange must not reach the PC any more. */
  post(
    exchange: Exchange,
    longestMs: number,
  ): Promise<{ ok: boolean; status?: number; data: { message?: string; reply?: ReplyRecord } }>;
  isRelay(): boolean;
  /** Whether the tools are in sight, and so want events even while no call is pending. */
  isOpen(): boolean;
  show(status: string, kind?: LineKind): void;
}

/**
 * Carries calls of the desktop tools on a phone to the PC, where each runs as a job, and brings back their
 * results and the host's events.
 */
export class DesktopTransport {
  private readonly departures = new Departures(() => this.link.isRelay());
  private session: PcSession;

  constructor(private readonly link: PhoneLink) {
    this.session = new PcSession(link, this.departures);
  }

  /** Runs a method on the PC and answers its result. Calls that follow each other closely travel together. */
  call(method: string, args: readonly unknown[] = []): Promise<unknown> {
    return this.session.call(method, args);
  }

  /** Subscribes to a channel of host events, and answers what ends the subscription. */
  on(channel: string, callback: (payload: unknown) => void): () => void {
    return this.session.on(channel, callback);
  }

  /** Greets a PC. What belonged to another one is dropped: its calls, its listeners and the place in its events. */
  begin(): Promise<void> {
    this.session.end();
    this.session = new PcSession(this.link, this.departures);
    return this.session.begin();
  }

  /** Plans the next question to the PC: soon while it works on calls, rarely for events alone, else never. */
  schedulePoll(): void {
    this.session.schedulePoll();
  }
}

/**
 * All that is under way between the phone and one PC. Nothing is sent again after a failure: the PC may have done
 * the work.
 *
 * On a slow line an exchange takes seconds and a file minutes. So changes, readings, polls and the parts
 * of files go out side by side, of each kind one at a time, and whatever waits is chosen only when it can leave.
 */
class PcSession {
  private readonly pending = new Map<string, PendingCall>();
  private readonly acknowledged = new Set<string>();
  /** The latest answers with documents that are stored whole, by method. */
  private readonly documents = new Map<string, unknown>();
  private readonly listeners = new Map<string, Set<(payload: unknown) => void>>();
  /** The files and long replies that are under way, with what the user reads of each. */
  private readonly carried = new Map<string, string>();
  private readonly flushSoon = afterPause(GATHER_MS, () => this.flush());
  /** The place in the PC's events up to which they were heard. */
  private cursor = 0;
  private lastPart: Promise<unknown> = Promise.resolve();
  private batchWaits = false;
  private polling = false;
  private busyPollPlanned = false;
  private pollTimer: ReturnType<typeof setTimeout> | undefined;
  private ended = false;

  constructor(
    private readonly link: PhoneLink,
    private readonly departures: Departures,
  ) {}

  async begin(): Promise<void> {
    this.show('Connecting to Windows companion…');
    await this.departures.turn();
    await this.ask({ op: 'begin' }, []);
  }

  /** From now on nothing is sent, heard or shown. */
  end(): void {
    this.ended = true;
    clearTimeout(this.pollTimer);
    this.listeners.clear();
    this.fail([...this.pending.values()], OTHER_PC);
  }

  call(method: string, args: readonly unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const record = { id: randomUuid(), method, args };
      const bytes = new TextEncoder().encode(JSON.stringify(record));
      const kind = kindOfCall(method, args[0]);
      const call: PendingCall = {
        record,
        bytes,
        kind,
        since: Date.now(),
        basis: this.documents.get(readerOf(method)),
        stage: 'queued',
        resolve,
        reject,
      };
      this.pending.set(record.id, call);
      this.flushSoon.schedule();
      if (kind !== 'reading') setTimeout(() => this.dropLate(), longestWait(call));
    });
  }

  /**
   * Gives up the calls that have waited too long to leave. The page would not wait for the game's answer any more, and
   * what a change was made from may be out of date. While a phone sleeps its timers sleep too, so the clock decides.
   */
  private dropLate(): void {
    const now = Date.now();
    const late = [...this.pending.values()].filter(
      (call) => call.stage === 'queued' && call.kind !== 'reading' && now - call.since >= longestWait(call),
    );
    if (late.length) this.fail(late, TOO_LATE);
  }

  on(channel: string, callback: (payload: unknown) => void): () => void {
    const listeners = this.listeners.get(channel) ?? new Set();
    this.listeners.set(channel, listeners.add(callback));
    return () => void listeners.delete(callback);
  }

  schedulePoll(): void {
    const busy = this.startedCalls().length > 0;
    // A steady flow of other replies must not put off the question about running jobs for good.
    if (this.ended || this.polling || (busy && this.busyPollPlanned)) return;
    clearTimeout(this.pollTimer);
    this.busyPollPlanned = busy;
    if (!this.pending.size && !this.link.isOpen()) return;
    this.pollTimer = setTimeout(() => this.poll(), busy ? BUSY_POLL_MS : IDLE_POLL_MS);
  }

  private async poll(): Promise<void> {
    this.busyPollPlanned = false;
    this.polling = true;
    await this.departures.turn(() => false);
    const calls = this.startedCalls().slice(0, MOST_IDS);
    await this.ask({ op: 'poll', ids: calls.map(({ record }) => record.id) }, calls);
    this.polling = false;
    this.schedulePoll();
  }

  private startedCalls(): PendingCall[] {
    return [...this.pending.values()].filter(({ stage }) => stage === 'started');
  }

  private async flush(): Promise<void> {
    const next = () => nextBatch([...this.pending.values()]);
    if (this.batchWaits || !next().length) return;
    this.batchWaits = true;
    await this.departures.turn(() => next().some(isUrgent));
    this.batchWaits = false;
    this.dropLate();
    // The batch is made up only now, so that on a slow line all that waits travels together.
    const batch = next();
    const [first] = batch;
    if (!first) return;
    if (goesInParts(first)) void this.startLarge(first);
    else void this.start({ op: 'start', calls: batch.map(({ record }) => record) }, batch);
    this.flushSoon.schedule();
  }

  private async startLarge(call: PendingCall): Promise<void> {
    const { id } = call.record;
    const sendPart: Send = async (operation) => {
      const start = Date.now();
      const reply = await this.sendPart(operation);
      if (Date.now() - start > LONGEST_PART) throw new Error(TOO_LATE);
      return reply;
    };
    call.stage = 'uploading';
    this.carry(id, 'Sending file to Windows companion…');
    try {
      await upload(sendPart, id, call.bytes).finally(() => this.carried.delete(id));
      await this.checkBasis(call);
    } catch (error) {
      this.fail([call], error);
      return;
    }
    const arrived = Date.now();
    await this.departures.turn();
    if (Date.now() - arrived > LONGEST_PART || timeLeft(call) <= 0) this.fail([call], TOO_LATE);
    else await this.start({ op: 'uploadedStart', id }, [call]);
  }

  /**
   * While a long document is uploaded, others may change the one on the PC, and they don't look after their changes for
   * so long. It may only take the place of what it was made from.
   */
  private async checkBasis(call: PendingCall): Promise<void> {
    const reader = readerOf(call.record.method);
    if (!reader) return;
    call.since = Date.now();
    const found = await this.call(reader, []);
    if (!sameData(fieldsOf(found).data, fieldsOf(call.basis).data)) throw new Error(OVERTAKEN);
  }

  private async start(operation: Operation, calls: readonly PendingCall[]): Promise<void> {
    const longestMs = Math.min(...calls.map(timeLeft));
    for (const call of calls) call.stage = 'sending';
    await this.ask(operation, calls, longestMs);
    // Others of their kinds have waited for this.
    this.flushSoon.schedule();
  }

  /** Sends an operation about some calls and takes in the reply. One that comes in parts is not waited for. */
  private async ask(operation: Operation, calls: readonly PendingCall[], longestMs?: number): Promise<void> {
    const { cursor } = this;
    try {
      const reply = await this.exchange(operation, longestMs);
      for (const call of calls) call.stage = reply?.transfer ? 'arriving' : 'started';
      if (reply?.transfer) void this.fetch(reply.transfer, calls, cursor);
      else this.receive(reply, cursor);
    } catch (error) {
      this.fail(calls, error);
    }
  }

  private async exchange(
    operation: Operation,
    longestMs = Number.POSITIVE_INFINITY,
  ): Promise<ReplyRecord | undefined> {
    if (this.ended) throw new NotSent(OTHER_PC);
    const ack = [...this.acknowledged].slice(0, MOST_IDS);
    const { client } = this.link;
    const exchange = { ...operation, client, cursor: this.cursor, ack };
    const { ok, status, data } = await this.link.post(exchange, longestMs);
    // The game's own port has no such route, and its word for that tells the user nothing.
    const problem = (status !== 404 && data.message) || NO_GATEWAY;
    if (!ok) throw refusesRequest(status) ? new NotSent(problem) : new Error(problem);
    for (const id of ack) this.acknowledged.delete(id);
    return data.reply;
  }

  private async fetch(
    transfer: TransferRecord,
    calls: readonly PendingCall[],
    cursor: number,
  ): Promise<void> {
    const { id } = transfer;
    this.carry(id, 'Syncing PC data…');
    this.schedulePoll();
    try {
      const reply = await fetchTransfer(this.sendPart, transfer, (done) =>
        this.carry(id, `Syncing PC data ${done}%`),
      ).finally(() => this.carried.delete(id));
      for (const call of calls) call.stage = 'started';
      this.receive(reply, cursor);
    } catch (error) {
      this.fail(calls, error);
    }
  }

  /** Sends what belongs to uploads and downloads. */
  private readonly sendPart: Send = (operation) => {
    const send = async () => {
      await this.departures.turn(() => false);
      return this.exchange(operation);
    };
    // Nothing waits for a release, so the next file need not either.
    if (operation.op === 'release') return send();
    const reply = this.lastPart.then(send);
    // Keeping the part itself would hold on to its megabytes.
    this.lastPart = reply.then(ignore, ignore);
    return reply;
  };

  /** `cursor` is the place in the events at which the reply was asked for. */
  private receive(reply: ReplyRecord | undefined, cursor: number): void {
    if (reply) {
      // Another reply that was under way at the same time may have brought the events already.
      if (cursor === this.cursor) {
        for (const { channel, payload } of reply.events ?? []) this.deliver(channel, payload);
        this.cursor = reply.cursor ?? cursor;
      }
      for (const job of reply.jobs ?? []) this.settle(job);
      this.showConnected();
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
    const call = this.pending.get(id);
    if (!call || state === 'running') return;
    this.pending.delete(id);
    this.acknowledged.add(id);
    if (state === 'done' && readsWhole(call.record.method)) this.documents.set(call.record.method, value);
    if (state === 'done') call.resolve(value);
    else call.reject(new Error(message || 'Desktop tool failed'));
  }

  private fail(calls: readonly PendingCall[], error: unknown): void {
    const message = errorText(error);
    for (const { record, stage, reject } of calls) {
      const isUnsent =
        stage === 'queued' || stage === 'uploading' || (stage === 'sending' && wasNotSent(error));
      this.pending.delete(record.id);
      reject(isUnsent ? new NotSent(message) : new Error(message));
    }
    // The page makes that change again, and tells the user itself if it gives up.
    if (message !== OVERTAKEN) this.show(message, 'bad');
    this.schedulePoll();
  }

  private carry(id: string, status: string): void {
    this.carried.set(id, status);
    this.show(status);
  }

  private showConnected(): void {
    const underWay = [...this.carried.values()].at(-1);
    if (underWay) this.show(underWay);
    else if (this.link.isRelay()) this.show('Connected remotely · AFK runs independently', 'ok');
    else this.show('Connected to Windows companion', 'ok');
  }

  private show(status: string, kind?: LineKind): void {
    if (!this.ended) this.link.show(status, kind);
  }
}

/** How long a change, or a question to the game, may wait until it leaves. */
const longestWait = (call: PendingCall) => Math.min(GAME_MARGIN, longestWay(call));

/** How long a call may still be on its way. */
const timeLeft = (call: PendingCall) => longestWay(call) - (Date.now() - call.since);

const ignore = () => {};

/** Whether an HTTP status says that the request itself was turned down, so that nothing came of it. */
const refusesRequest = (status = 0) => status >= 400 && status < 500 && status !== 408;
