/*
 * Sends one request to the desktop gateway and sorts its outcome into three: a reply, a plain
 * error, or `MaybeDone` when the work may have been carried out although no answer arrived. That
 * distinction matters for submissions, where a blind retry could create a duplicate.
 */
import { gaveUpWaiting } from '../../bridges/game_contract';
import { MaybeDone } from '../../shared/outcome';
import { textOf } from '../../shared/text';
import { GATEWAY_PORT, gatewayBase } from '../connection/record';
import { state } from '../state';

const LIMIT_MS = 90_000;
const TIMED_OUT = 'Timed out. For submission, check RYX before retrying to avoid a duplicate.';

/**
 * Has the desktop app prepare or submit a code. This goes straight to its gateway, whichever port the phone
 * is paired with, and never over the relay. Rejects with a sentence for the user.
 */
export async function desktopTool<Reply>(
  route: 'prepare' | 'submit',
  payload: object,
  typedCode: string,
): Promise<Reply> {
  const { address, pairingCode, remote } = state.connection;
  if (remote)
    throw new Error(
      'The remote link can’t do this. In the PC’s own network, scan the desktop gateway’s pairing QR first.',
    );
  const base = gatewayBase({ address, port: GATEWAY_PORT });
  // A code typed for this request takes precedence over the one stored with the connection.
  const code = typedCode || textOf(pairingCode);
  if (!base || !code)
    throw new Error('Enter the PC address in Connection Settings and the desktop gateway pairing code here.');
  // One limit of 90 seconds covers both the request and the reading of its body.
  const signal = AbortSignal.timeout(LIMIT_MS);
  let response: Response;
  let reply: (Reply & { ok?: unknown; message?: string }) | null;
  try {
    response = await fetch(`${base}/mobile/ryx/${route}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'X-QELT-Pairing-Code': code },
      body: JSON.stringify(payload),
      signal,
    });
    // Inside the `try`, since an unreadable body also leaves open whether the desktop did the
    // work.
    reply = await response.json();
  } catch {
    throw new MaybeDone(
      signal.aborted
        ? TIMED_OUT
        : 'No answer from the desktop gateway. For submission, check RYX before retrying to avoid a duplicate.',
    );
  }
  if (gaveUpWaiting(response.status)) throw new MaybeDone(TIMED_OUT);
  // Even a successful HTTP status counts as failure unless the body says `ok: true`.
  if (!response.ok || reply?.ok !== true) throw new Error(reply?.message || 'Desktop service failed.');
  return reply;
}
