import { createHash, randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { gzipSync } from 'node:zlib';
import type { CallRecord, JobRecord, TransferRecord } from '../../src/bridges/rpc/wire';
import { hostOf } from '../host/desktop_app';
import { type Answer, BadRequest } from '../http';
import type { Pc } from '../pc';
import { callDesktop } from './desktop_calls';

/** An answer with more bytes than this goes to the phone in parts. */
const INLINE = 256 * 1024;
/** Twice in Base64, as the relay carries it, a part still fits into the 3 MiB that a phone accepts. */
const PART = 1536 * 1024;
/** A phone gets the outcome of quick calls at once, without asking again. */
const PATIENCE = 150;
/** How a job stands that was started before the desktop app was. */
const FORGOTTEN = {
  state: 'lost',
  message: 'The PC no longer knows this call. Check the result before retrying.',
};

interface Exchange {
  op: string;
  client: string;
  cursor?: number;
  ack?: string[];
  calls?: CallRecord[];
  ids?: string[];
  id?: string;
  index?: number;
  parts?: number;
  sha256?: string;
  base64?: string;
}

interface Upload {
  parts: Buffer[];
  count: number;
  sha256: string;
}

/** What the desktop app remembers of one phone. */
class PhoneClient {
  readonly jobs = new Map<string, JobRecord>();
  readonly uploads = new Map<string, Upload>();
  readonly transfers = new Map<string, Buffer[]>();
}

const clientsOf = new WeakMap<Pc, Map<string, PhoneClient>>();

/**
 * Carries calls of the desktop pages on a phone to the PC. A call becomes a job that the phone asks about until
 * it is finished; long calls arrive in parts, and long answers are fetched in parts.
 *
 * Faults: `desktop.error` (value: message), `desktop.corrupt` (a part of an answer arrives damaged),
 * `desktop.corrupt-upload` (a part of a call does), `desktop.lost-reply` (calls start, then the connection breaks),
 * `desktop.other-forms` (running jobs are told of too, and long answers come as they are, not compressed).
 */
export async function answerDesktop(pc: Pc, exchange: Exchange): Promise<Answer> {
  const error = pc.faults.strike('desktop.error');
  if (error) return failed(String(error.value ?? 'The desktop app is busy.'));
  const { op, client: name, id = '' } = exchange;
  const clients = clientsOf.get(pc) ?? new Map<string, PhoneClient>();
  clientsOf.set(pc, clients);
  const client = clients.get(name) ?? new PhoneClient();
  clients.set(name, client);
  for (const settled of exchange.ack ?? []) client.jobs.delete(settled);

  switch (op) {
    case 'begin':
      return news(pc, client, exchange, []);
    case 'start':
    case 'uploadedStart': {
      const ids = start(pc, client, op === 'start' ? (exchange.calls ?? []) : [joinedCall(client, id)]);
      return pc.faults.strike('desktop.lost-reply') ? { lost: true } : news(pc, client, exchange, ids);
    }
    case 'poll':
      return news(pc, client, exchange, exchange.ids ?? []);
    case 'upload':
      keepPart(
        client,
        pc.faults.strike('desktop.corrupt-upload') ? { ...exchange, base64: 'AAAA' } : exchange,
      );
      return { body: { ok: true, reply: {} } };
    case 'part': {
      const part = client.transfers.get(id)?.[exchange.index ?? -1];
      if (!part) return failed('This answer is no longer kept.');
      const sent = pc.faults.strike('desktop.corrupt') ? Buffer.from(part).fill(0, 0, 8) : part;
      return { body: { ok: true, reply: { base64: sent.toString('base64') } } };
    }
    case 'release':
      client.transfers.delete(id);
      return { body: { ok: true, reply: {} } };
    default:
      throw new BadRequest(`Unknown operation: ${op}`);
  }
}

const failed = (message: string): Answer => ({ body: { ok: false, message } });

function start(pc: Pc, client: PhoneClient, calls: readonly CallRecord[]): string[] {
  for (const { id, method, args = [] } of calls) {
    // A call that arrives twice is carried out once.
    if (client.jobs.has(id)) continue;
    const job: JobRecord = { id, state: 'running' };
    client.jobs.set(id, job);
    callDesktop(pc, method, args).then(
      (value) => Object.assign(job, { state: 'done', value }),
      (error: Error) => Object.assign(job, { state: 'failed', message: error.message }),
    );
  }
  return calls.map(({ id }) => id);
}

/** The events since the phone's last visit, and how these calls stand. */
async function news(pc: Pc, client: PhoneClient, { cursor = 0 }: Exchange, ids: string[]): Promise<Answer> {
  const asked = () => ids.map((id) => client.jobs.get(id) ?? { id, ...FORGOTTEN });
  for (let waited = 0; waited < PATIENCE && asked().some(({ state }) => state === 'running'); waited += 10)
    await wait(10);
  const host = hostOf(pc);
  // Cursors count from 1: a page that just started sends 0 and has missed nothing.
  const events = cursor > 0 ? host.sentAfter(cursor - 1) : [];
  const otherForms = pc.faults.active.has('desktop.other-forms');
  const reply = {
    events: events.map(({ channel, payload }) => ({ channel, payload })),
    cursor: host.lastEvent + 1,
    jobs: asked().filter(({ state }) => otherForms || state !== 'running'),
  };
  const bytes = Buffer.from(JSON.stringify(reply));
  if (bytes.length <= INLINE) return { body: { ok: true, reply } };
  return { body: { ok: true, reply: { transfer: transfer(client, bytes, !otherForms) } } };
}

function transfer(client: PhoneClient, decoded: Buffer, compressed: boolean): TransferRecord {
  const bytes = compressed ? gzipSync(decoded) : decoded;
  const id = randomUUID();
  const parts = Array.from({ length: Math.ceil(bytes.length / PART) }, (_, at) =>
    bytes.subarray(at * PART, (at + 1) * PART),
  );
  client.transfers.set(id, parts);
  return {
    id,
    parts: parts.length,
    bytes: bytes.length,
    sha256: digest(bytes),
    ...(compressed && { encoding: 'gzip', decodedBytes: decoded.length }),
  };
}

const digest = (bytes: Buffer) => createHash('sha256').update(bytes).digest('hex');

function keepPart(
  client: PhoneClient,
  { id = '', index = 0, parts = 0, sha256 = '', base64 = '' }: Exchange,
): void {
  const upload = client.uploads.get(id) ?? { parts: [], count: parts, sha256 };
  client.uploads.set(id, upload);
  upload.parts[index] = Buffer.from(base64, 'base64');
}

/** The call whose parts have arrived. */
function joinedCall(client: PhoneClient, id: string): CallRecord {
  const upload = client.uploads.get(id);
  client.uploads.delete(id);
  const bytes = Buffer.concat(upload?.parts.filter(Boolean) ?? []);
  if (!upload || upload.parts.length !== upload.count || digest(bytes) !== upload.sha256)
    throw new BadRequest('The file arrived damaged. Nothing was changed.');
  return JSON.parse(bytes.toString('utf8')) as CallRecord;
}
