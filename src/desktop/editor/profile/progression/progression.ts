import {
  type ProgressionSharedGraph,
  type ProgressionSharedManifest,
  SDU_GRAPH,
  VAULT_POWER_GRAPH,
} from '../../gamedata/manifests/shared_graphs';
import { raise } from '../../save/presets/progress/counters';
import { copyYaml, isRecord, type YamlRecord } from '../../yaml/yaml_document';
import { numberAt, recordAt, setAt, textAt, valueAt } from '../../yaml/yaml_paths';
import { failed, LOCAL, type ProfileData, type Result } from '../profile_data';

// The account's storage upgrades (SDU), vault powers and token points. Other tools have left profiles with
// capitalised keys and with records in the place of lists: all that is read, and the game's own form is written.

/** What the panel shows. */
interface ProgressionSharedUiState {
  readonly vault: ReadonlyMap<string, boolean>;
  /** The highest tier of each storage line; 0 for none. */
  readonly sduTiers: ReadonlyMap<string, number>;
  readonly echoPoints: unknown;
}

/** What the user has changed. Powers, lines and points that it does not name stay as the profile has them. */
export interface ProgressionChange {
  readonly vault?: Readonly<Record<string, boolean>>;
  readonly sduTiers?: Readonly<Record<string, number>>;
  readonly echoPoints?: number;
}

const SECTION = ['progression_shared', 'Progression_Shared', 'progression_Shared'];
const ACTIVATED = ['is_activated', 'Is_Activated', 'isActivated'];
const TOKEN_POINTS = 'echotokenprogresspoints';
const TOKEN_POOL = ['point_pools', TOKEN_POINTS];

/** The value under the first of these spellings that has one. */
const variant = (node: unknown, names: readonly string[]) =>
  names.map((name) => valueAt(node, [name])).find((value) => value != null && value !== '');

function profileDataCoerceYamlBoolean(value: unknown): boolean {
  if (typeof value === 'string') return ['true', '1', 'yes', 'on'].includes(value.trim().toLowerCase());
  return value != null && value !== false && value !== 0;
}

/** The records of a list, or of a record that stands for one. */
const recordsOf = (value: unknown): YamlRecord[] =>
  (Array.isArray(value) ? value : isRecord(value) ? Object.values(value) : []).filter(isRecord);

const nameOf = (node: unknown) => (textAt(node, ['name']) ?? textAt(node, ['Name']) ?? '').trim();
const isActivated = (node: YamlRecord) => ACTIVATED.some((name) => profileDataCoerceYamlBoolean(node[name]));

/** The storage line and tier of a node such as "Lost_Loot_08"; a node of another form has the empty line. */
function profileDataParseSduNodeName(node: unknown): { prefix: string; index: number } {
  const [, prefix = '', digits = 0] = /^(.+)_(\d+)$/s.exec(nameOf(node)) ?? [];
  return { prefix, index: Number(digits) };
}

/** The section where the game keeps it, else its legacy copy. */
function sectionOf(profile: Readonly<ProfileData>): YamlRecord | undefined {
  const local = variant(variant(profile, ['domains', 'Domains', 'DOMAINS']), ['local', 'Local', 'LOCAL']);
  return [local, variant(local, ['shared', 'Shared', 'SHARED'])]
    .map((place) => variant(place, SECTION))
    .find(isRecord);
}

const graphOf = (section: YamlRecord | undefined, name: string) =>
  recordsOf(section?.graphs).findLast((graph) => nameOf(graph) === name);

const templateOf = ({ graphs }: ProgressionSharedManifest, name: string) =>
  graphs.find((graph) => graph.name === name);

/** The template's powers in its order, then those that only the profile has. */
function vaultPowers(own: YamlRecord | undefined, template: ProgressionSharedGraph | undefined) {
  const powers = new Map(template?.nodes.map(({ name }) => [name, false]));
  for (const node of recordsOf(own?.nodes).filter(nameOf))
    powers.set(nameOf(node), powers.get(nameOf(node)) || isActivated(node));
  return powers;
}

/** What the profile has of the shared progression. */
export function profileDataDeriveProgressionSharedUiState(
  profile: Readonly<ProfileData>,
  manifest: ProgressionSharedManifest,
): ProgressionSharedUiState {
  const section = sectionOf(profile);
  const offered = templateOf(manifest, SDU_GRAPH)?.nodes.map(profileDataParseSduNodeName);
  const sduTiers = new Map(offered?.map(({ prefix }) => [prefix, 0]));
  for (const { prefix, index } of recordsOf(graphOf(section, SDU_GRAPH)?.nodes).map(
    profileDataParseSduNodeName,
  ))
    sduTiers.set(prefix, Math.max(index, sduTiers.get(prefix) ?? 0));
  sduTiers.delete('');
  const points = variant(variant(section, ['point_pools', 'Point_Pools']), [
    TOKEN_POINTS,
    'EchoTokenProgressPoints',
  ]);
  return {
    vault: vaultPowers(graphOf(section, VAULT_POWER_GRAPH), templateOf(manifest, VAULT_POWER_GRAPH)),
    sduTiers,
    echoPoints: points ?? manifest.defaultEchoTokenProgressPoints,
  };
}

/** Writes a change of the panel into the section, wherever that lies. */
export function profileDataApplyProgressionSharedUi(
  profile: ProfileData,
  manifest: ProgressionSharedManifest,
  { vault, sduTiers, echoPoints }: ProgressionChange,
): Result {
  const vaultTemplate = templateOf(manifest, VAULT_POWER_GRAPH);
  const sduTemplate = templateOf(manifest, SDU_GRAPH);
  if (!vaultTemplate || !sduTemplate) return failed('Manifest missing vault or SDU graph.');
  if (!sectionOf(profile)) setAt(profile, [...LOCAL, SECTION[0]!], {});
  const section = sectionOf(profile)!;
  if (vault) setPowers(ensureGraph(section, vaultTemplate), vaultTemplate, vault);
  if (sduTiers) setTiers(ensureGraph(section, sduTemplate), sduTemplate, sduTiers);
  if (echoPoints !== undefined) setAt(section, TOKEN_POOL, echoPoints);
  return { ok: true };
}

/** The profile's graph, with its own group; only a new one takes the template's. Vault powers and SDU come first. */
function ensureGraph(section: YamlRecord, { name, group_def_name }: ProgressionSharedGraph): YamlRecord {
  const graph = graphOf(section, name) ?? { name, group_def_name, nodes: [] };
  const rank = (each: YamlRecord) => [SDU_GRAPH, VAULT_POWER_GRAPH].indexOf(nameOf(each));
  section.graphs = [...new Set([...recordsOf(section.graphs), graph])].sort((a, b) => rank(b) - rank(a));
  return graph;
}

function setPowers(
  graph: YamlRecord,
  template: ProgressionSharedGraph,
  changed: Readonly<Record<string, boolean>>,
) {
  const powers = new Map([...vaultPowers(graph, template), ...Object.entries(changed)]);
  graph.nodes = [...powers].map(([name, is_activated]) => ({ name, is_activated }));
}

function setTiers(
  graph: YamlRecord,
  template: ProgressionSharedGraph,
  changed: Readonly<Record<string, number>>,
) {
  const lineOf = (node: unknown) => profileDataParseSduNodeName(node).prefix;
  const own = recordsOf(graph.nodes);
  graph.nodes = [...new Set([...template.nodes, ...own].map(lineOf))].flatMap((line): unknown[] =>
    Object.hasOwn(changed, line)
      ? copyYaml(
          template.nodes.filter(
            (node) => lineOf(node) === line && profileDataParseSduNodeName(node).index <= changed[line]!,
          ),
        )
      : own.filter((node) => lineOf(node) === line),
  );
}

/** Adds a template's nodes to those of a graph, or has them as far as the template. */
function completeGraph(graph: YamlRecord, { nodes }: ProgressionSharedGraph): void {
  const own = recordsOf(graph.nodes);
  for (const node of copyYaml(nodes)) {
    const known = own.find((each) => nameOf(each) === node.name);
    if (!known) own.push({ ...node });
    else if ('points_spent' in node) raise(known, { points_spent: node.points_spent });
    else known.is_activated = true;
  }
  graph.nodes = own;
}

const costOf = (graph: YamlRecord | undefined) =>
  recordsOf(graph?.nodes).reduce((sum, node) => sum + (numberAt(node, ['points_spent']) ?? 0), 0);

/**
 * Buys every tier and switches every power on, with at least as many points as that costs. Graphs, nodes and points that
 * only the profile knows stay.
 */
export function profileDataApplyProgressionSharedPreset(
  profile: ProfileData,
  manifest: ProgressionSharedManifest,
  points?: number,
): Result {
  const { echoPoints } = profileDataDeriveProgressionSharedUiState(profile, manifest);
  const place = [...LOCAL, SECTION[0]!];
  const section = recordAt(profile, place) ?? copyYaml(sectionOf(profile) ?? {});
  setAt(profile, place, section);
  for (const template of manifest.graphs) completeGraph(ensureGraph(section, template), template);
  const wanted = points ?? Math.max(manifest.defaultEchoTokenProgressPoints, Number(echoPoints) || 0);
  setAt(section, TOKEN_POOL, Math.max(wanted, costOf(graphOf(section, SDU_GRAPH))));
  return { ok: true };
}
