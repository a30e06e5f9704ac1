import { inventoryRoots, inventoryTables } from './game_data/inventory';
import type { Random } from './random';

interface NumberedPart {
  key: string;
  number: number;
}

/** The parts of one item type by slot. */
type Slots = Map<string, NumberedPart[]>;

/** The slots that an ordinary item fills, in the order of its code. */
const USUAL =
  'body class_mod_body body_acc barrel barrel_acc magazine scope grip foregrip element payload core_augment ' +
  'primary_augment secondary_augment stat_group1 passive_points';

let slotsByType: Map<number, Slots> | undefined;

/** Chooses parts for an item as the generated game data number them: its composition first, which tells the rarity. */
export function sampleParts(random: Random, type: number, grade: number): number[] {
  slotsByType ??= readSlots();
  const slots = slotsByType.get(type);
  if (!slots) return [random.whole(1, 5)];
  const compositions = slots.get('inv_comp') ?? [];
  const rarity = compositions.find(({ key }) => key.startsWith(`comp_0${grade}`)) ?? compositions[4];
  const chosen = new Map<string, NumberedPart>();
  for (const slot of USUAL.split(' ')) {
    // Accessories go with one part: part_barrel_01_a with part_barrel_01.
    const bearer = slot.endsWith('_acc') ? chosen.get(slot.replace('_acc', '')) : undefined;
    const parts = (slots.get(slot) ?? []).filter(({ key }) => !bearer || key.startsWith(`${bearer.key}_`));
    if (parts.length) chosen.set(slot, random.pick(parts));
  }
  return [...(rarity ? [rarity] : []), ...chosen.values()].map(({ number }) => number);
}

type Entry = Record<string, { serialindex?: { index: number | string } } | null> & {
  __dep_entries?: (Record<string, { serialindex?: { index: number | string } }> & { depTableName: string })[];
};

function readSlots(): Map<number, Slots> {
  const { inv0, inv4 } = inventoryTables(inventoryRoots()) as Record<
    string,
    { inv: { records: { entries: Entry[] }[] } }
  >;
  const types = new Map<number, Slots>();
  for (const { __dep_entries: groups = [], ...root } of [inv0, inv4].flatMap(
    (file) => file!.inv.records[0]!.entries,
  )) {
    const type = Number(Object.values(root)[0]?.serialindex?.index);
    if (!type || types.has(type)) continue;
    const slots: Slots = new Map();
    for (const { depTableName: slot, ...parts } of groups) {
      const numbered = Object.entries(parts).flatMap(([key, part]) =>
        part?.serialindex ? { key, number: Number(part.serialindex.index) } : [],
      );
      slots.set(slot, [...(slots.get(slot) ?? []), ...numbered]);
    }
    types.set(type, slots);
  }
  return types;
}
