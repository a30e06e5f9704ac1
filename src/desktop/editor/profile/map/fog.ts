import { textOf } from '../../../../shared/text';
import { FOG_LEVELS, REVEALED_FOG_GRID, revealedFogRow } from '../../save/presets/world/map_formats';
import { tryParse } from '../../yaml/kept_parse';
import { copyYaml, isRecord, type YamlRecord } from '../../yaml/yaml_document';
import { copyInto, listAt, namesOf, recordAt, setAt, textAt, valueAt } from '../../yaml/yaml_paths';
import { failed, LOCAL, type ProfileData, type Result, SHARED } from '../profile_data';

// The map fog that all characters share: one row with a grid for each level. The game keeps it beside `shared`;
// some profiles hold a legacy copy inside it, which every change folds in.

const FOG = 'gbx_discovery_pc_shared';
const DEFAULTS = { saveid: 1186, fodsaveversion: 2 };

const ADD_ON_LEVELS = ['Banjo_P', 'Raid1_P', 'Cello_P', 'Cowbell_P', 'VaultoftheDamned_P'];
/** All levels that the editor knows; in a profile the two large maps come first. */
const DEFAULT_LEVELS = [...new Set(['World_P', 'UpperCity_P', ...FOG_LEVELS, ...ADD_ON_LEVELS])];

/** No grid, the grid of a map without fog, or one that the game wrote. */
export type FogMode = 'empty' | 'placeholder' | 'custom';

const levelOf = (row: unknown) => textAt(row, ['levelname']) ?? '';
const isFogRow = (row: unknown): row is YamlRecord => levelOf(row) !== '';

/** What a row's grid shows. */
function classifyPcSharedFoddataRow(row: unknown): FogMode {
  const grid = textAt(row, ['foddata'])?.trim();
  return !grid ? 'empty' : grid === REVEALED_FOG_GRID ? 'placeholder' : 'custom';
}

function laidOver(base: YamlRecord | undefined, overlay: YamlRecord): YamlRecord {
  if (!base) return copyYaml(overlay);
  const merged = copyYaml(base);
  for (const name of namesOf(overlay)) copyInto(merged, [name], overlay, [name]);
  return merged;
}

function namedRows(rows: unknown): YamlRecord[] {
  if (rows != null && !Array.isArray(rows)) throw new Error('"foddatas" holds something unexpected.');
  return ((rows ?? []) as unknown[]).filter(isFogRow);
}

/** One row for each level, sorted by name; the overlay's values win. */
function mergePcSharedFoddatasArrays(base: unknown, overlay?: unknown): YamlRecord[] {
  const rows = new Map(namedRows(base).map((row) => [levelOf(row), row]));
  for (const row of namedRows(overlay)) rows.set(levelOf(row), laidOver(rows.get(levelOf(row)), row));
  return [...rows.values()].sort((a, b) => levelOf(a).localeCompare(levelOf(b)));
}

/** The profile's one fog section, made or moved to its place if need be. */
function getOrCreateGbxDiscoveryPcSharedOnLocalDomain(profile: ProfileData): YamlRecord {
  const local = recordAt(profile, [...LOCAL, FOG]);
  const legacy = recordAt(profile, [...SHARED, FOG]);
  if (local && !legacy) return local;
  const fog = local ? laidOver(legacy, local) : copyYaml(legacy ?? {});
  if (local && [local.foddatas, legacy?.foddatas].some(Array.isArray))
    fog.foddatas = mergePcSharedFoddatasArrays(legacy?.foddatas, local.foddatas);
  if (legacy) delete recordAt(profile, SHARED)![FOG];
  setAt(profile, [...LOCAL, FOG], fog);
  return fog;
}

function setDefaults(fog: YamlRecord): void {
  for (const [name, value] of Object.entries(DEFAULTS)) fog[name] ??= value;
}

/** The levels that have a row, by name, each with the mode of its grid. */
export function fogLevels(profile: Readonly<ProfileData>): { level: string; mode: FogMode }[] {
  const copies = {
    local: {
      [FOG]: valueAt(profile, [...LOCAL, FOG]),
      shared: { [FOG]: valueAt(profile, [...SHARED, FOG]) },
    },
  };
  const fog = getOrCreateGbxDiscoveryPcSharedOnLocalDomain({ domains: copies });
  const rows = mergePcSharedFoddatasArrays(listAt(fog, ['foddatas']));
  return rows.map((row) => ({ level: levelOf(row), mode: classifyPcSharedFoddataRow(row) }));
}

/** Reveals one level ("placeholder") or covers it again ("empty"); a level without a row gets one. */
export function profileDataSetPcSharedLevelFoddataMode(
  profile: ProfileData,
  levelname: string,
  mode: string,
): Result {
  const level = textOf(levelname);
  if (!level) return failed('Missing level name.');
  if (mode !== 'placeholder' && mode !== 'empty') return failed('Mode must be placeholder or empty.');
  const fog = getOrCreateGbxDiscoveryPcSharedOnLocalDomain(profile);
  const rows = listAt(fog, ['foddatas']) ?? [];
  const fresh = revealedFogRow(level);
  // Of two rows of one level the last is the one that stays.
  const row: YamlRecord = rows.filter(isFogRow).findLast((each) => levelOf(each) === level) ?? fresh;
  row.foddimensionx ??= fresh.foddimensionx;
  row.foddimensiony ??= fresh.foddimensiony;
  row.compressiontype ||= fresh.compressiontype;
  row.foddata = mode === 'empty' ? '' : REVEALED_FOG_GRID;
  fog.foddatas = mergePcSharedFoddatasArrays([...rows, row]);
  setDefaults(fog);
  return { ok: true };
}

/** Gives a level a row: a revealed one, unless "empty" is asked for. */
export const profileDataAddPcSharedFoddatasRow = (
  profile: ProfileData,
  levelname: string,
  initialMode?: string,
) =>
  profileDataSetPcSharedLevelFoddataMode(
    profile,
    levelname,
    initialMode === 'empty' ? 'empty' : 'placeholder',
  );

function setAllGrids(profile: ProfileData, grid: string): Result<{ count: number }> {
  const fog = getOrCreateGbxDiscoveryPcSharedOnLocalDomain(profile);
  const rows = namedRows(listAt(fog, ['foddatas']));
  if (!rows.length) return failed('No foddatas rows in profile.');
  for (const row of rows) row.foddata = grid;
  setDefaults(fog);
  return { ok: true, count: rows.length };
}

/** Drops every level's grid, which covers the whole map with fog again. */
export const profileDataClearFogOnAllPcSharedLevels = (profile: ProfileData) => setAllGrids(profile, '');

/** Reveals every level that has a row. */
export const profileDataSetFullClearMapFogOnAllPcSharedLevels = (profile: ProfileData) =>
  setAllGrids(profile, REVEALED_FOG_GRID);

/** Whether a row of a copied text ends before its grid does: that is base64, in groups of four signs. */
const breaksOff = (row: unknown) => (textAt(row, ['foddata'])?.trim().length ?? 1) % 4 > 0;

/** Lays the fog section of a pasted text over the profile's. */
export function profileDataMergePcSharedFromYamlFragment(profile: ProfileData, yamlText: string): Result {
  if (!textOf(yamlText)) return failed('Empty paste.');
  const parsed = tryParse(yamlText);
  if (!parsed.ok) return failed(parsed.message);
  if (!isRecord(parsed.document)) return failed('Could not parse YAML.');
  const pasted = [[], LOCAL, SHARED].map((place) => valueAt(parsed.document, [...place, FOG])).find(Boolean);
  if (!isRecord(pasted)) return failed('No gbx_discovery_pc_shared in paste.');
  const rows = 'foddatas' in pasted ? pasted.foddatas : [];
  if (!Array.isArray(rows) || Object.values(pasted).includes(null) || rows.some(breaksOff))
    return failed('The pasted text breaks off, so nothing was merged.');
  const current = getOrCreateGbxDiscoveryPcSharedOnLocalDomain(profile);
  const fog = laidOver(current, pasted);
  if ('foddatas' in pasted) fog.foddatas = mergePcSharedFoddatasArrays(current.foddatas, rows);
  setAt(profile, [...LOCAL, FOG], fog);
  return { ok: true };
}

/** Keeps exactly the rows of these levels; missing ones come revealed. */
export function profileDataSyncPcSharedLevelsFromRavor(
  profile: ProfileData,
  worldNames?: readonly string[],
): Result {
  const names = Array.isArray(worldNames) ? worldNames.filter(Boolean).sort() : [];
  if (!names.length) return failed('No world names from Ravor (load discovery meta JSON).');
  const fog = getOrCreateGbxDiscoveryPcSharedOnLocalDomain(profile);
  const rows = new Map(namedRows(listAt(fog, ['foddatas'])).map((row) => [levelOf(row), row]));
  setDefaults(fog);
  fog.foddatas = names.map((name) => copyYaml(rows.get(name)) ?? revealedFogRow(name));
  return { ok: true };
}

/** Replaces the whole section by revealed rows of these levels, or of all that the editor knows. */
export function profileDataApplyPcSharedLevelShell(
  profile: ProfileData,
  worldNames?: readonly string[],
): Result {
  const names = worldNames?.length ? worldNames : DEFAULT_LEVELS;
  delete recordAt(profile, SHARED)?.[FOG];
  setAt(profile, [...LOCAL, FOG], { ...DEFAULTS, foddatas: names.map((name) => revealedFogRow(name)) });
  return { ok: true };
}
