import { showMessage } from '../../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../../shared/dom/elements';
import { leadTo, watchHands } from '../../../../shared/dom/focus';
import { shorten } from '../../../../shared/text';
import { removeNotification, showNotification } from '../../shell/notifications';
import { rememberSteamId } from '../../shell/prefs';
import { switchTab } from '../../shell/tabs';
import { ID_ERROR, Opening } from './opening';
import { applyDetectedSteamId, steamIdFromSavePath } from './platform_id';
import { isWrongId } from './read_file';
import { saveDocument, yamlEditor } from './save_buffer';
import { tellSaveFollowers } from './save_events';
import type { SaveFile } from './save_state';

const TOAST = 'save-load-indicator';
const SAVE_TAB = 'save-editor-tab';
const NO_ID = 'Please enter your Steam ID or Epic ID to decrypt .sav files.';

/** Whether the user has done nothing since the opening began. */
let isWaiting = () => true;

const saveOpening = new Opening({
  document: saveDocument,
  types: {
    description: 'Bl4 Save / YAML / Text',
    accept: {
      'application/octet-stream': ['.sav'],
      'text/yaml': ['.yaml', '.yml'],
      'application/x-yaml': ['.yaml', '.yml'],
      'text/plain': ['.txt'],
    },
  },
  textExports: /(^|\.)(yaml|yml|txt)$/i,
  words: {
    request: 'Please select a .sav, .yaml, or .txt file first.',
    reading: '⏳ Loading file...',
    read: '✅ File loaded successfully!',
    decrypting: '⏳ Decrypting save file...',
    decrypted: '✅ Save file decrypted successfully!',
    hint:
      '⚠ Save files with many items may take a long time to parse and the page may display as unresponsive. ' +
      'Please wait and be patient.',
  },
  accountFor(source, isEncrypted) {
    if (!isEncrypted) return '';
    const id = accountIdFor(source);
    if (id) return id;
    saveOpening.refuse(`❌ ${NO_ID}`, NO_ID);
    showIdField();
    return undefined;
  },
  show(text, doc) {
    yamlEditor().open(text, doc);
    for (const id of ['overwrite-save-btn', 'overwrite-save-note']) byId(id).hidden = false;
    return tellSaveFollowers((follower) => follower.opened?.(text));
  },
  begun() {
    isWaiting = watchHands();
    showNotification('Loading save…', 'info', { replaceId: TOAST, durationMs: 0 });
  },
  dropped: () => removeNotification(TOAST),
  // A save can be asked for in a builder, where nobody sees the status line.
  refused(reason, message) {
    const options = { replaceId: TOAST, durationMs: 8000 };
    showNotification(`Save failed: ${shorten(reason, 120)}`, 'error', options);
    if (!isWrongId(message)) return;
    // Closing the message gives the focus back to the field.
    if (isWaiting()) showIdField();
    showMessage(reason, ID_ERROR);
  },
  done({ file }) {
    const name = file.name.replace(/[\\/]/g, '');
    const options = { replaceId: TOAST, durationMs: 5000 };
    showNotification(`Save loaded · ${shorten(name, 44)}`, 'success', options);
  },
});

/** Opens the chosen save as it is on the disk now, or asks for one. */
export const decryptSaveFile = () => saveOpening.openChosen();

/** Drops an opening that is under way. */
export const dropOpening = () => saveOpening.drop();

/** Binds everything that opens a save. */
export const wireSaveOpening = () => saveOpening.wire(decryptSaveFile);

/** The id in the field, else the one in the file's folders, which the field then shows. */
function accountIdFor({ path }: SaveFile): string {
  const id = fieldText('save-steamid') || applyDetectedSteamId(steamIdFromSavePath(path));
  rememberSteamId(id);
  return id;
}

/** Leads to the field that the next step needs. */
function showIdField(): void {
  if (!byId(SAVE_TAB).classList.contains('active')) switchTab(SAVE_TAB);
  leadTo(byId('save-steamid'));
}
