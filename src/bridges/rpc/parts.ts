import { fromBase64, sha256, toBase64 } from '../../shared/platform/bytes';
import { bodyText } from '../../shared/platform/response_body';
import type { ReplyRecord, Send, TransferRecord } from './wire';

// Large calls and replies travel in parts, with one digest over the whole.

/** The most bytes of calls in one exchange, and so the size of an upload's parts. */
export const PART_BYTES = 1024 * 1024;
const MOST_PARTS = 128;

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
  const joined = new Blob(pieces.splice(0));
  const intact =
    joined.size === transfer.bytes && (await digestOf(await bytesOf(joined))) === transfer.sha256;
  if (!intact) throw new Error('Tool data checksum mismatch. Check the result before retrying.');
  // The reply is here, whether or not the PC hears that it may forget it.
  await send({ op: 'release', id }).catch(() => {});
  if (transfer.encoding !== 'gzip') return JSON.parse(await bodyText(new Response(joined)));
  let size = 0;
  const decoded = await bodyText(
    new Response(joined.stream().pipeThrough(new DecompressionStream('gzip'))),
    ({ length }) => {
      size += length;
    },
  );
  if (decodedBytes && size !== decodedBytes)
    throw new Error('Tool data is incomplete. Check the result before retrying.');
  return JSON.parse(decoded);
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
