/** A node of a graph: a tier that was bought with points, or a power that is switched on. */
export type ProgressionSharedNode =
  { name: string; points_spent: number } | { name: string; is_activated: true };

/** A progression graph that all characters of a profile share, as the profile stores it. */
export interface ProgressionSharedGraph {
  name: string;
  group_def_name: string;
  nodes: ProgressionSharedNode[];
}

export interface ProgressionSharedManifest {
  readonly graphs: readonly ProgressionSharedGraph[];
  readonly defaultEchoTokenProgressPoints: number;
}

export const SDU_GRAPH = 'sdu_upgrades';
export const VAULT_POWER_GRAPH = 'vaultpower_vaultreward_upgrades';

/** The storage upgrades (SDU), each with its number of tiers. */
export const SDU_UPGRADES = {
  Ammo_Pistol: 7,
  Ammo_SMG: 7,
  Ammo_AR: 7,
  Ammo_SG: 7,
  Ammo_SR: 7,
  Backpack: 8,
  Bank: 8,
  Lost_Loot: 8,
};

const TIER_POINTS = [5, 10, 20, 30, 50, 80, 120, 235];

const VAULT_POWERS = [
  'Vault Power Upgrade 1 - Increased Regen Speed',
  'Vault Power Upgrade 2 - Reduced Regen Delay',
  'Vault Power Upgrade 3 - 50% Cost Reduction per Move',
];

const ECHO_TOKEN_POINTS = 3790;

/** A new graph with every tier of every storage upgrade bought. */
export function fullSduGraph() {
  const nodes = Object.entries(SDU_UPGRADES).flatMap(([upgrade, tiers]) =>
    TIER_POINTS.slice(0, tiers).map((points_spent, at) => ({ name: `${upgrade}_0${at + 1}`, points_spent })),
  );
  return { name: SDU_GRAPH, group_def_name: 'Rez2_GlobalProgressGraph_Group', nodes };
}

/** A new copy of the shared progression as the editor knows it without game data. */
export function profileDataGetProgressionSharedManifestEmbedded(): ProgressionSharedManifest {
  const vaultPowers: ProgressionSharedGraph = {
    name: VAULT_POWER_GRAPH,
    group_def_name: 'ProgressGroup_DarkSiren',
    nodes: VAULT_POWERS.map((name) => ({ name, is_activated: true })),
  };
  return { graphs: [vaultPowers, fullSduGraph()], defaultEchoTokenProgressPoints: ECHO_TOKEN_POINTS };
}
