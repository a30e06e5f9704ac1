import { mkdirSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fileNameOfKey } from '../../../src/desktop/editor/gamedata/load/file_set';
import { sampleTables } from './files';
import { largeTables } from './large';
import { multiplierStruct } from './values';

/**
 * Writes the sample game's data files into a folder, to load them by hand:
 *   node scripts/run.mjs simulator/sample_data/game_data/write.ts FOLDER            small ones
 *   node scripts/run.mjs simulator/sample_data/game_data/write.ts FOLDER --large    as large as a real game's
 */
export function main([folder, size]: string[]): void {
  if (!folder) throw new Error('Name a folder for the files.');
  mkdirSync(resolve(folder), { recursive: true });
  const write = (name: string, content: object) =>
    writeFileSync(join(resolve(folder), name), JSON.stringify(content));
  const tables = size === '--large' ? largeTables() : sampleTables();
  for (const [key, table] of tables) write(fileNameOfKey(key), table);
  // The game's assets; only users who want multipliers add them.
  write('Struct_Weapon_SG_Underbarrel_Init.json', multiplierStruct());
}
