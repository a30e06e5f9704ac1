import { Faults } from './faults';
import { Game } from './game/game';
import { RequestLog } from './log';

/** What the doors of one simulated PC share: one game, one folder of documents, its faults and its log. */
export class Pc {
  readonly game = new Game();
  readonly faults = new Faults();
  readonly log = new RequestLog();

  /** `folder` keeps the PC's documents and survives a restart; `url` is the address of the pages. */
  constructor(
    readonly folder: string,
    readonly url: string,
  ) {}
}
