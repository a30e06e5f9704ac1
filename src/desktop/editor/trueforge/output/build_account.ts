import { groupBy } from '../../../../shared/group_by';
import { partNumber } from '../../gamedata/index';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { DepEntry, GameDataRecord, RootDefinition } from '../../gamedata/record';
import { plainKeyOf } from '../modded/part_refs';
import { getSelectedCompRules } from '../rules/comp_rules';
import type { CompRules } from '../rules/model';
import { lowerTags } from '../rules/tags';
import { inSlotOrder, picksByTable } from '../text/built_line';
import { formatDeserializedPartToken, resolvePartEntryForSerialOutput } from '../text/part_tokens';
import { combineBuildMultipliers } from './build_multipliers';

/** How full a slot is, against what it takes. */
export interface SlotRequirement {
  readonly slot: string;
  readonly count: number;
  readonly min: number;
  readonly max: number;
}

export interface PickedPart {
  readonly key: string;
  /** None when the game data lack the part. */
  readonly entry: DepEntry | null;
  /** Its number, with its root's where that is another one. */
  readonly serial: string;
}

export type BuildAccount = ReturnType<typeof buildAccount>;

const slotOf = ({ depTableName }: DepEntry) => normalizeDepTableName(depTableName);

/** All there is to say about the parts picked on one root. */
export function buildAccount(data: GameDataRecord, root: RootDefinition, picked: ReadonlySet<string>) {
  const rules = getSelectedCompRules(data, root, picked);
  const tables = picksByTable(data, root, picked).map(([table, keys]) => ({
    table,
    parts: keys.map((key) => pickedPart(data, root, key)),
  }));
  const entries = tables.flatMap(({ parts }) => parts.flatMap(({ entry }) => entry ?? []));
  const pickedKeys = new Set([...picked].map((key) => plainKeyOf(key).toLowerCase()));
  const tags = entries.flatMap((entry) => (slotOf(entry) === 'inv_comp' ? [] : lowerTags(entry.addtags)));
  return {
    root,
    tagPool: [...(rules?.tagPool ?? [])].sort(),
    requirements: rules ? requirementsOf(data, root, rules, entries) : [],
    tagCounts: [...groupBy(tags, (tag) => tag)]
      .map(([tag, { length }]) => ({ tag, count: length }))
      .sort((a, b) => a.tag.localeCompare(b.tag)),
    forced: inSlotOrder(data, root, rules?.forcedParts ?? []).map(([slot, keys]) => ({
      slot,
      parts: [...keys].map((key) => ({ key, isPicked: pickedKeys.has(key.toLowerCase()) })),
    })),
    tables,
    multipliers: combineBuildMultipliers(entries),
  };
}

function pickedPart(data: GameDataRecord, root: RootDefinition, key: string): PickedPart {
  const entry = resolvePartEntryForSerialOutput(data, root, key);
  const number = entry && partNumber(entry);
  const token = entry && number !== null ? formatDeserializedPartToken(data, root, entry) : '';
  return {
    key: plainKeyOf(key),
    entry,
    serial: !token || token.includes(':') ? token : `(Serial: ${number})`,
  };
}

function requirementsOf(
  data: GameDataRecord,
  root: RootDefinition,
  { partCounts }: CompRules,
  entries: readonly DepEntry[],
): SlotRequirement[] {
  const bySlot = groupBy(entries, slotOf);
  return inSlotOrder(data, root, partCounts)
    .filter(([, { min, max }]) => min > 0 || max > 0)
    .map(([slot, { min, max }]) => ({
      slot,
      count: bySlot.get(normalizeDepTableName(slot))?.length ?? 0,
      min,
      max,
    }));
}
