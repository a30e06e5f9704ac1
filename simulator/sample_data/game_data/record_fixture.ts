import { fileNameOfKey } from '../../../src/desktop/editor/gamedata/load/file_set';
import { type GameFile, mergeMultipleFiles } from '../../../src/desktop/editor/gamedata/merge/merge';
import type { GameDataRecord } from '../../../src/desktop/editor/gamedata/record';
import { sampleTables } from './files';

/** The sample game's files as the merge takes them. */
export function sampleFiles(): GameFile[] {
  return [...sampleTables()].map(([key, data]) => ({ name: fileNameOfKey(key), data }));
}

let record: GameDataRecord | undefined;

/** The record of the sample game; merged at the first call and the same for all callers. */
export function sampleRecord(): GameDataRecord {
  // Of regions the record takes nothing, and says so each time.
  record ??= mergeMultipleFiles(sampleFiles().filter(({ name }) => !name.includes('game_region')));
  return record;
}
