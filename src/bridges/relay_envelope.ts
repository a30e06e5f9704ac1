import { fromBase64, toBase64 } from '../shared/platform/bytes';

/** A sealed packet: only the phone and its PC can read it, not the relay between them. */
export interface RelayEnvelope {
  iv: string;
  data: string;
}

/** Longer replies are refused before anything is decoded. */
const LONGEST_DATA = 3 * 1024 * 1024;
const IV_BYTES = 12;

/** What a packet is bound to: its room and its direction, so that none can be played back the other way. */
export const requestContext = (room: string) => `${room}:phone-to-pc`;
export const replyContext = (room: string) => `${room}:pc-to-phone`;

function importKey(key: string): Promise<CryptoKey> {
  if (!/^[0-9a-f]{64}$/.test(key)) throw new Error('Invalid pairing key');
  const bytes = Uint8Array.from(key.match(/../g)!, (byte) => Number.parseInt(byte, 16));
  return crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, ['encrypt', 'decrypt']);
}

const cipher = (iv: Uint8Array<ArrayBuffer>, context: string) => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(context),
});

export async function seal(key: string, value: unknown, context: string): Promise<RelayEnvelope> {
  const secret = await importKey(key);
  const iv = crypto.getRandomValues(new Uint8Array(IV_BYTES));
  const text = new TextEncoder().encode(JSON.stringify(value));
  const data = await crypto.subtle.encrypt(cipher(iv, context), secret, text);
  return { iv: toBase64(iv), data: toBase64(new Uint8Array(data)) };
}

/** What a packet holds. Rejects for a damaged or foreign one, and for one that was made for another direction. */
export async function open(
  key: string,
  packet: Partial<RelayEnvelope> | null,
  context: string,
): Promise<unknown> {
  const { iv, data } = packet ?? {};
  if (typeof data !== 'string' || data.length > LONGEST_DATA) throw new Error('Invalid encrypted reply');
  const start = fromBase64(String(iv));
  if (start.length !== IV_BYTES) throw new Error('Invalid nonce');
  const secret = await importKey(key);
  const text = await crypto.subtle.decrypt(cipher(start, context), secret, fromBase64(data));
  return JSON.parse(new TextDecoder().decode(text));
}
