import { inventoryRoots, inventoryTables } from './inventory';
import { CLASS_MODS } from './item_types';
import { MISSION_SETS, missionSetRows, missionTable, rememberedByAddOn } from './missions';
import { itemPoolLists, itemPools } from './pools';
import {
  addOnChallenges,
  challengeList,
  challenges,
  cosmetics,
  locations,
  sharedGraphs,
  weaponSkins,
} from './progress';
import { skillGraphs, skillTooltips, skillTrees } from './skills';
import { table } from './table';
import { addOnNames, addOnTexts, laterNames, partNames, statLabels, statTexts } from './texts';
import { attributes, changedDataTables, dataTables } from './values';

/**
 * The sample game's data files by their keys ("inv0"): all that the editor asks for but one,
 * which the game lacks too. They always come out the same.
 */
export function sampleTables(): ReadonlyMap<string, object> {
  const roots = inventoryRoots();
  const first = CLASS_MODS.slice(0, 4);
  const later = CLASS_MODS.slice(4);
  const regions = (names: string) =>
    table('game_region', Object.fromEntries(names.split(' ').map((name) => [name, {}])));
  const files: Record<string, object> = {
    ...inventoryTables(roots),
    inv_name_part0: table('inv_name_part', partNames()),
    inv_name_part4: table('inv_name_part', addOnNames()),
    inv_name_part6: table('inv_name_part', laterNames()),
    inv_stat0: table('inv_stat', statLabels()),
    inv_stat4: table('inv_stat', {}),
    inv_custom0: table('inv_custom', weaponSkins('Mat01_Plain Mat02_Ocean Mat43_Snowfall Mat44_Soot')),
    inv_custom4: table('inv_custom', weaponSkins('Mat61_Neon')),
    ui_stat0: table('ui_stat', statTexts()),
    ui_stat4: table('ui_stat', addOnTexts()),
    ui_stat6: table('ui_stat', {}),
    attribute0: table('attribute', attributes()),
    attribute4: table('attribute', { Att_AR_Damage: { value: { constant: 18 } } }),
    attribute6: table('attribute', {}),
    gbx_ue_data_table0: table('gbx_ue_data_table', dataTables()),
    gbx_ue_data_table4: table('gbx_ue_data_table', changedDataTables(1.6)),
    gbx_ue_data_table6: table('gbx_ue_data_table', {}),
    itempool0: table('itempool', itemPools(roots.inv0)),
    itempool4: table('itempool', itemPools(roots.inv4)),
    itempool6: table('itempool', itemPools(roots.inv6)),
    itempoollist0: table('itempoollist', itemPoolLists(roots.inv0)),
    itempoollist4: table('itempoollist', itemPoolLists(roots.inv4)),
    itempoollist6: table('itempoollist', itemPoolLists(roots.inv6)),
    skilltrees_data0: table('skilltrees_data', skillTrees(first)),
    skilltrees_data4: table('skilltrees_data', skillTrees(later)),
    uitooltipdata0: table('uitooltipdata', skillTooltips(first)),
    uitooltipdata4: table('uitooltipdata', skillTooltips(later)),
    uitooltipdata6: table('uitooltipdata', {}),
    resident0: cosmetics(0),
    resident4: cosmetics(4),
    resident6: cosmetics(6),
    gbxactorpart0: table('GbxActorPart', { actor_part_head: {} }),
    gbxactorpart4: table('GbxActorPart', {}),
    gbxactorpart6: table('GbxActorPart', {}),
    challenge0: table('challenge', challenges()),
    challenge4: table('challenge', addOnChallenges()),
    challenge6: table('challenge', {}),
    challenge_list4: table(
      'challenge_list',
      challengeList(
        'challengelist_achievements_cowbell',
        'Challenge_Robodealer_Deal Challenge_Clot_05 Challenge_Kill_Enemies',
      ),
    ),
    challenge_list6: table(
      'challenge_list',
      challengeList(
        'challengelist_achievements_cello',
        'Challenge_Loot_RedChest challenge_clot_26 Challenge_Fishing_FishesCaught',
      ),
    ),
    gbx_discovery_location_meta_data4: table(
      'gbx_discovery_location_meta_data',
      locations(['Grasslands', 'Mountains', 'ShatteredLands', 'City', 'Cowbell']),
    ),
    gbx_discovery_location_meta_data6: table('gbx_discovery_location_meta_data', locations(['Harmonica'])),
    mission0: missionTable(MISSION_SETS[0]),
    mission4: missionTable(MISSION_SETS[4], [rememberedByAddOn]),
    mission6: missionTable(MISSION_SETS[6]),
    missionset0: table('missionset', missionSetRows(MISSION_SETS[0])),
    missionset4: table('missionset', missionSetRows(MISSION_SETS[4])),
    missionset6: table('missionset', missionSetRows(MISSION_SETS[6])),
    game_region0: regions('Grasslands Mountains ShatteredLands City Elpis'),
    game_region4: regions('Cowbell'),
    game_region6: regions('Harmonica Viola'),
    progress_graph_group0: table('progress_graph_group', {}),
    progress_graph_group4: table('progress_graph_group', {}),
    progress_graph0: table('progress_graph', { ...sharedGraphs(), ...skillGraphs(first) }),
    progress_graph4: table('progress_graph', skillGraphs(later)),
    progress_graph6: table('progress_graph', {}),
  };
  return new Map(Object.entries(files));
}
