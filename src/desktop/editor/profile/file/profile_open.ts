import { byId, fieldText } from '../../../../shared/dom/elements';
import { Opening, type Prepared } from '../../save/file/opening';
import { applyDetectedSteamId, steamIdFromSavePath } from '../../save/file/platform_id';
import { type SaveFile, saveEditorState } from '../../save/file/save_state';
import { rememberSteamId } from '../../shell/prefs';
import { showSaveStatus } from '../../shell/status_line';
import { refusalOf, tryParse } from '../../yaml/kept_parse';
import { writeYaml } from '../../yaml/yaml_document';
import { refusalOfProfile } from '../profile_data';
import { profileDocument, profileState, replaceProfileText } from './profile_buffer';

const STATUS = 'profile-decrypt-status';

/** A file was chosen before there was an account id. */
let isWaitingForId = false;

const profileOpening = new Opening({
  document: profileDocument,
  types: {
    description: 'Bl4 Profile File',
    accept: {
      'application/octet-stream': ['.sav'],
      'text/yaml': ['.yaml', '.yml'],
      'application/x-yaml': ['.yaml', '.yml'],
    },
  },
  textExports: /\.ya?ml$/i,
  words: {
    request: 'Please select a profile.sav or .yaml file first.',
    reading: '⏳ Loading YAML file...',
    read: '✅ YAML file loaded successfully!',
    decrypting: '⏳ Decrypting profile file...',
    decrypted: '✅ Profile file decrypted successfully!',
  },
  accountFor(source) {
    const id = accountId(source);
    isWaitingForId = !id;
    if (id) {
      rememberSteamId(id);
      return id;
    }
    refuse('⚠️ Please enter your Steam ID or Epic ID first, then the file will auto-decrypt.');
    return undefined;
  },
  prepare,
  show: replaceProfileText,
});

const refuse = (message: string) => showSaveStatus(STATUS, message, false);

/** Opens the chosen profile as it is on the disk now, or asks for one. */
export async function decryptProfileFile(): Promise<void> {
  if (accountId(profileState.chosen)) await profileOpening.openChosen();
  else refuse('❌ Please enter your Steam ID or Epic ID first.');
}

/** Closes the open profile without a question. The account id and the remembered file stay. */
export function clearProfileEditorWorkspace(): void {
  profileOpening.drop();
  isWaitingForId = false;
  Object.assign(profileState, { opened: null, chosen: null });
  profileDocument.showNames();
  byId('profile-yaml-content').hidden = true;
  replaceProfileText('');
  showSaveStatus(STATUS, '', true);
}

/** Binds everything that opens a profile. */
export function wireProfileOpening(): void {
  profileOpening.wire(decryptProfileFile);
  byId('profile-steamid').addEventListener('change', () => {
    rememberSteamId(fieldText('profile-steamid'));
    if (isWaitingForId) void decryptProfileFile();
  });
}

/** The id in the field, else the one in the folders of the profile or of the open save. */
function accountId(source: SaveFile | null): string {
  const path = source?.path || saveEditorState.opened?.source.path || '';
  return fieldText('profile-steamid') || applyDetectedSteamId(steamIdFromSavePath(path));
}

/**
 * The text in the layout that the bank's line edits rely on, and what keeps the panels from working with it: perhaps it
 * is another file than a profile.
 */
function prepare(text: string): Prepared {
  const parsed = tryParse(text);
  if (!parsed.ok)
    return { text, problem: refusalOf(parsed, `❌ Could not parse profile YAML. ${parsed.message}`) };
  const refusal = refusalOfProfile(parsed.document);
  return refusal ? { refusal } : { text: writeYaml(parsed.document) };
}
