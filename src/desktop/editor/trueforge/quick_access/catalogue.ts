/** All legendary and pearlescent unique items of the game data, for searching. */
import { publish } from '../../../../shared/publish';
import { breather, nextTurn } from '../../../../shared/time';
import { gameData } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import {
  extractUniqueInvCompSuffix,
  getInvCompFriendlyBaseFromKey,
  getInvLegendarySuffixMatchedDisplayNames,
  getModdedInvCompBrowseDisplayName,
} from '../names/composition_names';
import { miInvCompDepIsPearlescent } from '../names/pearlescent';
import { categorizeRoot, extractManufacturer, inferSaveEditorItemTypeDisplay } from '../roots/classify';
import type { Composition } from '../rules/composition';

/** The window's event for a new catalogue. */
export const CATALOGUE_UPDATED = 'trueforge-unique-legendary-comps-updated';

type Tier = 'legendary' | 'pearlescent';

export interface UniqueCompQuickAccessEntry {
  readonly rootKey: string;
  readonly compKey: string;
  readonly label: string;
  /** `root.composition`, which names the entry among all. */
  readonly value: string;
  /** In lower case. */
  readonly searchText: string;
  readonly tier: Tier;
  /** The root key again, as saves call it. */
  readonly itemtype: string;
  /** The kind of item: "Shotgun". */
  readonly itemType: string;
  readonly manufacturer: string;
  readonly category: string;
}

type UniqueLegendaryCompOption = Pick<
  UniqueCompQuickAccessEntry,
  'value' | 'itemtype' | 'compKey' | 'label' | 'searchText'
>;

/** Both lists are sorted by label. */
interface Catalogue {
  readonly entries: readonly UniqueCompQuickAccessEntry[];
  readonly legendaryOptions: readonly UniqueLegendaryCompOption[];
}

const catalogues = new WeakMap<GameDataRecord, Catalogue>();

/** The unique items of a record; none without one. */
export function uniqueCatalogue(data: GameDataRecord | null): Catalogue {
  if (!data) return { entries: [], legendaryOptions: [] };
  return remembered(catalogues, data, () => buildUniqueCompQuickAccessCatalog(data));
}

const rootUniques = new WeakMap<GameDataRecord, Map<RootDefinition, UniqueCompQuickAccessEntry[]>>();

function uniquesOfRoot(data: GameDataRecord, root: RootDefinition): UniqueCompQuickAccessEntry[] {
  const known = remembered(rootUniques, data, () => new Map<RootDefinition, UniqueCompQuickAccessEntry[]>());
  return remembered(known, root, () =>
    root.depEntries.flatMap(
      (entry) => (entry.depTableName === 'inv_comp' && entryOf(data, root.key.trim(), entry)) || [],
    ),
  );
}

function buildUniqueCompQuickAccessCatalog(data: GameDataRecord): Catalogue {
  const found = new Map<string, UniqueCompQuickAccessEntry>();
  for (const entry of data.rootDefinitions.flatMap((root) => uniquesOfRoot(data, root)))
    if (!found.has(entry.value)) found.set(entry.value, entry);
  for (const item of data.subItemsByTable.get('inv_comp')?.items ?? []) {
    const rootKey = item.rootKey.trim();
    const entry = !found.has(`${rootKey}.${item.key.trim()}`) && entryOf(data, rootKey, item);
    if (entry) found.set(entry.value, entry);
  }

  const { compare } = new Intl.Collator();
  const byLabel = (a: { label: string }, b: { label: string }) => compare(a.label, b.label);
  const entries = [...found.values()].sort(byLabel);
  const legendaryOptions = entries
    .filter(({ tier }) => tier === 'legendary')
    .map(({ value, itemtype, compKey, label, searchText }) => ({
      value,
      itemtype,
      compKey,
      label: `${label} — ${value}`,
      searchText,
    }))
    .sort(byLabel);
  return { entries, legendaryOptions };
}

/** Null for a composition that stands for no unique item. Legendary enhancements are none. */
function tierOf(rootKey: string, composition: Composition): Tier | null {
  const key = composition.key.trim().toLowerCase();
  if (!key.startsWith('comp_') || key === 'comp_06_pearlescent') return null;
  const isLegendary = /^comp_05_legendary_\w+$/.test(key);
  if (isLegendary && /(?:^|_)enhancement$/i.test(rootKey)) return null;
  if (miInvCompDepIsPearlescent(composition)) return 'pearlescent';
  return isLegendary ? 'legendary' : null;
}

const TIER_WORDS = { legendary: 'legendary unique', pearlescent: 'pearlescent pearl pearl_comp' };

function entryOf(
  data: GameDataRecord,
  rootKey: string,
  composition: Composition,
): UniqueCompQuickAccessEntry | null {
  const tier = rootKey && tierOf(rootKey, composition);
  if (!tier) return null;
  const root = indexOf(data).root(rootKey) ?? null;
  const compKey = composition.key.trim();
  const named = getModdedInvCompBrowseDisplayName(data, root, composition);
  const label = named === compKey ? getInvCompFriendlyBaseFromKey(compKey) : named;
  const value = `${rootKey}.${compKey}`;
  const suffix = extractUniqueInvCompSuffix(compKey);
  const itemType = inferSaveEditorItemTypeDisplay(root);
  const manufacturer = root ? extractManufacturer(root) : '';
  const category = root ? categorizeRoot(root) : '';
  const names = getInvLegendarySuffixMatchedDisplayNames(suffix, data).join(' ');
  const words = [label, value, compKey, suffix, suffix.replaceAll('_', ' '), names, rootKey];
  const searchText = [...words, manufacturer, category, itemType, TIER_WORDS[tier]].join(' ').toLowerCase();
  return {
    rootKey,
    compKey,
    label,
    value,
    searchText,
    tier,
    itemtype: rootKey,
    itemType,
    manufacturer,
    category,
  };
}

/** Puts the catalogue of new game data where other documents find it, and announces it. */
export async function publishUniqueCatalogue(data: GameDataRecord): Promise<void> {
  // Naming a thousand items at once would hold the page up, and this turn is spent on showing the data.
  await nextTurn();
  const breathe = breather();
  for (const root of data.rootDefinitions) {
    uniquesOfRoot(data, root);
    await breathe();
    if (gameData() !== data) return;
  }
  const { entries, legendaryOptions } = uniqueCatalogue(data);
  publish({
    __trueforgeUniqueCompQuickAccess: entries,
    __trueforgeUniqueLegendaryComps: legendaryOptions,
    trueforgeGetUniqueCompQuickAccessOptions: () => entries,
    trueforgeGetUniqueLegendaryCompOptions: () => legendaryOptions,
  });
  const detail = { count: legendaryOptions.length, quickAccessCount: entries.length };
  window.dispatchEvent(new CustomEvent(CATALOGUE_UPDATED, { detail }));
}
