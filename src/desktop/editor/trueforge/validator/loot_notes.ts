import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import {
  entryHasNpcWeaponBasetag,
  getInvCompQualifiedEntryKey,
  isBareGenericLegendaryInvalidDrop,
  isInvCompMissingIndexedLootSource,
} from '../rules/loot_sources';
import type { ValidatedPart } from './validated_part';

interface LootNote {
  /** The composition as loot pools name it. */
  readonly qualifiedKey: string | null;
  readonly message: string;
}

/** Doubts whether an item drops anywhere in the game. They never change the verdict. */
export interface LootNotes {
  readonly lootSourceNote: LootNote | null;
  readonly genericLegendaryDropNote: LootNote | null;
  readonly npcWeaponNote: Pick<LootNote, 'message'> | null;
}

const GENERIC_LEGENDARY =
  'GENERIC Legendary (bare comp_05_legendary): treated as an invalid drop for this item type — use a unique ' +
  'composition (comp_05_legendary_*). Enhancement items are excluded from this rule. Indexed dedicated pools are ' +
  'ignored when this applies.';
const NO_SOURCE =
  'Excluded from the global pool and no dedicated pool in loaded item pool data — likely no normal drop source ' +
  '(exceptions: SHiFT, Twitch, promos, gifts, hotfixes, incomplete exports).';
const NPC_ONLY =
  'Composition includes the npc_weapon basetag — NPC-only item (not normal player-ground loot).';

export function lootNotesOf(
  data: GameDataRecord,
  root: RootDefinition,
  parts: readonly ValidatedPart[],
): LootNotes {
  const found = parts.find(({ partType, foundPart }) => partType === 'inv_comp' && foundPart);
  const composition = found?.foundPart;
  if (!composition) return { lootSourceNote: null, genericLegendaryDropNote: null, npcWeaponNote: null };
  const rootKey = found.foundInRoot?.trim() || root.key;
  const noteIf = (holds: boolean, message: string): LootNote | null =>
    holds ? { qualifiedKey: getInvCompQualifiedEntryKey(composition, rootKey), message } : null;
  return {
    lootSourceNote: noteIf(isInvCompMissingIndexedLootSource(data, composition, rootKey), NO_SOURCE),
    genericLegendaryDropNote: noteIf(
      isBareGenericLegendaryInvalidDrop(composition, rootKey),
      GENERIC_LEGENDARY,
    ),
    npcWeaponNote: entryHasNpcWeaponBasetag(composition) ? { message: NPC_ONLY } : null,
  };
}
