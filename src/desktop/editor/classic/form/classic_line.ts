/** The line of a classic item: how it is written, and which type a key in its header stands for. */
import { leadingInt, lowerText } from '../../../../shared/text';
import type { ClassicCatalogue } from '../../host_catalogue/catalogue';
import { type ClassicItem, isRarityPart } from '../../host_catalogue/lookup';
import { arrangeParts, writeItemLine } from '../../serial/item_line';

/** What a line says beside type and parts. Level, seed and skin are written as they were typed. */
interface LineFields {
  level: number | string;
  seed: number | string;
  firmwareLock?: boolean;
  buyback?: boolean;
  skin?: string;
}

/** The line of an item, its rarity first. */
export function classicLine(item: ClassicItem, fields: LineFields): string {
  const { level, seed, firmwareLock = false, buyback = false, skin } = fields;
  return writeItemLine({
    type: String(item.typeId),
    level,
    firmwareLock,
    buyback,
    seed: (firmwareLock || buyback) && !leadingInt(seed) ? undefined : seed,
    parts: arrangeParts([...item.parts], (part) => isRarityPart(item, part)),
    cosmetic: skin && /^\d+$/.test(skin) ? Number(skin) : skin || undefined,
  });
}

/** The beginnings of weapon keys, by maker. */
const MAKER_PREFIXES: Readonly<Record<string, readonly string[]>> = {
  Vladof: ['VLA', 'VLAD'],
  Jakobs: ['JAK', 'JAKOB'],
  Maliwan: ['MAL'],
  Tediore: ['TED', 'TEDIOR'],
  Torgue: ['TOR', 'TORG'],
  Hyperion: ['HYP', 'HYPR'],
  Daedalus: ['DAD', 'DAED'],
  Order: ['ORD'],
  Ripper: ['RIP', 'BOR'],
  Dahl: ['DAL', 'DAH'],
  Atlas: ['ATL', 'ATLS'],
  Coastal: ['COA', 'COAST'],
  Pandoran: ['PAN', 'PAND'],
};

const TYPE_CODES: Readonly<Record<string, string>> = {
  AR: 'Assault Rifle',
  SG: 'Shotgun',
  PS: 'Pistol',
  SR: 'Sniper Rifle',
  SH: 'Shotgun',
  HW: 'Heavy Weapon',
  GR: 'Grenade',
  SHIELD: 'Shield',
  RK: 'Repkit',
};

/** The type id in a header: a number, or a weapon's key in quotes such as "JAK_PS". Throws for an unknown key. */
export function typeIdOfHeader(catalogue: ClassicCatalogue, type: string): number {
  if (!type.startsWith('"')) return Number(type);
  const key = type.slice(1, -1);
  const [prefix = '', ...rest] = key.toUpperCase().split('_');
  const maker = Object.keys(MAKER_PREFIXES).find((name) => MAKER_PREFIXES[name]?.includes(prefix)) ?? prefix;
  const kind = lowerText(TYPE_CODES[rest.join('_')] ?? rest.join('_'));
  for (const [id, { category, manufacturer, name }] of rest.length ? catalogue.typeIdMap : []) {
    const isKind = lowerText(name).includes(kind) || kind.includes(lowerText(name));
    if (category === 'Weapon' && lowerText(manufacturer) === lowerText(maker) && isKind) return id;
  }
  throw new Error(
    `Could not find typeId for weapon type string: "${key}". Make sure ITEMS_DATABASE is loaded and the item exists.`,
  );
}
