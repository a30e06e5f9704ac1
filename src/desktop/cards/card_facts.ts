import type { CatalogEntry } from '../../bridges/desktop_contract';
import { isClassmodCatalogItem } from '../../shared/game/catalogue_row';
import { textOf } from '../../shared/text';
import { type CardFacts, type ItemCardEntry, isNumber } from './card_entry';

/** What the host works out of a serial from the game's data, without the running game. */
export interface OfflineItemCard extends CardFacts {
  /** Without it the card tells nothing. */
  meta_ok?: boolean;
  /** The pieces of a composed name. */
  unique_name?: string;
  licensed_prefix?: string;
  stat_prefix?: string;
}

const STATS = ['damage', 'accuracy', 'reload', 'fire_rate', 'magazine', 'crit'] as const;

/** Those of the fields that the card says something about; a row keeps its own for the others. */
function told(card: OfflineItemCard, ...fields: (keyof CardFacts)[]): CardFacts {
  const pairs = fields.map((field) => [field, card[field]] as const);
  const said = pairs.filter(([, value]) => (Array.isArray(value) ? value.length > 0 : textOf(value) !== ''));
  return structuredClone(Object.fromEntries(said));
}

/** What every kind of row takes from a card. */
function commonFacts(card: OfflineItemCard): CardFacts {
  return {
    ...told(card, 'rarity', 'perk_lines', 'red_text', ...STATS),
    ...(card.element && { element: card.element, damage_type: card.element }),
    dps: card.dps ?? null,
    value: card.value ?? null,
    card_resolved: true,
    name_status: card.name_status ?? '',
    meta_source: card.meta_source || 'offline_ravor',
  };
}

/** A copy of an inventory row with the card's facts; the row itself when the card has none. */
export function applyOfflineCardToInventoryEntry<Row extends ItemCardEntry>(
  entry: Row,
  card?: OfflineItemCard,
): Row {
  if (!entry || !card?.meta_ok) return entry;
  // The running game knows the name best.
  const liveName = entry.meta_source === 'live_card' && entry.card_ok === true && textOf(entry.card_name);
  return {
    ...entry,
    ...commonFacts(card),
    ...told(card, 'display_name', 'manufacturer', 'item_type', 'character_class', 'category'),
    ...told(card, 'description_lines', 'stats_source'),
    ...(isNumber(card.level) && { level: card.level }),
    damage_radius: card.damage_radius ?? null,
    shot_cost: card.shot_cost ?? null,
    projectile_count: card.projectile_count ?? null,
    element_text: card.element_text ?? '',
    native_equipment: card.native_equipment ?? null,
    ...(liveName && { display_name: liveName, name_status: 'complete', meta_source: 'live_card' }),
  };
}

/** A copy of a catalogue row with the card's facts; the row itself when the card has none. */
export function applyOfflineCardToCatalogEntry<Row extends CatalogEntry>(
  row: Row,
  card?: OfflineItemCard,
): Row & CardFacts {
  if (!card?.meta_ok) return row;
  // A creator's own name is worth more than a plain type name, and less than the game's composed one.
  const composed = card.unique_name || card.licensed_prefix || card.stat_prefix;
  const renamed = card.display_name && (composed || /^(unnamed|$)/i.test(textOf(row.name)));
  // A class mod's row may tell its character as its type, which is replaced here.
  const ownClass = row.character_class || (isClassmodCatalogItem(row) && row.type) || '';
  return {
    ...row,
    ...commonFacts(card),
    listed: { name: row.name, type: row.type },
    ...(renamed && { name: card.display_name }),
    ...(card.item_type && { type: card.item_type }),
    ...(!row.manufacturer && told(card, 'manufacturer')),
    character_class: card.character_class || ownClass,
  };
}
