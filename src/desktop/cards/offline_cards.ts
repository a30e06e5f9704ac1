import { type CatalogEntry, callHost, hostOffers } from '../../bridges/desktop_contract';
import { textOf } from '../../shared/text';
import { appendActivity } from '../shell/activity';
import type { CardFacts, ItemCardEntry } from './card_entry';
import {
  applyOfflineCardToCatalogEntry,
  applyOfflineCardToInventoryEntry,
  type OfflineItemCard,
} from './card_facts';

/** The host takes no more serials in one call. */
const CHUNK = 40;

const askable = (serials: readonly unknown[]) => [
  ...new Set(serials.map(textOf).filter((serial) => serial.startsWith('@U'))),
];

/** The host's facts of these items, by serial. What could not be had is missing, and noted in the log. */
export async function resolveOfflineCardMap(
  serials: readonly unknown[],
): Promise<Map<string, OfflineItemCard>> {
  const cards = new Map<string, OfflineItemCard>();
  const wanted = hostOffers('serialCardResolve') ? askable(serials) : [];
  for (let start = 0; start < wanted.length; start += CHUNK) {
    const chunk = wanted.slice(start, start + CHUNK);
    const reply = await callHost('serialCardResolve', { serials: chunk, clearCache: start === 0 });
    if (!reply.ok) {
      const how = reply.failure === 'unanswered' ? 'threw' : 'chunk failed';
      appendActivity(`Inventory: serialCardResolve ${how}: ${reply.message || 'no result'}`);
    }
    for (const [at, asked] of chunk.entries()) {
      const row = reply.cards?.[at];
      if (!row?.ok || !row.card) continue;
      cards.set(asked, row.card);
      // The host may write the same item's serial in another way.
      if (row.serial) cards.set(row.serial, row.card);
    }
  }
  return cards;
}

/** Inventory rows with their facts. A host whose game draws the cards is asked nothing. */
export async function enrichInventoryEntriesOffline<Row extends ItemCardEntry>(rows: Row[]): Promise<Row[]> {
  if (hostOffers('nativeItemPreview') || !hostOffers('serialCardResolve')) return rows;
  const serials = rows.map(({ serial }) => textOf(serial));
  const cards = await resolveOfflineCardMap(serials);
  if (!cards.size) {
    if (askable(serials).length)
      appendActivity('Inventory: offline card resolve returned 0 cards (IPC/decode miss).');
    return rows;
  }
  const applied = serials.filter((serial) => cards.has(serial)).length;
  appendActivity(`Inventory: offline card resolve applied ${applied}/${rows.length} (map ${cards.size}).`);
  return rows.map((row, at) => applyOfflineCardToInventoryEntry(row, cards.get(serials[at]!)));
}

/** Catalogue rows with their facts, in the same order; a row without any is the one passed in. */
export async function enrichBl4EntriesOffline<Row extends CatalogEntry>(
  rows: readonly Row[],
): Promise<(Row & CardFacts)[]> {
  const serials = rows.map((row) => textOf(row.serial || row.base85 || row.code));
  const cards = await resolveOfflineCardMap(serials);
  return rows.map((row, at) => applyOfflineCardToCatalogEntry(row, cards.get(serials[at]!)));
}
