import { state } from '../state';
import { scheduleNextBridgeStatusPoll } from './status_loop';

/** Follows items that were just sent. They are on their way, so the next usual reading is soon enough. */
export function startSerialDeliveryProgressWatch(): void {
  state.serialDeliveryIdlePolls = 0;
  state.serialDeliveryWatch = true;
  if (!state.bridgeStatusPollInFlight) scheduleNextBridgeStatusPoll();
}

/** Follows a run that completes challenges. */
export function startChallengeStatusPoll(): void {
  state.challengeStatusWatch = true;
  scheduleNextBridgeStatusPoll(0);
}

export function stopChallengeStatusPoll(): void {
  state.challengeStatusWatch = false;
}

/** Follows a spawn of many item pools. */
export function startItempoolStatusWatch(): void {
  state.itempoolStatusWatch = true;
  scheduleNextBridgeStatusPoll(0);
}

export function stopItempoolStatusWatch(): void {
  state.itempoolStatusWatch = false;
}
