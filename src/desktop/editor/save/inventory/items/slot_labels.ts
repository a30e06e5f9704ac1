import type { SaveInventoryItem } from '../../text/outline';

const EQUIPPED_SLOTS: Readonly<Record<string, readonly [symbol: string, name: string]>> = {
  slot_0: ['⚔️', 'Weapon Slot 1'],
  slot_1: ['⚔️', 'Weapon Slot 2'],
  slot_2: ['⚔️', 'Weapon Slot 3'],
  slot_3: ['⚔️', 'Weapon Slot 4'],
  slot_4: ['🛡️', 'Shield'],
  slot_5: ['💣', 'Grenade'],
  slot_6: ['🏥', 'Repkit'],
  slot_7: ['⚡', 'Enhancement'],
  slot_8: ['🔥', 'Class Mod'],
};

/** What an equipped slot is for, by its key. */
export function getEquippedSlotShortLabel(key: string): string {
  const name = key.split('[')[0]!;
  return EQUIPPED_SLOTS[name]?.[1] ?? name.replace(/^slot_?/i, 'Slot ');
}

/** Where an item lies, as its card's heading. The words stand apart from sign and number, to be translated. */
export function placePieces({ location, slot, key }: SaveInventoryItem): string[] {
  if (location === 'lost_loot') return [`Item ${slot + 1}`];
  if (location !== 'equipped') return [`Slot ${slot}`];
  const [name, position] = key.split(/[[\]]/);
  const pieces = [
    EQUIPPED_SLOTS[name!]?.[0],
    getEquippedSlotShortLabel(key),
    position && `[${Number(position) + 1}]`,
  ];
  return pieces.filter((piece): piece is string => Boolean(piece));
}
