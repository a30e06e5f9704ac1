import { confirmAction } from '../../../../shared/dom/dialogs';
import { download } from '../../../../shared/dom/download';
import { inQeltFrame } from '../../shell/host_bridge';
import { reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { tryParse } from '../../yaml/kept_parse';
import { withLineEnd } from '../../yaml/line_ends';
import { askToWrite } from './file_pickers';
import { fileOnDisk, watchOpenings, writeSavBlob } from './host_files';
import { decryptSave, encryptSave } from './save_crypt';
import type { OpenedSave, Writing } from './save_state';
import { CANCELLED, type Outcome, settle, writeOver } from './save_writers';

// The way of a text to the disk, for saves and profiles alike: encrypt it, have the result decrypted again,
// look at the file that is to be replaced, ask about whatever is in doubt, and only then write.
// All operations throw when the service or the host fails.

const PROFILE_DOWNLOAD = 'profile_encrypted.sav';
const CHANGED_ON_DISK =
  '⚠ The file has changed since you opened it here. What the game saved since then will be lost.';
const NOT_COMPARED =
  '⚠ The file could not be read again. If the game has saved since you opened it here, that will be lost.';

/** Text, account and file, taken together when the user asks: another save may be open soon after. */
export interface Order {
  /** Without blank ends. */
  text: string;
  /** The account id in the field. */
  typedId: string;
  save: OpenedSave;
}

/** The new file for the account in the field; nothing when the user gives up over a doubt. */
async function checkedNewFile(order: Order): Promise<Writing | undefined> {
  const { save, typedId } = order;
  const { writing, doubts } = await encrypted(order, typedId);
  if (save.id && typedId !== save.id)
    doubts.push(`⚠ The new file is for another account than the one the save was opened with: ${typedId}`);
  return (await isSure(doubts, 'Encrypt')) ? writing : undefined;
}

/** Encrypts a profile's text into a download, also inside a host. */
export async function downloadProfileFile(order: Order): Promise<Outcome> {
  const writing = await checkedNewFile(order);
  if (!writing) return CANCELLED;
  download(PROFILE_DOWNLOAD, writing.bytes);
  return noted(order, {
    message: `✅ Profile file encrypted and downloaded as "${PROFILE_DOWNLOAD}"!`,
    ok: true,
  });
}

/** Encrypts a text into a new file, for the account in the field. */
export async function writeNewFile(order: Order): Promise<Outcome> {
  const cancelled = { message: 'Save cancelled.', ok: false };
  const writing = await checkedNewFile(order);
  if (!writing) return cancelled;
  const { bytes, name } = writing;
  if (!inQeltFrame()) {
    download(name, bytes);
    return noted(order, { message: `✅ Save file encrypted and downloaded as "${name}"!`, ok: true });
  }
  const written = await writeSavBlob(writing);
  if (written.canceled) return cancelled;
  if (!written.ok || !written.path) throw new Error(written.message || 'Failed to write encrypted save.');
  settle(writing, written.name || name, { path: written.path });
  return noted(order, { message: `✅ Save file encrypted to "${written.path}"`, ok: true });
}

/** Encrypts a text for the account that its file belongs to, and writes it over that file. */
export async function overwriteFile(order: Order): Promise<Outcome> {
  const { save, typedId } = order;
  if (save.source.handle && save.id) await askToWrite(save.source.handle);
  const { writing, doubts } = await encrypted(order, save.id || typedId);
  if (save.id && typedId !== save.id)
    doubts.push(
      `⚠ The save stays encrypted for the account it was opened with: ${save.id}. ` +
        'For another account use "Encrypt Save File".',
    );
  const aboutFile = await fileDoubts(save);
  if (!(await isSure([...aboutFile, ...doubts], 'Overwrite'))) return CANCELLED;
  // The game may have saved while a question about something else stood open.
  const lookAgain = doubts.length > 0 && aboutFile.length === 0;
  if (lookAgain && !(await isSure(await fileDoubts(save), 'Overwrite'))) return CANCELLED;
  return noted(order, await writeOver(writing));
}

function noted({ save, text }: Order, outcome: Outcome): Outcome {
  if (outcome.ok) save.storedText = text;
  reportUnwrittenEdits();
  return outcome;
}

/** The encrypted file, and what speaks against it. */
async function encrypted({ text, save }: Order, id: string): Promise<{ writing: Writing; doubts: string[] }> {
  const overtaken = watchOpenings(save.source.kind);
  const reply = await encryptSave(withLineEnd(text, save.lineEnd), id, save.source.kind);
  if (!reply.ok) throw new Error(reply.message);
  const { bytes } = reply;
  if (!bytes.length) throw new Error('Encrypted data is empty. Please try again.');
  const doubts: string[] = [];
  const parsed = tryParse(text);
  if (!parsed.ok)
    doubts.push(`⚠ The text is no valid YAML, and the game may refuse the save: ${parsed.message}`);
  const proof = await decryptSave(bytes, id, save.source.kind);
  if (!proof.ok || !proof.text.trim())
    doubts.push(
      '⚠ The service could not decrypt the new file again, so the game may not read it either: ' +
        (proof.ok ? 'It came back empty.' : proof.message),
    );
  return { writing: { bytes, id, save, name: suggestedSaveName(save.source.file.name), overtaken }, doubts };
}

/** The name under which the encrypted form of a file is stored. */
function suggestedSaveName(opened: string): string {
  return /\.sav$/i.test(opened) ? opened : `${opened.replace(/\.[^.]*$/, '')}.sav`;
}

async function fileDoubts({ id, source, bytes }: OpenedSave): Promise<string[]> {
  // A text export is not overwritten.
  if (!id) return [];
  const file = await fileOnDisk(source);
  if (!file) return [NOT_COMPARED];
  try {
    const now = new Uint8Array(await file.arrayBuffer());
    return now.length === bytes.length && now.every((byte, at) => byte === bytes[at])
      ? []
      : [CHANGED_ON_DISK];
  } catch (error) {
    return [(error as Error).name === 'NotReadableError' ? CHANGED_ON_DISK : NOT_COMPARED];
  }
}

async function isSure(doubts: string[], action: string): Promise<boolean> {
  return (
    !doubts.length || confirmAction({ message: doubts.join('\n\n'), action, danger: true, careful: true })
  );
}
