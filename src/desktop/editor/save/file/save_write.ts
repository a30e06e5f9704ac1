import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { all, byId, fieldText } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { errorText } from '../../../../shared/text';
import { showWriteStatus } from '../../shell/status_line';
import { saveInventory } from '../inventory/save_inventory';
import { downloadText, type Order, overwriteFile, writeNewFile } from './checked_write';
import { doubtsOfTab } from './doubts_of_tab';
import { askToWrite } from './file_pickers';
import { completePendingWrites, getYamlTextareaValue } from './save_buffer';
import { saveChanges, whileSaveBusy, writingUnderWay } from './save_busy';
import type { SaveFollower } from './save_events';
import { showFileNames } from './save_open';
import { saveEditorState } from './save_state';
import type { Outcome } from './save_writers';

const STATUS = 'save-encrypt-status';
const BACKUP_ADVICE =
  '⚠ IMPORTANT: We recommend backing up your save file before making any edits.\n\n' +
  'This will overwrite your existing save file. Are you sure you want to continue?';
const SAVE_GONE = '❌ The save was closed meanwhile, so nothing was written.';

/** A way to write the save to the disk. */
interface Way {
  /** What the buttons say while it is under way. */
  name: string;
  status: string;
  write(order: Order): Promise<Outcome>;
}

const NEW_FILE: Way = {
  name: 'Encrypting save file',
  status: '⏳ Encrypting save file...',
  write: writeNewFile,
};
const SAME_FILE: Way = {
  name: 'Overwriting save file',
  status: '⏳ Encrypting and overwriting save file...',
  write: overwriteFile,
};

/** One writing at a time. Other work locks no button, but is waited for: leaving a field may start it in mid-click. */
export const writeButtons: SaveFollower = {
  busy() {
    const name = writingUnderWay();
    for (const button of all<HTMLButtonElement>('#encrypt-save-btn, #overwrite-save-btn')) {
      button.disabled = name !== '';
      button.title = name && `⏳ Processing: ${name}`;
    }
  },
};

/** Encrypts the text for the account that the save belongs to, and writes it over the file it came from. */
async function overwriteExistingSave(): Promise<void> {
  const save = saveEditorState.opened;
  const question = { message: BACKUP_ADVICE, action: 'Overwrite', danger: true };
  if (!(await confirmAction(question))) return;
  if (save?.id && save.source.handle) await askToWrite(save.source.handle);
  if (saveEditorState.opened === save) await writeOut(SAME_FILE);
  else refuse(SAVE_GONE);
}

/** Writes the save that is open now, together with the changes of it that are under way. */
async function writeOut({ name, status, write }: Way): Promise<void> {
  const typedId = fieldText('save-steamid');
  const save = saveEditorState.opened;
  if (!typedId) return refuse('❌ Please enter your Steam ID or Epic ID first.');
  if (!save || !getYamlTextareaValue().trim()) return refuse('❌ No YAML content to encrypt.');
  showWriteStatus(STATUS, status, true);
  const work = async (): Promise<Outcome> => {
    const text = (await landedText()).trim();
    if (saveEditorState.opened !== save) return { message: SAVE_GONE, ok: false };
    const written = saveInventory.beginWriting();
    const outcome = await write({ text, typedId, save, doubts: doubts() });
    if (outcome.ok && saveEditorState.opened === save) written();
    return outcome;
  };
  try {
    const { message, ok, hint } = await whileSaveBusy(name, work, { isWriting: true });
    showFileNames();
    showWriteStatus(STATUS, message, ok, hint);
  } catch (error) {
    console.warn('[QELT] save not written:', error);
    refuse(`❌ Error: ${errorText(error)}`);
  }
}

/** The open save's text as the user means it: with what is held back, and what still waits for a service. */
async function landedText(): Promise<string> {
  await saveChanges.landed();
  completePendingWrites();
  return getYamlTextareaValue();
}

const doubts = () => doubtsOfTab('save-editor-tab', saveInventory);

function refuse(message: string): void {
  showWriteStatus(STATUS, message, false);
}

async function copySaveYamlToClipboard(): Promise<void> {
  const text = await landedText();
  if (!text.trim()) refuse('No YAML content to copy.');
  else if (await copyToClipboard(text)) showWriteStatus(STATUS, 'YAML copied to clipboard!', true);
  else refuse('The browser did not allow copying. Use "Download as YAML" instead.');
}

async function downloadYamlFile(): Promise<void> {
  const text = await landedText();
  const { opened } = saveEditorState;
  if (!text.trim() || !opened) {
    refuse('❌ No YAML content to download.');
    return;
  }
  const name = `${opened.source.file.name.replace(/\.(sav|ya?ml)$/i, '')}.yaml`;
  const { message, ok, hint } = downloadText({ name, text, save: opened, doubts: doubts() });
  showWriteStatus(STATUS, message, ok, hint);
}

/** Binds the buttons below the text. */
export function wireSaveWriting(): void {
  onPress(byId('encrypt-save-btn'), () => writeOut(NEW_FILE));
  onPress(byId('overwrite-save-btn'), overwriteExistingSave);
  onPress(byId('copy-yaml-btn'), () => void copySaveYamlToClipboard());
  onPress(byId('download-yaml-btn'), () => void downloadYamlFile());
}
