/*
 * Connects the shared mass edit rows to the bank of a profile and adds a button that copies the
 * character's level from the save tab. The two files stay apart: the level is read from the save's
 * text, while the changes go through the inventory passed in. Both kinds of tool report through
 * the same rows, and so in the same status line.
 */
import { byId } from '../../../../../shared/dom/elements';
import { onPress } from '../../../../../shared/dom/press';
import { type Parsed, usesAliases } from '../../../yaml/kept_parse';
import { isRecord } from '../../../yaml/yaml_document';
import { listAt, numberAt } from '../../../yaml/yaml_paths';
import { completePendingWrites } from '../../file/save_buffer';
import { saveEditorState } from '../../file/save_state';
import type { Inventory } from '../../text/inventory';
import { getYamlDataFromTextarea } from '../save_document';
import { experienceEntry } from '../values/current_values';
import { type MassOutcome, type MassTarget, setLevels, unchanged } from './mass_edit';
import { showOutcome, type ToolRows, wireToolRows } from './tool_rows';
import { BANK_WORDING } from './wording';

/** Binds the mass edit tools of the profile's bank. `parse` answers the kept parse of its text. */
export function wireBankTools(inventory: Inventory, parse: () => Parsed): void {
  // A parsed text must be a mapping, so an empty document or a list does not count. A text that
  // did not parse is still accepted when aliases are in use.
  const isReadable = () => {
    const parsed = parse();
    return parsed.ok ? isRecord(parsed.document) : usesAliases(parsed);
  };
  const target: MassTarget = { inventory, location: 'bank', words: BANK_WORDING, isReadable };
  const rows: ToolRows = { target, prefix: 'profile-', statusId: 'bank-items-status', isStatusFar: false };
  wireToolRows(rows);
  onPress(byId('profile-match-save-level-btn'), () => showOutcome(rows, matchSaveLevel(target)));
}

/** Gives the bank's items the level of the character in the save tab. */
function matchSaveLevel(bank: MassTarget): MassOutcome {
  if (saveEditorState.isProcessing) return unchanged('❌ Wait for the other operation to finish.');
  // A level just typed in the save tab may not be in its text yet, so this has to precede the
  // read.
  completePendingWrites();
  const save = getYamlDataFromTextarea();
  // A profile lacks this list too, so it gets the same message as an empty save tab.
  if (!listAt(save, ['state', 'experience']))
    return unchanged(
      '❌ Load a character save in the Save Editor tab first (character level is read from there).',
    );
  const character = experienceEntry(save, 'Character');
  if (!character) return unchanged('❌ Character experience not found in loaded save.');
  // A missing level or a level of 0 becomes 1.
  const level = numberAt(character, ['level']) || 1;
  return setLevels(
    bank,
    level,
    (count) => `✅ Set ${count} bank item(s) to level ${level} (from loaded save).`,
  );
}
