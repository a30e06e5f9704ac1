import { type PackedReply, unpackReply } from './packed_reply';

/** Answers nothing for what can't be unpacked: the page then tries it, and hears why. */
self.onmessage = async ({ data }: MessageEvent<PackedReply>) => {
  self.postMessage(await unpackReply(data).catch(() => null));
};
