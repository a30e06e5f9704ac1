import { listOf } from '../../gamedata/merge/tables';
import { type Composition, compositionFact } from '../rules/composition';

/** Some data give the plain rare grade the marks of the pearlescent one. */
const miInvCompKeyIsRareCompositionKey = (key: string) => /^(?:base_)?comp_03_rare$/i.test(key);

/** Whether a composition's key or label says that it is pearlescent. */
export function miInvCompPearlescentFromKeyLabel(key: string, label = ''): boolean {
  return (
    !miInvCompKeyIsRareCompositionKey(key) &&
    /\bpearlescent\b|comp_06|_06_pearlescent/i.test(`${key} ${label}`)
  );
}

/** Whether a composition is pearlescent by its rarity, its key or its tags. */
export function miInvCompDepIsPearlescent(composition: Composition): boolean {
  if (miInvCompKeyIsRareCompositionKey(composition.key)) return false;
  const rarity = String(compositionFact(composition, 'rarity') ?? '');
  const tags = [...listOf(compositionFact(composition, 'basetags')), ...listOf(composition.item?.basetags)];
  return (
    /\bpearlescent\b|06_pearlescent|rarity'?0*6\b|rarity06/i.test(rarity) ||
    miInvCompPearlescentFromKeyLabel(composition.key) ||
    /\bpearlescent\b/i.test(JSON.stringify(tags))
  );
}
