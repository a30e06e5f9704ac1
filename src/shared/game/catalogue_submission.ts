import { lowerText, textOf } from '../text';
import { RYX_MANUFACTURER_TYPES } from './catalogue_options';
import { canonicalClass, dlcLabel, knownManufacturer, rowManufacturer, unique } from './catalogue_row';
import { QeltRyxDlcContract } from './content_packs';

/** An item as its card describes it. */
interface ItemCard {
  item_type?: unknown;
  type?: unknown;
  character_class?: unknown;
  manufacturer?: unknown;
  display_name?: unknown;
  name?: unknown;
  rarity?: unknown;
  part_effects?: readonly { index?: unknown; name?: unknown; effects?: readonly unknown[] }[];
  part_names?: readonly unknown[];
  red_text?: readonly unknown[];
  description_lines?: readonly unknown[];
}

/** What the outside catalogue wants to know of a new code. */
interface SubmitFields {
  name: string;
  category: string;
  type: string;
  rarity: string;
  manufacturer: string;
  notes: string;
  dlc: string;
  /** The type is none of those that the category usually has. */
  customType: boolean;
}

const texts = (list: unknown) => (Array.isArray(list) ? list.map(textOf).filter(Boolean) : []);

export function rarityForSubmit(rarity: unknown): string {
  return /^pearl(escent)?$/i.test(textOf(rarity)) ? 'Pearl' : textOf(rarity);
}

/** The item types that a manufacturer has in the outside catalogue. */
export function typesForManufacturer(manufacturer: unknown): string[] {
  const name = textOf(manufacturer);
  const known = Object.hasOwn(RYX_MANUFACTURER_TYPES, name) ? name : knownManufacturer(name);
  return [...(RYX_MANUFACTURER_TYPES[known] ?? [])];
}

/** The manufacturers of a submission, by name. */
export function manufacturerKeys(): string[] {
  return Object.keys(RYX_MANUFACTURER_TYPES).sort();
}

/** The game's item types, as the outside catalogue calls them. A class mod goes by its class. */
const CARD_TYPES = new Map([
  ['sniper rifle', 'Sniper'],
  ['sniper', 'Sniper'],
  ['heavy gun ordnance', 'Heavy Weapon'],
  ['heavy weapon', 'Heavy Weapon'],
  ['ordnance', 'Grenade'],
  ['grenade', 'Grenade'],
  ['class mods', ''],
  ['class mod', ''],
  ['classmod', ''],
  ['classmods', ''],
]);

const cardType = (card: ItemCard) => textOf(card.item_type) || textOf(card.type);

export function ryxTypeFromCard(card: ItemCard | null | undefined): string {
  if (!card) return '';
  const type = cardType(card);
  return (
    canonicalClass(type) ||
    canonicalClass(card.character_class) ||
    (CARD_TYPES.get(type.toLowerCase()) ?? type)
  );
}

export function ryxCategoryFromCard(card: ItemCard | null | undefined): string {
  if (!card) return '';
  const kinds = [cardType(card), card.character_class];
  if (kinds.some((kind) => lowerText(kind) === 'ai')) return 'Unknown';
  if (lowerText(kinds[0]) === 'classmod' || kinds.some(canonicalClass)) return 'Classmod';
  return knownManufacturer(card.manufacturer) || textOf(card.manufacturer);
}

/** The parts, red text and effects of a card as notes, without saying anything twice. */
export function notesFromCard(card: ItemCard | null | undefined): string {
  const lines: string[] = [];
  const told = new Set<string>();
  if (Array.isArray(card?.part_effects) && card.part_effects.length) {
    for (const part of card.part_effects) {
      const name = textOf(part?.name);
      if (!name) continue;
      const effects = texts(part.effects);
      for (const effect of effects) told.add(effect.toLowerCase());
      const number = Number(part.index) ? textOf(part.index) : lines.length + 1;
      lines.push(`{${number}} - ${[name, effects.join('; ')].filter(Boolean).join(' — ')}`);
    }
  } else {
    for (const [at, name] of (card?.part_names ?? []).entries())
      if (textOf(name)) lines.push(`{${at + 1}} - ${textOf(name)}`);
  }
  const add = (label: string, list: unknown) => {
    for (const line of texts(list)) if (!told.has(line.toLowerCase())) lines.push(`${label}: ${line}`);
  };
  add('Red text', card?.red_text);
  add('Effect', card?.description_lines);
  return lines.join('\n');
}

const PART_TOKEN = /\{\s*(\d+)(?::\s*(?:(\d+)|\[([\d\s,]*)\]))?\s*\}/g;

/** The content packs that an item needs, by the parts of its readable line and never by its name. */
export function detectDlc(line: unknown): { dlc: string; packs: string[]; keys: string[]; isDlc: boolean } {
  const text = textOf(line);
  const itemType = /^#?\s*(\d+)\s*,/.exec(text)?.[1];
  const keys = new Set<string>();
  for (const [, first, second, list] of text.matchAll(PART_TOKEN)) {
    const typed = second !== undefined || list !== undefined;
    const type = typed ? first : itemType;
    if (type === undefined) continue;
    for (const part of (second ?? list ?? first!).match(/\d+/g) ?? [])
      keys.add(`${Number(type)}:${Number(part)}`);
  }
  const packs = unique([...keys].map((key) => QeltRyxDlcContract.parts[key]));
  return { dlc: dlcLabel(packs) || 'Base Game', packs, keys: [...keys], isDlc: packs.length > 0 };
}

/** Fills the submission form from an item's card and, for its content pack, the readable line. */
export function submitFieldsFromCard(
  card: ItemCard | null | undefined,
  extras: { dlc?: unknown; deserialized?: unknown } = {},
): SubmitFields {
  const category = ryxCategoryFromCard(card);
  const type = ryxTypeFromCard(card);
  const usual = typesForManufacturer(category);
  return {
    name: textOf(card?.display_name) || textOf(card?.name),
    category,
    type,
    rarity: rarityForSubmit(card?.rarity),
    manufacturer: rowManufacturer({ manufacturer: card?.manufacturer, category }),
    notes: notesFromCard(card),
    dlc: textOf(extras.dlc) || (textOf(extras.deserialized) && detectDlc(extras.deserialized).dlc),
    customType: type !== '' && usual.length > 0 && !usual.includes(type),
  };
}

const COPIED = ['name', 'category', 'type', 'rarity', 'notes', 'dlc'] as const;

/** Takes fields over into a form's record. What the user filled in stays, unless it may be overwritten. */
export function applySubmitFields<Form extends Record<string, unknown>>(
  target: Form | null | undefined,
  fields: Partial<SubmitFields>,
  { overwrite = false }: { overwrite?: boolean } = {},
): Form & Partial<SubmitFields> {
  const form: Record<string, unknown> = target ?? {};
  for (const field of COPIED)
    if (textOf(fields[field]) && (overwrite || !textOf(form[field]))) form[field] = fields[field];
  return form as Form & Partial<SubmitFields>;
}
