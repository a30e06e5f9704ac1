import { readAgain } from '../../../../../shared/read_until_there';
import { hideVuzedActivityPill } from '../../../shell/activity_pill';
import type { Inventory } from '../../text/inventory';
import { distinctSerials } from './decode_items';
import { awaitsAnswer, decodeSerials } from './item_lines';

interface Wait {
  /** False once the file is closed. */
  isWanted(): boolean;
  /** The service has answered. */
  served(): void;
}

/** The saves and profiles with items that a dead service has left over. */
const waiting = new Map<Inventory, Wait>();

/** Asks for such items again, after longer and longer pauses, until the service answers. */
export function decodeOnceServed(inventory: Inventory, wait: Wait): void {
  const isAsking = waiting.has(inventory);
  waiting.set(inventory, wait);
  if (isAsking) return;
  void readAgain(async () => {
    const asked = waiting.get(inventory)!;
    const serials = asked.isWanted() ? distinctSerials(inventory).filter(awaitsAnswer) : [];
    const { isServiceDown } = await decodeSerials(serials, asked.isWanted);
    hideVuzedActivityPill();
    // Another file may have been opened meanwhile.
    const latest = waiting.get(inventory)!;
    if (latest.isWanted() && (isServiceDown || latest !== asked)) return false;
    waiting.delete(inventory);
    if (!latest.isWanted()) return true;
    inventory.changed();
    latest.served();
    return true;
  });
}
