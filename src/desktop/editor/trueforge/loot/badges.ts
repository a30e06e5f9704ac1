import type { GameDataRecord } from '../../gamedata/record';
import { miInvCompDepIsPearlescent } from '../names/pearlescent';
import { type Composition, compositionFact } from '../rules/composition';
import {
  classifyGlobalPoolState,
  entryHasNpcWeaponBasetag,
  getDedicatedLootPoolSources,
  getInvCompQualifiedEntryKey,
  isBareGenericLegendaryInvalidDrop,
  isInvCompMissingIndexedLootSource,
} from '../rules/loot_sources';

/** One thing that the loot data say about a composition. Its state picks its colour. */
export interface InvCompBadge {
  readonly state:
    | 'allowed'
    | 'excluded'
    | 'dedicated'
    | 'generic_legendary_invalid'
    | 'missing_indexed_loot'
    | 'npc_weapon_only';
  readonly text: string;
  /** Names from the game data, one a line below the text. */
  readonly subtextLines?: readonly string[];
  readonly tooltip?: string;
}

const MISSING_INDEXED_LOOT_TOOLTIP =
  'Excluded from the global pool and no dedicated pool references this composition in loaded item pool data. It likely cannot drop from normal sources. Exceptions: SHiFT, Twitch, promos, gifts, hotfixes, or incomplete pool exports.';
const GENERIC_LEGENDARY_INVALID_TOOLTIP =
  'Bare comp_05_legendary is the non-unique legendary composition. Legitimate drops use a unique key such as comp_05_legendary_slugger. This tool flags bare comp_05_legendary as an invalid drop for most item types (dedicated pool hints can mislead, e.g. shields). Enhancement items are excluded.';
const NPC_TOOLTIP = 'This entry includes the npc_weapon basetag — NPC loadout item, not normal player loot.';

/** Where items of a composition drop, and what speaks against their dropping at all. */
export function getInvCompBadges(
  data: GameDataRecord,
  composition: Composition,
  rootKey: string,
): InvCompBadge[] {
  const state = classifyGlobalPoolState(composition);
  const pools = getDedicatedLootPoolSources(data, composition, rootKey).toSorted((a, b) =>
    a.localeCompare(b),
  );
  const key = getInvCompQualifiedEntryKey(composition, rootKey);
  const keyLine = key ? `\n\nKey: ${key}` : '';
  const badges: (InvCompBadge | false)[] = [
    { state, text: state === 'excluded' ? 'Global Pool: Excluded' : 'Global Pool: Allowed' },
    pools.length > 0 && {
      state: 'dedicated',
      text: 'Dedicated Loot Pool',
      subtextLines: pools,
      tooltip: pools.join('\n'),
    },
    isBareGenericLegendaryInvalidDrop(composition, rootKey) && {
      state: 'generic_legendary_invalid',
      text: '✗ GENERIC Legendary',
      tooltip: GENERIC_LEGENDARY_INVALID_TOOLTIP + keyLine,
    },
    isInvCompMissingIndexedLootSource(data, composition, rootKey) && {
      state: 'missing_indexed_loot',
      text: '⚠ No known drop pool',
      tooltip: MISSING_INDEXED_LOOT_TOOLTIP + keyLine,
    },
    entryHasNpcWeaponBasetag(composition) && {
      state: 'npc_weapon_only',
      text: 'NPC Only',
      tooltip: NPC_TOOLTIP,
    },
  ];
  return badges.filter((badge) => badge !== false);
}

/** In the order in which a name is searched for them: "uncommon" holds "common". */
const RARITY_OUTLINE_COLORS = [
  [/\bpearlescent\b/i, '#00e5ff'],
  [/legendary/i, '#f57c00'],
  [/epic/i, '#9c27b0'],
  [/rare/i, '#2196f3'],
  [/uncommon/i, '#4caf50'],
  [/common/i, '#9e9e9e'],
] as const;

/** The colour of a composition's rarity; null when neither its key nor its name tells one. */
export function getInvCompRarityOutlineColor(composition: Composition, displayName: string): string | null {
  const [[pearlescent, pearlColor]] = RARITY_OUTLINE_COLORS;
  const rarity = String(compositionFact(composition, 'rarity') ?? '');
  if (miInvCompDepIsPearlescent(composition) || pearlescent.test(rarity)) return pearlColor;
  return RARITY_OUTLINE_COLORS.find(([word]) => word.test(`${composition.key} ${displayName}`))?.[1] ?? null;
}
