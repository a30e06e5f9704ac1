import { updateSerialLevel } from '../../serial/level';
import { showSaveStatus } from '../../shell/status_line';
import { listAt, numberAt, textAt } from '../../yaml/yaml_paths';
import { completePendingWrites } from '../file/save_buffer';
import { saveEditorState } from '../file/save_state';
import { getYamlDataFromTextarea } from '../presets/save_document';
import { setOwnSerial } from '../text/item_edits';
import { saveInventory } from './save_inventory';

const STATUS = 'set-all-levels-status';

/** Gives every carried and worn item the character's level. A serial whose level cannot be rewritten stays as it is. */
export function updateAllSerialLevels(): void {
  if (saveEditorState.isProcessing)
    return showSaveStatus(STATUS, '⏳ Wait for the current operation to finish.', false);
  completePendingWrites();
  const save = getYamlDataFromTextarea();
  if (!save) return showSaveStatus(STATUS, '⚠️ This preset requires YAML parsing.', false);
  const experience = listAt(save, ['state', 'experience']);
  const character = experience?.find((entry) => textAt(entry, ['type']) === 'Character');
  if (!character)
    return showSaveStatus(STATUS, '⚠️ Character experience entry not found in save data.', false);
  const level = numberAt(character, ['level']) || 1;
  let count = 0;
  saveInventory.edit((outline) => {
    const splices = outline.items
      .filter(({ location }) => location === 'backpack' || location === 'equipped')
      .flatMap((item) => setOwnSerial(outline, item, updateSerialLevel(item.serial, level)));
    count = splices.length;
    return splices;
  });
  showSaveStatus(STATUS, `✅ Updated ${count} item serials to level ${level}!`, true);
}
