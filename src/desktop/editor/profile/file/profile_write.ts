import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { showMessage } from '../../../../shared/dom/dialogs';
import { download } from '../../../../shared/dom/download';
import { byId, fieldText } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { errorText } from '../../../../shared/text';
import { downloadProfileFile } from '../../save/file/checked_write';
import { showSaveStatus } from '../../shell/status_line';
import { guardUnwrittenEdits, reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { withLineEnd } from '../../yaml/line_ends';
import {
  getProfileYamlEditorValue,
  hasUnwrittenProfileEdits,
  onProfileChange,
  pendingChanges,
  profileState,
} from './profile_buffer';

const YAML_NAME = 'profile.yaml';

const tell = (message: string, success: boolean) =>
  showSaveStatus('profile-encrypt-status', message, success);

/** The opened file is never overwritten: the result is a download. */
async function encryptProfileFile(): Promise<void> {
  const typedId = fieldText('profile-steamid');
  if (!typedId) return tell('❌ Please enter your Steam ID or Epic ID first.', false);
  const save = profileState.opened;
  tell('⏳ Encrypting profile file...', true);
  await pendingChanges();
  if (profileState.opened !== save) return;
  const text = getProfileYamlEditorValue().trim();
  if (!text || !save) return tell('❌ No YAML content to encrypt.', false);
  try {
    const { message, ok } = await downloadProfileFile({ text, typedId, save });
    tell(message, ok);
  } catch (error) {
    console.warn('[QELT] profile not encrypted:', error);
    tell(`❌ Error: ${errorText(error)}`, false);
  }
}

async function copyProfileYamlToClipboard(): Promise<void> {
  await pendingChanges();
  const text = getProfileYamlEditorValue();
  if (!text) return showMessage('No YAML content to copy.');
  const isCopied = await copyToClipboard(text);
  tell(isCopied ? '✅ YAML copied to clipboard!' : '❌ Failed to copy to clipboard.', isCopied);
}

async function downloadProfileYamlFile(): Promise<void> {
  await pendingChanges();
  const text = getProfileYamlEditorValue();
  const { opened } = profileState;
  if (!text || !opened) return showMessage('No YAML content to download.');
  download(YAML_NAME, withLineEnd(text, opened.lineEnd), 'text/yaml');
  opened.storedText = text.trim();
  reportUnwrittenEdits();
  tell(`✅ YAML file downloaded as "${YAML_NAME}"!`, true);
}

/** Binds the buttons below the text, and keeps edits from vanishing with the page. */
export function wireProfileWriting(): void {
  onPress(byId('encrypt-profile-btn'), encryptProfileFile);
  onPress(byId('copy-profile-yaml-btn'), copyProfileYamlToClipboard);
  onPress(byId('download-profile-yaml-btn'), downloadProfileYamlFile);
  guardUnwrittenEdits(hasUnwrittenProfileEdits);
  onProfileChange((event) => {
    if (event === 'replaced') tell('', true);
    // Comparing megabytes at every key press would slow the typing down.
    if (event === 'typed') reportUnwrittenEdits(true);
    else reportUnwrittenEdits();
  });
}
