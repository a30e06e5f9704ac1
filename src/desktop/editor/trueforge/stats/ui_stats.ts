/** The game's own sentences about a part, with their numbers filled in. They still hold rich-text tags. */
import { getSkillInfoForPassive } from '../../gamedata/lookup/skills';
import { isRecord, listOf } from '../../gamedata/merge/tables';
import type { ArgSpec, ArgSpecs, GameDataRecord, TableItem } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import type { LinePart } from '../rules/line_part';
import { nameInReference, resolveAttributeValue, UNKNOWN_VALUE } from './references';

export interface UiStatInfo {
  readonly descriptionTexts: readonly string[];
  /** What the part does. */
  readonly primaryTexts: readonly string[];
  /** The flavour lines of unique items. */
  readonly redtexts: readonly string[];
}

type Aspected = Pick<TableItem, 'aspects' | 'item'>;

/** The aspects that say what a part does: those that its root lists, else those of its own record. */
export const statAspectsOf = ({ aspects, item }: Aspected) =>
  aspects.length ? aspects : listOf(item?.aspects);

/** A number as a sentence shows it. */
function formatUiStatNumericForDisplay(value: number, isPercentage: boolean): string {
  if (Number.isNaN(value)) return UNKNOWN_VALUE;
  if (isPercentage) return `${Number((value * 100).toFixed(1))}%`;
  return String(Math.abs(value - Math.round(value)) < 1e-6 ? Math.round(value) : value);
}

/** Fills the placeholders of a sentence; those that no spec names stay. */
export function resolveUiStatPrimaryPlaceholders(
  text: string,
  specs: ArgSpecs | undefined,
  data: GameDataRecord,
): string {
  let filled = text;
  for (const [key, spec] of specs ?? []) filled = filled.replaceAll(`{${key}}`, fillingOf(spec, data));
  return filled;
}

function fillingOf(spec: ArgSpec, data: GameDataRecord): string {
  const found = resolveAttributeValue(spec.attributedef, data);
  if (found?.kind !== 'constant') return UNKNOWN_VALUE;
  const sign = spec.bdisplayplussign && found.value > 0 ? '+' : '';
  return sign + formatUiStatNumericForDisplay(found.value, spec.bdisplayaspercentage);
}

/** The sentences that a part's aspects name. */
export function getUiStatDescriptionAndRedtext(part: Aspected, data: GameDataRecord): UiStatInfo {
  const stats = statAspectsOf(part)
    .filter(isRecord)
    .filter(({ structtype }) => String(structtype).includes('UIStatAspect'))
    .flatMap(({ uistatstoinclude }) => listOf(uistatstoinclude))
    .flatMap((reference) => data.uiStatByKey.get(nameInReference(reference, 'ui_stat').toLowerCase()) ?? []);
  const distinct = (texts: readonly string[]) => [...new Set(texts)].filter(Boolean);
  return {
    descriptionTexts: distinct(stats.map(({ descriptionText }) => descriptionText)),
    primaryTexts: distinct(
      stats.map((stat) => resolveUiStatPrimaryPlaceholders(stat.primaryText, stat.primaryArgSpecs, data)),
    ),
    redtexts: distinct(stats.map(({ redtext }) => redtext)),
  };
}

export type Skill = NonNullable<ReturnType<typeof getSkillInfoForPassive>>;

const skills = new WeakMap<GameDataRecord, WeakMap<TableItem, Skill | null>>();

/** The skill that a passive of a class mod adds to; null when the data don't know it. */
export function skillOf(part: TableItem, data: GameDataRecord): Skill | null {
  return remembered(
    remembered(skills, data, () => new WeakMap<TableItem, Skill | null>()),
    part,
    () => getSkillInfoForPassive(part, data, resolveUiStatPrimaryPlaceholders) ?? null,
  );
}

/** What the game says about the skill of a passive in an item code; empty for all other parts. */
export function getPassivePointsTooltipFormatText(
  { partType, foundPart }: Pick<LinePart, 'partType' | 'foundPart'>,
  data: GameDataRecord,
): string {
  if (partType !== 'passive_points' || !foundPart) return '';
  return skillOf(foundPart, data)?.description?.trim() ?? '';
}
