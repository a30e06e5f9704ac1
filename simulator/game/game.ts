/** The running game: its party, their belongings, and everything that actions change. */
export class Game {}
