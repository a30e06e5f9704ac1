/**
 * A pick never takes options away from what comes before it. So a slot is judged by the composition and
 * the picks up to that slot, and a picked part by the composition and the picks up to that part.
 */

import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { GameDataRecord, RootDefinition, TableItem } from '../../gamedata/record';
import { getPartSelectionOrderFromRoot } from '../roots/slot_order';
import { isPartAllowedForTable } from './allowed_parts';
import { getSelectedCompRules } from './comp_rules';
import { resolveSelectedCompKeyFromSelection } from './composition';
import type { CompRules } from './model';
import { resolvePartTableNameForRoot } from './part_lookup';
import { exclusionConflicts, isPartValid, missingDependencies } from './part_test';

/** A root with the keys picked on it, in the order of picking. */
interface PickedItem {
  readonly data: GameDataRecord;
  readonly root: RootDefinition;
  readonly picks: readonly string[];
}

/** The rules for a slot's options; the given ones where the slot has no place in the root's order. */
export function getForwardScopedCompRulesForSlot(
  item: PickedItem,
  tableName: string,
  fallback: CompRules | null = null,
): CompRules | null {
  const { data, root, picks } = item;
  const order = getPartSelectionOrderFromRoot(root, data);
  const place = order.indexOf(normalizeDepTableName(tableName));
  if (place < 0) return fallback ?? getSelectedCompRules(data, root, picks);
  return scopedRules(item, fallback, (key) => {
    const slot = resolvePartTableNameForRoot(data, root, key);
    const partPlace = slot === null ? -1 : order.indexOf(slot);
    return partPlace >= 0 && partPlace <= place;
  });
}

/** The rules by which a picked part is judged. */
function getForwardScopedCompRulesForSelectedPart(item: PickedItem, partKey: string, rules: CompRules) {
  const place = item.picks.indexOf(partKey);
  return scopedRules(item, rules, (_, pickPlace) => pickPlace <= place);
}

function scopedRules(
  { data, root, picks }: PickedItem,
  fallback: CompRules | null,
  counts: (key: string, place: number) => boolean,
): CompRules | null {
  const compKey = fallback?.compKey ?? resolveSelectedCompKeyFromSelection(data, root, picks);
  if (!compKey || !picks.length) return fallback;
  const scope = picks.filter((key, place) => key && key !== compKey && counts(key, place));
  return getSelectedCompRules(data, root, [compKey, ...scope]) ?? fallback;
}

export interface PartValidityState {
  readonly isCurrentlyValid: boolean;
  readonly status: 'valid' | 'order-conflict' | 'hard-invalid';
  /** Why the part no longer holds; empty while it does. */
  readonly message: string;
}

const VALID: PartValidityState = { isCurrentlyValid: true, status: 'valid', message: '' };

/** Whether a picked part still holds, and why not. */
export function getSelectedPartValidityState(
  item: PickedItem,
  part: TableItem,
  rules: CompRules | null,
  tableName: string,
): PartValidityState {
  if (!item.picks.includes(part.key)) return VALID;
  const scoped = rules && getForwardScopedCompRulesForSelectedPart(item, part.key, rules);
  if (!scoped || isPartValid(part, scoped, tableName, true)) return VALID;
  const missing = missingDependencies(part, scoped.tagPool);
  const isAllowed = isPartAllowedForTable(part, scoped, tableName);
  if (!missing.length && isAllowed && exclusionConflicts(part, scoped.tagPool, true).length) {
    return {
      isCurrentlyValid: false,
      status: 'order-conflict',
      message:
        'Conflicts with current tag pool, but remains valid by prior selection order (no backtracking).',
    };
  }
  const message = missing.length
    ? `Missing dependencies: ${missing.join(', ')}`
    : isAllowed
      ? 'Fails current validity checks.'
      : `Not allowed for ${tableName}`;
  return { isCurrentlyValid: false, status: 'hard-invalid', message };
}
