import { updateSerialLevel } from '../../serial/level';
import { showSaveStatus } from '../../shell/status_line';
import { numberAt } from '../../yaml/yaml_paths';
import { completePendingWrites } from '../file/save_buffer';
import { saveEditorState } from '../file/save_state';
import { getYamlDataFromTextarea, refusalOfSave } from '../presets/save_document';
import { experienceEntry } from '../presets/values/current_values';
import { setOwnSerial } from '../text/item_edits';
import { saveInventory } from './save_inventory';

const STATUS = 'quick-remove-status';

/** Gives every carried and worn item the character's level. A serial whose level cannot be rewritten stays as it is. */
export function updateAllSerialLevels(): void {
  const level = saveEditorState.isProcessing
    ? '⏳ Wait for the current operation to finish.'
    : characterLevel();
  if (typeof level === 'string') showSaveStatus(STATUS, level, false);
  else showSaveStatus(STATUS, `✅ Updated ${setLevels(level)} item serials to level ${level}!`, true);
}

/** The character's level, or why it is not known. */
function characterLevel(): number | string {
  completePendingWrites();
  const save = getYamlDataFromTextarea();
  if (!save) return refusalOfSave('⚠️ This preset requires YAML parsing.');
  const character = experienceEntry(save, 'Character');
  return character
    ? numberAt(character, ['level']) || 1
    : '⚠️ Character experience entry not found in save data.';
}

/** Answers how many serials have changed. */
function setLevels(level: number): number {
  return saveInventory.editEach((outline, item) =>
    item.location === 'backpack' || item.location === 'equipped'
      ? setOwnSerial(outline, item, updateSerialLevel(item.serial, level))
      : [],
  );
}
