import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { plainKeyOf } from '../modded/part_refs';
import { getAllowedPartsForTable, isPartAllowedForTable } from '../rules/allowed_parts';
import { getSelectedCompRules } from '../rules/comp_rules';
import type { CompRules, CountRule } from '../rules/model';
import { findPartDepEntryForRootContext, resolvePartTableNameForRoot } from '../rules/part_lookup';
import { builderCountOf } from '../rules/slot_counts';
import { resolveRequiredMinForSlot } from '../rules/slot_options';
import { lowerTags } from '../rules/tags';

/** A click on a part of an item that is being built. */
interface Pick {
  readonly data: GameDataRecord;
  readonly root: RootDefinition;
  /** The keys picked so far, in their order. */
  readonly picked: ReadonlySet<string>;
  readonly partKey: string;
  /** The slot under which the part was clicked, as the data write it. */
  readonly slot: string;
}

interface RuledPick extends Pick {
  readonly rules: CompRules | null;
  readonly count: CountRule | undefined;
}

type Check = (pick: RuledPick) => string | null;

/** Whether a picked key is the item's composition, of which there is one. */
export const isCompositionKey = (key: string) => /^(?:base_)?comp/i.test(key);

const notAllowed: Check = ({ data, root, partKey, slot, rules }) =>
  isPartAllowedForTable(findPartDepEntryForRootContext(data, root, partKey) ?? { key: partKey }, rules, slot)
    ? null
    : `Cannot select "${partKey}" in ${slot}: this part is not allowed by the selected component rules.`;

const slotIsFull: Check = ({ data, root, picked, slot, count }) => {
  const max = count?.max ?? 1;
  const slotKey = normalizeDepTableName(slot);
  if ([...picked].filter((key) => resolvePartTableNameForRoot(data, root, key) === slotKey).length < max)
    return null;
  const reason = count?.hasExplicitMax
    ? 'Maximum count reached.'
    : `(Maximum count: ${max} - assumed from base composition rules)`;
  return `Cannot select more than ${max} part(s) in ${slot}. ${reason}`;
};

const overTagCap: Check = ({ data, root, picked, partKey, rules }) => {
  const tagsOf = (key: string) => lowerTags(findPartDepEntryForRootContext(data, root, key)?.addtags);
  const added = tagsOf(partKey);
  const tags = [...[...picked].filter((key) => !isCompositionKey(key)).flatMap(tagsOf), ...added];
  for (const { tags: capped, max } of rules?.partTagMaxRules ?? []) {
    const found = tags.filter((tag) => tag === capped[0]).length;
    if (added.includes(capped[0]) && found > max)
      return `Cannot select "${partKey}": tag "${capped[0]}" exceeds maximum ${max} (found ${found}).`;
  }
  return null;
};

const isForced: Check = ({ root, partKey, slot, rules, count }) => {
  const allowed = getAllowedPartsForTable(rules, slot);
  return allowed?.size === 1 &&
    allowed.has(partKey) &&
    resolveRequiredMinForSlot(count, root, rules, slot) > 0
    ? `Cannot deselect "${partKey}" from ${slot}: this slot is forced by component selection rules.`
    : null;
};

const BEFORE_ADDING = [notAllowed, slotIsFull, overTagCap];
const BEFORE_REMOVING = [isForced];

/** Why the rules refuse to add or remove a part; null when they do not. */
export function refusalOfPick(pick: Pick): string | null {
  const { data, root, partKey, slot } = pick;
  const picked = new Set([...pick.picked].map(plainKeyOf));
  if (isCompositionKey(partKey) || normalizeDepTableName(slot) === 'inv_comp') return null;
  const rules = getSelectedCompRules(data, root, picked);
  const count = builderCountOf(data, root, rules, slot);
  for (const check of picked.has(partKey) ? BEFORE_REMOVING : BEFORE_ADDING) {
    const refusal = check({ ...pick, picked, rules, count });
    if (refusal) return refusal;
  }
  return null;
}

/** The picked keys after a click: the part leaves or joins them, and a composition replaces the one before. */
export function toggled(picked: ReadonlySet<string>, partKey: string): Set<string> {
  // A pick that came with a loaded item may also name its root.
  const isClicked = (key: string) => plainKeyOf(key) === partKey;
  const leaves = (key: string) =>
    isClicked(key) || (isCompositionKey(partKey) && isCompositionKey(plainKeyOf(key)));
  const others = [...picked].filter((key) => !leaves(key));
  return new Set([...picked].some(isClicked) ? others : [...others, partKey]);
}
