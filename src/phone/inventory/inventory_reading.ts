import type { ActionData, ActionId } from '../../bridges/game_contract';
import { textOf } from '../../shared/text';
import { type Belongings, belongingsIn, serialEntries } from './inventory_model';

/** Sends one reading command for the target player. */
type Ask = (action: ActionId) => Promise<{ ok: boolean; data: ActionData }>;

export type ReadingMode = 'all' | keyof Belongings;

export interface Reading extends Belongings {
  message: string;
  /** The game refused some of it. */
  partial: boolean;
}

const HALVES = {
  equipped: { action: 'read_equipped_serials', failure: 'Equipped read failed.' },
  backpack: { action: 'read_backpack_serials', failure: 'Backpack read failed.' },
} as const;

/** Reads what a player has. Rejects with a sentence for the user when the game tells nothing of it. */
export function readInventory(mode: ReadingMode, send: Ask): Promise<Reading> {
  const ask: Ask = async (action) => {
    const reply = await send(action);
    if (!reply.data.queued) return reply;
    throw new Error(textOf(reply.data.message) || 'Inventory still queued — unpause in-game, then retry.');
  };
  return mode === 'all' ? readAll(ask) : readHalf(mode, ask);
}

async function readHalf(half: keyof Belongings, ask: Ask): Promise<Reading> {
  const { action, failure } = HALVES[half];
  const { ok, data } = await ask(action);
  const message = textOf(data.message);
  if (!ok && !data.read_serials) throw new Error(message || failure);
  const entries = serialEntries(data);
  return {
    ...belongingsIn(data, { [half]: entries }),
    message: message || (half === 'equipped' ? `Equipped: ${entries.length}` : `Backpack: ${entries.length}`),
    partial: !ok,
  };
}

async function readAll(ask: Ask): Promise<Reading> {
  const { ok, data } = await ask('read_inventory');
  const message = textOf(data.message);
  if (ok ? !data.inventory : /unknown (quick menu )?action/i.test(message)) return readOlderGame(ask);
  const belongings = belongingsIn(data);
  const [worn, carried] = [belongings.equipped.length, belongings.backpack.length];
  if (!ok && !worn && !carried) throw new Error(message || 'Inventory refresh failed.');
  return {
    ...belongings,
    message: message || `Inventory: ${worn} equipped, ${carried} backpack.`,
    partial: !ok,
  };
}

/** An older game reads the two halves apart. One of them is worth showing; none is no empty inventory. */
async function readOlderGame(ask: Ask): Promise<Reading> {
  const belongings: Belongings = { equipped: [], backpack: [] };
  const problems: string[] = [];
  for (const half of ['equipped', 'backpack'] as const) {
    const { ok, data } = await ask(HALVES[half].action);
    belongings[half] = serialEntries(data);
    if (!ok && !belongings[half].length) problems.push(textOf(data.message) || HALVES[half].failure);
  }
  if (problems.length === 2) throw new Error(problems[0]);
  const [worn, carried] = [belongings.equipped.length, belongings.backpack.length];
  const message = [`Inventory: ${worn} equipped, ${carried} backpack (legacy read).`, ...problems].join(' ');
  return { ...belongings, message, partial: problems.length > 0 };
}
