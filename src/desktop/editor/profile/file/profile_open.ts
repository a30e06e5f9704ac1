import { confirmAction } from '../../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { setText } from '../../../../shared/dom/status_text';
import { errorText } from '../../../../shared/text';
import { type FileType, isCancel } from '../../save/file/file_pickers';
import { askHostForFile, fileOnDisk } from '../../save/file/host_files';
import { applyDetectedSteamId, steamIdFromSavePath } from '../../save/file/platform_id';
import { failedOpening, pickFile, readSave, WAITING, wireFileChoice } from '../../save/file/read_file';
import { type SaveFile, saveEditorState } from '../../save/file/save_state';
import { rememberSteamId } from '../../shell/prefs';
import { showSaveStatus } from '../../shell/status_line';
import { refusalOf, tryParse } from '../../yaml/kept_parse';
import { lineEndOf, withLineEnd } from '../../yaml/line_ends';
import { writeYaml } from '../../yaml/yaml_document';
import { refusalOfProfile } from '../profile_data';
import {
  getProfileYamlEditorValue,
  hasUnwrittenProfileEdits,
  profileChanges,
  profileState,
  replaceProfile,
} from './profile_buffer';

const STATUS = 'profile-decrypt-status';

const PROFILE_FILES: FileType = {
  description: 'Bl4 Profile File',
  accept: {
    'application/octet-stream': ['.sav'],
    'text/yaml': ['.yaml', '.yml'],
    'application/x-yaml': ['.yaml', '.yml'],
  },
};

/** Counts openings: only the newest one may still change the page. */
let newest = 0;
/** A file was chosen before there was an account id. */
let isWaitingForId = false;

const refuse = (message: string) => showSaveStatus(STATUS, message, false);

/** Opens the chosen file as it is on the disk now, or asks for one. */
export async function decryptProfileFile(): Promise<void> {
  const { chosen } = profileState;
  if (!accountId(chosen)) return refuse('❌ Please enter your Steam ID or Epic ID first.');
  await openFrom(async () =>
    chosen
      ? { ...chosen, file: (await fileOnDisk(chosen)) ?? chosen.file }
      : pickFile('profile', PROFILE_FILES, 'Please select a profile.sav or .yaml file first.'),
  );
}

/** Closes the open profile without a question. The account id and the remembered file stay. */
export function clearProfileEditorWorkspace(): void {
  newest++;
  choose(null);
  replaceProfile(null);
  showSaveStatus(STATUS, '', true);
}

/** Binds everything that opens a profile. */
export function wireProfileOpening(): void {
  wireFileChoice('profile', openFrom);
  onPress(byId('decrypt-profile-btn'), () => void decryptProfileFile());
  onPress(
    byId('profile-reopen-last-btn'),
    () => void openFrom(() => askHostForFile('reopenFile', 'profile')),
  );
  byId('profile-steamid').addEventListener('change', () => {
    rememberSteamId(fieldText('profile-steamid'));
    if (isWaitingForId) void decryptProfileFile();
  });
}

async function openFrom(pick: () => Promise<SaveFile | null>): Promise<void> {
  try {
    const source = await pick();
    if (source) await openProfile(source);
  } catch (error) {
    if (!isCancel(error)) refuse(`❌ ${errorText(error)}`);
  }
}

function choose(source: SaveFile | null): void {
  profileState.chosen = source;
  isWaitingForId = false;
  setText(byId('profile-file-name-text'), source?.file.name ?? '');
  byId('profile-file-selected-name').hidden = !source;
}

/** The id in the field, else the one in the folders of the profile or of the open save. */
function accountId(source: SaveFile | null): string {
  const path = source?.path || saveEditorState.opened?.source.path || '';
  return fieldText('profile-steamid') || applyDetectedSteamId(steamIdFromSavePath(path));
}

/** Every failure ends in the status line and leaves the open profile alone. */
async function openProfile(source: SaveFile): Promise<void> {
  if (!(await mayReplaceText())) return showSaveStatus(STATUS, '', true);
  const givenUp = getProfileYamlEditorValue();
  choose(source);
  const account = accountId(source);
  isWaitingForId = !account;
  if (!account)
    return refuse('⚠️ Please enter your Steam ID or Epic ID first, then the file will auto-decrypt.');
  rememberSteamId(account);
  const id = /\.ya?ml$/i.test(source.file.name) ? '' : account;
  const opening = ++newest;
  showSaveStatus(STATUS, id ? '⏳ Decrypting profile file...' : '⏳ Loading YAML file...', true);
  const read = await readSave(source, id);
  if (opening !== newest) return;
  if (!read.ok) return refuse(failedOpening(read.message));
  if (!read.text.trim()) return refuse('❌ Error: Decrypt succeeded, but no YAML content was returned.');
  const { text, problem, isOther } = normalised(withLineEnd(read.text, '\n'));
  if (isOther) return refuse(problem);
  // The user may have gone on typing meanwhile.
  const mayReplace = await mayReplaceText(givenUp);
  if (opening !== newest) return;
  if (!mayReplace) return showSaveStatus(STATUS, '', true);
  replaceProfile({ source, id, bytes: read.bytes, lineEnd: lineEndOf(read.text), storedText: text.trim() });
  setText(byId('profile-opened-name'), source.file.name);
  const success = id ? '✅ Profile file decrypted successfully!' : '✅ YAML file loaded successfully!';
  showSaveStatus(STATUS, problem || success, !problem);
}

/**
 * The text in the layout that the bank's line edits rely on, and what keeps the panels from working with it: perhaps it
 * is another file than a profile.
 */
function normalised(text: string): { text: string; problem: string; isOther?: boolean } {
  const parsed = tryParse(text);
  if (!parsed.ok)
    return { text, problem: refusalOf(parsed, `❌ Could not parse profile YAML. ${parsed.message}`) };
  const problem = refusalOfProfile(parsed.document);
  return problem ? { text, problem, isOther: true } : { text: writeYaml(parsed.document), problem };
}

/**
 * Asks before changes get lost that were never downloaded, unless the user has given up this very text. What still
 * waits for a service belongs to that text too.
 */
async function mayReplaceText(givenUp?: string): Promise<boolean> {
  if (profileChanges.any()) showSaveStatus(STATUS, WAITING, true);
  await profileChanges.landed();
  if (!hasUnwrittenProfileEdits() || getProfileYamlEditorValue() === givenUp) return true;
  const message = '⚠ Your changes to the open profile are not downloaded yet. Opening a file discards them.';
  return confirmAction({ message, action: 'Discard changes', danger: true });
}
