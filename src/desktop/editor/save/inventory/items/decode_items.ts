import { gameData } from '../../../gamedata/game_data';
import { hideVuzedActivityPill, showVuzedActivityPill } from '../../../shell/activity_pill';
import type { Inventory } from '../../text/inventory';
import { awaitsAnswer, type DecodeOutcome, decodeSerials, lineOf, serialHint } from './item_lines';
import { warmSaveEditorValidatorForList } from './validation_rows';

interface Options {
  /** Asks the service for the serials too whose lines are known. */
  all?: boolean;
  /** False once the file is closed; the work then ends. */
  isWanted(): boolean;
  /** Hears what is being done and which share of that is behind. */
  report?(text: string, share: number): void;
}

/** The serials of a file, each once. */
export const distinctSerials = (inventory: Inventory) => [
  ...new Set(inventory.items().map(({ serial }) => serial)),
];

/** Those of them that the service was not asked for yet. */
export const newSerials = (inventory: Inventory) =>
  distinctSerials(inventory).filter((serial) => lineOf(serial) === undefined);

/** Those that a dead service left over go along with the next new one: alone, they would hold up every edit. */
const serialsToAsk = (inventory: Inventory) =>
  newSerials(inventory).length > 0 ? distinctSerials(inventory).filter(awaitsAnswer) : [];

/** Decodes the items of a save or profile and judges them. Its cards follow as the answers come. */
export async function decodeItems(
  inventory: Inventory,
  { all, isWanted, report }: Options,
): Promise<DecodeOutcome> {
  const serials = all ? distinctSerials(inventory) : serialsToAsk(inventory);
  const total = serials.length;
  try {
    report?.(all ? 'Starting serial decoding...' : `Decoding ${total} new or updated serials…`, 0);
    const outcome = await decodeSerials(serials, (done) => {
      if (!isWanted()) return false;
      report?.(
        all ? `Decoding serial ${done} of ${total}...` : `Decoding new serials ${done}/${total}…`,
        done / total,
      );
      inventory.changed();
      return true;
    });
    const items = inventory.items();
    await warmSaveEditorValidatorForList(gameData() ? items : [], (current) => {
      if (!isWanted()) return false;
      report?.('Running bulk validator (local)…', current / items.length);
      const hint = serialHint(items[current - 1]!.serial);
      showVuzedActivityPill({ phase: 'Validating', current, total: items.length, hint });
      return true;
    });
    return outcome;
  } finally {
    hideVuzedActivityPill();
  }
}
