import type { Catalog, CatalogEntry } from '../../src/bridges/host_records';
import { rowDlcPacks, unique } from '../../src/shared/game/catalogue_row';
import { CATALOGUE_FILES, normalizeCode } from '../../src/shared/game/catalogue_rows';
import { itemPicture } from '../cards/item_picture';
import { sampleItem } from '../sample_data/item_codes';
import { Random } from '../sample_data/random';

type Raw = Record<string, unknown>;

/** The rows of all item codes in a value, at any depth, with the fields that only the desktop shows. */
function rowsIn(value: unknown, source: string): CatalogEntry[] {
  if (typeof value !== 'object' || value === null) return [];
  const raw = value as Raw;
  const code = Array.isArray(value) ? null : normalizeCode(raw, source);
  const deeper = Object.values(value).flatMap((part) => rowsIn(part, source));
  if (!code) return deeper;
  const { level, image, ...row } = code;
  return [
    {
      ...row,
      name: 'name' in raw ? String(raw.name ?? '') : row.name,
      ...(level !== null && { item_level: level }),
      image_url: image,
      dorvane_validator: String(raw.dorvane_validator ?? ''),
      ...(raw.catalog_parameters !== undefined && { catalog_parameters: raw.catalog_parameters as Raw }),
    },
    ...deeper,
  ];
}

/** Codes that the outside catalogue gained since the app's copy was made. */
function newestCodes(): CatalogEntry[] {
  const random = new Random(77);
  return Array.from({ length: 6 }, () => {
    const { line, characterClass, ...item } = sampleItem(random);
    return {
      ...item,
      id: `ryx:${item.serial}`,
      source: 'RYX',
      listing: 'Vuzed',
      type: characterClass || item.type,
      item_level: item.level,
      deserialized: line,
      image_url: itemPicture({ ...item, characterClass }),
      tags: ['ryx', 'new'],
    };
  });
}

/** The merged catalogue of item codes: a serial that several catalogues list is one row. */
export function mergedCatalogue(read: (file: string) => string, refreshed: boolean): Catalog {
  const lists = CATALOGUE_FILES.map(({ file, source }) => rowsIn(JSON.parse(read(file)), source));
  if (refreshed) lists[0]!.push(...newestCodes());
  const [ryx = [], lootlemon = [], custom = []] = lists;
  const bySerial = new Map<string, CatalogEntry & { sources: string[] }>();
  for (const row of lists.flat()) {
    const known = bySerial.get(row.serial!);
    if (known) known.sources = unique([...known.sources, row.source]);
    else bySerial.set(row.serial!, { ...row, sources: [row.source!] });
  }
  const entries = [...bySerial.values()];
  const all = (read: (row: CatalogEntry) => unknown) => unique(entries.flatMap(read)).sort();
  return {
    entries,
    filters: {
      types: all((row) => row.type),
      manufacturers: all((row) => row.manufacturer),
      rarities: all((row) => row.rarity),
      creators: all((row) => row.creator),
      dlcs: all(rowDlcPacks),
      levels: all((row) => row.item_level).sort((a, b) => Number(a) - Number(b)),
    },
    counts: {
      merged: entries.length,
      ryx: ryx.length,
      lootlemon: lootlemon.length,
      custom: custom.length,
      duplicatesCollapsed: lists.flat().length - entries.length,
    },
  };
}
