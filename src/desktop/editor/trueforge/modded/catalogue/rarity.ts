import { miInvCompDepIsPearlescent, miInvCompPearlescentFromKeyLabel } from '../../names/pearlescent';
import { type Composition, compositionFact } from '../../rules/composition';

/** From the highest grade down: its name, how keys begin, and the colour by which players call it. */
const GRADES = [
  ['legendary', 'comp_05', 'orange'],
  ['epic', 'comp_04', 'purple'],
  ['rare', 'comp_03'],
  ['uncommon', 'comp_02'],
  ['common', 'comp_01'],
] as const;

const PEARL_WORDS = ['pearlescent', 'pearl', 'rarity_06', '06_pearlescent', 'tier6', 'tier_6', 'rarity06'];

export type Rarity = (typeof GRADES)[number][0] | 'pearlescent';

/** The grade of a composition by its data, else by its key and name; null when nothing tells. */
export function rarityOf(composition: Composition, name: string): Rarity | null {
  if (miInvCompDepIsPearlescent(composition) || miInvCompPearlescentFromKeyLabel(composition.key, name))
    return 'pearlescent';
  const text = `${composition.key} ${name}`;
  const grade = GRADES.find(([word, start]) => new RegExp(`\\b${word}\\b|${start}|_${word}`, 'i').test(text));
  return grade?.[0] ?? null;
}

/** The words for its grade by which a composition is found, though its key and name lack them. */
export function miInvCompDepRaritySearchText(composition: Composition): string {
  const key = composition.key.toLowerCase();
  const stated = String(compositionFact(composition, 'rarity') ?? '').toLowerCase();
  const implied = miInvCompDepIsPearlescent(composition)
    ? PEARL_WORDS
    : GRADES.find(([word, start]) => key.includes(start) || key.includes(`_${word}`));
  return [...new Set([...(stated.match(/\w{2,}/g) ?? []), ...(implied ?? [])])].join(' ');
}
