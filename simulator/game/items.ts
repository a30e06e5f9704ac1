import { isSerial } from '../../src/shared/serial_text';
import { sampleItemOf } from '../sample_data/item_codes';
import { describeItem, type ItemDescription } from '../sample_data/item_description';
import { JUDGED_ITEMS } from '../sample_data/judged_items';
import { Random } from '../sample_data/random';
import { decodeSerial, encodeSerial } from '../services/serial_format';

/** One item; its serial says all about it. */
export interface Item {
  serial: string;
}

/** Where the game's menus keep an item of this type; everything else is a gun. */
const CATEGORIES: Record<string, string> = {
  Shield: 'Shields',
  Grenade: 'Ordnance',
  'Heavy Weapon': 'Ordnance',
  Repkit: 'Repkits',
  Enhancement: 'Enhancements',
  'Class Mod': 'Class Mods',
};

/** Sound items by equipment slot: four weapons, then shield, ordnance, repair kit, enhancement and class mod. */
const WORN = [1, 0, 3, 4, 8, 7, 9, 10, 11].map((at) => JUDGED_ITEMS[at]!.line);

/** What a player brings along; always the same for the same seat. */
export function startingItems(seat: number, level: number): { equipped: Item[]; backpack: Item[] } {
  const wear = (line: string, number: number): Item => {
    const seed = 100 + seat * 1000 + number;
    const own = line.replace(/^(\d+, 0, 1, )\d+(.*?\| 2, )\d+/, `$1${level}$2${seed}`);
    return { serial: encodeSerial(own) };
  };
  const random = new Random(100 + seat);
  const find = (at: number): Item => {
    const type = Number.parseInt(WORN[at % WORN.length]!, 10);
    return { serial: sampleItemOf(random, type, level).serial };
  };
  return {
    equipped: WORN.map(wear),
    // One guest carries more than fits on a screen.
    backpack: Array.from({ length: seat === 3 ? 120 : 6 + seat * 4 }, (_, at) => find(at)),
  };
}

/**
 * Cuts the text of a delivery into serials. A row is one readable item-code line, or serials with blanks
 * between them; either may stand in backticks. Throws for any other row.
 */
export function serialsOfDelivery(text: string): string[] {
  return text.split(/\r?\n/).flatMap((row) => {
    const parts = row.trim().split(/\s+/).map(unquoted).filter(Boolean);
    if (!parts.some((part) => part.startsWith('@U')))
      return parts.length ? [encodeSerial(unquoted(row))] : [];
    const wrong = parts.find((part) => !isSerial(part));
    if (wrong) throw new Error(`${wrong} is no item serial`);
    return parts;
  });
}

/** A text without the backticks around it; one at the end alone belongs to the serial. */
function unquoted(text: string): string {
  return text
    .trim()
    .replace(/^(`+)(.*)\1$/, '$2')
    .replace(/^`+/, '');
}

/** What the game can tell of an item by its serial; nothing for one that it can't read. */
export function describeSerial(serial: string): ItemDescription | undefined {
  try {
    return describeItem(decodeSerial(serial));
  } catch {
    return undefined;
  }
}

export const categoryOf = ({ type }: ItemDescription) => CATEGORIES[type] ?? 'Guns';

/** An item as the game lists it in an inventory reading. */
export function itemEntry({ serial }: Item): Record<string, unknown> {
  const item = describeSerial(serial);
  if (!item) return { serial, label: 'Item' };
  const { name, type, manufacturer, characterClass, rarity, level, element } = item;
  return {
    serial,
    label: name,
    category: categoryOf(item),
    item_type: type,
    summary: [`Level ${level}`, rarity, manufacturer, type].filter(Boolean).join(' '),
    level,
    display_name: name,
    rarity,
    damage_type: element,
    ...(manufacturer && { manufacturer }),
    ...(characterClass && { character_class: characterClass }),
  };
}
