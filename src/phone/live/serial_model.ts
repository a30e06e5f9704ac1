import type { Payload } from '../../bridges/game_contract';
import { validSerial } from '../../shared/serial_text';
import { clamp, leadingInt, textOf } from '../../shared/text';

/** Where a delivery takes its items from, as the user has set it up on a screen. */
export interface SerialOrder {
  serials: readonly string[];
  /** As typed; one when the screen has no such field. */
  copies?: string;
  /** Whether the items change to the level. */
  override: boolean;
  /** As typed. */
  level: string;
}

/** The pieces of a text between its blanks. */
export const pieces = (text: unknown) => textOf(text).split(/\s+/).filter(Boolean);

/** How many serials a text holds; 0 when one of its pieces is none. */
export function countSerials(text: string): number {
  const found = pieces(text);
  return found.every(validSerial) ? found.length : 0;
}

/** The text of a delivery: the whole list as often as copies are wanted, 50 times at most. */
function expandSerialText(text: string, copies: unknown): string {
  const list = pieces(text).join(' ');
  return Array(clamp(leadingInt(copies, 1), 1, 50))
    .fill(list)
    .join(' ');
}

export function serialPayload(order: SerialOrder, target: string): Payload {
  return {
    serial_text: expandSerialText(order.serials.join(' '), order.copies),
    serial_override_level: order.override,
    serial_level: leadingInt(order.level, 70),
    target_player: target,
  };
}
