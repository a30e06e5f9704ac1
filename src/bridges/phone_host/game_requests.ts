import type { BridgeRequest } from '../desktop_contract';
import { callPc, type MobileDesktopBridge } from '../phone_bridge';
import type { StatusAnswer, StatusTexts } from './status_texts';

const FRESH_MS = 5000;

/**
 * Makes the phone's `bridgeRequest`. The tools ask for the game's status all the time, so a read is shared by
 * all who wait for it and then held for their status loop: for a few seconds, or while the tools are out of sight.
 */
export function gameRequests(
  phone: Pick<MobileDesktopBridge, 'call' | 'isOpen'>,
  texts: StatusTexts,
): (request: BridgeRequest) => Promise<unknown> {
  let held: StatusAnswer | undefined;
  let freshUntil = 0;
  let reading: { after: number; answer: Promise<StatusAnswer> } | undefined;
  /** Counts the beginnings and ends of commands: a status that was read across one is old when it arrives. */
  let changes = 0;

  const outdate = () => {
    changes++;
    freshUntil = 0;
  };

  const read = async (request: BridgeRequest) => {
    const before = changes;
    // A page that may not compute digests could not check the texts, and asks for the status whole.
    const mobileStatusHashes = crypto.subtle ? await texts.hashes() : undefined;
    held = await texts.hydrateStatus(
      await callPc(phone, 'bridgeRequest', { ...request, mobileStatusHashes }),
    );
    if (changes === before) freshUntil = performance.now() + FRESH_MS;
    return held;
  };

  return async (request) => {
    const { method = 'GET', path, timeoutMs } = request;
    if (method !== 'GET' || path !== '/status') {
      outdate();
      return callPc(phone, 'bridgeRequest', request).finally(outdate);
    }
    // Who sets a limit waits for the game as it is now: until it selects a player, or to see who is there to be served.
    const takesHeld = timeoutMs === undefined && (!phone.isOpen() || performance.now() < freshUntil);
    if (held && takesHeld) return held;
    // Who asks after a command wants to see what it did, which a read from before it can't tell.
    if (reading && reading.after !== changes) await Promise.allSettled([reading.answer]);
    reading ??= {
      after: changes,
      answer: read(request).finally(() => {
        reading = undefined;
      }),
    };
    return reading.answer;
  };
}
