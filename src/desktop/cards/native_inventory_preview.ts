import { errorText } from '../../shared/text';
import type { ItemCardEntry } from './card_entry';

type Widget = Record<string, string | number>;
type Preview = (
  serial: string,
  expanded: false,
) => Promise<{ ok?: boolean; message?: string; widget?: Widget }>;

const WORKERS = 8;

/** What the running game's card says of an item, or why it says nothing. */
async function gameFacts(serial: string, preview: Preview): Promise<Record<string, unknown>> {
  try {
    const { ok, message, widget } = (await preview(serial, false)) ?? {};
    if (!ok || !widget) throw new Error(message || 'Game card unavailable');
    return {
      display_name: widget.Name,
      item_type: widget.WhiteHeader,
      rarity: widget.RarityLoc,
      manufacturer: widget.ManufacturerName,
      native_widget: widget,
      native_level_text: widget.Level,
      native_preview_error: undefined,
      meta_source: 'native_game',
      name_status: 'complete',
    };
  } catch (error) {
    return {
      display_name: 'Card unavailable',
      native_widget: null,
      native_preview_error: errorText(error),
      name_status: 'unverified',
    };
  }
}

/** Copies of the entries, named by the game's cards. Each serial is asked for once, and eight at a time. */
async function enrich<Entry extends ItemCardEntry>(
  entries: readonly Entry[],
  preview: Preview,
  progress?: (completed: number, total: number) => void,
): Promise<Entry[]> {
  const named = [...entries];
  const asked = new Map<string, ReturnType<typeof gameFacts>>();
  const cursor = entries.entries();
  let completed = 0;
  const work = async () => {
    for (const [at, entry] of cursor) {
      const { serial } = entry;
      if (serial) {
        if (!asked.has(serial)) asked.set(serial, gameFacts(serial, preview));
        named[at] = { ...entry, ...(await asked.get(serial)) };
      }
      completed++;
      progress?.(completed, entries.length);
    }
  };
  await Promise.all(Array.from({ length: Math.min(WORKERS, entries.length) }, work));
  return named;
}

/** Naming whole lists by the game's cards, for hosts. */
export const QELTNativeInventoryPreview = { enrich };
