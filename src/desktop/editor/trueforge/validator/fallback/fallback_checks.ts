/**
 * The validator's checks with less around them, for when its own way fails: no classes, no reordering, no loot notes.
 * Unknown parts stop nothing here, and the order of the parts is not judged.
 */
import type { GameDataRecord, RootDefinition } from '../../../gamedata/record';
import { getPartSelectionOrderFromRoot, rankIn } from '../../roots/slot_order';
import { compositionFact } from '../../rules/composition';
import { exclusionConflicts } from '../../rules/part_test';
import { detectClassModPassiveTierOrderIssues } from '../../rules/passive_tiers';
import { buildSlotConstraintDiagnostics, type SlotConstraintDiagnostic } from '../../rules/slot_options';
import { lowerTags } from '../../rules/tags';
import { fail, type Inspection, inspectionOf, note, type RuledInspection, report } from '../inspection';
import { checkComposition, checkDuplicates, checkOrigins, checkSingleSlots } from '../part_checks';
import { findPartOrigins } from '../part_origins';
import { rulesOf } from '../run_checks';
import { checkSlotCounts } from '../slot_checks';
import { checkTagCaps, tagIssuesOf } from '../tag_checks';
import type { PartInCheck } from '../validated_part';
import type { FallbackLine } from './fallback_parts';

interface FallbackVerdict {
  /** Whether the game could have made the item. */
  readonly isVuzed: boolean;
  readonly validationIssues: readonly string[];
  readonly slotConstraintDiagnostics: readonly SlotConstraintDiagnostic[];
}

/** Checks a line and marks the parts that fail. */
export function runFallbackChecks(
  data: GameDataRecord,
  { root, parts, errors }: FallbackLine,
): FallbackVerdict {
  if (!root) {
    return {
      isVuzed: false,
      validationIssues: ['Root not found - cannot validate'],
      slotConstraintDiagnostics: [],
    };
  }
  const inspection = inspectionOf(
    data,
    root,
    parts.filter(({ found }) => found),
  );
  const rules = checkParts(inspection);
  if (rules) {
    checkTagsBySlot({ ...inspection, rules });
    checkTagCaps({ ...inspection, rules });
    checkSlotCounts({ ...inspection, rules, onExcess: markExcess });
  }
  // Accessory slots count like all others here.
  const validationIssues = inspection.findings.map(({ text }) => text.replace(/^Compatibility: /, ''));
  return {
    isVuzed: !validationIssues.length && !errors.length && parts.every(({ found }) => found),
    validationIssues,
    slotConstraintDiagnostics: rules ? buildSlotConstraintDiagnostics(root, rules) : [],
  };
}

/** The checks that need no rules. Answers the rules for the others, if there are any. */
function checkParts(inspection: Inspection) {
  checkDuplicates(inspection);
  checkSingleSlots(inspection);
  if (!checkComposition(inspection)) return null;
  const origins = findPartOrigins(inspection.data, inspection.root, true);
  const { key, serialIndex } = inspection.root;
  const others = [...origins.numbers].filter((number) => number !== serialIndex).join(', ');
  checkOrigins(inspection, origins, ` - expected ${[serialIndex, others].filter(Boolean).join(' or ')}`);
  for (const part of inspection.parts) {
    if (!part.rootMatches) {
      part.validationIssue = `Base comp part uses root serial ${part.rootSerial} which doesn't match weapon root serial (${serialIndex}) or allowed generic root serials (${others || 'none'})`;
    } else if (!part.isValid) {
      part.validationIssue ??= `Part from wrong root: found in "${part.foundInRoot}" but expected from "${key}" or allowed generic root`;
    }
  }
  return rulesOf(inspection);
}

function bySlot(data: GameDataRecord, root: RootDefinition, parts: readonly PartInCheck[]): PartInCheck[] {
  const slots = getPartSelectionOrderFromRoot(root, data);
  return parts.toSorted((a, b) => rankIn(slots, a.partType) - rankIn(slots, b.partType));
}

/** Tests every part anew, whatever earlier checks said of it. A part's own tags may meet its needs. */
function checkTagsBySlot(inspection: RuledInspection): void {
  const { data, root, tagPool } = inspection;
  const parts = bySlot(data, root, inspection.parts);
  const tierIssues = detectClassModPassiveTierOrderIssues(parts, root);
  const addTags = (tags: unknown) => {
    for (const tag of lowerTags(tags)) tagPool.add(tag);
  };
  for (const part of parts) {
    const { foundPart, partType, partKey } = part;
    if (!foundPart || !part.rootMatches) {
      fail(part, 'Root serial mismatch');
      continue;
    }
    part.isValid = true;
    const isComposition = partType === 'inv_comp';
    const conflicts = isComposition ? [] : exclusionConflicts(foundPart, tagPool);
    if (isComposition) addTags(compositionFact(foundPart, 'basetags'));
    if (!conflicts.length) addTags(foundPart.addtags);
    const issues = isComposition
      ? []
      : tagIssuesOf(inspection, foundPart, partType, conflicts, tierIssues.get(part));
    for (const { kind, text } of issues) report(inspection, kind, `Part "${partKey}" (${partType}): ${text}`);
    if (issues.length) fail(part, issues.map(({ text }) => text).join('; '));
  }
}

function markExcess(part: PartInCheck, issue: string): void {
  part.isValid = false;
  if (!/exceeds maximum/i.test(part.validationIssue ?? '')) note(part, issue);
}
