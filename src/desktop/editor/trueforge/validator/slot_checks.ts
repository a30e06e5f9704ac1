import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry } from '../../gamedata/record';
import { filterPickerCandidates } from '../names/slot_candidates';
import { isClosed } from '../rules/allowed_parts';
import type { CountRule } from '../rules/model';
import { findPartDepEntryForRootContext } from '../rules/part_lookup';
import { isNextTier } from '../rules/passive_tiers';
import {
  getDependencyQualifiedDepEntriesForSlot,
  getUnlistedWeaponParts,
  resolveRequiredMinForSlot,
} from '../rules/slot_options';
import { filterDepsFillableUnderPartTagMaxRules } from '../rules/tag_cap_checks';
import { type RuledInspection, report, type SlotToFill } from './inspection';
import { isOffered, isOfferedWithWarning } from './part_origins';

/** Whether every slot holds as many parts as it must and may, and which parts could fill those that are not full. */
export function checkSlotCounts(inspection: RuledInspection): void {
  const rootKey = inspection.root.key.toLowerCase();
  for (const [slotName, count] of inspection.rules.partCounts) {
    const slot = normalizeDepTableName(slotName);
    if (slot === 'inv_comp' || slot === 'unknown' || isOfOtherMaker(slot, rootKey)) continue;
    checkSlot(inspection, slotName, slot, count);
  }
}

function checkSlot(inspection: RuledInspection, slotName: string, slot: string, count: CountRule): void {
  const { data, root, rules, parts, tagPool, skipSlotOffers, onExcess } = inspection;
  const inSlot = parts.filter(({ partType }) => partType === slot);
  const current = inSlot.filter(({ isValid }) => isValid).length;
  // Slots of a few special weapons, which all others name too.
  if (!current && /ted_thrown|secondary_ammo/.test(slot)) return;

  const qualified = getDependencyQualifiedDepEntriesForSlot(data, root, rules, slotName, tagPool);
  const fitting = filterDepsFillableUnderPartTagMaxRules(qualified, rules, parts);
  const availableOptions = fitting.length;
  const needsElement = slot === 'body_ele' && tagPool.has('body_acc_ele') && !isClosed(count);
  const required = Math.max(
    resolveRequiredMinForSlot(count, root, rules, slotName, { availableOptions }),
    needsElement ? 1 : 0,
  );
  const { max } = count;
  const compatibility = slot.endsWith('_acc');
  const toFill = (): SlotToFill => {
    const present = parts.flatMap(({ foundPart }) => foundPart ?? []);
    const taken = new Set(inSlot.map(({ partKey }) => partKey?.toLowerCase() ?? ''));
    const unlisted = qualified.length
      ? []
      : getUnlistedWeaponParts(data, root, { ...rules, tagPool }, slotName);
    const offered = [...fitting, ...filterDepsFillableUnderPartTagMaxRules(unlisted, rules, parts)];
    const next = takeable(inspection, offered).filter((entry) => isNextTier(present, entry, root));
    const candidates = filterPickerCandidates(data, next, taken);
    const makesModded = candidates.some(({ entry }) => isOfferedWithWarning(data, root, entry));
    return { slotName, normalizedSlot: slot, current, compatibility, candidates, makesModded };
  };

  if (current < required) {
    const missing = required - current;
    report(
      inspection,
      compatibility ? 'missing accessory' : 'missing in slot',
      `${compatibility ? 'Compatibility: ' : ''}Missing required ${slotName}: need ${required}, found ${current} (missing ${missing} ${missing === 1 ? 'part' : 'parts'})`,
    );
    if (!skipSlotOffers) inspection.missingRequiredSlots.push({ ...toFill(), required, missing });
  } else if (current < max && !skipSlotOffers) {
    const open = toFill();
    if (open.candidates.length) inspection.extraOptionalSlots.push({ ...open, max });
  }
  if (current > max && (max > 0 || availableOptions)) {
    const excess = current - max;
    const mark = `Exceeds maximum count for ${slotName}: found ${current}, maximum ${max} allowed`;
    for (const part of inSlot) onExcess?.(part, mark);
    report(
      inspection,
      compatibility ? 'too many accessories' : 'too many in slot',
      `${compatibility ? 'Compatibility: ' : ''}Too many ${slotName} parts: found ${current}, maximum ${max} allowed (${excess} ${excess === 1 ? 'part' : 'parts'} too many)`,
    );
  }
}

/**
 * Several item types have parts of one key, and the rules find the first of them in the game data. To offer is the
 * one that this item may take, or none.
 */
function takeable({ data, root }: RuledInspection, entries: readonly DepEntry[]): DepEntry[] {
  return entries.flatMap((entry) => {
    if (isOffered(data, root, entry)) return entry;
    const namesake = findPartDepEntryForRootContext(data, root, entry.key);
    return namesake && isOffered(data, root, namesake) ? namesake : [];
  });
}

const MAKERS = [
  ['hyperion', 'hyperion'],
  ['tediore', 'ted'],
  ['atlas', 'atl'],
  ['jakobs', 'jak'],
  ['maliwan', 'mal'],
  ['vladof', 'vla'],
  ['dahl', 'dah'],
  ['order', 'ord'],
  ['borg', 'bor'],
] as const;

/** Whether a slot such as `magazine_jakobs` is for the weapons of one maker, and the item another's. */
function isOfOtherMaker(slot: string, rootKey: string): boolean {
  const slotMaker = MAKERS.find(([maker]) => slot.includes(maker));
  const itemMaker = slotMaker && MAKERS.find(([, inKey]) => rootKey.includes(inKey));
  return itemMaker !== undefined && itemMaker !== slotMaker;
}
