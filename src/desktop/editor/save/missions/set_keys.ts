import type { MissionManifest } from '../../gamedata/manifests/manifest_missions';

// What the key of a mission set tells: `missionset_`, its kind, then its area or content.

export const SET_PREFIX = 'missionset_';
export const MAIN_SETS = 'missionset_main_';
export const SIDE_SETS = 'missionset_side_';
export const DLC_SETS = 'missionset_dlc_';

export const COWBELL = 'Cowbell';
export const PROVIDENCE = 'Providence';
export const BOUNTY_PACK_5 = 'Bounty Pack 5: Amara and the Vile Shadows';

/** The groups by the kind of their sets, in the order of the mission editor. */
export const GROUPS = {
  main: 'Main Missions',
  side: 'Side Missions',
  dlc: 'DLC Missions',
  micro: 'Micro Missions',
  vault: 'Vault Missions',
  zoneactivity: 'Zone Activity Missions',
  other: 'Other Missions',
};

/** The areas of the base game. */
export const AREAS = ['City', 'Grasslands', 'Mountains', 'Shatteredlands', 'Elpis'];

const COWBELL_KEY = /^missionset_(.*cowbell|dlc_.*banjo|zoneactivity_dlc1_(bunker|fuelsiphon)$)/i;
const PROVIDENCE_KEY = /_harmonica(\d|_|$)|^missionset_dlc2_npcmoments$/i;

/** Whether a set belongs to the Cowbell add-on. */
export const missionSetKeyIsCowbellDlcContent = (key: string) => COWBELL_KEY.test(key);

/** The add-on that a set belongs to, told by its key or else by its missions' region; empty for the base game. */
function missionSetDlcLocation(key: string, manifest: MissionManifest | null): string {
  const lower = key.toLowerCase();
  if (!lower.startsWith(SET_PREFIX)) return '';
  if (missionSetKeyIsCowbellDlcContent(key)) return COWBELL;
  if (PROVIDENCE_KEY.test(key)) return PROVIDENCE;
  if (lower === 'missionset_dlc_viola') return BOUNTY_PACK_5;
  for (const { worldregion = '' } of Object.values((manifest?.[key] ?? manifest?.[lower])?.missions ?? {})) {
    const region = worldregion.replace(/^[^']*'/, '').replace(/'$/, '');
    if (/^harmonica(_|$)/i.test(region)) return PROVIDENCE;
    if (/^viola(_|$)/i.test(region)) return BOUNTY_PACK_5;
  }
  return '';
}

/** Whether a set belongs to any add-on. */
export function missionSetKeyIsDlcContent(key: string, manifest: MissionManifest | null): boolean {
  return key.toLowerCase().startsWith(DLC_SETS) || missionSetDlcLocation(key, manifest) !== '';
}

/** Where the mission editor files a set. */
export function missionSetGroupAndLocation(key: string, manifest: MissionManifest | null) {
  const addOn = missionSetDlcLocation(key, manifest);
  if (addOn) return { groupName: GROUPS.dlc, location: addOn };
  const [, kind = 'other', rest = ''] =
    /^missionset_(main|side|dlc|micro|vault|zoneactivity)_(.*)/.exec(key.toLowerCase()) ?? [];
  const location =
    kind === 'zoneactivity'
      ? rest.charAt(0).toUpperCase() + rest.slice(1)
      : AREAS.find((area) => rest.startsWith(area.toLowerCase()));
  return { groupName: GROUPS[kind as keyof typeof GROUPS], location: location || 'Other' };
}

const ADD_ON_ZONES = new Map([
  ['providence', PROVIDENCE],
  ['harmonica', PROVIDENCE],
  ['bp5', BOUNTY_PACK_5],
  ['viola', BOUNTY_PACK_5],
]);

/** What the key of a main or side set says when the set lies in a zone. */
const STORY_ZONES = new Map([
  ['grasslands', /grasslands|beach|cowbell/],
  ['mountains', /mountains/],
  ['shatteredlands', /shatteredlands/],
  ['city', /^(?!.*elpis).*(city|prison)/],
  ['elpis', /elpis/],
]);

/** The keys of a zone: every set of an add-on, the main and side sets of an area. */
export function collectMissionsetKeysForZone(
  zoneId: string,
  keys: readonly string[],
  manifest: MissionManifest | null,
): string[] {
  const addOn = ADD_ON_ZONES.get(zoneId.toLowerCase());
  if (addOn) return keys.filter((key) => missionSetDlcLocation(key, manifest) === addOn);
  const words = STORY_ZONES.get(zoneId.toLowerCase());
  return keys.filter((key) => (key.startsWith(MAIN_SETS) || key.startsWith(SIDE_SETS)) && words?.test(key));
}
