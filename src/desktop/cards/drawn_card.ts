import { make } from '../../shared/dom/elements';
import { textOf, wholeTextNumber } from '../../shared/text';
import { distinctLines, type ItemCardEntry, invDisplayName, isNumber, rarityMark } from './card_entry';
import { applyOfflineCardToInventoryEntry } from './card_facts';
import { invGameElementIconUrl, invGameStatIconUrl, invGameTypeIconUrl } from './card_icons';
import { resolveOfflineCardMap } from './offline_cards';
import { createSerialLookup } from './serial_lookup';

type Child = HTMLElement | false | '' | undefined;
type StatCell = readonly [key: keyof ItemCardEntry, label: string, unit: string];

const PRIMARY: readonly StatCell[] = [
  ['damage', 'Damage', ''],
  ['accuracy', 'Accuracy', '%'],
  ['reload', 'Reload', 's'],
  ['fire_rate', 'Fire Rate', '/s'],
  ['magazine', 'Magazine', ''],
];
const SECONDARY: readonly StatCell[] = [['crit', 'Crit', '%']];

const PARTIAL_NAME =
  'The base name is resolved from game data. Stat prefixes and conflicting licensed-part prefixes are not fully resolved yet.';
const ESTIMATED =
  'Offline formulas do not yet reproduce all stacked-part modifiers and in-game stat selection.';

/** A stat as cards write it: whole from 1000 on, else to a tenth; empty for what is no number. */
function invFormatStatNumber(value: unknown): string {
  if (!isNumber(value)) return '';
  return Math.abs(value) >= 1000 ? Math.round(value).toLocaleString() : String(Math.round(value * 10) / 10);
}

const line = (className: string, text: string, title?: string) =>
  make('div', { class: className, text, title });

/** A block of these children; none when it would be empty. */
const block = (className: string, ...children: Child[]): Child =>
  children.some(Boolean) && make('div', { class: className }, ...children);

/** Icons that this installation lacks; hundreds of cards need not ask for them again. */
const missingIcons = new Set<string>();

function icon(className: string, src: string): Child {
  if (!src || missingIcons.has(src)) return false;
  const picture = make('img', { class: className, src, alt: '', decoding: 'async' });
  picture.addEventListener('error', () => {
    missingIcons.add(src);
    picture.remove();
  });
  return picture;
}

function head(entry: ItemCardEntry): Child {
  const kinds = [entry.item_type, entry.character_class, entry.type, entry.category].map(textOf);
  return block(
    'bl4-card-head',
    block(
      'bl4-card-head-main',
      line('bl4-card-name', invDisplayName(entry)),
      entry.name_status === 'partial' &&
        line('bl4-card-type bl4-card-name-status', 'Partial name', PARTIAL_NAME),
      line('bl4-card-type', kinds.find(Boolean) ?? 'Item'),
      // Colour alone would not tell everybody.
      textOf(entry.rarity) && line('bl4-card-rarity', textOf(entry.rarity)),
    ),
    block(
      'bl4-card-head-side',
      wholeTextNumber(entry.level, -1) >= 0 && line('bl4-card-level', `Lvl ${entry.level}`),
      icon('bl4-card-type-icon', invGameTypeIconUrl(entry.item_type || entry.type)),
    ),
  );
}

function combat(entry: ItemCardEntry): Child {
  const cell = ([key, label, unit]: StatCell) =>
    isNumber(entry[key]) &&
    block(
      'bl4-card-stat',
      icon('bl4-card-stat-icon', invGameStatIconUrl(key)),
      line('bl4-card-stat-value', invFormatStatNumber(entry[key]) + unit),
      line('bl4-card-stat-label', label),
    );
  const dps = invFormatStatNumber(entry.dps);
  const stats = [
    dps && block('bl4-card-dps', line('bl4-card-dps-value', dps), line('bl4-card-dps-label', 'DPS')),
    block('bl4-card-stat-row', ...PRIMARY.map(cell)),
    block('bl4-card-stat-row is-secondary', ...SECONDARY.map(cell)),
  ];
  const estimated = stats.some(Boolean) && textOf(entry.stats_source).includes('ravor');
  const note = estimated && line('bl4-card-type bl4-card-stats-status', 'Estimated stats', ESTIMATED);
  return block('bl4-card-combat', note, ...stats);
}

function elementRow(entry: ItemCardEntry): Child {
  const element = textOf(entry.damage_type) || textOf(entry.element);
  const marks = { class: 'bl4-card-element', data: { element: element.toLowerCase() } };
  return (
    element && make('div', marks, icon('bl4-card-element-icon', invGameElementIconUrl(element)), element)
  );
}

function perks(entry: ItemCardEntry): Child {
  const red = distinctLines(entry.red_text);
  const plain = distinctLines(entry.description_lines, entry.perk_lines).filter(
    (text) => !red.includes(text),
  );
  return block(
    'bl4-card-perks',
    ...plain.map((text) => line('bl4-card-perk', text)),
    ...red.map((text) => line('bl4-card-perk is-red', text)),
  );
}

function footer({ manufacturer, character_class, value }: ItemCardEntry): Child {
  // Nobody makes class mods; what matters is who can wear them.
  const brand = textOf(manufacturer) || textOf(character_class);
  return block(
    'bl4-card-footer',
    brand && line('bl4-card-brand', brand),
    isNumber(value) && line('bl4-card-value', `$ ${value.toLocaleString()}`),
  );
}

/** Draws what an entry tells of its item into `face`: the card itself, or the stand-in inside it. */
export function drawCard(card: HTMLElement, face: HTMLElement, entry: ItemCardEntry): void {
  card.dataset.rarity = rarityMark(entry);
  const parts = [head, combat, elementRow, perks, footer].flatMap((part) => part(entry) || []);
  face.replaceChildren(...parts);
}

/** The place for a drawn card inside one whose picture is not there. */
export const standIn = () => make('div', { class: 'bl4-card-stand-in' });

const facts = createSerialLookup(async (serials) => {
  const cards = await resolveOfflineCardMap(serials);
  return cards.size ? cards : undefined;
});

/** Draws a card at once, and again with what the host can add: a saved item or a pasted code tells next to nothing. */
export async function drawWithFacts(
  card: HTMLElement,
  face: HTMLElement,
  entry: ItemCardEntry,
): Promise<void> {
  drawCard(card, face, entry);
  // Catalogue rows are resolved without their level and type name.
  if (!entry.serial || (entry.card_resolved && entry.item_type)) return;
  const drawn = face.firstChild;
  const found = await facts.find(textOf(entry.serial));
  if (found && card.contains(drawn)) drawCard(card, face, applyOfflineCardToInventoryEntry(entry, found));
}
