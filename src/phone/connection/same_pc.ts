import { OTHER_PC } from '../../bridges/rpc/transport';
import { NotSent } from '../../shared/outcome';
import { state } from '../state';

/** Counts how often the user has left a PC. */
let partings = 0;

/** The user has disconnected, or goes to another PC: nothing that was begun goes on. */
export function leavePc(): void {
  partings++;
}

/**
 * Answers a function that tells whether this is still the same PC. It is after a break of the line, and at whichever of
 * its addresses it is found again.
 */
export function watchPc(): () => boolean {
  const { id } = state.connection;
  const before = partings;
  return () => id === state.connection.id && before === partings;
}

/** Answers a check that throws once the phone has left the PC. Work of several steps makes it after each wait. */
export function stayConnected(): () => void {
  const isSamePc = watchPc();
  return () => {
    if (!isSamePc()) throw new NotSent(OTHER_PC);
  };
}
