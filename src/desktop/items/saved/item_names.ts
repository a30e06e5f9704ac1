import { LONGEST_SERIAL } from '../../../shared/serial_text';
import { textOf } from '../../../shared/text';
import { resolveOfflineCardMap } from '../../cards/offline_cards';
import { state } from '../../state';
import { loadBl4Catalog } from '../catalogue/catalogue_load';

/** The names of these items by serial, from the catalogue or else from the game's data; some may stay unknown. */
export async function findItemNames(serials: readonly string[]): Promise<Map<string, string>> {
  const unnamed = new Set(serials);
  const names = new Map<string, string>();
  const offer = (serial: string, name: unknown) => {
    if (textOf(name) && unnamed.delete(serial)) names.set(serial, textOf(name));
  };
  // It is long, and whoever pastes codes one by one needs it each time.
  await loadBl4Catalog();
  for (const { serial, name } of state.bl4Entries) offer(textOf(serial), name);
  const cards = await resolveOfflineCardMap([...unnamed].filter(({ length }) => length <= LONGEST_SERIAL));
  for (const [serial, card] of cards) if (card.meta_ok) offer(serial, card.display_name);
  return names;
}
