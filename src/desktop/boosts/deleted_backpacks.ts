import type { ActionData, GameStatus } from '../../bridges/game_contract';
import { byId } from '../../shared/dom/elements';
import { setLine } from '../../shared/dom/status_text';

type DeletedBackpacks = NonNullable<GameStatus['deleted_backpack']>;

const NAMED = 4;

/** What the game keeps of emptied backpacks; the empty text when that is nothing. */
export function describeDeletedBackpacks(memory: DeletedBackpacks): string {
  const players = memory.players ?? [];
  // An older mod counts 0 beside a filled list.
  const count = memory.player_count || players.length;
  if (!count) return '';
  const names = players
    .slice(0, NAMED)
    .map(({ name, index, count: items }) => `${name || `P${Number(index ?? 0) + 1}`} (${items ?? 0})`);
  const who = names.length ? ` — ${names.join(', ')}` : '';
  return `Deleted backpack memory: ${memory.item_count ?? 0} item(s) from ${count} player(s)${who}.`;
}

/** Shows whose deleted items the game can give back. */
export function applyDeletedBackpackFromStatus(status: GameStatus | ActionData): void {
  const memory = status.deleted_backpack as DeletedBackpacks | null | undefined;
  if (!memory) return;
  const kept = describeDeletedBackpacks(memory);
  const line = byId('deletedBackpackStatus');
  setLine(line, kept || 'Deleted backpack memory empty.', kept ? 'warning' : 'ok');
}
