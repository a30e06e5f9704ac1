import type { GameStatus } from '../../bridges/game_contract';

/** The game as the status loop last saw it, and long work in it, which is followed more closely while it runs. */
export const statusState = {
  bridgeOnline: false,
  /** Nobody answered the last reading: on a phone, the way to the PC may be broken. Whether the game runs is unknown. */
  appSilent: false,
  /** The game has loaded far enough to take settings. */
  snapshotReady: false,
  bridgeDiagnostics: {} as NonNullable<GameStatus['diagnostics']>,
  bridgeStatusPollInFlight: false,
  /** Readings since the watched delivery was last active. */
  serialDeliveryIdlePolls: 0,
  challengeStatusWatch: false,
  itempoolStatusWatch: false,
  hoardRunning: false,
};
