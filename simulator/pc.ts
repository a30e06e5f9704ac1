import { Faults } from './faults';
import { Game } from './game/game';
import { RequestLog } from './log';
import { Pairing } from './pairing';

/** What the doors of one simulated PC share: one game, one folder of documents, its faults and its log. */
export class Pc {
  readonly faults = new Faults();
  readonly log = new RequestLog();
  readonly pairing: Pairing;
  /** The doors whose ports another program holds, such as the real game. */
  readonly closedDoors: { name: string; port: number }[] = [];
  game: Game;

  /** `folder` keeps the PC's documents and survives a restart; `url` is the address of the pages. */
  constructor(
    readonly folder: string,
    readonly url: string,
  ) {
    this.pairing = new Pairing(folder);
    this.game = new Game(this.faults, this.pairing.actionPassword);
  }

  /** The PC's address without the port. */
  get host(): string {
    return new URL(this.url).hostname;
  }

  /** Ends the game and starts it anew: everything that actions changed is as in the beginning. */
  restartGame(): void {
    this.game = new Game(this.faults, this.pairing.actionPassword);
    this.pairing.beginRun();
  }
}
