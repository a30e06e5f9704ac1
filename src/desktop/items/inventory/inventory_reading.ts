import type { InventoryEntry } from '../../../bridges/desktop_contract';
import type { ActionData, ActionReply } from '../../../bridges/game_contract';
import { textOf } from '../../../shared/text';
import { actionSucceeded, resultMessage, unwrapActionData } from '../../shell/replies';
import { serialsOf } from './inventory_model';

/** What a player wears and carries. */
export interface Inventory {
  equipped: InventoryEntry[];
  backpack: InventoryEntry[];
  /** The game left out some of the backpack. */
  truncated: boolean;
}

export interface InventoryReading extends Inventory {
  /** Whether this is a reading at all: not refused, not lost and not still waiting for its turn. */
  ok: boolean;
  /** The game reads later; nothing is known yet. */
  queued: boolean;
  /** Why not everything that is worn and carried could be read; empty when it could. */
  problem: string;
  message: string;
  /** Whose inventory it is, in the game's words. */
  reading: string;
}

const NO_REASON = 'The game gave no reason.';

/** The rows of a list from outside; what is no list has none. */
export const entriesIn = (value: unknown): InventoryEntry[] =>
  Array.isArray(value) ? value.filter((row) => row && typeof row === 'object') : [];

/** The message of a reply; one without any has none, not its own text as JSON. */
export const messageOf = (reply: ActionReply) =>
  textOf(unwrapActionData(reply).message) || textOf(reply.message) ? resultMessage(reply) : '';

/** Reads the reply to `read_inventory`. */
export function readingOf(reply: ActionReply): InventoryReading {
  const data = unwrapActionData(reply);
  const block = (data.inventory ?? {}) as Partial<Inventory>;
  const [equipped, backpack] = [entriesIn(block.equipped), entriesIn(block.backpack)];
  const queued = data.queued === true;
  const ok =
    !queued && data.ok !== false && (actionSucceeded(reply) || equipped.length + backpack.length > 0);
  const message = messageOf(reply);
  return {
    ok,
    queued,
    problem: ok ? '' : message || NO_REASON,
    equipped,
    backpack,
    truncated: block.truncated === true,
    message,
    reading: textOf(data.reading),
  };
}

/** Whether the game is of an older build that reads what is worn and what is carried apart. */
export function needsOlderReads(reply: ActionReply): boolean {
  if (reply.unanswered || unwrapActionData(reply).queued === true) return false;
  if (/unknown (quick menu )?action/i.test(messageOf(reply))) return true;
  const { ok, equipped, backpack } = readingOf(reply);
  const inventory = unwrapActionData(reply).inventory;
  return !inventory || typeof inventory !== 'object' || (!ok && equipped.length + backpack.length === 0);
}

const rowsOf = (data: ActionData) => {
  const read = data.read_serials as { entries?: unknown } | undefined;
  return entriesIn(Array.isArray(read?.entries) ? read.entries : data.entries);
};

const isWorn = ({ origin, slot }: InventoryEntry) =>
  origin === 'equipped' ||
  origin === 'active_weapon' ||
  (typeof slot === 'number' && slot >= 0 && slot <= 64);

/** Joins the replies to `read_equipped_serials` and `read_backpack_serials` of an older game. */
export function mergeOlderReads(worn: ActionReply, carried: ActionReply): InventoryReading {
  const data = [worn, carried].map(unwrapActionData);
  const queued = data.some((part) => part.queued === true);
  const failed = [worn, carried].find((reply) => !actionSucceeded(reply));
  const equipped = rowsOf(data[0]!).filter((row) => row.origin !== 'backpack' && isWorn(row));
  const wornSerials = new Set(equipped.map(({ serial }) => serial).filter(Boolean));
  const backpack = rowsOf(data[1]!).filter((row) => !isWorn(row) && !wornSerials.has(row.serial));
  // One of the two is worth showing.
  const ok = !queued && ([worn, carried].some(actionSucceeded) || equipped.length + backpack.length > 0);
  const reading = data.map((part) => textOf(part.reading)).find(Boolean) ?? '';
  const counts = `${equipped.length} equipped, ${backpack.length} backpack (legacy read).`;
  const message = queued
    ? 'Inventory read still queued — unpause in-game, then press Refresh Inventory again.'
    : ok
      ? `${reading || 'Inventory'}: ${counts}`
      : messageOf(worn) || messageOf(carried);
  const problem = queued ? message : failed ? messageOf(failed) || NO_REASON : '';
  return { ok, queued, problem, equipped, backpack, truncated: false, message, reading };
}

/** The serials of a reading, what is worn first, each once. */
export function backpackSerialsFromRows({ equipped, backpack }: Inventory): string[] {
  return [...new Set(serialsOf([...equipped, ...backpack]))];
}
