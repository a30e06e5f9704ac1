import { confirmAction } from '../../../../shared/dom/dialogs';
import { equalBytes } from '../../../../shared/platform/bytes';
import { inQeltFrame } from '../../shell/host_bridge';
import { reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { withLineEnd } from '../../yaml/line_ends';
import { readMeaning } from '../../yaml/yaml_meaning';
import { handOut } from './hand_out';
import { lookAtFile } from './host_files';
import { applyDetectedSteamId, folderDoubts, steamIdFromSavePath } from './platform_id';
import { decryptSave, encryptSave } from './save_crypt';
import { isMoved, type OpenedSave, type SaveFile, saveEditorState, type Writing } from './save_state';
import {
  CANCELLED,
  downloaded,
  handOutEncrypted,
  type Outcome,
  storeThroughHost,
  writeOver,
} from './save_writers';

// The way of a text to the disk, for saves and profiles alike: encrypt it, have the result decrypted again,
// look at the file that is to be replaced, ask about whatever is in doubt, and only then write.
// All operations throw when the service or the host fails.

const PROFILE_DOWNLOAD = 'profile_encrypted.sav';
const CHANGED_ON_DISK =
  '⚠ The file has changed since you opened it here. What the game saved since then is lost once the new file takes ' +
  'its place.';
const NOT_COMPARED =
  '⚠ The file could not be read again. If the game has saved since you opened it here, that is lost once the new file ' +
  'takes its place.';

/** Nobody puts a download in its place, plays and is back here sooner (ms). */
const SHORTEST_GAME = 10 * 60_000;

const OTHER_CONTENT =
  '⚠ The new file does not hold the text that stands here: decrypted again, it says something else, so the save would ' +
  'lose data. Cancel and try again.';

/** Text, account and file, taken together when the user asks: another save may be open soon after. */
export interface Order {
  /** Without blank ends. */
  text: string;
  /** The account id in the field. */
  typedId: string;
  save: OpenedSave;
  /** What speaks against writing the text as it stands. */
  doubts?: readonly string[];
}

/** The new file for the account in the field; nothing when the user gives up over a doubt. */
async function checkedNewFile(order: Order): Promise<Writing | undefined> {
  const { save, typedId } = order;
  const { writing, doubts } = await encrypted(order, typedId);
  if (save.id && typedId !== save.id)
    doubts.push(`⚠ The new file is for another account than the one the save was opened with: ${typedId}`);
  // The new file may take the place of the opened one, also after a backup of it.
  const places = isMoved(save) ? [save.source, save.origin] : [save.source];
  return (await mayReplace(places, save, doubts, 'Encrypt')) ? writing : undefined;
}

/** Encrypts a profile's text into a download, also inside a host. */
export async function downloadProfileFile(order: Order): Promise<Outcome> {
  const writing = await checkedNewFile(order);
  if (!writing || !(await handOutEncrypted({ ...writing, name: PROFILE_DOWNLOAD }))) return CANCELLED;
  return noted(order, downloaded(`✅ Profile file encrypted and downloaded as "${PROFILE_DOWNLOAD}"!`));
}

/** Encrypts a text into a new file, for the account in the field. */
export async function writeNewFile(order: Order): Promise<Outcome> {
  const cancelled = { message: 'Save cancelled.', ok: false };
  const writing = await checkedNewFile(order);
  if (!writing) return cancelled;
  const { name, save } = writing;
  const asDownload = downloaded(`✅ Save file encrypted and downloaded as "${name}"!`);
  if (!inQeltFrame()) return (await handOutEncrypted(writing)) ? noted(order, asDownload) : cancelled;
  const written = await storeThroughHost(writing);
  if (written.canceled) return cancelled;
  if (!written.ok || !written.path) throw new Error(written.message || 'Failed to write encrypted save.');
  const stored = { message: `✅ Save file encrypted to "${written.path}"`, ok: true };
  const told = written.downloaded ? asDownload : stored;
  const outcome = save.source.path === written.path ? await forOwnerOfFolder(order, told) : told;
  return noted(order, outcome, [save.origin.path, saveEditorState.chosen?.path].includes(written.path));
}

/** Only once a new file is written is it known whose folder the user has chosen for it. */
async function forOwnerOfFolder(order: Order, outcome: Outcome): Promise<Outcome> {
  const { id, source } = order.save;
  const doubts = folderDoubts(source.path, id);
  if (!outcome.ok || !doubts.length) return outcome;
  const message = doubts.join('');
  const question = { message, action: 'Encrypt it for this folder', otherwise: 'Leave it' };
  if (!(await confirmAction(question))) return { message, ok: false };
  const { writing, doubts: further } = await encrypted(order, steamIdFromSavePath(source.path));
  if (!(await isSure(further, 'Overwrite'))) return { message, ok: false };
  applyDetectedSteamId(writing.id);
  return writeOver(writing);
}

/** Encrypts a text for the account that its file belongs to, and writes it over that file. */
export async function overwriteFile(order: Order): Promise<Outcome> {
  const { save, typedId } = order;
  const { writing, doubts } = await encrypted(order, save.id || typedId);
  if (save.id && typedId !== save.id)
    doubts.push(
      `⚠ The save stays encrypted for the account it was opened with: ${save.id}. ` +
        'For another account use "Encrypt Save File".',
    );
  const { path } = save.source;
  if (save.id) doubts.push(...folderDoubts(path, save.id));
  if (!(await mayReplace([save.source], save, doubts, 'Overwrite'))) return CANCELLED;
  const outcome = await writeOver(writing);
  return noted(order, save.source.path === path ? outcome : await forOwnerOfFolder(order, outcome));
}

/** A copy beside the save's own file leaves that without the edits. */
function noted({ save, text }: Order, outcome: Outcome, isOwnFile = true): Outcome {
  if (outcome.ok && isOwnFile) save.storedText = text;
  reportUnwrittenEdits();
  return outcome;
}

/** The encrypted file, and what speaks against it. */
async function encrypted(
  { text, save, doubts: known = [] }: Order,
  id: string,
): Promise<{ writing: Writing; doubts: string[] }> {
  const reply = await encryptSave(withLineEnd(text, save.lineEnd), id, save.source.kind);
  if (!reply.ok) throw new Error(reply.message);
  const { bytes } = reply;
  if (!bytes.length) throw new Error('Encrypted data is empty. Please try again.');
  const doubts = [...known, ...invalidYaml(text), ...(await contentDoubts(text, bytes, id, save))];
  return { writing: { bytes, id, save, name: suggestedSaveName(save.source.file.name) }, doubts };
}

/** Hands out a text as it stands, and says when something is wrong with it. */
export async function downloadText({
  name,
  text,
  save,
  doubts: known = [],
}: Pick<Order, 'text' | 'save' | 'doubts'> & { name: string }): Promise<Outcome> {
  const bytes = new TextEncoder().encode(withLineEnd(text, save.lineEnd));
  if (!(await handOut(name, bytes, 'text/yaml'))) return CANCELLED;
  // What was opened as a text is kept by one. An encrypted file still lacks the edits.
  if (!save.id) save.storedText = text.trim();
  reportUnwrittenEdits();
  const doubts = [...known, ...invalidYaml(text)];
  if (!doubts.length) return { message: `✅ YAML file downloaded as "${name}"!`, ok: true };
  return {
    message: `⚠ YAML file downloaded as "${name}", as it stands here.`,
    ok: false,
    hint: doubts.join('\n'),
  };
}

/** What keeps the game from reading a text at all. */
function invalidYaml(text: string): string[] {
  const read = readMeaning(text);
  return read.ok ? [] : [`⚠ The text is no valid YAML, and the game may refuse the save: ${read.message}`];
}

/** A reply may be cut off, or belong to an older request, so the new file is decrypted and compared. */
async function contentDoubts(
  text: string,
  bytes: Uint8Array,
  id: string,
  save: OpenedSave,
): Promise<string[]> {
  const proof = await decryptSave(bytes, id, save.source.kind);
  if (!proof.ok || !proof.text.trim())
    return [
      '⚠ The service could not decrypt the new file again, so the game may not read it either: ' +
        (proof.ok ? 'It came back empty.' : proof.message),
    ];
  const written = withLineEnd(proof.text, '\n').trim();
  if (written === text) return [];
  // The service may spell a document in another way than the page.
  const options = { roundsNumbers: proof.cameAsRecord };
  const [wanted, found] = [readMeaning(text, options), readMeaning(written, options)];
  return wanted.ok && found.ok && wanted.meaning === found.meaning ? [] : [OTHER_CONTENT];
}

/** The name under which the encrypted form of a file is stored. */
function suggestedSaveName(opened: string): string {
  return /\.sav$/i.test(opened) ? opened : `${opened.replace(/\.[^.]*$/, '')}.sav`;
}

/** Asks about all doubts before a new file takes the place of others, by the page's hand or the user's. */
async function mayReplace(
  places: readonly SaveFile[],
  save: OpenedSave,
  doubts: string[],
  action: string,
): Promise<boolean> {
  const losses = await lossesAt(places, save);
  if (!(await isSure([...losses, ...doubts], action))) return false;
  // The game may have saved while a question about something else stood open.
  const lookAgain = doubts.length > 0 && losses.length === 0;
  return !lookAgain || isSure(await lossesAt(places, save), action);
}

async function lossesAt(places: readonly SaveFile[], save: OpenedSave): Promise<string[]> {
  const losses = new Set<string>();
  // A host remembers one file at a time.
  for (const place of places) losses.add(await lossAt(place, save));
  return [...losses].filter(Boolean);
}

/** What would be lost with the file that lies there; empty when that is nothing. */
async function lossAt(place: SaveFile, { id, known, downloadedAt }: OpenedSave): Promise<string> {
  // A text export is not overwritten.
  if (!id) return '';
  const found = await lookAtFile(place);
  if (found.state === 'gone') return '';
  if (found.state === 'read')
    return known.some((bytes) => equalBytes(bytes, found.bytes)) ? '' : CHANGED_ON_DISK;
  if (!found.hasChanged) return NOT_COMPARED;
  // Whoever has got a download was told to put it there, but may have played since.
  if (!downloadedAt) return CHANGED_ON_DISK;
  return Date.now() - downloadedAt < SHORTEST_GAME ? '' : NOT_COMPARED;
}

async function isSure(doubts: string[], action: string): Promise<boolean> {
  return (
    !doubts.length || confirmAction({ message: doubts.join('\n\n'), action, danger: true, careful: true })
  );
}
