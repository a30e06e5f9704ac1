import { errorText } from '../../../../shared/text';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { getSelectedCompRules } from '../rules/comp_rules';
import type { CompRules } from '../rules/model';
import { type CheckOptions, type Inspection, inspectionOf, type RuledInspection, report } from './inspection';
import { checkComposition, checkDuplicates, checkOrigins, checkSingleSlots } from './part_checks';
import { checkSlotCounts } from './slot_checks';
import { checkSlotOrder, checkTagCaps, checkTags } from './tag_checks';
import type { PartInCheck } from './validated_part';

/** The checks in their order: each leaves out the parts that an earlier one has failed. */
const PART_CHECKS: readonly ((inspection: Inspection) => void)[] = [
  checkDuplicates,
  checkSingleSlots,
  checkOrigins,
];

/** And those that ask the rules of the composition. */
const RULE_CHECKS: readonly ((inspection: RuledInspection) => void)[] = [
  checkSlotOrder,
  checkTags,
  checkTagCaps,
  checkSlotCounts,
];

type CheckedLine = Pick<Inspection, 'findings' | 'missingRequiredSlots' | 'extraOptionalSlots'> & {
  /** None when the checks did not get that far. */
  readonly rules: CompRules | null;
};

/**
 * Checks the parts of a line and marks those that fail. A line with an unknown part is not checked at all:
 * that part could be the one on which the others rest.
 */
export function runChecks(
  data: GameDataRecord,
  root: RootDefinition,
  parts: readonly PartInCheck[],
  options: CheckOptions,
): CheckedLine {
  const inspection = inspectionOf(data, root, parts, options);
  let rules: CompRules | null = null;
  if (!parts.length || parts.some(({ found }) => !found)) return { ...inspection, rules };
  if (!checkComposition(inspection)) return { ...inspection, rules };
  try {
    for (const check of PART_CHECKS) check(inspection);
    rules = rulesOf(inspection);
    if (rules) for (const check of RULE_CHECKS) check({ ...inspection, rules });
  } catch (error) {
    // Game data are files that users drop in: a part that cannot be checked must not stop a whole list of items.
    report(inspection, 'failed check', `Validation error: ${errorText(error)}`);
  }
  return { ...inspection, rules };
}

/** The rules of the line's composition; that there are none is a finding. */
export function rulesOf(inspection: Inspection): CompRules | null {
  const { data, root, parts } = inspection;
  const keys = parts.flatMap(({ partKey }) => partKey ?? []);
  const rules = getSelectedCompRules(data, root, keys);
  if (!rules) report(inspection, 'no rules', 'Could not get component rules - validation failed');
  return rules;
}
