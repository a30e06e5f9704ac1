import type { ActionId, GameStatus, Payload } from '../../../src/bridges/game_contract';
import type { Game } from '../game';
import type { Player } from '../players';

export type { Payload };

/** A table by the ids under which the pages send actions. */
export type ByAction<T> = Partial<Record<ActionId, T>>;

/** What the game answers; each action adds what its callers read. */
export interface Reply {
  ok: boolean;
  message: string;
  [field: string]: unknown;
}

/** Does one thing in the game. Throws `Refusal` when it can't be done. */
export type Action = (game: Game, payload: Payload) => Reply | Promise<Reply>;

/** Actions that belong together, with what the game reports about them. */
export interface Family {
  actions: ByAction<Action>;
  /** This family's part of the record that the pages read every few seconds. */
  status?: (game: Game) => GameStatus;
  /** Which of the actions the in-game quick menu can hold, with their labels there. */
  menu?: ByAction<string>;
  /** An old game-side mod doesn't report this family. */
  recent?: boolean;
}

/** A command that the game understood and turns down, with what it answers. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly fields: Payload = {},
  ) {
    super(message);
  }
}

export function done(message: string, fields: Payload = {}): Reply {
  return { ok: true, message, ...fields };
}

/** What a family remembers of each game, made when it is first asked for. */
export const remembered = <T>(create: () => T) => keptWith<Game, T>(create);

/** What a family remembers of each player. */
export const ofEachPlayer = <T>(create: () => T) => keptWith<Player, T>(create);

function keptWith<Owner extends object, T>(create: () => T): (owner: Owner) => T {
  const all = new WeakMap<Owner, T>();
  return (owner) => {
    if (!all.has(owner)) all.set(owner, create());
    return all.get(owner)!;
  };
}

/** Actions that differ in one value only, from a table of id and value. */
export function each<T>(table: ByAction<T>, action: (value: T) => Action): ByAction<Action> {
  return Object.fromEntries(Object.entries(table).map(([id, value]) => [id, action(value)]));
}

/** The player whom a command addresses: the one its payload names, else the selected one. */
export function addressed(game: Game, payload: Payload): Player {
  const target = text(payload.target_player);
  if (!target) return selectedPlayer(game);
  const player = game.find(target);
  if (!player) throw new Refusal(`${target} is not in the party.`);
  return player;
}

/** The selected player, for commands that take no name: they reach him whatever their payload says. */
export function selectedPlayer({ selected }: Game): Player {
  if (!selected) throw new Refusal('Select a player first.');
  return selected;
}

/** The host, for commands that can't do without one. */
export function hostPlayer({ host }: Game): Player {
  if (!host) throw new Refusal('The party is empty.');
  return host;
}

/** The players of a scope; pages say "others" or "nonhost" for everybody but the host. */
export function playersOf(game: Game, scope: unknown, payload: Payload = {}): Player[] {
  const others = game.party.filter((player) => player !== game.host);
  const scopes: Record<string, () => Player[]> = {
    local: () => (game.host ? [game.host] : []),
    all: () => game.party,
    others: () => others,
    nonhost: () => others,
    selected: () => [addressed(game, payload)],
  };
  const name = text(scope) || 'local';
  if (!Object.hasOwn(scopes, name)) throw new Refusal(`Unknown scope: ${name}.`);
  const players = scopes[name]!();
  if (!players.length) throw new Refusal('There is nobody in the party whom this could reach.');
  return players;
}

export const names = (players: readonly Player[]) => players.map(({ name }) => name).join(', ');

/** A number of a payload within its bounds, or the given one when it is missing or none. */
export function number(value: unknown, low: number, high: number, missing = low): number {
  const given = value === null || value === undefined || value === '' ? Number.NaN : Number(value);
  return Number.isFinite(given) ? Math.min(high, Math.max(low, given)) : missing;
}

export function whole(value: unknown, low: number, high: number, missing = low): number {
  return Math.trunc(number(value, low, high, missing));
}

export function text(value: unknown): string {
  return typeof value === 'string' ? value.trim() : typeof value === 'number' ? String(value) : '';
}

export function list(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

export const onOff = (on: boolean) => (on ? 'on' : 'off');

/** Lets a risky command pass with the action password; without one the game asks for it. */
export function checkPassword(game: Game, typed: unknown, question: Payload): void {
  if (typed === undefined)
    throw new Refusal('Enter the action password.', { password_required: true, ...question });
  if (text(typed) !== game.password) throw new Refusal('The action password is wrong.');
}

/** More items than this at once need the action password. */
const FREE_ITEMS = 70;

export function checkBulkLoot(game: Game, items: number, { bulk_loot_password }: Payload): void {
  if (items > FREE_ITEMS) checkPassword(game, bulk_loot_password, { password_kind: 'bulk_loot' });
}
