import { textOf } from '../../../shared/text';

interface Rarity {
  name: string;
  color: string;
  bgColor: string;
  borderColor: string;
  textColor: string;
  badge: string;
  /** The word for its colour. */
  shortName: string;
}

/** How a card of an item looks; of an item without a known rarity it is neutral. */
type RarityStyle = Omit<Rarity, 'shortName' | 'color' | 'textColor'> &
  Partial<Pick<Rarity, 'color' | 'textColor'>>;

const rarity = (
  name: string,
  shortName: string,
  badge: string,
  color: string,
  textColor: string,
  bgColor: string,
  borderColor: string,
): Rarity => ({ name, color, bgColor, borderColor, textColor, badge, shortName });

/** The rarities by name, from the least rare on. */
export const rarityColors: Readonly<Record<string, Rarity>> = Object.fromEntries(
  [
    rarity(
      'Common',
      'White',
      '⚪',
      '#C0C0C0',
      '#E0E0E0',
      'rgba(192, 192, 192, 0.15)',
      'rgba(192, 192, 192, 0.4)',
    ),
    rarity('Uncommon', 'Green', '🟢', '#00FF00', '#90EE90', 'rgba(0, 255, 0, 0.15)', 'rgba(0, 255, 0, 0.4)'),
    rarity(
      'Rare',
      'Blue',
      '🔵',
      '#2979ff',
      '#90caf9',
      'rgba(41, 121, 255, 0.14)',
      'rgba(41, 121, 255, 0.75)',
    ),
    rarity('Epic', 'Purple', '🟣', '#8000FF', '#DDA0DD', 'rgba(128, 0, 255, 0.15)', 'rgba(128, 0, 255, 0.4)'),
    rarity(
      'Legendary',
      'Orange',
      '🟠',
      '#FF8000',
      '#FFD700',
      'rgba(255, 128, 0, 0.2)',
      'rgba(255, 128, 0, 0.6)',
    ),
    rarity(
      'Pearlescent',
      'Pearl',
      '💎',
      '#00f2ff',
      '#8af8ff',
      'rgba(0, 242, 255, 0.12)',
      'rgba(120, 255, 255, 0.9)',
    ),
  ].map((row) => [row.name, row]),
);

const NEUTRAL: RarityStyle = {
  name: '',
  badge: '',
  bgColor: 'rgba(10, 22, 40, 0.6)',
  borderColor: 'rgba(79, 195, 247, 0.2)',
};

/** The colours for a rarity, which is spelled as in the table. */
export function getRarityStyle(name: string): RarityStyle {
  if (!Object.hasOwn(rarityColors, name)) return NEUTRAL;
  const { shortName: _, ...style } = rarityColors[name]!;
  return style;
}

/** What is known of a part that may tell a rarity. */
export type PartFacts = Partial<
  Record<'rarity' | 'modelName' | 'string' | 'spawnCode' | 'partType' | 'type' | 'name', unknown>
>;

/** Tests for Legendary, Epic, Rare, Uncommon and Common, in this order; the first that holds counts. */
type Tests = readonly [RegExp, RegExp, RegExp, RegExp, RegExp];
const NAMES = ['Legendary', 'Epic', 'Rare', 'Uncommon', 'Common'];

const WORDS: Tests = [/legendary|orange/, /epic|purple/, /rare|blue/, /uncommon|green/, /common|white/];
const CODES: Tests = [
  /legendary_|^(?!.*non-legendary).*legendary/s,
  /epic_|^(?!.*non-epic).*epic/s,
  /rare_|^(?!.*uncommon).*rare/s,
  /uncommon/,
  /common/,
];
const PART_TYPES: Tests = [/legendary/, /epic/, /rare/, /uncommon/, /common/];
const GRADES: Tests = [
  /comp_05|legendary/,
  /comp_04|epic/,
  /comp_03|rare/,
  /comp_02|uncommon/,
  /comp_01|common/,
];
const WHOLE_WORDS: Tests = [
  /\blegendary\b|orange/,
  /\bepic\b|purple/,
  /\brare\b|blue/,
  /\buncommon\b|green/,
  /\b(common|white)\b/,
];

/** Reads a part's rarity out of whatever is known of it; nothing when it doesn't say. */
export function detectRarity(part: PartFacts | null | undefined): string | undefined {
  if (!part) return undefined;
  const code = part.string || part.spawnCode;
  const isRarityPart = /rarity/i.test(textOf(part.type));
  const stages: [unknown, Tests][] = [
    [part.rarity, WORDS],
    [part.modelName, WORDS],
    [code, CODES],
    [part.partType, PART_TYPES],
    ...(isRarityPart
      ? ([
          [part.name, WORDS],
          [code, GRADES],
        ] as [unknown, Tests][])
      : []),
    [part.name, WHOLE_WORDS],
  ];
  for (const [value, tests] of stages) {
    const text = textOf(value).toLowerCase();
    const found = tests.findIndex((test) => test.test(text));
    if (text && found >= 0) return NAMES[found];
  }
  return undefined;
}
