import type { GameStatus } from '../../bridges/game_contract';
import { after } from '../operations';

let last: GameStatus = {};

/** What the game reported last; empty before its first report. */
export const lastStatus = () => last;

/** Keeps every report of the game from now on. */
export function keepLastStatus(): void {
  after('applyStatus', (status) => {
    last = status;
  });
}
