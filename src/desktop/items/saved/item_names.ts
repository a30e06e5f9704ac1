import { callHost } from '../../../bridges/desktop_contract';
import { LONGEST_SERIAL } from '../../../shared/serial_text';
import { textOf } from '../../../shared/text';
import { resolveOfflineCardMap } from '../../cards/offline_cards';
import { state } from '../../state';

/** The names of these items by serial, from the catalogue or else from the game's data; some may stay unknown. */
export async function findItemNames(serials: readonly string[]): Promise<Map<string, string>> {
  const unnamed = new Set(serials);
  const names = new Map<string, string>();
  const offer = (serial: string, name: unknown) => {
    if (textOf(name) && unnamed.delete(serial)) names.set(serial, textOf(name));
  };
  const rows = state.bl4Entries.length ? state.bl4Entries : (await callHost('loadBl4Catalog')).entries;
  if (Array.isArray(rows)) for (const row of rows) offer(textOf(row?.serial), row?.name);
  const cards = await resolveOfflineCardMap([...unnamed].filter(({ length }) => length <= LONGEST_SERIAL));
  for (const [serial, card] of cards) if (card.meta_ok) offer(serial, card.display_name);
  return names;
}
