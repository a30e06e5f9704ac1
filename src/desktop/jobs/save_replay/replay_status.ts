import type { SaveReplayStatus } from '../../../bridges/desktop_contract';

/** What the PC last said of the replay that it sets up by editing the save. */
export type ReplayStatus = SaveReplayStatus & { ok?: boolean; message?: string };

/** The save-backed replay as the page knows it. */
export const saveReplay = {
  status: { state: 'idle', active: false } as ReplayStatus,
  /** How many of the user's requests are under way. */
  pending: 0,
};

/** Whether a setup is at work on the save, which pauses everything else that changes missions. */
export const replayLocked = () => saveReplay.status.active === true;

/** The status after a reply. One that does not say whether a setup is active lifts no lock. */
export function statusAfter(held: ReplayStatus, reply: ReplayStatus): ReplayStatus {
  return typeof reply.active === 'boolean' ? reply : { ...held, ...reply };
}

/** Whether a setup came to a halt, and has to be stopped before another can start. */
export const replayNeedsAttention = ({ active, state = '' }: ReplayStatus) =>
  active === true && ['failed', 'uncertain', 'interrupted'].includes(state);

/** What the PC says of the replay, or what its state means when it says nothing. */
export function statusText(status: ReplayStatus): string {
  const { message, state, active } = status;
  if (message) return message;
  if (replayNeedsAttention(status)) return 'Replay needs attention.';
  if (state === 'ready') return 'The mission is ready.';
  return active ? 'The replay is being set up.' : 'No save-backed replay is running.';
}
