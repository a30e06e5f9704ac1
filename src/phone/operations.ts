import type { GameStatus } from '../bridges/game_contract';

/**
 * What other features join in on or replace. Everybody calls these through this object,
 * so that a call always takes the form in force. Their own features fill them at the start.
 */
export const operations = {
  /** Takes over what the game reports. */
  applyStatus(_snapshot: GameStatus): void {},
  /** A connect has reached the PC. */
  connected(): void {},
  /** Another PC takes the place of the one so far. What the page holds of that one must not reach it. */
  otherPc(): void {},
  /** The PC has stopped answering. */
  connectionLost(): void {},
  /** The game reports its status again after it did not. */
  gameCameOnline(): void {},
  /** Shows the connection everywhere, after every change of it or of the target. */
  updateConnectionChrome(): void {},
  /** Shows a screen by name; false when there is none. */
  showScreen(_name: string, _options?: { scroll?: boolean }): boolean {
    return false;
  },
  /** The actor catalogue has been read, for the first time or anew. */
  actorsLoaded(): void {},
  /** Refills the filters of the code catalogue. */
  populateFilters(): void {},
  /** Chooses the codes that pass the filters and draws them. */
  filterCodes(): void {},
};

type Operations = typeof operations;

/**
 * Lets a feature act after an operation, with the same arguments, unless that answered false.
 * A feature that fails here keeps nobody else from their turn.
 */
export function after<Name extends keyof Operations>(
  name: Name,
  act: (...given: Parameters<Operations[Name]>) => void,
): void {
  const previous = operations[name] as (...given: Parameters<Operations[Name]>) => unknown;
  const joined = (...given: Parameters<Operations[Name]>) => {
    const result = previous(...given);
    if (result === false) return result;
    try {
      act(...given);
    } catch (error) {
      console.warn('[QELT] after', name, 'failed:', error);
    }
    return result;
  };
  operations[name] = joined as Operations[Name];
}
