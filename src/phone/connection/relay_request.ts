import { open, type RelayEnvelope, replyContext, requestContext, seal } from '../../bridges/relay_envelope';
import { addressOf } from '../../shared/addresses';
import { NotSent } from '../../shared/outcome';
import { errorText } from '../../shared/text';
import type { RelayPairing } from './record';
import type { GatewayReply } from './replies';

/** The relay's whole address, which a remote pairing must name letter for letter. */
const relayEndpoint = () => {
  const set = addressOf('relay');
  return URL.canParse(set) ? set : new URL(set, location.href).href;
};

const ROUTES = ['/status', '/action', '/quick_menu', '/mobile/bookmarks', '/desktop'];
/**
 * The relay holds a request until the PC fetches it, so no wait is shorter than this, unless the request must not arrive
 * later (`longestMs`).
 */
export const SHORTEST_WAIT_MS = 40_000;
const FAILED = 'Remote connection failed';

/** A reply came, and can't be used: it is too long, damaged or another request's. */
export class BadReply extends Error {}

const isSecret = (value: unknown): value is string =>
  typeof value === 'string' && /^[0-9a-f]{64}$/.test(value);

/** The pairing in a scanned or saved record. Throws unless it names our own relay: the token is sent there. */
export function validateRelayPairing({
  v,
  relay,
  room,
  token,
  key,
}: Partial<Record<keyof RelayPairing, unknown>>): RelayPairing {
  if (v !== 3 || relay !== relayEndpoint() || !isSecret(room) || !isSecret(token) || !isSecret(key))
    throw new NotSent('Invalid remote pairing QR.');
  return { v, relay, room, token, key, name: 'Varnokit Remote AFK' };
}

/** Sends a sealed request to the PC by way of the relay, once, and answers the PC's reply to this very request. */
export async function relayRequest<Body>(
  saved: RelayPairing,
  route: string,
  {
    payload = null,
    timeoutMs = 0,
    longestMs = Number.POSITIVE_INFINITY,
  }: { payload?: unknown; timeoutMs?: number; longestMs?: number } = {},
): Promise<GatewayReply<Body>> {
  const pairing = validateRelayPairing(saved);
  if (!ROUTES.includes(route)) throw new NotSent('This feature requires a local desktop gateway connection.');
  if (!crypto.subtle)
    throw new NotSent('This browser encrypts nothing for this page, so the relay can’t be used.');
  const { room, key } = pairing;
  const id = crypto.randomUUID();
  const packet = await seal(key, { id, time: Date.now(), route, payload }, requestContext(room));
  const answer = await exchange(pairing, packet, Math.min(Math.max(SHORTEST_WAIT_MS, timeoutMs), longestMs));
  const reply = (await open(key, answer, replyContext(room)).catch((error) => {
    // The browser has no words of its own for a packet that was changed on the way.
    throw new BadReply(error instanceof DOMException ? 'Invalid encrypted reply' : errorText(error));
  })) as { id?: unknown; result?: Partial<GatewayReply<Body>> } | null;
  if (reply?.id !== id) throw new BadReply('Reply does not match this request');
  const { ok, status = 0, data } = reply.result ?? {};
  return { ok: ok === true, status, data: data ?? ({} as GatewayReply<Body>['data']) };
}

async function exchange(
  { relay, room, token }: RelayPairing,
  packet: RelayEnvelope,
  timeoutMs: number,
): Promise<Partial<RelayEnvelope> | null> {
  const signal = AbortSignal.timeout(timeoutMs);
  let response: Response;
  let body: (Partial<RelayEnvelope> & { message?: string }) | null;
  try {
    response = await fetch(`${relay.replace(/\/$/, '')}/room/${room}/request`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify(packet),
      signal,
    });
    body = await response.json();
  } catch {
    throw new Error(signal.aborted ? 'Remote request timed out. Check status before retrying.' : FAILED);
  }
  if (!response.ok) throw new Error(body?.message || FAILED);
  return body;
}
