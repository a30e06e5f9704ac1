/*
 * Derives what a profile can hold as progress: shared graphs, unlocks granted by challenges, and
 * discovered map locations. The grants are gathered once as raw ids, and two functions then filter
 * and respell them for their own use. Graphs start from the editor's built-in copy and take their
 * nodes from the files where these have any. Locations are reduced to one entry per token and then
 * grouped by category.
 */
import { textOf, wholeTextNumber } from '../../../../shared/text';
import { definitions, forEachText, hasTable, isText, listOf, member, referredName } from '../merge/tables';
import {
  type ProgressionSharedManifest,
  type ProgressionSharedNode,
  profileDataGetProgressionSharedManifestEmbedded,
  SDU_GRAPH,
} from './shared_graphs';

/** The editor's own shared graphs with the nodes that the files give them; null without any graph file. */
export function collectSharedProgression(
  files: readonly unknown[],
): (ProgressionSharedManifest & { source: string }) | null {
  const graphFiles = files.filter((file) => hasTable(file, 'progress_graph'));
  if (!graphFiles.length) return null;
  const rows = graphFiles.flatMap((file) => definitions(file, 'progress_graph'));
  const template = profileDataGetProgressionSharedManifestEmbedded();
  // Only graphs that the editor knows are filled; a graph that only the files name is ignored.
  const graphs = template.graphs.map((graph) => {
    // An add-on's file may hold only what it adds to a graph.
    const pairs = rows
      .filter(([, { progress_graph }]) => progress_graph === graph.name)
      .flatMap(([, { nodes }]) => Object.values(member(nodes, 'pairs') ?? {}));
    const nodes = pairs.flatMap(graph.name === SDU_GRAPH ? tierOf : powerOf);
    // A map keeps a key's first place but its last value: `Bank_01` at 12 and later at 10 stays
    // first and costs 10.
    const newest = new Map(nodes.map((node) => [node.name, node]));
    // Nodes from the files replace the built-in list as a whole. A graph for which they give none
    // keeps its built-in nodes.
    return newest.size ? { ...graph, nodes: [...newest.values()] } : graph;
  });
  return { ...template, graphs, source: 'ravor-progress_graph' };
}

/**
 * A storage tier is named by the pair's key and its points come from the value. A pair without a
 * name yields nothing, while unreadable points such as `12x` count as 0 and keep the tier.
 */
function tierOf(pair: unknown): ProgressionSharedNode[] {
  const name = member(pair, 'key');
  const points_spent = wholeTextNumber(member(member(pair, 'value'), 'maxprogresspoints'));
  return isText(name) ? [{ name, points_spent }] : [];
}

/**
 * A power is named by the alias inside the value, not by the pair's key, and counts as switched
 * on.
 */
function powerOf(pair: unknown): ProgressionSharedNode[] {
  const name = member(member(pair, 'value'), 'alias');
  return isText(name) ? [{ name, is_activated: true }] : [];
}

/** An unlock that account challenges grant. */
interface ChallengeUnlockableEntry {
  /** The id as the profile stores it. */
  readonly normalized: string;
  /** The section of the profile's unlockables that holds it. */
  readonly sectionKey: string;
  /**
   * The id as the game file wrote it, before any change of case.
   */
  readonly rawNcs: string;
}

/** The ids of everything that challenges grant, as the files write them. */
export function collectGrants(files: readonly unknown[]): string[] {
  const ids: string[] = [];
  for (const file of files.filter((file) => hasTable(file, 'challenge'))) {
    // Searches all texts of a file that has challenges, wherever they stand, because one text may
    // name several unlockables. Duplicates stay in; the functions that use the grants remove them.
    forEachText(file, (text) => {
      for (const [, id] of text.matchAll(/unlockable'([^']+)'/g)) ids.push(id!);
    });
  }
  return ids;
}

/** What challenges unlock for the whole account. */
export function collectChallengeUnlocks(grants: readonly string[]): ChallengeUnlockableEntry[] {
  const unlocks = new Map<string, ChallengeUnlockableEntry>();
  for (const rawNcs of grants) {
    const [section = '', ...rest] = rawNcs.split('.');
    const shared = section.startsWith('SharedProgress_');
    // An id needs something after its first dot, and a bare `SharedProgress_` names no section.
    if (!rest.length || section === 'SharedProgress_') continue;
    // Besides shared progress, only sections ending in `_challenges` pass, in any case.
    // `Unlockable_` sections are left out even with that ending.
    if (!shared && (section.startsWith('Unlockable_') || !section.toLowerCase().endsWith('_challenges')))
      continue;
    // A shared section keeps its case while the rest is lowered: `SharedProgress_Echo.Foo_Bar`
    // becomes `SharedProgress_Echo.foo_bar`, but `Echo_Challenges.Foo` becomes
    // `echo_challenges.foo`.
    const normalized = `${shared ? section : section.toLowerCase()}.${rest.join('.').toLowerCase()}`;
    unlocks.set(normalized, { normalized, sectionKey: section.toLowerCase(), rawNcs });
  }
  const { compare } = new Intl.Collator();
  return [...unlocks.values()].sort((a, b) => compare(a.normalized, b.normalized));
}

/** The shared-progress ids that challenges grant, also those without a section. */
export function collectSharedProgress(grants: readonly string[]): string[] {
  const shared = grants.filter((id) => /^SharedProgress_./s.test(id));
  // Lowers only what follows the first dot; an id without a dot stays as it is. Ids that become
  // equal by this are merged.
  return [...new Set(shared.map((id) => id.replace(/\..*$/s, (rest) => rest.toLowerCase())))].sort();
}

interface DiscoveryDlmdEntry {
  readonly token: string;
  readonly locationType: string;
  readonly displayRef: string;
  readonly categoryKey: string;
  readonly categoryLabel: string;
}

interface DiscoveryDlmdGroup {
  readonly key: string;
  readonly label: string;
  readonly tokens: readonly string[];
}

/**
 * The category of locations with no type or the type `DiscoveryNothing`. It ranks above `OTHER`
 * when rows for one token disagree.
 */
const NOTHING = { key: 'nothing', label: 'Map scaffolding' };
const OTHER = { key: 'other', label: 'Other' };

/** Categories of map locations by the words in their location types; the first that fits counts. */
const CATEGORIES = [
  { key: 'level_travel', label: 'Level travel', words: ['LevelTravel'] },
  { key: 'fast_travel', label: 'Fast travel', words: ['FastTravel'] },
  {
    key: 'vendors',
    label: 'Vendors & machines',
    words: ['ResupplyVendor', 'HealthVendor', 'MunitionsVendor', 'BlackMarketVendor'],
  },
  { key: 'poi', label: 'Points of interest', words: ['PointOfInterest'] },
  { key: 'auger_mines', label: 'Auger mines', words: ['AugerMine'] },
  { key: 'echo_logs', label: 'Echo logs', words: ['EchoLog'] },
  { key: 'vault_symbols', label: 'Vault symbols', words: ['VaultSymbol'] },
  { key: 'caches', label: 'Survivalist caches', words: ['Collectible_Cache'] },
  { key: 'vaults_secondary', label: 'Secondary vaults', words: ['Secondary_Vault'] },
  { key: 'boss_fights', label: 'Boss fights', words: ['BossFight'] },
  { key: 'decrypt_stations', label: 'Decrypt stations', words: ['DecryptStation'] },
];

function categoryOf(locationType: string): { key: string; label: string } {
  // This must come before the search, as otherwise these types would fall through to `OTHER`.
  if (!locationType || locationType === 'DiscoveryNothing') return NOTHING;
  return CATEGORIES.find(({ words }) => words.some((word) => locationType.includes(word))) ?? OTHER;
}

/** A location that several rows describe takes the first category that says something. */
const rank = ({ categoryKey }: DiscoveryDlmdEntry) =>
  categoryKey === OTHER.key ? 0 : categoryKey === NOTHING.key ? 1 : 2;

interface Discovery {
  readonly entries: readonly DiscoveryDlmdEntry[];
  readonly groups: readonly DiscoveryDlmdGroup[];
  readonly worldMaps: readonly string[];
}

/** The map locations that a profile can have discovered, and the names of the world maps. */
export function collectDiscovery(files: readonly unknown[]): Discovery {
  const byToken = new Map<string, DiscoveryDlmdEntry>();
  const maps = new Set<string>();
  const table = 'gbx_discovery_location_meta_data';
  for (const [, row] of files.flatMap((file) => definitions(file, table))) {
    const token = row[table];
    if (isText(token) && token.startsWith('DLMD_')) {
      const locationType = referredName(row.locationtype, 'gbx_discovery_location_type_def');
      const displayRef = referredName(row.locationdisplaydata, 'display_data');
      const { key: categoryKey, label: categoryLabel } = categoryOf(locationType);
      const entry = { token, locationType, displayRef, categoryKey, categoryLabel };
      const known = byToken.get(token);
      // Only a strictly higher rank replaces an entry, so among equals the first row stays. With
      // no type, then `FastTravel`, then `PointOfInterest`, the ranks are 1, 2 and 2, and
      // `FastTravel` remains.
      if (!known || rank(entry) > rank(known)) byToken.set(token, entry);
    }
    // Map names are taken from every row, also from those whose token was passed over above.
    for (const name of [row.worldmapname, ...listOf(row.owningmapchain).map((map) => member(map, 'mapname'))])
      if (textOf(name)) maps.add(textOf(name));
  }
  const entries = [...byToken.keys()].sort().map((token) => byToken.get(token)!);
  // Groups follow the order of `CATEGORIES`, with scaffolding and the rest last; those without
  // tokens are dropped at the end.
  const groups = [...CATEGORIES, NOTHING, OTHER].map(({ key, label }) => ({
    key,
    label,
    tokens: entries.filter(({ categoryKey }) => categoryKey === key).map(({ token }) => token),
  }));
  return { entries, groups: groups.filter(({ tokens }) => tokens.length), worldMaps: [...maps].sort() };
}
