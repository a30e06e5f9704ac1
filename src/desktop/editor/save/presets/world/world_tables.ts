/** The maps that a character has seen once the whole game is explored: `FOG_LEVELS`, each fortress before its vault. */
export const SEEN_WORLDS = [
  'Intro_P',
  'World_P',
  'Fortress_Grasslands_P',
  'Vault_Grasslands_P',
  'Fortress_Shatteredlands_P',
  'Vault_ShatteredLands_P',
  'Fortress_Mountains_P',
  'Vault_Mountains_P',
  'ElpisElevator_P',
  'Elpis_P',
  'UpperCity_P',
];

/** The regions of these maps, spelled as the game does. */
export const SEEN_REGIONS = [
  'city_RegionA',
  'city_RegionB',
  'city_RegionC',
  'city_Upper',
  'elpis',
  'elpis_elevator',
  'Grasslands_Fortress',
  'grasslands_Prison',
  'grasslands_RegionA',
  'grasslands_RegionB',
  'grasslands_RegionC',
  'grasslands_RegionD',
  'grasslands_RegionE',
  'Grasslands_Vault',
  'KairosGeneric',
  'Mountains_Fortress',
  'mountains_RegionA',
  'mountains_RegionB',
  'mountains_RegionC',
  'mountains_RegionD',
  'mountains_RegionE',
  'Mountains_Vault',
  'shatteredlands_Fortress',
  'shatteredlands_RegionA',
  'shatteredlands_RegionB',
  'shatteredlands_RegionC',
  'shatteredlands_RegionD',
  'shatteredlands_RegionE',
  'shatteredlands_Vault',
];

const SAFEHOUSE_SILO_LOCATIONS = [
  '02504100000113ED01_1588318775',
  '025041000001181202_1219939729',
  '0250410000015FED01_1875042151',
  '02504100000187D401_1882517809',
  '047C1619B44AA00302_1687647825',
  '04922658D4A72CD401_1798204775',
  '04922658D4A75EE201_1362582382',
  '04922658D4A791C201_1271147543',
  '089204DCF485770E02_1192963223',
  '089204DCF7EF120E02_2035944540',
  '089204DCF7EF92FA01_2135167885',
  '089204DCF7EFD0FA01_1541512767',
  '089204DCF7EFF40F02_1177657411',
  '14F6D87D57071BD501_1530198843',
  '14F6D87D570787D401_1419323791',
  '244BFE96422D31D401_2101065829',
  '244BFE96422DA2F901_1897336641',
  '244BFE96422DC5FC01_1346905034',
  '34CFF6FF1DA56FD601_1995548687',
  '5811224CB62827D501_1937969200',
  '5811224CB62835D501_1890737431',
  '907841CAD86511F801_1501116063',
  'B04F130572E120DB01_1153963055',
  'CC96E5191F743DD401_1223726776',
  'CC96E5191F74B8E601_1603838428',
  'CC96E5191F74D2D401_1997150008',
];

/** The map markers of safehouses, silos and towns. */
export const SAFEHOUSE_MARKERS = SAFEHOUSE_SILO_LOCATIONS.map((id) => `DLMD_World_P_PoAActor_UAID_${id}`);

const LIT = { fact_lightson: true };
const CONSOLE = { claim_the_command_console_endstate: 'completed' };

/** What each completed safehouse leaves behind. */
const SAFEHOUSES = {
  city_safehouse1: LIT,
  city_safehouse2: LIT,
  city_safehouse3: LIT,
  grasslands_safehouse2: LIT,
  grasslands_safehouse3: LIT,
  grasslands_safehouse4: LIT,
  grasslands_safehousemain: { ...LIT, find_the_datapad_endstate: 'completed', ...CONSOLE },
  mountains_safehouse1: LIT,
  mountains_safehouse2: { ...CONSOLE, ...LIT },
  mountains_safehouse3: LIT,
  mountains_safehouse4: LIT,
  shatteredlands_safehouse1: null,
  shatteredlands_safehouse2: LIT,
  shatteredlands_safehouse3: LIT,
};

const SILOS = ['grasslands', 'mountains', 'shatteredlands'].flatMap((area) =>
  [1, 2, 3].map((number) => [`${area}_silo${number}`, null] as const),
);

function completedSet(activities: readonly (readonly [name: string, final: object | null])[]) {
  const missions = activities.map(([name, final]) => [
    `zoneactivity_${name}`,
    { status: 'completed', ...(final && { final: { ...final } }) },
  ]);
  return { missions: Object.fromEntries(missions) };
}

/** New mission sets in which every safehouse and every silo is completed. */
export const completedSafehouseSets = () => ({
  missionset_zoneactivity_safehouse: completedSet(Object.entries(SAFEHOUSES)),
  missionset_zoneactivity_silo: completedSet(SILOS),
});
