import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { TableItem } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import type { CountRule, SlotRules } from './model';

const bySlot = new WeakMap<ReadonlyMap<string, unknown>, ReadonlyMap<string, unknown>>();

/** What a map keyed by slot names holds for a slot: under the exact name, else under the first that means the same. */
function ofSlot<V>(map: ReadonlyMap<string, V>, slotName: string): V | undefined {
  const exact = map.get(slotName);
  if (exact !== undefined) return exact;
  const slots = remembered(
    bySlot,
    map,
    () => new Map([...map].reverse().map(([name, value]) => [normalizeDepTableName(name), value])),
  );
  return slots.get(normalizeDepTableName(slotName)) as V | undefined;
}

/** How many parts a slot takes; nothing when no rule says. */
export function countRuleOf({ partCounts }: Pick<SlotRules, 'partCounts'>, slotName: string) {
  return ofSlot(partCounts, slotName);
}

/** Whether a rule closes the slot for all parts. */
export const isClosed = (count: Pick<CountRule, 'min' | 'max'> | undefined) =>
  count?.min === 0 && count.max === 0;

/** The keys of the parts that a slot may take; null when it is not restricted. */
export function getAllowedPartsForTable(
  rules: SlotRules | null,
  tableName: string,
): ReadonlySet<string> | null {
  if (!rules || !tableName) return null;
  const constraint = rules.slotConstraints.get(normalizeDepTableName(tableName));
  if (constraint?.allowedParts.size) return constraint.allowedParts;
  const allowed = ofSlot(rules.allowedParts, tableName);
  return allowed?.size ? allowed : null;
}

const lowerCaseKeys = new WeakMap<ReadonlySet<string>, ReadonlySet<string>>();

/** Whether a part may fill a slot, its tags aside. */
export function isPartAllowedForTable(
  part: Pick<TableItem, 'key'>,
  rules: SlotRules | null,
  tableName: string,
): boolean {
  if (!rules) return true;
  if (isClosed(countRuleOf(rules, tableName))) return false;
  const allowed = getAllowedPartsForTable(rules, tableName);
  if (!allowed) return true;
  if (!part.key) return false;
  const keys = remembered(
    lowerCaseKeys,
    allowed,
    () => new Set([...allowed].map((key) => key.toLowerCase())),
  );
  if ([part.key, slotValue(part, tableName)].some((key) => key && keys.has(key.toLowerCase()))) return true;
  if (rules.slotConstraints.has(normalizeDepTableName(tableName))) return false;
  return [...allowed].some((key) => isVariant(key, part.key));
}

/** Entries of some exported files name the part that they stand for in a field called like their table. */
export function slotValue(part: object, tableName: string): string {
  const value = (part as Record<string, unknown>)[tableName];
  return typeof value === 'string' ? value : '';
}

function isVariant(allowedKey: string, key: string): boolean {
  if (key.startsWith(`${allowedKey}_`) || allowedKey.startsWith(`${key}_`)) return true;
  return numberedBase(key) === allowedKey && numberedBase(allowedKey) === allowedKey;
}

/** `part_grip_05` of `part_grip_05b_homing`. */
const numberedBase = (key: string) => /^part_\w+_\d+/.exec(key)?.[0];
