/*
 * Runs the bulk mission edits on a small YAML save and compares what they leave behind: the
 * mission sets, the other sections, the written text and the outcome. `run` parses the text afresh
 * for every call, so an edit never sees the result of another unless a test passes that text on.
 * The manifest and the templates are shared between tests instead, so an edit that changed them
 * would spoil later cases. The last table tests separately how the key of a set decides its group,
 * location and zone.
 */
import { expect, test } from 'vitest';
import { parseYaml, writeYaml, type YamlRecord } from '../../yaml/yaml_document';
import { recordAt, valueAt } from '../../yaml/yaml_paths';
import type { SaveEdit } from '../presets/save_document';
import * as bulk from './bulk';
import { augmentMissionTemplatesWithRavorStubs, LOCAL_SETS, type MissionSources } from './merges';
import { collectMissionsetKeysForZone, missionSetGroupAndLocation } from './set_keys';

/**
 * Each detail serves a test. `tracked: 007` would lose its zeros if it were rewritten as a number.
 * `mission_only_here` is in neither the templates nor the manifest, so its set stays open.
 * `mission_side_cats` is already completed with end states of its own, which must survive.
 */
const SAVE = `missions:
  tracked: 007
  local_sets:
    missionset_main_beach:
      status: Active
      missions:
        mission_main_beach:
          status: Active
        mission_only_here:
          status: Active
    missionset_side_city:
      missions:
        mission_side_cats:
          status: Completed_PostFinished
          final:
            fed: true
        mission_side_laundry:
          status: Active
`;

const remembered = { rememberedFinals: { end: 'completed' } } as const;
/**
 * The key of `missionset_micro_opera` names no add-on; its `worldregion` is what brings it into
 * the DLC and Providence results. `missionset_side_empty` has no missions and must not turn up in
 * any result.
 */
const manifest = {
  missionset_side_city: {
    dependencies: [],
    missions: { mission_side_cats: remembered, mission_side_laundry: remembered },
  },
  missionset_micro_opera: {
    dependencies: [],
    missions: { micro_aria: { worldregion: "region'Harmonica_Hall'" } },
  },
  missionset_side_empty: { dependencies: [], missions: {} },
};
const finished = (mission: string) => ({
  status: 'completed',
  missions: { [mission]: { status: 'completed' } },
});
/**
 * `missionset_side_cowbell` counts both as a side set and as an add-on set, so both edits add it.
 * `notes` lacks the prefix of a mission set and must be passed over.
 */
const hosted = {
  missionset_main_beach: finished('mission_main_beach'),
  missionset_side_cowbell: finished('mission_side_tips'),
  notes: {},
};
/**
 * The hosted templates lack `missionset_side_city` and `missionset_micro_opera`; stubs made from
 * the manifest are what lets the edits complete these two.
 */
const sources: MissionSources = {
  manifest,
  templates: augmentMissionTemplatesWithRavorStubs(hosted, manifest),
};
const nothing: MissionSources = { manifest: null, templates: null };

/**
 * The prefix `missionset_` has 11 characters, so `missionset_main_beach` is listed as
 * `main_beach`. The names keep the order of the save, which the expected strings rely on.
 */
function run(edit: SaveEdit, text = SAVE) {
  const save = parseYaml(text) as YamlRecord;
  const outcome = edit(save);
  const sets = recordAt(save, LOCAL_SETS) ?? {};
  return {
    outcome,
    save,
    sets,
    text: writeYaml(save),
    names: Object.keys(sets)
      .map((key) => key.slice(11))
      .join(' '),
  };
}

// The last two columns are the sets in the save afterwards and the top-level sections added after
// `missions`, both in order. Sets that the edit doesn't select stay listed, such as `side_city` in
// the story row. With all missions, `stats` precedes `globals` because the Cowbell values are
// written before the story values.
test.each<[string, SaveEdit, string, string]>([
  [
    'story',
    bulk.completeAllStoryMissions(sources),
    'main_beach side_city main_cityepilogue',
    'globals stats unlockables',
  ],
  [
    'all',
    bulk.completeAllMissions(sources),
    'main_beach side_city side_cowbell micro_opera main_cityepilogue',
    'stats gbx_discovery_pc globals unlockables',
  ],
  [
    'DLC',
    bulk.completeDlcMissionsBulk(sources),
    'main_beach side_city side_cowbell micro_opera',
    'stats gbx_discovery_pc',
  ],
  ['side', bulk.completeSideMissionsBulk(sources), 'main_beach side_city side_cowbell', ''],
  ['zone', bulk.completeZoneMissionsBulk(sources, 'Providence'), 'main_beach side_city micro_opera', ''],
  ['reset all', bulk.resetAllMissions, '', ''],
  ['reset but the prologue', bulk.resetAllMissionsSkipPrologue, 'main_prisonprologue', ''],
  ['reset side', bulk.resetSideMissionsBulk, 'main_beach', ''],
  ['reset zone', bulk.resetZoneMissionsBulk(manifest, 'grasslands'), 'side_city', ''],
])('%s leaves its sets and sections, and nothing more when run again', (_, edit, sets, sections) => {
  const templatesBefore = JSON.stringify(sources.templates);
  const { outcome, names, save, text } = run(edit);
  expect([outcome.ok, names, Object.keys(save).slice(1).join(' ')]).toEqual([true, sets, sections]);
  expect(text).toContain('tracked: 007');
  // The second run starts from the written text of the first, so an edit that appended or counted
  // up instead of setting a value would fail here.
  expect(run(edit, text).text).toBe(text);
  expect(JSON.stringify(sources.templates)).toBe(templatesBefore);
});

test('the story is completed up to the end of its epilogue, and what no template knows goes on', () => {
  const { sets } = run(bulk.completeAllStoryMissions(sources));
  expect(sets.missionset_main_beach).toEqual({
    status: 'Active',
    missions: { mission_main_beach: { status: 'completed' }, mission_only_here: { status: 'Active' } },
  });
  // Parsed from the original text, since the story edit must leave a side set exactly as it was.
  const others = recordAt(parseYaml(SAVE), [...LOCAL_SETS, 'missionset_side_city']);
  expect(sets.missionset_side_city).toEqual(others);
  const epilogue = valueAt(sets, ['missionset_main_cityepilogue', 'missions', 'mission_main_cityepilogue']);
  expect(epilogue).toMatchObject({
    status: 'Active',
    cursorposition: 8,
    objectives: { lootchests: { updatecount: 4 } },
  });
});

test('what the player has completed keeps its end states, and the others get those that the game remembers', () => {
  const { sets } = run(bulk.completeSideMissionsBulk(sources));
  expect(valueAt(sets, ['missionset_side_city', 'missions'])).toEqual({
    mission_side_cats: { status: 'Completed_PostFinished', final: { fed: true } },
    mission_side_laundry: { status: 'completed', final: { end: 'completed' }, ui_flags: 1 },
  });
});

// Each text is appended to the save, whose last entry is `mission_side_laundry`; the ten spaces of
// indentation make it part of that mission. The cases are no end states, an unfinished one, and a
// finished one beside an objective that is still active.
test.each([
  '',
  '          final: {begun: Active}\n',
  '          final: {begun: completed}\n          objectives: {wash: {status: Active}}\n',
])('what was completed without the game data gets its end states with them (%#)', (begun) => {
  // Without templates only main sets are completed, hence the renaming. This first run marks the
  // laundry mission as completed but can't know its end states; the second run must still add them
  // although the status already says completed.
  const { text } = run(
    bulk.completeAllStoryMissions(nothing),
    SAVE.replaceAll('side_city', 'main_city') + begun,
  );
  const { missionset_side_city } = manifest;
  const later = { missionset_main_city: missionset_side_city };
  const templates = augmentMissionTemplatesWithRavorStubs(null, later);
  const { sets } = run(bulk.completeAllStoryMissions({ manifest: later, templates }), text);
  expect(valueAt(sets, ['missionset_main_city', 'missions'])).toMatchObject({
    mission_side_cats: { final: { fed: true } },
    mission_side_laundry: { final: { end: 'completed' } },
  });
});

test('a set whose missions were completed one by one is completed too: the next one waits for it', () => {
  // Ten spaces match the status lines of missions only. The set's own status is indented by six
  // and stays `Active`, so the edit has to change it.
  const byHand = SAVE.replaceAll('          status: Active', '          status: completed');
  const { sets } = run(bulk.completeAllStoryMissions(sources), byHand);
  expect(valueAt(sets, ['missionset_main_beach', 'status'])).toBe('completed');
});

test.each([
  ['finished', 'Specialization', 'Completed_PostFinished'],
  // Its end unlocks them, and only the game can play it.
  ['finished without its reward', 'Other', 'Active'],
])('an epilogue that is %s', (_, type, status) => {
  const epilogue = 'missionset_main_cityepilogue';
  const text = `state: {experience: [{type: ${type}, level: 3}]}
missions: {local_sets: {${epilogue}: {missions: {mission_main_cityepilogue: {status: Completed_PostFinished}}}}}`;
  // The template calls the epilogue completed, but that status must never reach the save: the
  // epilogue is left out of the merge and staged separately. Both edits are tried because one
  // always adds the epilogue to its keys, while the other gets it only through the zone match.
  const city = { manifest: null, templates: { [epilogue]: finished('mission_main_cityepilogue') } };
  for (const edit of [bulk.completeAllMissions(city), bulk.completeZoneMissionsBulk(city, 'city')]) {
    const { sets } = run(edit, text);
    expect(valueAt(sets, [epilogue, 'missions', 'mission_main_cityepilogue', 'status'])).toBe(status);
  }
});

test('a set that nobody knows stays open, and ten of them are named', () => {
  const unknown = (key: string, status: string) =>
    `    missionset_${key}:\n      missions:\n        errand:\n          status: ${status}\n`;
  // `side_done` is unknown too but has nothing open, so no warning names it. `dormant` shows that
  // any status other than a completed one counts as open.
  const text =
    SAVE + unknown('side_new', 'Active') + unknown('side_done', 'completed') + unknown('main_new', 'dormant');
  const warningOf = (edit: SaveEdit, save = text) =>
    (run(edit, save).outcome as { warning?: string }).warning;
  expect(warningOf(bulk.completeAllMissions(sources))).toMatch(
    /game data know: missionset_main_beach, missionset_side_new, missionset_main_new\.$/,
  );
  expect(warningOf(bulk.completeSideMissionsBulk(sources))).toMatch(/: missionset_side_new\.$/);
  expect(warningOf(bulk.completeAllStoryMissions(sources))).toMatch(
    /: missionset_main_beach, missionset_main_new\.$/,
  );
  expect(warningOf(bulk.completeDlcMissionsBulk(sources))).toBeUndefined();
  // The keys run from `side_0` to `side_11`. The warning names the first ten, 0 to 9, and counts
  // the rest: 12 - 10 = 2.
  const twelve = Array.from({ length: 12 }, (_, at) => unknown(`side_${at}`, 'Active')).join('');
  expect(warningOf(bulk.completeSideMissionsBulk(sources), SAVE + twelve)).toMatch(
    /know: missionset_side_0, (missionset_side_\d, ){8}missionset_side_9 and 2 more\.$/,
  );
});

test('without the game data nobody hears that all is completed: only they know the newest missions', () => {
  // The save starts without any missions, so no set is left open and the warning can come only
  // from the absent manifest.
  const { outcome } = run(bulk.completeAllMissions({ manifest: null, templates: hosted }), 'state: {}');
  expect(outcome).toMatchObject({ ok: true, warning: expect.stringContaining('Load the game data') });
});

test('without templates only the save’s own story is completed, with a warning', () => {
  const { outcome, sets } = run(bulk.completeAllMissions(nothing));
  expect(outcome).toMatchObject({ ok: true, warning: expect.stringContaining('Only updating existing') });
  // With templates this mission stays active because they don't know it. Without them, every
  // mission in the save's own main sets is marked as completed, while side sets are left alone.
  expect(valueAt(sets, ['missionset_main_beach', 'missions', 'mission_only_here', 'status'])).toBe(
    'completed',
  );
  expect(valueAt(sets, ['missionset_side_city', 'missions', 'mission_side_laundry', 'status'])).toBe(
    'Active',
  );
});

// `constructor` is a zone id that every plain object inherits as a property, so a careless table
// lookup would find something for it. The last row has an empty message: the save has mission
// sets, but none of an add-on.
test.each<[SaveEdit, string, string]>([
  [bulk.completeSideMissionsBulk(nothing), SAVE, '⚠️ Could not load mission templates.'],
  [
    bulk.completeZoneMissionsBulk(sources, 'elpis'),
    SAVE,
    '⚠️ No mission sets matched this zone in templates.',
  ],
  [
    bulk.completeZoneMissionsBulk({ manifest: null, templates: hosted }, 'bp5'),
    SAVE,
    '⚠️ Load the game data first: they name these missions.',
  ],
  [bulk.resetZoneMissionsBulk(manifest, 'constructor'), SAVE, '⚠️ No mission sets in save matched this zone.'],
  [bulk.resetSideMissionsBulk, 'state: {}', '⚠️ No mission sets to reset.'],
  [bulk.resetDlcMissionsBulk(manifest), SAVE, ''],
])('what finds nothing to do is refused (%#)', (edit, text, message) => {
  expect(run(edit, text).outcome).toEqual({ ok: false, message });
});

// The columns are the key without its prefix, group, location and the one zone that selects it, if
// any. Location and zone can differ: `main_cowbell` is located in Cowbell but belongs to the zone
// `grasslands`. A digit may follow an add-on's name but a letter may not, so `side_harmonica2` is
// add-on content and `side_harmonicas` an ordinary side set.
test.each([
  ['main_prisonprologue', 'Main Missions', 'Other', 'city'],
  ['side_shatteredlandsa', 'Side Missions', 'Shatteredlands', 'shatteredlands'],
  ['main_elpiscity', 'Main Missions', 'Elpis', 'elpis'],
  ['micro_mountains', 'Micro Missions', 'Mountains', ''],
  ['zoneactivity_crawler', 'Zone Activity Missions', 'Crawler', ''],
  ['zoneactivity_dlc1_bunker', 'DLC Missions', 'Cowbell', ''],
  ['main_cowbell', 'DLC Missions', 'Cowbell', 'grasslands'],
  ['dlc_banjo', 'DLC Missions', 'Cowbell', ''],
  ['side_harmonica2', 'DLC Missions', 'Providence', 'providence'],
  ['side_harmonicas', 'Side Missions', 'Other', ''],
  ['dlc_viola', 'DLC Missions', 'Bounty Pack 5: Amara and the Vile Shadows', 'bp5'],
  ['raid', 'Other Missions', 'Other', ''],
])('the set %s is filed under %s, %s', (name, groupName, location, zone) => {
  const key = `missionset_${name}`;
  const zones = ['grasslands', 'mountains', 'shatteredlands', 'city', 'elpis', 'providence', 'bp5'];
  expect(missionSetGroupAndLocation(key, null)).toEqual({ groupName, location });
  // Every zone is asked about this single key. A key claimed by two zones would give both names
  // with a comma between them and fail, as `main_elpiscity` would if `city` took it as well.
  expect(zones.filter((each) => collectMissionsetKeysForZone(each, [key], null).length).join()).toBe(zone);
});
