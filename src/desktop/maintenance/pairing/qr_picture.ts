import { callHost } from '../../../bridges/desktop_contract';

/** A QR code's image address, if there is one, and what the image says in words. */
export interface QrPicture {
  src?: string;
  alt: string;
}

/** Has the host draw a QR code. */
export async function makeQr(
  text: string,
  words: { shown: string; missing: string; failed: string },
): Promise<QrPicture> {
  const reply = await callHost('mobileGatewayMakeQr', text);
  if (reply.ok && reply.dataUrl) return { src: reply.dataUrl, alt: words.shown };
  return { alt: !reply.ok && reply.failure === 'missing' ? words.missing : reply.message || words.failed };
}

/** Shows a code, or the reason why there is none. An old code never stays. */
export function showQr(image: HTMLImageElement, { src, alt }: QrPicture): void {
  if (src) image.src = src;
  else image.removeAttribute('src');
  image.alt = alt;
}
