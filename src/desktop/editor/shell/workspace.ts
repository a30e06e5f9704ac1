import { byId } from '../../../shared/dom/elements';
import { publish } from '../../../shared/publish';
import { saveDocument, yamlEditor } from '../save/file/save_buffer';
import { dropSaveOperations } from '../save/file/save_busy';
import { tellSaveFollowers } from '../save/file/save_events';
import { decryptSaveFile, dropOpening } from '../save/file/save_open';
import { saveEditorState } from '../save/file/save_state';
import { showSaveStatus } from './status_line';
import { reportUnwrittenEdits } from './unwritten_edits';

/** Closes the open save. The account id and the remembered file stay. */
export async function clearSaveEditorWorkspace(): Promise<void> {
  dropOpening();
  dropSaveOperations();
  Object.assign(saveEditorState, { opened: null, chosen: null });
  yamlEditor().open('');
  saveDocument.showNames();
  for (const id of ['save-yaml-content', 'overwrite-save-btn', 'overwrite-save-note']) byId(id).hidden = true;
  showSaveStatus('save-decrypt-status', '', true);
  reportUnwrittenEdits();
  await tellSaveFollowers((follower) => follower.cleared?.());
}

/** Other documents open a save and clear the save tab by these names. */
export function publishWorkspace(): void {
  publish({ decryptSaveFile, clearSaveEditorWorkspace });
}
