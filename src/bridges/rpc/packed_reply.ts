import { bodyText } from '../../shared/platform/response_body';
import type { ReplyRecord } from './wire';

/** The joined parts of a transfer. */
export interface PackedReply {
  readonly blob: Blob;
  readonly isGzip: boolean;
}

export interface UnpackedReply {
  /** How many bytes it has unpacked. */
  readonly size: number;
  readonly reply: ReplyRecord;
}

export async function unpackReply({ blob, isGzip }: PackedReply): Promise<UnpackedReply> {
  let size = 0;
  const stream = isGzip ? blob.stream().pipeThrough(new DecompressionStream('gzip')) : blob.stream();
  const text = await bodyText(new Response(stream), ({ length }) => {
    size += length;
  });
  return { size, reply: JSON.parse(text) };
}
