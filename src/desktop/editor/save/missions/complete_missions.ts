import { whileSaveChanges } from '../file/save_busy';
import { changeSaveWith, type SaveEdit } from '../presets/save_document';
import type { MissionSources } from './merges';
import { loadMissionSources } from './templates';

/** Runs an edit that needs the mission templates. Until they are there, no preset overtakes it and nothing is written out. */
export const changeSaveWithTemplates = (editWith: (sources: MissionSources) => SaveEdit) =>
  whileSaveChanges('Loading mission templates', () => changeSaveWith(loadMissionSources, editWith));
