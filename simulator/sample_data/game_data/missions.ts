import type { Definition } from './parts';
import { type Rows, tableOf, title, translated } from './table';

/**
 * The missions of the sample game by mission set, as saves call them. A set's first word tells its kind,
 * the region decides where it stands; sets that must be completed first follow after "<".
 */
const BASE_SETS = `
main_prisonprologue City: mission_main_prisonprologue
main_beach City < main_prisonprologue: mission_main_beach mission_main_camp
main_grasslands1 Grasslands < main_beach: mission_main_arrival mission_main_harvest
main_grasslands2 Grasslands < main_grasslands1: mission_main_silo
main_mountains1 Mountains < main_grasslands2: mission_main_pass mission_main_mine
main_mountains2 Mountains < main_mountains1: mission_main_summit
main_shatteredlands1 ShatteredLands < main_grasslands2: mission_main_shards mission_main_bridge
main_shatteredlands2 ShatteredLands < main_shatteredlands1: mission_main_beacon
main_elpis Elpis < main_mountains2 main_shatteredlands2: mission_main_moonfall
main_city City < main_elpis: mission_main_gates mission_main_throne
main_cityepilogue City < main_city: mission_main_cityepilogue
main_postgame City < main_cityepilogue: micro_uvh_firmwaretransfertutorial micro_uvh_blackmarkettutorial micro_uvh_trueboss micro_uvh_trait
side_city City: mission_side_cats mission_side_laundry
side_grasslandsa Grasslands: mission_side_beekeeper mission_side_postbox
side_grasslandsb Grasslands: mission_side_scarecrow
side_mountainsa Mountains: mission_side_echoes mission_side_skilift
side_shatteredlandsa ShatteredLands: mission_side_glassblower mission_side_ferry
side_elpis Elpis: mission_side_lowgravity
micro_grasslands Grasslands: micro_lostdog micro_flatbattery
micro_mountains Mountains: micro_snowman
vault_grasslands Grasslands: vault_grasslands_key vault_grasslands_guardian
vault_mountains Mountains: vault_mountains_key vault_mountains_guardian
vault_shatteredlands ShatteredLands: vault_shatteredlands_key vault_shatteredlands_guardian
zoneactivity_crawler Grasslands: zoneactivity_grasslands_crawler1 zoneactivity_mountains_crawler1
zoneactivity_drillsite Mountains: zoneactivity_mountains_drillsite1 zoneactivity_mountains_drillsite2
zoneactivity_mine Mountains: zoneactivity_grasslands_mine1 zoneactivity_mountains_mine1
zoneactivity_orderbunker ShatteredLands: zoneactivity_grasslands_orderbunker1 zoneactivity_shatteredlands_orderbunker1
zoneactivity_safehouse City: zoneactivity_city_safehouse1 zoneactivity_grasslands_safehouse1
zoneactivity_silo Grasslands: zoneactivity_grasslands_silo1 zoneactivity_mountains_silo1 zoneactivity_shatteredlands_silo1`;

const ADD_ON_4 = `
main_cowbell_unlock Cowbell < main_grasslands1: mission_main_cowbell_invitation
main_cowbell Cowbell < main_cowbell_unlock: mission_main_cowbell_doors mission_main_cowbell_encore
side_cowbell Cowbell: mission_side_cowbell_tips
micro_cowbell Cowbell: micro_cowbell_jukebox
zoneactivity_dlc1_bunker Cowbell: zoneactivity_cowbell_bunker1
zoneactivity_dlc1_fuelsiphon Cowbell: zoneactivity_cowbell_fuelsiphon1
cowbell_activity_speakeasyportal Cowbell: activity_speakeasyportal1`;

const ADD_ON_6 = `
main_harmonica Harmonica < main_grasslands1: mission_main_harmonica_overture
dlc2_npcmoments Harmonica: mission_dlc2_campfire
dlc_viola Viola: mission_dlc_viola_shadows`;

interface MissionSet {
  readonly key: string;
  readonly region: string;
  readonly after: readonly string[];
  readonly missions: readonly string[];
}

const sets = (text: string): MissionSet[] =>
  text
    .trim()
    .split('\n')
    .map((line) => {
      const [head = '', missions = ''] = line.split(': ');
      const [name = '', region = '', , ...after] = head.split(' ');
      return {
        key: `missionset_${name}`,
        region,
        after: after.map((set) => `missionset_${set}`),
        missions: missions.split(' '),
      };
    });

/** The mission sets by the chunk that brings them. */
export const MISSION_SETS = { 0: sets(BASE_SETS), 4: sets(ADD_ON_4), 6: sets(ADD_ON_6) };

/** `MissionSet_Main_Beach` for `missionset_main_beach`: how other tables refer to a set. */
const reference = (key: string) =>
  `missionset'${title(key).replaceAll(' ', '_').replace('Missionset', 'MissionSet')}'`;

/** Missions with the end states that a finished game remembers of them. */
export function missionTable(missionSets: readonly MissionSet[], more: readonly Definition[] = []) {
  return tableOf('mission', [
    ...missionSets.flatMap(({ key, region, missions }) =>
      missions.map((mission) => ({
        [mission]: {
          missionset: reference(key),
          ux_display: {
            text: translated(title(mission.replace(/^(mission_)?(main|side|micro|vault)_/, ''))),
          },
          missiontype: key.includes('_main_') ? 'Main' : 'Side',
          worldregion: `game_region'${region}'`,
          ...(key.includes('_vault_') && { missiondifficulty: 'Hard' }),
        },
        __dep_entries: [objective(`obj_${mission}_done`, { brememberendstateforever: 'true' })],
      })),
    ),
    ...more,
  ]);
}

const objective = (stem: string, facts: Definition): Definition => ({
  depTableName: 'objective',
  depTableId: 3,
  depIndex: 0,
  [stem]: facts,
});

/** An add-on that remembers more of a mission of the base game. */
export const rememberedByAddOn: Definition = {
  mission_main_beach: { missionset: reference('missionset_main_beach') },
  __dep_entries: [
    objective('obj_boat', {
      brememberendstateinalias: 'true',
      bcustomrememberendstatefactname: 'true',
      rememberendstatealiasname: 'Boat_Repaired_Fact',
    }),
  ],
};

/** Which sets must be completed before which. */
export const missionSetRows = (missionSets: readonly MissionSet[]): Rows =>
  Object.fromEntries(
    missionSets.map(({ key, after }) => [
      key,
      { generateddependencies: { all: after.map((set) => ({ condition: { completed: reference(set) } })) } },
    ]),
  );
