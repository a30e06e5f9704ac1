import { listOf } from '../../shared/loose_data';
import { lowerText, textOf } from '../../shared/text';

/** One row of a stat list on the game's own card. */
export interface StatEntry {
  ident?: string;
  image?: string;
  value: string;
  loc_text?: string;
  comparison?: string;
}

/** The card of an item that is no weapon, as the game describes it. */
export interface NativeEquipment {
  type_label?: string;
  thumbnail?: string;
  groups?: Partial<
    Record<'primary' | 'secondary' | 'tertiary' | 'text' | 'element' | 'headline' | 'redtext', StatEntry[]>
  >;
}

type Stat = 'dps' | 'damage' | 'accuracy' | 'reload' | 'fire_rate' | 'magazine' | 'crit' | 'value';
type FurtherStat = 'damage_radius' | 'shot_cost' | 'projectile_count';

/** What is known of an item beside its serial. Everything comes from outside, so nothing is sure to be there. */
export interface CardFacts extends Partial<Record<Stat | FurtherStat, number | null>> {
  display_name?: string;
  /** "partial" for a name that may lack its prefixes. */
  name_status?: string;
  rarity?: string;
  manufacturer?: string;
  item_type?: string;
  character_class?: string;
  category?: string;
  level?: number | string | null;
  element?: string;
  damage_type?: string;
  element_text?: string;
  perk_lines?: string[];
  red_text?: string[];
  description_lines?: string[];
  native_equipment?: NativeEquipment | null;
  stats_source?: string;
  meta_source?: string;
  /** The host's facts have been applied. */
  card_resolved?: boolean;
}

/** Whatever gets a card: a saved item, a catalogue row, an inventory row or a bare serial. */
export interface ItemCardEntry extends CardFacts {
  serial?: string;
  name?: string;
  type?: string;
  label?: string;
  summary?: string;
  /** The name on the running game's card, when `card_ok` says so. */
  card_name?: string;
  card_ok?: boolean;
  native_secondary?: StatEntry[];
  /** A player's screenshot, the SHA-256 of the serial that it shows, and its caption. */
  image_url?: string;
  image_serial_hash?: string;
  image_source?: string;
}

/** What an item is called on cards and in the inventory. */
export function invDisplayName(entry?: ItemCardEntry | null): string {
  if (!entry) return 'Empty';
  return textOf(entry.display_name || entry.summary || entry.label || entry.name) || 'Item';
}

/** The `data-rarity` of a card, which the styles colour it by. */
export const rarityMark = (entry: ItemCardEntry) => lowerText(entry.rarity) || 'unknown';

/** Whether a value is a number that can be shown. */
export const isNumber = (value: unknown): value is number => Number.isFinite(value);

/** The trimmed lines of these lists, without empty ones and repeats; what is no list has none. */
export function distinctLines(...lists: unknown[]): string[] {
  const lines = lists.flatMap((list) => listOf(list).map(textOf));
  return [...new Set(lines.filter(Boolean))];
}
