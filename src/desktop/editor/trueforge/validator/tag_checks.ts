/** Checks of the order of parts, and of the tags that parts need, exclude and share. */
import type { DepEntry } from '../../gamedata/record';
import { isPartAllowedForTable } from '../rules/allowed_parts';
import { compositionFact } from '../rules/composition';
import { detectCanonicalOrderViolation, sortPartsByCanonicalAndDependencyOrder } from '../rules/part_order';
import { exclusionConflicts, missingDependencies } from '../rules/part_test';
import { detectClassModPassiveTierOrderIssues, type TierOrderIssue } from '../rules/passive_tiers';
import { enforcePartTagMaxRules } from '../rules/tag_cap_checks';
import { lowerTags } from '../rules/tags';
import type { Finding } from './findings';
import { fail, note, type RuledInspection, report } from './inspection';
import type { PartInCheck } from './validated_part';

/** Whether the slots stand in the root's order. */
export function checkSlotOrder(inspection: RuledInspection): void {
  const violation = detectCanonicalOrderViolation(inspection.parts, inspection.root);
  if (!violation) return;
  const [expected, observed] = [violation.expected.join(' -> '), violation.observed.join(' -> ')];
  report(inspection, 'slot order', `Out-of-order parts: expected ${expected}, observed ${observed}`);
  for (const part of violation.misplaced) {
    part.orderIssue = true;
    note(part, 'Part is out of canonical order for this root');
    if (inspection.enforceCanonicalOrder) part.isValid = false;
  }
}

/**
 * Adds one part's tags after the other's and tests each against those before it. A part that fails this test still adds
 * its own; one that an earlier check has failed adds none. Compositions always count, also where there are several.
 */
export function checkTags(inspection: RuledInspection): void {
  const { parts, root, tagPool } = inspection;
  const ordered = sortPartsByCanonicalAndDependencyOrder(parts, root);
  const tierIssues = detectClassModPassiveTierOrderIssues(ordered, root);
  for (const part of ordered) {
    const { foundPart, partType, rootMatches, isValid } = part;
    if (!foundPart || !rootMatches) continue;
    if (partType === 'inv_comp') {
      part.isValid = true;
      for (const tag of lowerTags(compositionFact(foundPart, 'basetags'))) tagPool.add(tag);
    } else if (isValid) {
      testPart(inspection, part, tierIssues.get(part));
    } else {
      continue;
    }
    for (const tag of lowerTags(foundPart.addtags)) tagPool.add(tag);
  }
}

function testPart(
  inspection: RuledInspection,
  part: PartInCheck,
  tierIssue: TierOrderIssue | undefined,
): void {
  const { foundPart, partType, partKey, index, serial } = part;
  if (!foundPart) return;
  const conflicts = exclusionConflicts(foundPart, inspection.tagPool);
  const issues = tagIssuesOf(inspection, foundPart, partType, conflicts, tierIssue);
  for (const { kind, text } of issues) {
    const finding =
      kind === 'tier order'
        ? `Part "${partKey}" (${partType}): ${text}`
        : `Part ${index} (Serial ${serial}): ${text}`;
    report(inspection, kind, finding);
  }
  if (issues.length) fail(part, issues.map(({ text }) => text).join('; '));
}

/** What speaks against a part, given the tags in play and those among them that it excludes. */
export function tagIssuesOf(
  { rules, tagPool }: RuledInspection,
  entry: DepEntry,
  slot: string,
  conflicts: readonly string[],
  tierIssue: TierOrderIssue | undefined,
): Finding[] {
  const missing = missingDependencies(entry, tagPool);
  const tier = conflicts.length ? undefined : tierIssue;
  const issues: Finding[] = [];
  if (conflicts.length)
    issues.push({ kind: 'exclusion', text: `Excludes tags in pool: ${conflicts.join(', ')}` });
  if (missing.length) {
    const text =
      tier && missing.includes(tier.expectedTag)
        ? `Dependency blocked by tier order: expected ${tier.expectedTag} before ${tier.observedTag}`
        : `Missing dependencies: ${missing.join(', ')}`;
    issues.push({ kind: 'prerequisite', text });
  }
  if (!isPartAllowedForTable(entry, rules, slot)) {
    issues.push({ kind: 'prerequisite', text: `Not in allowed parts for ${slot}` });
  }
  if (tier) issues.push({ kind: 'tier order', text: tier.message });
  return issues;
}

/** Whether more parts add a tag than the composition allows. */
export function checkTagCaps(inspection: RuledInspection): void {
  const { parts, rules } = inspection;
  for (const { tag, max, found, overflowParts } of enforcePartTagMaxRules(parts, rules)) {
    const text = `Too many parts with tag "${tag}": found ${found}, maximum ${max} allowed`;
    report(inspection, 'tag cap', text);
    for (const part of overflowParts) {
      note(part, text);
      part.isValid = false;
    }
  }
}
