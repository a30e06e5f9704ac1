import type { RootDefinition } from '../../gamedata/record';

/** How users read an item type: by its base name, without the serial that some game files put before it. */
export function rootNameOf({ itembasename, key }: Pick<RootDefinition, 'itembasename' | 'key'>): string {
  const name = itembasename || key;
  return name.replace(/^RavorSerialized,\s*[\da-f]{32},\s*/i, '').trim() || name;
}
