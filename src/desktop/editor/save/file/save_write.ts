import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { download } from '../../../../shared/dom/download';
import { all, byId, fieldText } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { errorText } from '../../../../shared/text';
import { showSaveStatus } from '../../shell/status_line';
import { reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { withLineEnd } from '../../yaml/line_ends';
import { type Order, overwriteFile, writeNewFile } from './checked_write';
import { completePendingWrites, getYamlTextareaValue } from './save_buffer';
import { changesLanded, processName, whileSaveBusy } from './save_busy';
import type { SaveFollower } from './save_events';
import { showFileNames } from './save_open';
import { saveEditorState } from './save_state';
import type { Outcome } from './save_writers';

const STATUS = 'save-encrypt-status';
const BACKUP_ADVICE =
  '⚠ IMPORTANT: We recommend backing up your save file before making any edits.\n\n' +
  'This will overwrite your existing save file. Are you sure you want to continue?';
const BUSY = {
  encrypt: '❌ Cannot encrypt while a process is running. Please wait for the current operation to complete.',
  overwrite:
    '❌ Cannot overwrite while a process is running. Please wait for the current operation to complete.',
};

/** Nothing is written while a long operation runs; the buttons say which one. */
export const writeButtons: SaveFollower = {
  busy(isBusy) {
    for (const button of all<HTMLButtonElement>('#encrypt-save-btn, #overwrite-save-btn')) {
      button.disabled = isBusy;
      button.title = isBusy ? `⏳ Processing: ${processName()}` : '';
    }
  },
};

/** Encrypts the text into a new file, for the account in the field. */
async function encryptSaveFile(): Promise<void> {
  if (isBusy('encrypt')) return;
  const order = readOrder();
  if (!order) return;
  await process(order, 'Encrypting save file', '⏳ Encrypting save file...', writeNewFile);
}

/** Encrypts the text for the account that the save belongs to, and writes it over the file it came from. */
async function overwriteExistingSave(): Promise<void> {
  if (isBusy('overwrite')) return;
  const question = { message: BACKUP_ADVICE, action: 'Overwrite', danger: true };
  if (!(await confirmAction(question)) || isBusy('overwrite')) return;
  const order = readOrder();
  if (!order) return;
  await process(order, 'Overwriting save file', '⏳ Encrypting and overwriting save file...', overwriteFile);
}

function currentText(): string {
  completePendingWrites();
  return getYamlTextareaValue();
}

/** Takes the order, or tells the user what is missing. */
function readOrder(): Order | undefined {
  const typedId = fieldText('save-steamid');
  const text = currentText().trim();
  const save = saveEditorState.opened;
  if (!typedId) refuse('❌ Please enter your Steam ID or Epic ID first.');
  else if (!text || !save) refuse('❌ No YAML content to encrypt.');
  else return { text, typedId, save };
  return undefined;
}

async function process(
  order: Order,
  name: string,
  status: string,
  write: (order: Order) => Promise<Outcome>,
): Promise<void> {
  showSaveStatus(STATUS, status, true);
  try {
    const { message, ok } = await whileSaveBusy(name, () => write(order));
    showFileNames();
    showSaveStatus(STATUS, message, ok);
  } catch (error) {
    console.warn('[QELT] save not written:', error);
    refuse(`❌ Error: ${errorText(error)}`);
  }
}

function isBusy(action: keyof typeof BUSY): boolean {
  if (saveEditorState.isProcessing) refuse(BUSY[action]);
  return saveEditorState.isProcessing;
}

function refuse(message: string): void {
  showSaveStatus(STATUS, message, false);
}

async function copySaveYamlToClipboard(): Promise<void> {
  await changesLanded();
  const text = currentText();
  if (!text.trim()) refuse('No YAML content to copy.');
  else if (await copyToClipboard(text)) showSaveStatus(STATUS, 'YAML copied to clipboard!', true);
  else refuse('The browser did not allow copying. Use "Download as YAML" instead.');
}

async function downloadYamlFile(): Promise<void> {
  await changesLanded();
  const text = currentText();
  const { opened } = saveEditorState;
  if (!text.trim() || !opened) {
    refuse('❌ No YAML content to download.');
    return;
  }
  const name = `${opened.source.file.name.replace(/\.(sav|ya?ml)$/i, '')}.yaml`;
  download(name, withLineEnd(text, opened.lineEnd), 'text/yaml');
  opened.storedText = text.trim();
  reportUnwrittenEdits();
  showSaveStatus(STATUS, `✅ YAML file downloaded as "${name}"!`, true);
}

/** Binds the buttons below the text. */
export function wireSaveWriting(): void {
  onPress(byId('encrypt-save-btn'), () => void encryptSaveFile());
  onPress(byId('overwrite-save-btn'), () => void overwriteExistingSave());
  onPress(byId('copy-yaml-btn'), () => void copySaveYamlToClipboard());
  onPress(byId('download-yaml-btn'), () => void downloadYamlFile());
}
