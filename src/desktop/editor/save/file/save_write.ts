import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { confirmAction } from '../../../../shared/dom/dialogs';
import { download } from '../../../../shared/dom/download';
import { all, byId, fieldText } from '../../../../shared/dom/elements';
import { errorText } from '../../../../shared/text';
import { inQeltFrame } from '../../shell/host_bridge';
import { showSaveStatus } from '../../shell/status_line';
import { parseYaml } from '../../yaml/yaml_document';
import { askToWrite } from './file_pickers';
import { fileOnDisk, writeSavBlob } from './host_files';
import { getYamlTextareaValue } from './save_buffer';
import { processName, whileSaveBusy } from './save_busy';
import { encryptSave } from './save_crypt';
import type { SaveFollower } from './save_events';
import { type OpenedSave, saveEditorState } from './save_state';
import { type Outcome, settle, type Writing, writeOver } from './save_writers';

const STATUS = 'save-encrypt-status';
const BACKUP_ADVICE =
  '⚠ IMPORTANT: We recommend backing up your save file before making any edits.\n\n' +
  'This will overwrite your existing save file. Are you sure you want to continue?';
const CHANGED_ON_DISK =
  '⚠ The file has changed since you opened it here. What the game saved since then will be lost.';

/** Text, account and file, taken together when the user asks: another save may be open soon after. */
interface Order {
  text: string;
  /** The account id in the field. */
  typedId: string;
  save: OpenedSave;
}

/** The name under which the encrypted form of a file is stored. */
function suggestedSaveName(opened: string): string {
  return /\.sav$/i.test(opened) ? opened : `${opened.replace(/\.[^.]*$/, '')}.sav`;
}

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
  await process(order, 'Encrypting save file', '⏳ Encrypting save file...', async () => {
    const { save, typedId } = order;
    const cancelled = { message: 'Save cancelled.', ok: false };
    const doubts = syntaxDoubts(order);
    if (save.id && typedId !== save.id)
      doubts.push(`⚠ The new file is for another account than the one the save was opened with: ${typedId}`);
    if (!(await isSure(doubts, 'Encrypt'))) return cancelled;
    const writing = await encrypted(order, typedId);
    const { bytes, name } = writing;
    if (!inQeltFrame()) {
      download(name, bytes);
      return { message: `✅ Save file encrypted and downloaded as "${name}"!`, ok: true };
    }
    const written = await writeSavBlob(bytes, name);
    if (written.canceled) return cancelled;
    if (!written.ok || !written.path) throw new Error(written.message || 'Failed to write encrypted save.');
    settle(writing, written.name || name, { path: written.path });
    return { message: `✅ Save file encrypted to "${written.path}"`, ok: true };
  });
}

/** Encrypts the text for the account that the save belongs to, and writes it over the file it came from. */
async function overwriteExistingSave(): Promise<void> {
  if (isBusy('overwrite')) return;
  const question = { message: BACKUP_ADVICE, action: 'Overwrite', danger: true };
  if (!(await confirmAction(question)) || isBusy('overwrite')) return;
  const order = readOrder();
  if (!order) return;
  await process(order, 'Overwriting save file', '⏳ Encrypting and overwriting save file...', async () => {
    const { handle } = order.save.source;
    if (handle && order.save.id) await askToWrite(handle);
    const doubts = [...(await fileDoubts(order)), ...syntaxDoubts(order)];
    if (!(await isSure(doubts, 'Overwrite'))) return { message: '❌ Save cancelled.', ok: false };
    return writeOver(await encrypted(order, order.save.id || order.typedId));
  });
}

/** Takes the order, or tells the user what is missing. */
function readOrder(): Order | undefined {
  const typedId = fieldText('save-steamid');
  const text = getYamlTextareaValue().trim();
  const save = saveEditorState.opened;
  if (!typedId) refuse('❌ Please enter your Steam ID or Epic ID first.');
  else if (!text || !save) refuse('❌ No YAML content to encrypt.');
  else return { text, typedId, save };
  return undefined;
}

/** Asks again when something speaks against writing the save. */
async function isSure(doubts: string[], action: string): Promise<boolean> {
  return !doubts.length || confirmAction({ message: doubts.join('\n\n'), action, danger: true });
}

function syntaxDoubts({ text }: Order): string[] {
  try {
    parseYaml(text);
    return [];
  } catch (error) {
    const [place] = errorText(error).split('\n');
    return [`⚠ The text is no valid YAML, and the game may refuse the save: ${place}`];
  }
}

async function fileDoubts({ save, typedId }: Order): Promise<string[]> {
  // A text export is not overwritten.
  if (!save.id) return [];
  const doubts: string[] = [];
  const now = await fileOnDisk(save.source);
  if (now && !isSame(new Uint8Array(await now.arrayBuffer()), save.bytes)) doubts.push(CHANGED_ON_DISK);
  if (typedId !== save.id)
    doubts.push(
      `⚠ The save stays encrypted for the account it was opened with: ${save.id}. ` +
        'For another account use "Encrypt Save File".',
    );
  return doubts;
}

const isSame = (a: Uint8Array, b: Uint8Array) =>
  a.length === b.length && a.every((byte, at) => byte === b[at]);

async function encrypted({ text, save }: Order, id: string): Promise<Writing> {
  const reply = await encryptSave(text, id);
  if (!reply.ok) throw new Error(reply.message);
  if (!reply.bytes.length) throw new Error('Encrypted data is empty. Please try again.');
  return { bytes: reply.bytes, id, save, name: suggestedSaveName(save.source.file.name) };
}

async function process(
  { save, text }: Order,
  name: string,
  status: string,
  work: () => Promise<Outcome>,
): Promise<void> {
  showSaveStatus(STATUS, status, true);
  try {
    const { message, ok } = await whileSaveBusy(name, work);
    if (ok) save.storedText = text;
    showSaveStatus(STATUS, message, ok);
  } catch (error) {
    console.warn('[QELT] save not written:', error);
    refuse(`❌ Error: ${errorText(error)}`);
  }
}

function isBusy(action: 'encrypt' | 'overwrite'): boolean {
  if (saveEditorState.isProcessing) {
    refuse(
      `❌ Cannot ${action} while a process is running. Please wait for the current operation to complete.`,
    );
  }
  return saveEditorState.isProcessing;
}

function refuse(message: string): void {
  showSaveStatus(STATUS, message, false);
}

async function copySaveYamlToClipboard(): Promise<void> {
  const text = getYamlTextareaValue();
  if (!text.trim()) refuse('No YAML content to copy.');
  else if (await copyToClipboard(text)) showSaveStatus(STATUS, 'YAML copied to clipboard!', true);
  else refuse('The browser did not allow copying. Use "Download as YAML" instead.');
}

function downloadYamlFile(): void {
  const text = getYamlTextareaValue();
  const { opened } = saveEditorState;
  if (!text.trim() || !opened) {
    refuse('❌ No YAML content to download.');
    return;
  }
  const name = `${opened.source.file.name.replace(/\.(sav|ya?ml)$/i, '')}.yaml`;
  download(name, text, 'text/yaml');
  opened.storedText = text.trim();
  showSaveStatus(STATUS, `✅ YAML file downloaded as "${name}"!`, true);
}

/** Binds the buttons below the text. */
export function wireSaveWriting(): void {
  byId('encrypt-save-btn').addEventListener('click', () => void encryptSaveFile());
  byId('overwrite-save-btn').addEventListener('click', () => void overwriteExistingSave());
  byId('copy-yaml-btn').addEventListener('click', () => void copySaveYamlToClipboard());
  byId('download-yaml-btn').addEventListener('click', downloadYamlFile);
}
