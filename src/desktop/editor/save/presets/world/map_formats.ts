// How saves and profiles keep the map: fog as one grid for each level, discovered markers as one text.

/** 128 × 128 cells of 255 each, compressed and in Base64: a map without fog. */
export const REVEALED_FOG_GRID = 'eJztwTEBAAAAwqD+qWcMH6AAAAAAAAAAAAAAAAAAAACAtwGw2cOy';

/** The levels of the base game that have fog. The game spells "ShatteredLands" in two ways. */
export const FOG_LEVELS = [
  'Intro_P',
  'World_P',
  'Vault_Grasslands_P',
  'Fortress_Grasslands_P',
  'Vault_ShatteredLands_P',
  'Fortress_Shatteredlands_P',
  'Vault_Mountains_P',
  'Fortress_Mountains_P',
  'ElpisElevator_P',
  'Elpis_P',
  'UpperCity_P',
];

/** The fog of a level that has been seen whole. */
export function revealedFogRow(levelname: string) {
  return {
    levelname,
    foddimensionx: 128,
    foddimensiony: 128,
    compressiontype: 'Zlib',
    foddata: REVEALED_FOG_GRID,
  };
}

/** The markers of a discovery blob, each once. Every marker is followed by a digit between colons. */
export function readDiscoveryBlob(blob: string): string[] {
  return [...new Set(blob.split(/:\d:/).filter(Boolean))];
}

/** The discovery blob of these markers. */
export function writeDiscoveryBlob(tokens: Iterable<string>): string {
  return [...tokens].map((token) => `${token}:2:`).join('');
}
