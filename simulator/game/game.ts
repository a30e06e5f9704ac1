import type { GameStatus } from '../../src/bridges/game_contract';
import type { Faults } from '../faults';
import { ACTIONS, FAMILIES, MENU } from './actions/all';
import { quickMenuOf } from './actions/quick_menu';
import { type Payload, Refusal, type Reply } from './actions/table';
import { Clock } from './clock';
import { fullParty, type Player, seatParty } from './players';
import { gameStatus } from './status';

/** A command as the game remembers it, to be repeated or pinned. */
interface Command {
  action: string;
  label: string;
  payload: Payload;
}

/** The running game: its party, their belongings, and everything that actions change. */
export class Game {
  readonly clock = new Clock();
  readonly players = fullParty();
  /** Who has not left, in the order of their seats. */
  private there = [...this.players];
  /** What the game-side mod wrote to its log. */
  readonly sdkLog: string[] = ['Qeltmod loaded.'];
  /** The player whom the game's own commands address. */
  selected: Player | undefined = this.players[0];
  map = 'World_P';
  /** How many commands wait for their turn. */
  waiting = 0;
  /** The command that has come last of those that wait. */
  private turn: Promise<unknown> = Promise.resolve();
  lastCommand: Command | undefined;
  lastDrop: Command | undefined;

  constructor(
    readonly faults: Faults,
    /** What the user types when a command asks for the action password. */
    readonly password = '1234',
  ) {}

  /** Who plays now, in party order. */
  get party(): Player[] {
    return this.players.filter((player) => player.present).sort((a, b) => a.index - b.index);
  }

  /** The host keeps the first seat. */
  get host(): Player | undefined {
    return this.party.find((player) => player === this.players[0]);
  }

  /** The player whom a target value names: "2|Ana", "2 | Ana", "Ana" or "2". Both parts must fit. */
  find(target: unknown): Player | undefined {
    const text = String(target ?? '').trim();
    const [, index, name] = /^(\d+)\s*\|\s*(.+)$/.exec(text) ?? [];
    if (name) return this.party.find((player) => player.index === Number(index) && player.name === name);
    return this.party.find((player) => player.name === text || String(player.index) === text);
  }

  /** Lets a guest come, to the last seat, or go. */
  seat(guest: Player, comes: boolean): void {
    if (this.there.includes(guest) === comes) return;
    this.there = comes ? [...this.there, guest] : this.there.filter((player) => player !== guest);
    this.settle();
  }

  async act(action: string, payload: Payload): Promise<Reply> {
    this.settle();
    const run = Object.hasOwn(ACTIONS, action) ? ACTIONS[action] : undefined;
    if (!run || (this.faults.active.has('game.old-mod') && action === 'read_inventory'))
      return { ok: false, message: `Unknown action: ${action}` };
    try {
      const reply = await run(this, payload);
      this.remember(action, payload);
      return reply;
    } catch (error) {
      if (error instanceof Refusal) return { ...error.fields, ok: false, message: error.message };
      throw error;
    }
  }

  /** Carries out a command once it has waited so many milliseconds, and no earlier than those that wait already. */
  async actLater(delay: number, action: string, payload: Payload): Promise<void> {
    this.waiting++;
    this.turn = Promise.all([this.clock.wait(delay), this.turn]);
    await this.turn;
    this.waiting--;
    await this.act(action, payload);
  }

  status(): GameStatus {
    this.settle();
    return gameStatus(this, FAMILIES);
  }

  quickMenu(): Record<string, unknown> {
    return quickMenuOf(this, MENU);
  }

  /** Brings the party up to this moment. */
  private settle(): void {
    seatParty(this.players, this.there, this.faults);
    if (!this.selected?.present) this.selected = undefined;
  }

  private remember(action: string, payload: Payload): void {
    const label = MENU[action];
    if (!label) return;
    const kept = Object.entries(payload).filter(([field]) => !field.includes('password'));
    this.lastCommand = { action, label, payload: Object.fromEntries(kept) };
    if (/^(give_serial|spawn_itempool|shiny|drop_all)/.test(action)) this.lastDrop = this.lastCommand;
  }
}
