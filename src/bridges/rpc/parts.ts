import { fromBase64, sha256, toBase64 } from '../../shared/platform/bytes';
import { withTimeLimit } from '../../shared/time';
import { type PackedReply, type UnpackedReply, unpackReply } from './packed_reply';
import ReplyWorker from './reply_worker?worker&inline';
import type { ReplyRecord, Send, TransferRecord } from './wire';

// Large calls and replies travel in parts, with one digest over the whole.

/** The most bytes of calls in one exchange, and so the size of an upload's parts. */
export const PART_BYTES = 1024 * 1024;
const MOST_PARTS = 128;
/** From this size on, a worker unpacks a reply: reading the text of a whole file would stop the page for seconds. */
const LARGE = 4 * PART_BYTES;
const WORKER_LIMIT = 30_000;

type Bytes = Uint8Array<ArrayBuffer>;

/** Hands the PC the text of one call, part by part. The call is not started yet. */
export async function upload(send: Send, id: string, bytes: Bytes): Promise<void> {
  const parts = Math.ceil(bytes.length / PART_BYTES);
  if (parts > MOST_PARTS) throw new Error('This file exceeds the transfer limit.');
  const digest = await digestOf(bytes);
  for (let index = 0; index < parts; index++) {
    const base64 = toBase64(bytes.subarray(index * PART_BYTES, (index + 1) * PART_BYTES));
    await send({ op: 'upload', id, index, parts, sha256: digest, base64 });
  }
}

/** Fetches the reply that a transfer stands for. The PC has done its work even when this fails. */
export async function fetchTransfer(
  send: Send,
  transfer: TransferRecord,
  progress: (percent: number) => void,
): Promise<ReplyRecord> {
  const { id, parts, decodedBytes } = transfer;
  const pieces: Bytes[] = [];
  for (let index = 0; index < parts; index++) {
    pieces.push(bytesOfPart(await send({ op: 'part', id, index })));
    progress(Math.round((pieces.length * 100) / parts));
  }
  // Emptied, so that the memory does not hold a long reply twice.
  const joined = new Blob(pieces.splice(0));
  const intact =
    joined.size === transfer.bytes && (await digestOf(await bytesOf(joined))) === transfer.sha256;
  if (!intact) throw new Error('Tool data checksum mismatch. Check the result before retrying.');
  // The reply is here, whether or not the PC hears that it may forget it. On a slow line that takes seconds.
  void send({ op: 'release', id }).catch(() => {});
  const packed = { blob: joined, isGzip: transfer.encoding === 'gzip' };
  const isLarge = (decodedBytes ?? joined.size) >= LARGE;
  const { size, reply } = await (isLarge ? unpackAside(packed) : unpackReply(packed));
  if (packed.isGzip && decodedBytes && size !== decodedBytes)
    throw new Error('Tool data is incomplete. Check the result before retrying.');
  return reply;
}

/** Where no worker starts or can do it, the page does the work itself. */
async function unpackAside(packed: PackedReply): Promise<UnpackedReply> {
  let worker: Worker | undefined;
  const unpacked = new Promise<UnpackedReply | null>((resolve, reject) => {
    worker = new ReplyWorker();
    worker.onmessage = ({ data }) => resolve(data);
    worker.onerror = reject;
    worker.postMessage(packed);
  });
  const answer = await withTimeLimit(unpacked, WORKER_LIMIT, 'The worker does not answer.').catch(() => null);
  worker?.terminate();
  return answer ?? unpackReply(packed);
}

/** A part that is no Base64 counts as empty, which the check of the whole then reports. */
function bytesOfPart(reply: ReplyRecord | undefined): Bytes {
  try {
    return fromBase64(reply?.base64 ?? '');
  } catch {
    return new Uint8Array();
  }
}

const bytesOf = async (blob: Blob) => new Uint8Array(await blob.arrayBuffer());

function digestOf(bytes: Bytes): Promise<string> {
  // Browsers offer digests only to pages from this machine or over HTTPS.
  if (!crypto.subtle)
    throw new Error('This browser checks no data for this page, so large files can’t be carried.');
  return sha256(bytes);
}
