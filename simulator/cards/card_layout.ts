import type { ItemDescription } from '../sample_data/item_description';
import { itemFacts } from './item_facts';

/** A stripe across the whole card. */
interface Band {
  top: number;
  height: number;
  color: string;
  opacity: number;
}

/** A line of text at the left or right margin. `size` is the height of its capitals. */
export interface Label {
  text: string;
  top: number;
  size: number;
  color: string;
  right?: boolean;
}

/** A card in pixels, for whatever draws it. */
export interface CardLayout {
  height: number;
  bands: Band[];
  labels: Label[];
}

export const CARD_WIDTH = 480;
export const MARGIN = 22;
export const GROUND = '#12141a';

const [TEXT, MUTED, RED, MONEY, FOOT] = ['#e8eaf0', '#a3abbd', '#ff7b72', '#62d196', '#252b38'];
const ROW = 31;
/** As many words as fit across the card. */
const ROW_OF_WORDS = /\S.{0,35}(?=\s|$)/g;

const COLORS: Record<string, string> = {
  Uncommon: '#58c46b',
  Rare: '#6aa6f8',
  Epic: '#c08cf5',
  Legendary: '#f0a030',
  Pearlescent: '#6fe0e0',
  Fire: '#ff9466',
  Shock: '#6aa6f8',
  Cryo: '#9fe8ff',
  Corrosive: '#86dd55',
  Radiation: '#e4e04a',
};

/** What stands where on an item's card. The compact one leaves out the perks. */
export function cardLayout(item: ItemDescription, compact = false): CardLayout {
  const { stats, element, perk_lines, red_text, value } = itemFacts(item);
  const color = COLORS[item.rarity] ?? '#c9ced6';
  const labels: Label[] = [
    { text: item.name, top: 28, size: 24, color },
    { text: `${item.rarity} ${item.type}`, top: 70, size: 16, color: TEXT },
    { text: `Lvl ${item.level}`, top: 70, size: 16, color: TEXT, right: true },
  ];
  let top = 120;
  const row = (left: string, leftColor: string, right = '', rightColor = TEXT) => {
    labels.push({ text: left, top, size: 16, color: leftColor });
    if (right) labels.push({ text: right, top, size: 16, color: rightColor, right: true });
    top += ROW;
  };
  if (stats) {
    labels.push({ text: `${stats.dps.toLocaleString('en-US')} DPS`, top, size: 26, color: TEXT });
    labels.push({ text: element, top: top + 8, size: 18, color: COLORS[element] ?? TEXT, right: true });
    top += ROW + 15;
    row('Damage', MUTED, String(stats.damage));
    row('Accuracy', MUTED, `${stats.accuracy}%`);
    row('Fire rate', MUTED, `${stats.fire_rate}/s`);
    row('Magazine', MUTED, String(stats.magazine));
  }
  for (const perk of compact ? [] : perk_lines) row(perk, TEXT);
  for (const piece of red_text.flatMap((quote) => quote.match(ROW_OF_WORDS) ?? [])) row(piece, RED);
  const foot = top + 4;
  top += 20;
  row(item.manufacturer || item.characterClass, TEXT, `$ ${value.toLocaleString('en-US')}`, MONEY);
  const bands = [
    { top: 0, height: 104, color, opacity: 0.2 },
    { top: 0, height: 8, color, opacity: 1 },
    { top: foot, height: top - foot, color: FOOT, opacity: 1 },
  ];
  return { height: top, bands, labels };
}
