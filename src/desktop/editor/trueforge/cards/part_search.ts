/** Long slots get a search box. It finds a part by all that its card could say, not only by its name. */
import type { DepEntry, GameDataRecord } from '../../gamedata/record';
import { getPartDebugDisplayDescription } from '../names/debug_names';
import { PASSIVES } from '../rules/passive_tiers';
import { formatValidationTags } from '../rules/tags';
import { collectAllAspectRefs, resolveAspectRefs } from '../stats/references';
import { getUiStatDescriptionAndRedtext, skillOf, statAspectsOf } from '../stats/ui_stats';

/** The words of a search, in lower case. A part matches when its search text holds them all. */
export const miSplitSearchTerms = (query: string) => query.toLowerCase().split(/\s+/).filter(Boolean);

const stripUiStatTextForSearch = (text = '') => text.replace(/\[[^\]]+\]/g, ' ');

/** Everything by which a part is found, in lower case. */
export function buildDepItemSearchText(
  data: GameDataRecord,
  part: DepEntry,
  name: string,
  token: string,
): string {
  const skill = part.depTableName === PASSIVES ? skillOf(part, data) : null;
  const { descriptionTexts, primaryTexts, redtexts } = getUiStatDescriptionAndRedtext(part, data);
  const stats = resolveAspectRefs(collectAllAspectRefs(statAspectsOf(part)), data);
  const words = [
    part.key,
    name,
    skill?.name,
    stripUiStatTextForSearch(skill?.description),
    token.replace(/[{}]/g, ''),
    getPartDebugDisplayDescription(part),
    ...[...descriptionTexts, ...primaryTexts, ...redtexts].map(stripUiStatTextForSearch),
    ...stats.flatMap(({ label, context, displayValue }) => [
      (label ?? context)?.replaceAll('_', ' '),
      displayValue,
    ]),
    ...[part.addtags, part.dependencytags, part.exclusiontags, part.basetags].flatMap(formatValidationTags),
  ];
  return miSplitSearchTerms(words.join(' ')).join(' ');
}
