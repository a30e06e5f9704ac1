import type { GameStatus } from '../../../src/bridges/game_contract';
import type { Game } from '../game';
import { type Item, itemEntry } from '../items';
import type { Player } from '../players';
import { finishDeliveries } from './deliveries';
import {
  type Action,
  addressed,
  checkPassword,
  done,
  type Family,
  hostPlayer,
  list,
  type Payload,
  Refusal,
  remembered,
  selectedPlayer,
} from './table';

/** What an emptied backpack held; the game keeps it until it is given back or forgotten. */
const emptiedOf = remembered(() => new Map<Player, Item[]>());

function equippedRows({ equipped }: Player): Record<string, unknown>[] {
  return equipped.flatMap((item, slot) => (item ? [{ ...itemEntry(item), origin: 'equipped', slot }] : []));
}

function backpackRows({ backpack }: Player): Record<string, unknown>[] {
  return backpack.map((item, at) => ({ ...itemEntry(item), origin: 'backpack', backpack_index: at }));
}

async function readPlayer(game: Game, payload: Payload): Promise<Player> {
  const player = addressed(game, payload);
  await game.clock.wait(300);
  finishDeliveries(game);
  return player;
}

const readList =
  (what: string, rows: (player: Player) => unknown[]): Action =>
  async (game, payload) => {
    const player = await readPlayer(game, payload);
    const entries = rows(player);
    return done(`${player.name}: ${entries.length} ${what}.`, {
      reading: player.name,
      selected_player: player.name,
      selected_player_index: player.index,
      read_serials: { entries },
    });
  };

/** Anybody's backpack but the host's is guarded by the action password. */
function guarded(game: Game, payload: Payload): Player {
  const player = selectedPlayer(game);
  const target = `${player.index}|${player.name}`;
  if (player === game.host) return player;
  checkPassword(game, payload.backpack_password, { backpack_target: target });
  if (payload.backpack_expected_target !== target)
    throw new Refusal('The named player changed meanwhile. Nothing was removed.');
  return player;
}

function emptiedReport(game: Game): Pick<GameStatus, 'deleted_backpack'> {
  const players = [...emptiedOf(game)].map(([{ name, index }, items]) => ({
    name,
    index,
    count: items.length,
  }));
  const item_count = players.reduce((sum, { count }) => sum + count, 0);
  return { deleted_backpack: { player_count: players.length, item_count, players } };
}

function dropAll(player: Player) {
  const count = player.backpack.length;
  player.backpack = [];
  return done(`${player.name} dropped ${count} item(s).`);
}

/** What the players carry and wear, and emptying it. */
export const inventory: Family = {
  menu: { chaos_drop_backpack: 'Drop My Backpack' },
  actions: {
    async read_inventory(game, payload) {
      const player = await readPlayer(game, payload);
      const equipped = equippedRows(player);
      const backpack = backpackRows(player);
      return done(`${player.name}: ${equipped.length} equipped, ${backpack.length} in the backpack.`, {
        reading: player.name,
        inventory: { equipped, backpack, truncated: false },
      });
    },
    read_equipped_serials: readList('equipped', equippedRows),
    read_backpack_serials: readList('in the backpack', backpackRows),
    chaos_drop_backpack: (game) => dropAll(hostPlayer(game)),
    chaos_drop_backpack_targeted: (game, payload) => dropAll(guarded(game, payload)),
    chaos_empty_backpack(game, payload) {
      const player = guarded(game, payload);
      finishDeliveries(game);
      const serials = new Set(list(payload.serials));
      const listed = (item: Item | undefined) => item !== undefined && serials.has(item.serial);
      const removed = [...player.equipped, ...player.backpack].filter(listed) as Item[];
      player.equipped = player.equipped.map((item) => (listed(item) ? undefined : item));
      player.backpack = player.backpack.filter((item) => !listed(item));
      if (removed.length) emptiedOf(game).set(player, [...(emptiedOf(game).get(player) ?? []), ...removed]);
      return done(`${removed.length} item(s) of ${player.name} were deleted.`, {
        serials: removed.map(({ serial }) => serial),
        ...emptiedReport(game),
      });
    },
    chaos_undo_empty_backpack(game) {
      const player = selectedPlayer(game);
      const items = emptiedOf(game).get(player);
      if (!items) throw new Refusal(`Nothing of ${player.name} is remembered.`, emptiedReport(game));
      player.backpack.push(...items);
      emptiedOf(game).delete(player);
      return done(`${player.name} has ${items.length} item(s) back.`, emptiedReport(game));
    },
    chaos_clear_empty_backpack_memory(game) {
      emptiedOf(game).clear();
      return done('Deleted backpacks are forgotten.', emptiedReport(game));
    },
  },
  status: emptiedReport,
};
