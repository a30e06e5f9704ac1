import { serialToBits } from '../../src/desktop/editor/serial/base85';
import { parseVarintChunks } from '../../src/desktop/editor/serial/level';
import { decodeSerial, encodeSerial } from '../services/serial_format';

/** One item. What its serial doesn't tell, the game reports only for items that it made itself. */
export interface Item {
  serial: string;
  name?: string;
  rarity?: string;
}

interface Kind {
  category: string;
  type: string;
  manufacturer?: string;
  /** Names that the game's own items of this kind have. */
  names: string[];
}

/** What the game knows about an item type, by the first number of an item-code line. */
const KINDS: Record<number, Kind> = {
  3: { category: 'Guns', type: 'Pistol', manufacturer: 'Jakobs', names: ['Quickdraw', 'Last Word'] },
  8: { category: 'Guns', type: 'SMG', manufacturer: 'Maliwan', names: ['Cold Front', 'Wildfire'] },
  14: { category: 'Guns', type: 'Assault Rifle', manufacturer: 'Vladof', names: ['Long March', 'Uprising'] },
  22: { category: 'Guns', type: 'Shotgun', manufacturer: 'Torgue', names: ['Door Knocker', 'Big Argument'] },
  246: { category: 'Shields', type: 'Shield', manufacturer: 'Order', names: ['Bulwark', 'Second Skin'] },
  243: { category: 'Ordnance', type: 'Grenade', manufacturer: 'Tediore', names: ['Party Favor'] },
  261: { category: 'Repkits', type: 'Repkit', manufacturer: 'Daedalus', names: ['Field Surgeon'] },
  247: { category: 'Enhancements', type: 'Enhancement', manufacturer: 'Atlas', names: ['Steady Hand'] },
  259: { category: 'Class Mods', type: 'Class Mod', names: ['Vanguard', 'Trailblazer'] },
};

/** Item types by equipment slot: four weapons, then gear. */
const SLOTS = [3, 8, 14, 22, 246, 243, 261, 247, 259];
const RARITIES = ['Common', 'Uncommon', 'Rare', 'Epic', 'Legendary', 'Pearlescent'];

/** What a player brings along; always the same for the same seat. */
export function startingItems(seat: number, level: number): { equipped: Item[]; backpack: Item[] } {
  const make = (type: number, number: number): Item => {
    const { names } = KINDS[type]!;
    const seed = 100 + seat * 1000 + number;
    return {
      serial: encodeSerial(`${type}, 0, 1, ${level}| 2, ${seed}|| {${1 + (number % 7)}} {${20 + seat}}|`),
      name: names[number % names.length]!,
      rarity: RARITIES[(seat + number) % RARITIES.length]!,
    };
  };
  return {
    equipped: SLOTS.map((type, slot) => make(type, slot)),
    // One guest carries more than fits on a screen.
    backpack: Array.from({ length: seat === 3 ? 120 : 6 + seat * 4 }, (_, at) =>
      make(SLOTS[at % SLOTS.length]!, 20 + at),
    ),
  };
}

/** Cuts the text of a delivery into serials; a row can also be a readable item-code line. Throws for any other. */
export function serialsOfDelivery(text: string): string[] {
  return text
    .split(/\r?\n/)
    .map((row) => row.trim().replace(/^`+|`+$/g, ''))
    .filter(Boolean)
    .flatMap((row) => (row.startsWith('@U') ? row.split(/\s+/) : [encodeSerial(row)]))
    .map((serial) => {
      if (!/^@U[!-~]+$/.test(serial)) throw new Error(`${serial} is no item serial`);
      return serial;
    });
}

/** An item as the game lists it in an inventory reading. */
export function itemEntry({ serial, name, rarity }: Item): Record<string, unknown> {
  const kind = KINDS[Number.parseInt(lineOf(serial), 10)];
  const level = levelOf(serial);
  return {
    serial,
    label: name ?? kind?.type ?? 'Item',
    ...(name && { display_name: name }),
    ...(rarity && { rarity }),
    ...(level && { level }),
    ...(kind && {
      category: kind.category,
      item_type: kind.type,
      summary: [level && `Level ${level}`, rarity, kind.manufacturer, kind.type].filter(Boolean).join(' '),
      ...(kind.manufacturer && { manufacturer: kind.manufacturer }),
    }),
  };
}

function lineOf(serial: string): string {
  try {
    return decodeSerial(serial);
  } catch {
    return '';
  }
}

function levelOf(serial: string): number | undefined {
  try {
    return parseVarintChunks(serialToBits(serial)).value;
  } catch {
    return undefined;
  }
}
