/** The classic form's controls that need an open save. */
import { make, maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import type { SaveFollower } from '../../save/file/save_events';
import { saveEditorState } from '../../save/file/save_state';
import { field } from './fields';

/** Lets items be added as they are made only while a save is open. */
export function updateAutoAddToBackpackCheckbox(): void {
  const [box, label, text] = ['autoAddToBackpack', 'autoAddToBackpackLabel', 'autoAddToBackpackText'].map(
    field,
  );
  if (!box || !label || !text) return;
  const hasSave = Boolean(saveEditorState.opened);
  box.disabled = !hasSave;
  box.checked &&= hasSave;
  label.classList.toggle('needs-save', !hasSave);
  setText(text, hasSave ? 'Auto-add to backpack' : 'Auto-add to backpack (load save first)');
  updateAddToBackpackButton();
}

/** Says on the button what it will do. It stays enabled: without a save it asks for one. */
export function updateAddToBackpackButton(): void {
  const [icon, text] = saveEditorState.opened ? ['📦', 'Add to Backpack'] : ['💾', 'Please Load a Save'];
  maybeById('addToBackpackBtnRoll')?.replaceChildren(`${icon} `, make('span', { text }));
}

/** Brings both controls in line with the save. */
export function updateSaveControls(): void {
  updateAutoAddToBackpackCheckbox();
  updateAddToBackpackButton();
}

export const classicSaveControls: SaveFollower = { opened: updateSaveControls, cleared: updateSaveControls };
