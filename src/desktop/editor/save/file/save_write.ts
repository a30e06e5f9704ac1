import { isPcPath } from '../../../../bridges/phone_bridge';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { all, byId } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { saveInventory } from '../inventory/save_inventory';
import { overwriteFile, writeNewFile } from './checked_write';
import { askToWrite } from './file_pickers';
import { saveDocument } from './save_buffer';
import { whileSaveBusy, writingUnderWay } from './save_busy';
import type { SaveFollower } from './save_events';
import { isMoved, type OpenedSave, type SaveFile, saveEditorState } from './save_state';
import { FILE_GONE, tellWriting, type Way, type WritingTab, wireTextExport, writeOut } from './write_out';

const BACKUP_ADVICE =
  '⚠ IMPORTANT: We recommend backing up your save file before making any edits.\n\n' +
  'This will overwrite your existing save file. Are you sure you want to continue?';

/** A running game saves its character as it remembers it, whatever the file holds by then. */
const CLOSE_GAME =
  '\n\n⚠ Close the game first if it has this character loaded: it would save over your changes.';

const tab: WritingTab = {
  document: saveDocument,
  inventory: saveInventory,
  words: {
    copied: 'YAML copied to clipboard!',
    notCopied: 'The browser did not allow copying. Use "Download as YAML" instead.',
  },
  exportName: ({ source }) => `${source.file.name.replace(/\.(sav|ya?ml)$/i, '')}.yaml`,
};

const NEW_FILE: Way = {
  status: '⏳ Encrypting save file...',
  write: writeNewFile,
  whileBusy: (work) => whileSaveBusy('Encrypting save file', work, { isWriting: true }),
};
const SAME_FILE: Way = {
  status: '⏳ Encrypting and overwriting save file...',
  write: overwriteFile,
  whileBusy: (work) => whileSaveBusy('Overwriting save file', work, { isWriting: true }),
};

/** One writing at a time. Other work locks no button, but is waited for: leaving a field may start it in mid-click. */
export const writeButtons: SaveFollower = {
  changed: () => byId('save-encrypt-status').classList.add('past'),
  busy() {
    const name = writingUnderWay();
    for (const button of all<HTMLButtonElement>('#encrypt-save-btn, #overwrite-save-btn')) {
      button.disabled = name !== '';
      button.title = name && `⏳ Processing: ${name}`;
    }
  },
};

/** What the user knows a file by. Phones have names of their own for where a file lies. */
const nameOf = ({ path, file }: SaveFile) => (isPcPath(path) ? path : file.name);

/** Names the file that is overwritten: after a backup that is the backup. */
function placeOf(save: OpenedSave): string {
  const { id, source, origin } = save;
  // Where a text export goes, the user is yet to be asked.
  if (!id || !(source.path || source.handle)) return '';
  const file = `\n\nFile: ${nameOf(source)}`;
  return isMoved(save) ? `${file}\n⚠ This is not the file that you opened: ${nameOf(origin)}` : file;
}

/** Encrypts the text for the account that the save belongs to, and writes it over the file it came from. */
async function overwriteExistingSave(): Promise<void> {
  const save = saveEditorState.opened;
  const message = BACKUP_ADVICE + CLOSE_GAME + (save ? placeOf(save) : '');
  if (!(await confirmAction({ message, action: 'Overwrite', danger: true }))) return;
  if (save?.id && save.source.handle) await askToWrite(save.source.handle);
  if (saveEditorState.opened === save) await writeOut(tab, SAME_FILE);
  else tellWriting('save', FILE_GONE, false);
}

/** Binds the buttons below the text. */
export function wireSaveWriting(): void {
  onPress(byId('encrypt-save-btn'), () => writeOut(tab, NEW_FILE));
  onPress(byId('overwrite-save-btn'), overwriteExistingSave);
  wireTextExport(tab, { copy: 'copy-yaml-btn', download: 'download-yaml-btn' });
}
