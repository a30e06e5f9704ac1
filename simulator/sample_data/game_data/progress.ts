import {
  type ProgressionSharedNode,
  profileDataGetProgressionSharedManifestEmbedded,
} from '../../../src/desktop/editor/gamedata/manifests/shared_graphs';
import type { Definition } from './parts';
import { type Rows, tableOf, title } from './table';

const graph = (progress_graph: string, pairs: readonly Definition[]): [string, Definition] => [
  progress_graph,
  { progress_graph, nodes: { pairs: Object.fromEntries(pairs.entries()) } },
];

/** The graphs that all characters of a profile share. */
export const sharedGraphs = (): Rows =>
  Object.fromEntries(
    profileDataGetProgressionSharedManifestEmbedded().graphs.map(({ name, nodes }) =>
      graph(name, nodes.map(sharedNode)),
    ),
  );

const sharedNode = (node: ProgressionSharedNode, at: number): Definition =>
  'points_spent' in node
    ? { key: node.name, value: { maxprogresspoints: `${node.points_spent}` } }
    : { key: `Power_${at + 1}`, value: { alias: node.name } };

const LOCATION_TYPES =
  'LevelTravel FastTravel ResupplyVendor BlackMarketVendor PointOfInterest AugerMine EchoLog VaultSymbol ' +
  'Collectible_Cache Secondary_Vault BossFight DecryptStation DiscoveryNothing Curiosity';

/** Places of every category on the maps of some regions. */
export const locations = (regions: readonly string[]): Rows =>
  Object.fromEntries(
    regions.flatMap((region) =>
      LOCATION_TYPES.split(' ').map((type): [string, Definition] => {
        const token = `DLMD_${region}_P_${type}`;
        return [
          token.toLowerCase(),
          {
            gbx_discovery_location_meta_data: token,
            locationtype: `gbx_discovery_location_type_def'Discovery${type.replace(/^Discovery/, '')}'`,
            locationdisplaydata: `display_data'${region}_${type}'`,
            worldmapname: `${region}_P`,
            owningmapchain: [{ mapname: `${region}_P` }, { mapname: 'World_P' }],
          },
        ];
      }),
    ),
  );

/** Challenges by name: the stat that counts them, its goals, their kind, and what they unlock. */
const CHALLENGES: readonly (readonly [
  name: string,
  stat: string,
  goals: string,
  type: string,
  unlocks?: string,
])[] = [
  [
    'Challenge_Kill_Enemies',
    'stats.challenge.general_kill_enemies',
    '100 1000 8000',
    'Enemy_Kill',
    'Echo_Challenges.Kill_Enemies',
  ],
  [
    'Challenge_Kill_Badass',
    'stats.challenge.general_kill_badass',
    '50 500',
    'Enemy_Kill',
    'SharedProgress_Echo.Kill_Badass',
  ],
  [
    'Challenge_Loot_RedChest',
    'stats.challenge.loot_redchest',
    '25 250',
    'Lootable',
    'SharedProgress_Loot.RedChest',
  ],
  // More than the editor's own table asks for.
  [
    'Challenge_Pistol_Kill',
    'stats.challenge.pistol_kill',
    '500 2500',
    'Enemy_Kill',
    'Weapon_Challenges.Pistol_Kill',
  ],
  ['Challenge_Siren_Action', 'stats.challenge.siren_action_kills', '60', 'FactTrigger'],
  ['Challenge_Fishing_FishesCaught', 'stats.OpenWorld.Misc.fish', '50', 'Mission'],
  ['Challenge_Activities_All', 'stats.achievement_activities.all', '10', 'Mission'],
  ['Challenge_Hidden', 'stats.challenge.hidden', '', 'Internal'],
];
const ADD_ON_CHALLENGES: typeof CHALLENGES = [
  ['Challenge_Clot_05', 'stats.openworld.misc.clot_05', '1', 'Mission'],
  ['challenge_clot_26', 'stats.openworld.misc.clot_26', '1', 'Mission'],
  ['Challenge_Kill_Enemies', '', '12000 kills', ''],
  ['Challenge_Robodealer_Deal', 'stats.cowbell_challenges.characters.robodealer_deal', '60', 'FactTrigger'],
];

const challengeRows = (challenges: typeof CHALLENGES): Rows =>
  Object.fromEntries(
    challenges.map(([challenge, associatedstat, goals, challengetype, unlocks]) => [
      challenge,
      {
        challenge,
        associatedstat,
        challengetype,
        challengetiers: goals
          ? [...goals.matchAll(/\d+( kills)?/g)].map(([goalvalue]) => ({ goalvalue }))
          : [],
        ...(unlocks && { rewards: [{ reward: `unlockable'${unlocks}'` }] }),
      },
    ]),
  );

export const challenges = () => challengeRows(CHALLENGES);
export const addOnChallenges = () => challengeRows(ADD_ON_CHALLENGES);

const listRow = (names: readonly string[]): Definition => ({
  challenges: names.map((name) => `challenge'${name}'`),
});

export const challengeList = (achievements: string, names: string): Rows => ({
  [achievements]: listRow(names.split(' ').slice(0, 1)),
  challengelist_everything: listRow(names.split(' ')),
});

/** Cosmetics by the section that unlocks them; two more belong to a section that another file names. */
export function cosmetics(chunk: 0 | 4 | 6) {
  const reward = (entry: string, unlockmethod = ''): Definition => ({
    depTableName: 'reward',
    depTableId: 7,
    depIndex: 0,
    [`reward_${entry.toLowerCase()}`]: {
      typetag: { tagname: 'Reward.Item.Cosmetic.Any' },
      entry,
      unlockmethod,
    },
  });
  const section = (name: string, unlockable: string, entries: string): Definition => ({
    [name]: { unlockable },
    __dep_entries: entries.split(' ').map((entry) => reward(entry)),
  });
  const entries = {
    0: [
      section(
        'weapon_skins',
        'Unlockable_WeaponSkin',
        'Cosmetics_Weapon_Mat01_Plain Cosmetics_Weapon_Mat43_Snowfall',
      ),
      section('weapon_shinies', 'Unlockable_WeaponSkin', 'Cosmetics_Weapon_Shiny_Slugger'),
      section('echo_themes', 'Unlockable_Echo', 'Cosmetics_Echo_Theme01 Cosmetics_Echo_Theme02'),
      { drives: null, __dep_entries: [reward('Jakobs_01', 'vehicle_unlockables, store')] },
      { hats: {}, __dep_entries: [reward('Cosmetics_Head_Cap', 'Unlockable_Heads_Cosmetics')] },
    ],
    4: [section('robodealer_heads', 'Unlockable_Heads', 'Cosmetics_Head_Robodealer01')],
    6: [
      { Echo_Themes: {}, __dep_entries: [reward('Cosmetics_Echo_Theme03')] },
      section('bodies', 'Unlockable_Bodies', 'Cosmetics_Body_Late01'),
    ],
  };
  return tableOf('unlockable', entries[chunk]);
}

/** Weapon skins: two of equal order, one with a comma in its name. */
export const weaponSkins = (names: string): Rows =>
  Object.fromEntries(
    names.split(' ').map((name, at): [string, Definition] => [
      name.toLowerCase(),
      {
        inv_custom: `Cosmetics_Weapon_${name}`,
        uiname: `Cosmetics, ${at}, ${title(name.replace(/^Mat\d+_/, ''))}${at === 1 ? ', Deep' : ''}`,
        sortorder: `${Math.floor(at / 2) * 10}`,
        serialindex: { index: `${at + 1}` },
      },
    ]),
  );
