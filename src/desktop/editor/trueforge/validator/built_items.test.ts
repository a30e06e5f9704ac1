/*
 * Builds item lines from the entries of a sample record and checks that the validator's offers and
 * corrections lead to lines it accepts itself. Lines come from one helper that writes a root and
 * its parts as text; a second one feeds the validator's answers back into it until the line is
 * valid or nothing is left to add. The tests share one record, so a part's number and its root
 * always come from the same data.
 */
import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { entriesOf, indexOf, partNumber } from '../../gamedata/index';
import type { DepEntry, RootDefinition } from '../../gamedata/record';
import { validateSerialCore } from './validate_serial';

const data = sampleRecord();

function lineOf(root: RootDefinition, parts: readonly DepEntry[]): string {
  const tokens = parts.map((part) => {
    // A part of the item's own root is written as a bare number, such as {7}; a part of another
    // root gets that root's serial index in front, such as {12:7}.
    const type = part.rootKey === root.key ? '' : `${indexOf(data).root(part.rootKey)?.serialIndex}:`;
    return `{${type}${partNumber(part)}}`;
  });
  return `${root.serialIndex}, 0, 1, 50| 2, 5|| ${tokens.join(' ')}|`;
}

/** Does what the validator says, until it has nothing more to say: fills the slots that lack a part, puts parts in order. */
function follow(root: RootDefinition, parts: readonly DepEntry[]): string | null {
  // Null means that the line ended up valid; a string tells where it got stuck.
  const { valid, details, error } = validateSerialCore(data, lineOf(root, parts));
  if (valid) return null;
  // A proposed order is checked once and not followed further, so its error is the final answer.
  if (details?.reorderedSerial) return validateSerialCore(data, details.reorderedSerial).error;
  const missing = (details?.missingRequiredSlots ?? []).flatMap(({ candidates, normalizedSlot }) => {
    const key = candidates[0]?.partKey ?? '';
    // The item's own root is asked first, because another root may hold an entry with the same
    // key.
    const found =
      entriesOf(root).entry(key, normalizedSlot) ?? indexOf(data).entry(key, normalizedSlot)?.entry;
    // Skipping entries that are already there makes each further call add at least one new part,
    // so the recursion ends.
    return found && !parts.includes(found) ? [found] : [];
  });
  return missing.length ? follow(root, [...parts, ...missing]) : `${error} ${details?.hardFailReasons}`;
}

test("of parts with one key, that of the item's own kind is offered", () => {
  const firmware = (rootKey: string) => {
    const root = indexOf(data).root(rootKey)!;
    const { details } = validateSerialCore(data, lineOf(root, [entriesOf(root).entry('comp_05_legendary')!]));
    const slot = details?.extraOptionalSlots.find(({ normalizedSlot }) => normalizedSlot === 'firmware');
    return [...new Set(slot?.candidates.map(({ entry }) => entry.rootKey))];
  };
  // The generic weapon comes first in the data, and its firmware has the same keys as a shield's.
  expect([firmware('jak_sg'), firmware('tor_shield')]).toEqual([['weapon'], ['shield']]);
});

test('no passive is offered that would break the order of its tiers', () => {
  const root = indexOf(data).root('classmod_dark_siren')!;
  const bodies = entriesOf(root).slots.get('class_mod_body')!;
  const offers = entriesOf(root)
    .slots.get('inv_comp')!
    .flatMap((composition) =>
      bodies.flatMap((body) => {
        const { details } = validateSerialCore(data, lineOf(root, [composition, body]));
        const slots = [...details!.missingRequiredSlots, ...details!.extraOptionalSlots];
        const passives = slots.find(({ normalizedSlot }) => normalizedSlot === 'passive_points');
        return (passives?.candidates ?? []).map(({ entry }) => lineOf(root, [composition, body, entry]));
      }),
    );
  // Without any offers the check below would pass without having tested anything.
  expect(offers.length).toBeGreaterThan(0);
  const issuesOf = (line: string) =>
    validateSerialCore(data, line, { skipSlotOffers: true }).details!.validationIssues;
  expect(offers.flatMap(issuesOf).filter((issue) => issue.includes('tier'))).toEqual([]);
});

test('from any composition, the parts that are offered for empty slots lead to a sound item', () => {
  const stuck = data.rootDefinitions.flatMap((root) =>
    (entriesOf(root).slots.get('inv_comp') ?? []).flatMap((composition) => {
      // Problems are collected with their root and composition, so one failing run names every
      // combination that got stuck.
      const problem = follow(root, [composition]);
      return problem ? [`${root.key}.${composition.key}: ${problem}`] : [];
    }),
  );
  expect(stuck).toEqual([]);
});
