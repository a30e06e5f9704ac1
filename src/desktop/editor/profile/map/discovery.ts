import { readDiscoveryBlob, writeDiscoveryBlob } from '../../save/presets/world/map_formats';
import { recordAt, setAt, textAt } from '../../yaml/yaml_paths';
import { LOCAL, type ProfileData, SHARED } from '../profile_data';

// The map markers that the account has discovered, each named by a token. Like the fog they lie beside `shared`,
// and every change folds a legacy copy in.

const DISCOVERY = 'gbx_discovery_pg_shared';

const markerTokens = (tokens: readonly unknown[]) =>
  tokens.filter((token): token is string => typeof token === 'string' && token.startsWith('DLMD_'));

/** The tokens of the profile, whatever their form. */
export function collectGbxDiscoveryPgSharedDlmdTokens(profile: Readonly<ProfileData>): Set<string> {
  const blobs = [LOCAL, SHARED].map((place) => textAt(profile, [...place, DISCOVERY, 'dlblob']) ?? '');
  return new Set(blobs.flatMap((blob) => readDiscoveryBlob(blob)));
}

function writeGbxDiscoveryPgSharedDlblobConsolidated(profile: ProfileData, tokens: Iterable<string>): true {
  setAt(profile, [...LOCAL, DISCOVERY, 'dlblob'], writeDiscoveryBlob([...tokens].sort()));
  delete recordAt(profile, SHARED)?.[DISCOVERY];
  return true;
}

/** Discovers these markers. */
export function profileDataMergeRavorDlmdIntoPgShared(
  profile: ProfileData,
  tokens: readonly unknown[],
): true {
  const all = new Set([...collectGbxDiscoveryPgSharedDlmdTokens(profile), ...markerTokens(tokens)]);
  return writeGbxDiscoveryPgSharedDlblobConsolidated(profile, all);
}

/** Forgets these markers. */
export function profileDataRemoveRavorDlmdFromPgShared(
  profile: ProfileData,
  tokens: readonly unknown[],
): true {
  const left = collectGbxDiscoveryPgSharedDlmdTokens(profile);
  for (const token of markerTokens(tokens)) left.delete(token);
  return writeGbxDiscoveryPgSharedDlblobConsolidated(profile, left);
}

/** Forgets every marker, also those that the game data do not know. */
export const profileDataClearAllPgSharedDiscoveryDlmd = (profile: ProfileData) =>
  writeGbxDiscoveryPgSharedDlblobConsolidated(profile, []);
